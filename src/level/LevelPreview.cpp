/*
 * Both loaders parse the text afresh and write into a map that the caller owns and that isn't
 * cleared first. The element loader gathers counts from preset pieces, the element grid, lists and
 * refill keys, then lets mission targets overwrite some of them, so missions must be read after
 * the counting. The mission loader counts the grid into a map of its own, to settle targets that
 * depend on the board.
 */
#include "level/LevelDataLoader.h"

#include "board/config/MissionTypes.h"
#include "board/model/PiecesElements.h"

// What is asked of a level before its scene exists: which elements it holds, so that their pictures can
// be loaded, and what its missions are. No board model is touched.

namespace {

MyElement elementOfPreset(int kind, int value) {
    // For an obstacle the second number isn't read as an effect, so one that happens to equal
    // EffectGift still yields the obstacle's own element.
    const bool isObstacle = kind >= PiecesLollipop && kind != PiecesBalloon;
    if (!isObstacle && value == EffectChameleon) return EleChameleon;
    if (!isObstacle && value == EffectGift) return EleGiftBox;
    return kind >= PiecesLollipop ? elementOfPieces(PiecesType(kind)) : EleNone;
}

bool hasAny(const LevelDocument& document, std::initializer_list<const char*> keys) {
    for (const char* key : keys)
        if (document.has(key)) return true;
    return false;
}

void countRefilledElements(const LevelDocument& document, int version, std::map<int, int>& out) {
    // A document without eVersion reads as 0 and takes this branch. Several keys of one kind still
    // add just one, whatever their values.
    if (version <= 2) {
        if (hasAny(document, {"PO_MinNum"})) ++out[EleLollipop];
        if (hasAny(document, {"walnutMinNum_1", "walnutMinNum_2", "walnutMinNum_3"})) ++out[EleWalnut];
        if (hasAny(document, {"iceBoxMinNum_1", "iceBoxMinNum_2"})) ++out[EleIceBox];
    } else {
        if (document.has("liqMinCount")) ++out[EleLollipop];
        if (document.has("walMinCount")) ++out[EleWalnut];
        if (document.has("iBoxMinCount")) ++out[EleIceBox];
    }
    if (document.has("chameleon")) ++out[EleChameleon];
    if (document.has("randomBear")) ++out[EleBearBottomIce];
    document.eachGroup<3>("giftRandomEle", [&](size_t, const auto& triple) { ++out[triple[0]]; });
}

} // namespace

void LevelDataLoader::loadElementCountOnChessBoardWithData(const Value& grid, std::map<int, int>& counts,
                                                           int version) {
    for (size_t row = 0; row < engine::json::size(grid); ++row) {
        const Value& cells = engine::json::element(grid, row);
        for (size_t column = 0; column < engine::json::size(cells); ++column)
            for (const ElementRecord& record : readRecords(engine::json::element(cells, column), version))
                ++counts[record.element];
    }
}

void LevelDataLoader::loadElementTypeWithData(const std::string& text, std::map<int, int>& out) const {
    const LevelDocument document(text);
    const int version = document.getInt("eVersion");
    document.each("color", [&](size_t, const Value& cells) {
        LevelDocument::eachGroup<2>(cells, "color", [&](size_t, const auto& pair) {
            const MyElement element = elementOfPreset(pair[0], pair[1]);
            if (element != EleNone) ++out[element];
        });
    });
    document.eachGroup<1>("colorEnable", [&](size_t index, const auto& enabled) {
        // The index is the position in the list, so a skipped entry doesn't shift the later ones.
        // The size check keeps a longer list from reading past the order table.
        const bool balloon =
            index < NormalPiecesTypeOrder.size() && NormalPiecesTypeOrder[index] == PiecesBalloon;
        if (balloon && enabled[0] == 1) out.try_emplace(EleBalloon, 1);
    });
    loadElementCountOnChessBoardWithData(document.get("element"), out, version);
    if (engine::json::size(document.get("transmit")) > 0) {
        ++out[EleTransmitIn];
        ++out[EleTransmitOut];
    }
    if (engine::json::size(document.get("curtain")) > 0) ++out[EleCurtain];
    countRefilledElements(document, version, out);
    // Targets replace the counts so far: 3 found on the board and a target of 10 leave 10.
    document.eachGroup<2>("mission", [&](size_t, const auto& pair) {
        if (pair[0] == MissionCollectA) out[EleCollectA] = pair[1];
        if (pair[0] == MissionCollectB) out[EleCollectB] = pair[1];
        if (pair[0] == MissionBearBottomIce) out[EleBearBottomIce] = pair[1];
        if (pair[0] == MissionBearInHoney) out[EleBearInHoney] = pair[1];
    });
    // A machine makes chocolate that the document doesn't show.
    if (out.contains(EleChocMachine)) out.try_emplace(EleChocolate, 1);
}

void LevelDataLoader::loadMissionWithData(const std::string& text, std::map<int, int>& out) const {
    const LevelDocument document(text);
    std::map<int, int> onBoard;
    loadElementCountOnChessBoardWithData(document.get("element"), onBoard, document.getInt("eVersion"));
    document.eachGroup<2>("mission", [&](size_t, const auto& pair) {
        const auto [mission, target] = pair;
        out[mission] = target;
        // Kinds absent from the board count as 0 here, since the map creates them on access.
        if (mission == MissionChocolate && target == MissionCountAll)
            out[mission] = onBoard[EleChocolate] + onBoard[EleWhiteChoc];
        if (mission == MissionMarshmallow && target == MissionCountAll)
            out[mission] = onBoard[EleMarshmallowLump];
        // Jam already on the board counts as collected: a target of 60 with 9 jam entries shows
        // 51.
        if (mission == MissionJam) out[mission] = target - onBoard[EleJam];
    });
}
