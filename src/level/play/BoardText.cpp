#include "level/play/BoardText.h"

#include "board/config/MissionTypes.h"
#include "board/model/MatchDataPool.h"

#include <array>
#include <cstdio>
#include <set>

namespace {

struct Name {
    const char* mark;
    const char* name;
};

struct PieceLook {
    char letter;
    const char* paint; // of the terminal
    const char* name;  // null: a colour, which explains itself
};

constexpr std::array<PieceLook, PiecesTypeCount> PieceLooks{{
    {'*', "30;47", nullptr}, // none: it clears one
    {'R', "97;41", nullptr},
    {'Y', "30;43", nullptr},
    {'O', "30;48;5;208", nullptr},
    {'B', "97;44", nullptr},
    {'G', "30;42", nullptr},
    {'P', "97;45", nullptr},
    {'C', "30;47", "clear piece"},
    {'1', "30;103", "first thing to bring to an exit"},
    {'2', "30;103", "second thing to bring to an exit"},
    {'L', "97;100", "lollipop"},
    {'W', "97;100", "walnut"},
    {'N', "30;106", "balloon"},
    {'T', "97;100", "brittle"},
    {'$', "30;103", "coin"},
}};

constexpr std::array<Name, EffectGift + 1> EffectNames{{
    {" ", ""},
    {"f", "fish"},
    {"|", "clears its column"},
    {"-", "clears its row"},
    {"o", "bomb"},
    {"*", "clears a colour"},
    {"c", "changes its colour"},
    {"g", "gift"},
}};

// By ItemTypeEnum; what has no mark is not drawn.
constexpr std::array<Name, ItemTypeCount> ItemNames{{
    {nullptr, nullptr},
    {"ic", "ice cake"},
    {"sn", "snow cake"},
    {"vi", "vine"},
    {"po", "portal"},
    {nullptr, nullptr},
    {"ex", "exit"},
    {nullptr, nullptr},
    {"ch", "chocolate"},
    {"x2", "counts double"},
    {"fl", "fly"},
    {"eg", "egg"},
    {"cm", "chocolate machine"},
    {"cs", "colour stone"},
    {"be", "bear"},
    {"tb", "transport belt"},
    {"wc", "white chocolate"},
    {"jc", "jelly cake"},
    {"ja", "jam"},
    {"ms", "magic stone"},
    {"mb", "magic box"},
    {"ib", "ice brick"},
    {"ma", "marshmallow"},
    {"mn", "marshmallow net"},
    {"pp", "popping sorbel"},
    {"ho", "honey"},
    {"hb", "honey bear"},
    {"bl", "black sorbel"},
    {"hs", "hard stone"},
    {"ro", "rocket shell"},
    {"fe", "fence"},
    {"la", "lamp"},
    {"fd", "fruit dish"},
    {"mu", "mushroom"},
    {"bx", "ice box"},
    {"jb", "jelly bomb"},
    {"cn", "cat nest"},
    {"ca", "cat"},
    {"ml", "mail box"},
    {"sb", "safe box"},
    {"cu", "curtain"},
    {"pt", "potion"},
    {"cc", "collection creator"},
}};

constexpr std::array<const char*, MissionCoin + 1> MissionNames{
    "",
    "red",
    "yellow",
    "orange",
    "blue",
    "green",
    "purple",
    "first things brought to an exit",
    "second things brought to an exit",
    "ice cakes",
    "snow cakes",
    "chocolate",
    "row and column clearers",
    "bombs",
    "colour clearers",
    "two line clearers swapped",
    "bomb and line clearer swapped",
    "two bombs swapped",
    "colour and line clearer swapped",
    "colour clearer and bomb swapped",
    "two colour clearers swapped",
    "big flies",
    "flies",
    "colour stones",
    "bears under the ice",
    "cells with jam",
    "marshmallows",
    "popped sorbels",
    "honey bears",
    "hard stones",
    "lollipops",
    "walnuts",
    "lamps",
    "fruit dishes",
    "fish and line clearer swapped",
    "fish and bomb swapped",
    "two fish swapped",
    "colour clearer and fish swapped",
    "balloons",
    "cats",
    "letters",
    "brittles",
    "safe boxes",
    "potions",
    "coins",
};

// The item that says most about a cell: the one that is hit first, else what lies in it.
const ItemBase* shownItem(const MatchItem* stack) {
    for (const ItemBase* item :
         {stack->getTopOrderItem(), stack->getPiecesOrderItem(), stack->getBottomOrderItem()})
        if (item) return item;
    for (const ItemBase* item : stack->getWholeItems())
        if (ItemNames[item->getItemType()].mark) return item;
    return nullptr;
}

std::string pieceText(const Pieces* piece, bool colored) {
    if (!piece) return " .";
    const PieceLook& look = PieceLooks[piece->getPiecesType()];
    const std::string text = look.letter + std::string(EffectNames[piece->getPiecesEffectType()].mark);
    return colored ? "\033[" + std::string(look.paint) + "m" + text + "\033[0m" : text;
}

// Six characters, or four on a board without items.
std::string cellText(const MatchDataPool& pool, int column, int row, bool withItems, bool colored) {
    const std::string noItem = withItems ? "   " : " ";
    if (!pool.getTile(column, row)) return "   " + noItem;
    if (pool.isUnderCurtain(column, row)) return withItems ? " ~~~~ " : " ~~ ";
    const Pieces* piece = pool.getPiecesWithPos(column, row);
    const ItemBase* item = shownItem(pool.getItems(column, row));
    if (!item) return ' ' + pieceText(piece, colored) + noItem;
    char mark[8];
    const int level = item->getItemLevel();
    std::snprintf(mark, sizeof mark, level > 1 && level < 10 ? "%s%d" : "%s ",
                  ItemNames[item->getItemType()].mark, level);
    return ' ' + (piece ? pieceText(piece, colored) : "  ") + mark;
}

template <class Visit>
void eachShownCell(Visit visit) {
    for (int row = S_EndRow; row >= S_StartRow; --row)
        for (int column = S_StartColumn; column <= S_EndColumn; ++column)
            visit(column, row);
}

} // namespace

