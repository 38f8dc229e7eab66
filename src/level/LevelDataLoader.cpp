/*
 * Reads a level document into the pool. Version and board size come first, because later checks
 * and the choice of rules depend on them; then one method for each part of the document runs in a
 * fixed order. Single entries that make no sense are skipped, while a document that is no object,
 * an impossible size or an impossible limit sets levelFault on the pool. The board size and the
 * number of colours live in shared variables outside the loader, so loading a level changes them
 * for whoever reads them.
 */
#include "level/LevelDataLoader.h"

#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <charconv>
#include <climits>

namespace {

constexpr size_t MostGiftEntries = 1000; // their weights are added up
constexpr int MostMovesOrSeconds = 100'000;

bool isCellCode(int code) {
    // Cell codes number the cells from 0, so on a board of 9 by 9 they run from 0 to 80. Fish
    // targets and fixed drops use them, and the answer depends on the size read before.
    return code >= 0 && code < TotalNumColumns * TotalNumRows;
}

// A side beyond all measure is not skipped like other numbers: it refuses the level.
int sideOf(const LevelDocument& document, const char* key, int otherwise) {
    return document.get(key).IsInt() ? document.get(key).GetInt() : document.getInt(key, otherwise);
}

// A flat list of columns and rows.
std::vector<CoordinateInt> readCells(const LevelDocument& document, const char* key) {
    std::vector<CoordinateInt> cells;
    // The numbers are taken in pairs: 2, 3, 4, 5 gives the cells (2, 3) and (4, 5).
    document.eachGroup<2>(key, [&](size_t index, const auto& cell) {
        if (!MatchDataPool::isValidColumnRow(cell[0], cell[1])) return LevelDocument::skipped(key, index);
        cells.push_back({cell[0], cell[1]});
    });
    return cells;
}

// The refill rules. Up to version 2 the count keys give the weight of their level too; from version 3 on
// the weights have keys of their own, and an element with a single level needs none.
struct RefillRule {
    MyElement element;
    const char* count;
    const char* minGap;
    const char* maxGap;
    // The position of a key gives the level it weighs: the first key is level 1, the second level
    // 2.
    std::vector<const char*> weights;
};
// The null keys are never looked up, because parseRefillRules reads counts and gaps only from the
// newer rules.
const std::vector<RefillRule> OldRefillRules{
    {EleLollipop, nullptr, nullptr, nullptr, {"PO_MinNum"}},
    {EleWalnut, nullptr, nullptr, nullptr, {"walnutMinNum_1", "walnutMinNum_2", "walnutMinNum_3"}},
    {EleIceBox, nullptr, nullptr, nullptr, {"iceBoxMinNum_1", "iceBoxMinNum_2"}},
};
const std::vector<RefillRule> RefillRules{
    {EleLollipop, "liqMinCount", "liqMinGap", "liqMaxGap", {}},
    {EleWalnut, "walMinCount", "walMinGap", "walMaxGap", {"walPro_1", "walPro_2", "walPro_3"}},
    {EleIceBox, "iBoxMinCount", "iBoxMinGap", "iBoxMaxGap", {"iBoxPro_1", "iBoxPro_2"}},
    {EleCoin, "coinMinCount", "coinMinGap", "coinMaxGap", {}},
};

} // namespace

void LevelDataLoader::loadLevelFromDataString(const std::string& text) {
    const LevelDocument document(text);
    m_version = document.getInt("eVersion", m_version);
    // The size is in place before initData runs, and a fault is noted after it. With a fault
    // nothing further is read.
    const bool sizeFits = readBoardSize(document);
    m_pool->initData();
    if (!document.isObject())
        m_pool->levelFault = "the level document is not a JSON object";
    else if (!sizeFits)
        m_pool->levelFault = "the board size is impossible";
    if (!m_pool->levelFault.empty()) return;

    parseColorEnable(document);
    parseColorData(document);
    parseColorProbability(document);
    parseFishFixedTargetData(document);
    parseRefillRules(document);
    parseNumbers(document);
    // Flies and ice boxes are attached to the preset pieces, so those come first.
    parseElementData(document);
    // Has to follow the elements, since a piece loses its room only when an obstacle or a hole is
    // known.
    dropBuriedPieces();
    parseTransmitData(document);
    parseCurtainData(document);
    parseMissionData(document);
    parseFocusData(document);
    parseRandomElementData(document);
    parseCollectExpectData(document);
    parseRandomBearData(document);
    parseGiftRandomData(document);
    parseMultiRandomElementData(document);
    parseMagicboxPriorityData(document);
    parseFixedDropData(document);
    parseMissionLimitData(document);
    parseSkillFixedReleasePos(document);
}