std::string boardText(const MatchDataPool& pool, bool colored) {
    bool withItems = false;
    eachShownCell([&](int column, int row) {
        withItems |= pool.getTile(column, row) && shownItem(pool.getItems(column, row));
    });
    std::string text;
    char number[12];
    eachShownCell([&](int column, int row) {
        if (column == S_StartColumn) {
            std::snprintf(number, sizeof number, "%2d ", row);
            text += number;
        }
        text += cellText(pool, column, row, withItems, colored);
        if (column == S_EndColumn) text += '\n';
    });
    text += "   ";
    for (int column = S_StartColumn; column <= S_EndColumn; ++column) {
        std::snprintf(number, sizeof number, " %-*d", withItems ? 5 : 3, column);
        text += number;
    }
    return text + '\n';
}

std::string legendText(const MatchDataPool& pool) {
    std::set<std::string> words; // sorted, each once
    const auto add = [&words](const std::string& mark, const char* name) {
        if (name && *name) words.insert(mark + " " + name);
    };
    eachShownCell([&](int column, int row) {
        if (!pool.getTile(column, row)) return;
        if (pool.isUnderCurtain(column, row)) return add("~~", "curtain");
        if (const ItemBase* item = shownItem(pool.getItems(column, row)))
            add(ItemNames[item->getItemType()].mark, ItemNames[item->getItemType()].name);
        if (const Pieces* piece = pool.getPiecesWithPos(column, row)) {
            add({PieceLooks[piece->getPiecesType()].letter}, PieceLooks[piece->getPiecesType()].name);
            add(EffectNames[piece->getPiecesEffectType()].mark,
                EffectNames[piece->getPiecesEffectType()].name);
        }
    });
    std::string text;
    for (const std::string& word : words)
        text += (text.empty() ? "" : ", ") + word;
    return text;
}

std::string progressText(const MatchDataPool& pool) {
    std::string text = pool.getMissionLimitType() == MissionLimitTime
                           ? std::to_string(static_cast<int>(pool.getRemainTime())) + " s left"
                           : std::to_string(pool.getRemainStep()) +
                                 (pool.getRemainStep() == 1 ? " move left" : " moves left");
    text += ", score " + std::to_string(pool.getCurrentScore());
    for (const auto& [mission, target] : pool.missionTargets) {
        const auto progress = pool.missionCollected.find(mission);
        const int reached = progress == pool.missionCollected.end() ? 0 : progress->second;
        text += " | " + std::string(MissionNames[static_cast<size_t>(mission)]) + " " +
                std::to_string(reached) + " of " + std::to_string(target);
    }
    return text;
}