bool LevelDataLoader::readBoardSize(const LevelDocument& document) {
    const int columns = sideOf(document, "column", TotalNumColumns);
    const int rows = sideOf(document, "row", TotalNumRows);
    // Each side is bounded before the two are multiplied, so the product stays small however large
    // the numbers in the document are. A refused size leaves the current one unchanged.
    if (columns < 1 || columns > MaxBoardSide || rows < 1 || rows > MaxBoardSide ||
        columns * rows > MaxBoardCells)
        return false;
    TotalNumColumns = columns;
    TotalNumRows = rows;
    return true;
}

void LevelDataLoader::parseColorEnable(const LevelDocument& document) {
    // The count is static and outlives a level, so it starts again from 0.
    MatchDataPool::S_TotalColor = 0;
    document.eachGroup<1>("colorEnable", [&](size_t index, const auto& enabled) {
        if (index >= NormalPiecesTypeOrder.size()) return LevelDocument::skipped("colorEnable", index);
        // The place in the list is a place in NormalPiecesTypeOrder, not the number of a kind.
        // Anything but 1 switches the kind off.
        m_pool->enabledColors[NormalPiecesTypeOrder[index]] = enabled[0] == 1;
        if (enabled[0] == 1) ++MatchDataPool::S_TotalColor;
    });
}

void LevelDataLoader::parseColorProbability(const LevelDocument& document) {
    document.each("colorProbability", [&](size_t index, const Value& weights) {
        std::vector<int> row;
        LevelDocument::eachGroup<1>(weights, "colorProbability",
                                    [&](size_t, const auto& number) { row.push_back(number[0]); });
        // The first number is a move, the others belong to the normal kinds.
        if (row.empty() || row.size() > 1 + NormalPiecesTypeOrder.size())
            return LevelDocument::skipped("colorProbability", index);
        m_pool->colorWeights.push_back(std::move(row));
    });
    // Puts the rows with the highest move first: moves 10, 0 and 5 become 10, 5 and 0. Equal moves
    // keep their order in the document. Reading the first number is possible because empty rows
    // were skipped above.
    std::stable_sort(m_pool->colorWeights.begin(), m_pool->colorWeights.end(),
                     [](const auto& a, const auto& b) { return a[0] > b[0]; });
}

void LevelDataLoader::parseFishFixedTargetData(const LevelDocument& document) {
    document.each("fishFixedTarget", [&](size_t index, const Value& entry) {
        int fish = -1;
        int target = -1;
        if (LevelDocument::toNumber(engine::json::element(entry, 0), fish) &&
            LevelDocument::toNumber(engine::json::element(entry, 1), target) && isCellCode(fish) &&
            isCellCode(target))
            m_pool->fishFixedTargets.emplace_back(fish, target);
        else
            LevelDocument::skipped("fishFixedTarget", index);
    });
}

void LevelDataLoader::parseRefillRules(const LevelDocument& document) {
    const bool old = m_version <= 2;
    for (const RefillRule& rule : old ? OldRefillRules : RefillRules) {
        ElementDropControlData data;
        data.element = rule.element;
        if (!old) {
            // From version 3 on the count key decides whether the rule exists; gaps and weights
            // without it are ignored.
            if (!document.has(rule.count)) continue;
            data.minCount = document.getInt(rule.count);
            data.minGap = document.getInt(rule.minGap);
            data.maxGap = document.getInt(rule.maxGap);
        }
        for (size_t i = 0; i < rule.weights.size(); ++i) {
            const int weight = document.getInt(rule.weights[i]);
            // In old documents the weights also add up to the count. With walnutMinNum_1 at 2, _2
            // at 0 and _3 at 5, the count is 7 and the levels are 1, 2 and 3 with weights 2, 0 and
            // 5.
            if (old) data.minCount += weight;
            // An old key counts by being there, even with 0; a newer one needs a weight above 0.
            // With walPro_1 at 0 and walPro_2 at 60, only level 2 is entered.
            if (old ? document.has(rule.weights[i]) : weight > 0)
                data.levels.emplace_back(static_cast<int>(i) + 1, weight);
        }
        if (old && data.levels.empty()) continue;
        // Elements with a single level, the lollipop and the coin of the newer rules, get level 1
        // with the whole weight.
        if (rule.weights.empty()) data.levels.emplace_back(1, 100);
        m_pool->elementDropControl[rule.element] = std::move(data);
    }
}

void LevelDataLoader::parseNumbers(const LevelDocument& document) {
    // Two numbers in one list, the step first and then the number.
    const Value& chameleon = document.get("chameleon");
    m_pool->setChameleonStep(LevelDocument::bounded(engine::json::element(chameleon, 0)));
    m_pool->setChameleonNum(LevelDocument::bounded(engine::json::element(chameleon, 1)));
    // Without the key the pool's present value stays; either way it is capped at the largest
    // number of cells a board may have.
    m_pool->setEggCreateNum(std::min(document.getInt("eggNum", m_pool->getEggCreateNum()), MaxBoardCells));
    m_pool->setMagicboxMatchNum(document.getInt("magicboxMatchNum"));
    m_pool->skillStartCollectedPieces = document.getInt("skillStartCollectedPieces");
    m_pool->setMissionMaxPriority(MissionTypeEnum(document.getInt("misMaxPrio")));

    // 1 is on and 2 is off; anything else leaves the tuned default.
    const int fenceMatch = document.getInt("fenceMatchEnable");
    if (fenceMatch == 1 || fenceMatch == 2) m_pool->setFenceMatchEnable(fenceMatch == 1);
    const int fenceBreak = document.getInt("fenceBreakMatch");
    if (fenceBreak == 1 || fenceBreak == 2) m_pool->setFenceBreakMatch(fenceBreak == 1);
}

void LevelDataLoader::parseMissionData(const LevelDocument& document) {
    document.eachGroup<2>("mission", [&](size_t index, const auto& pair) {
        const auto [kind, target] = pair;
        if (kind < MissionRed || kind > MissionCoin) return LevelDocument::skipped("mission", index);
        const auto mission = MissionTypeEnum(kind);
        // If a mission is listed twice, the later target replaces the earlier one. Its progress is
        // entered as 0 at once, so a mission read here is found in both maps.
        m_pool->missionTargets[mission] = target;
        m_pool->missionCollected[mission] = 0;
        // This changes how the level ends: checkAllMissionComplete then waits for the limit to run
        // out and does not look at the targets.
        if (mission == MissionCoin) m_pool->setCoinLevel(true);
        if (mission == MissionCollectA || mission == MissionCollectB) m_pool->setIsCollectMission(true);
        // The rest is for the special target that asks for everything; only chocolate and
        // marshmallow have a flag for it.
        if (target != MissionCountAll) return;
        if (mission == MissionChocolate) m_pool->setNeedRemoveAllChocolate(true);
        if (mission == MissionMarshmallow) m_pool->setNeedRemoveAllMarshmallow(true);
    });
}

void LevelDataLoader::parseFocusData(const LevelDocument& document) {
    m_pool->focusPoints = readCells(document, "focus");
}

void LevelDataLoader::parseSkillFixedReleasePos(const LevelDocument& document) {
    m_pool->skillFixedPos = readCells(document, "skillFixedPos");
}

void LevelDataLoader::parseRandomElementData(const LevelDocument& document) {
    document.eachGroup<2>("randomElement", [&](size_t, const auto& pair) {
        // Translates the four elements that stand for an effect. Others leave EffectNone and are
        // passed over without a report.
        PiecesEffectType effect = EffectNone;
        if (pair[0] == EleHorizontal) effect = EffectHorizontal;
        if (pair[0] == EleVertical) effect = EffectVertical;
        if (pair[0] == EleBomb) effect = EffectBomb;
        if (pair[0] == EleColor) effect = EffectColor;
        if (effect != EffectNone) m_pool->randomEffectList.emplace_back(effect, pair[1]);
    });
}

void LevelDataLoader::parseCollectExpectData(const LevelDocument& document) {
    // Without the list collectMin is not read either, and the pool keeps its value.
    if (!document.has("collectExpect")) return;
    document.eachGroup<1>("collectExpect", [&](size_t index, const auto& move) {
        // The keys count from 1: the list 3, 5 gives 3 under key 1 and 5 under key 2.
        m_pool->collectExpect[static_cast<int>(index) + 1] = move[0];
    });
    m_pool->setCollectMinNum(document.getInt("collectMin"));
}

void LevelDataLoader::parseRandomBearData(const LevelDocument& document) {
    document.eachGroup<2>("randomBear", [&](size_t index, const auto& pair) {
        if (index >= MaxBoardSide)
            return LevelDocument::skipped("randomBear", index); // its place is its size
        m_pool->randomBearConfig.emplace_back(pair[0], pair[1]);
    });
}

void LevelDataLoader::parseGiftRandomData(const LevelDocument& document) {
    document.eachGroup<3>("giftRandomEle", [&](size_t index, const auto& triple) {
        // Fish come from squares; without squares there are none.
        if (triple[0] == EleFish && Cof_MatchSquare != 2) return;
        // A gift has one cell to fill, and must not take it away.
        const bool needsCells = itemKindOfElement(MyElement(triple[0])).flags & ItemKind::MultiLink ||
                                triple[0] == EleBearBottomIce;
        // The index counts entries as they stand in the document, so skipped ones use up the limit
        // too. A negative weight would spoil the sum.
        if (needsCells || triple[0] == EleHole || triple[2] < 0 || index >= MostGiftEntries)
            return LevelDocument::skipped("giftRandomEle", index);
        m_pool->giftRandomElements.push_back({MyElement(triple[0]), triple[1], triple[2]});
    });
}

void LevelDataLoader::parseMultiRandomElementData(const LevelDocument& document) {
    document.each("multiCBRandomEle", [&](size_t, const Value& window) {
        // A list is added for each window, even one without entries, so that the place in
        // multiRandomElements stays the number of the window.
        auto& elements = m_pool->multiRandomElements.emplace_back();
        for (size_t i = 0; i < engine::json::size(window); ++i)
            LevelDocument::eachGroup<3>(
                engine::json::element(window, i), "multiCBRandomEle", [&](size_t index, const auto& triple) {
                    if (triple[0] == EleBearBottomIce && triple[1] > MaxBoardSide)
                        return LevelDocument::skipped("multiCBRandomEle", index);
                    // An entry whose third number is 0 is left out silently.
                    if (triple[2] != 0) elements.push_back({MyElement(triple[0]), triple[1], triple[2]});
                });
    });
}

void LevelDataLoader::parseMagicboxPriorityData(const LevelDocument& document) {
    document.eachGroup<2>("magicboxPriority", [&](size_t, const auto& pair) {
        m_pool->magicboxPriority.emplace_back(pair[0], pair[1]);
    });
    // Ordered by the second number, lowest first, with ties as in the document: (7, 3), (4, 1),
    // (9, 3) becomes (4, 1), (7, 3), (9, 3).
    std::stable_sort(m_pool->magicboxPriority.begin(), m_pool->magicboxPriority.end(),
                     [](const auto& a, const auto& b) { return a.second < b.second; });
}

void LevelDataLoader::parseFixedDropData(const LevelDocument& document) {
    m_pool->fixedDrop.clear();
    const Value& drops = document.get("fixedDrop");
    if (!drops.IsObject()) return;
    for (const auto& member : drops.GetObject()) {
        const std::string_view name(member.name.GetString(), member.name.GetStringLength());
        int code = -1;
        const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), code);
        // The name must be a cell code from its first character to its last. "12" passes if the
        // board has that cell, while "12a" stops early and an empty name gives an error.
        if (error != std::errc() || end != name.data() + name.size() || !isCellCode(code)) {
            LevelDocument::skipped("fixedDrop", 0);
            continue;
        }
        auto& queue = m_pool->fixedDrop[code];
        // Different names can mean the same cell, such as "7" and "07". The later one then
        // replaces the queue and does not add to it.
        queue.clear();
        LevelDocument::eachGroup<2>(member.value, "fixedDrop", [&](size_t index, const auto& pair) {
            if (pair[0] < 0 || pair[0] >= PiecesTypeCount || pair[1] < EffectNone || pair[1] > EffectGift)
                return LevelDocument::skipped("fixedDrop", index);
            // The pairs are kind and effect, and they are queued in the order of the document.
            queue.emplace_back(pair[0], PiecesEffectType(pair[1]));
        });
    }
}

void LevelDataLoader::parseMissionLimitData(const LevelDocument& document) {
    const auto read = [&](size_t index, const auto& limit) {
        // Only the first group of five counts: seconds, moves, then the marks for one, two and
        // three stars.
        if (index > 0) return LevelDocument::skipped("missionLimit", index);
        // The larger of the two is tested, so 30 seconds together with 200,000 moves is a fault,
        // while exactly 100,000 still passes.
        if (std::max(limit[0], limit[1]) > MostMovesOrSeconds) m_pool->levelFault = "the limit is impossible";
        m_pool->setTimeLimit(limit[0]);
        m_pool->setStepLimit(limit[1]);
        m_pool->setOneStarScore(limit[2]);
        m_pool->setTwoStarScore(limit[3]);
        m_pool->setThreeStarScore(limit[4]);
    };
    // The raised bound lets high scores through but applies to all five numbers, which is why read
    // has to test time and moves itself.
    LevelDocument::eachGroup<5>(document.get("missionLimit"), "missionLimit", read,
                                INT_MAX); // scores may be high
}
