/*
 * Shows the hits on black sorbels and the line drawn between two twins. loadBlackSorbelShow draws
 * the lines once and keeps them by the ids of both ends. After that a hit plays one level's step,
 * and the match message takes away the lines and breaks what has not yet broken.
 */
#include "boardview/GIItemBlackSorbel.h"

#include "board/items/LayeredBlockers.h"
#include "boardview/ItemShow.h"
#include "level/GameDirector.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kCrackSound = 70, kBreakSound = 71;

void showBreak(const ItemBase* item) {
    dismiss(performItem(item, "break"), 0.5f);
}

// The level is the one left after the hit: 2 plays "level_3_2" once and then loops "level_2".
SkeletonStep stepDownTo(int level) {
    switch (level) {
    case 3:
        return {"level_4_3", "level_3"};
    case 2:
        return {"level_3_2", "level_2"};
    case 1:
        return {"level_2_1", "level_1"};
    default:
        return {"level_2_1", "break"};
    }
}

} // namespace

VIEW_MAKER(GIItemBlackSorbel)

void GIItemBlackSorbel::loadBlackSorbelShow() {
    for (const auto& [first, second] : GameDirector::getInstance()->getTwinBlackSorbelList()) {
        const Ui link = scene().pieceLayer().picture("new_qizi_blacksorbel_line.png").z(14);
        // The line is painted lying flat, so twins in one column need a quarter turn.
        link.at(midwayBetween(first, second)).rotated(first->getRow() == second->getRow() ? 0 : 90);
        m_links.push_back({first->getObjUUID(), second->getObjUUID(), link.get()});
    }
}

void GIItemBlackSorbel::receiveMsg(int id, MsgBase* msg) {
    if (const ItemBase* item = hitItem(id, msg, ItemTypeBlackSorbel)) balckSorbelMatch(item);
    if (id == MsgTypeBlackSorbelMatch) handleBlackSorbelMatch(*static_cast<MsgBlackSorbelMatch*>(msg));
}

void GIItemBlackSorbel::handleBlackSorbelMatch(const MsgBlackSorbelMatch& msg) {
    for (const ItemBlackSorbel* item : *msg.items) {
        removeLinksOf(item->getObjUUID());
        // A piece at level 0 has already shown its break in balckSorbelMatch; only one that still
        // has levels left breaks here.
        if (item->getItemLevel() > 0) showBreak(item);
        playSound(kBreakSound);
    }
}

void GIItemBlackSorbel::removeLinksOf(ObjectId id) {
    // The node leaves the display in the same pass that drops its entry. When the second twin's
    // turn comes, the line is already gone and nothing matches.
    std::erase_if(m_links, [id](const Link& link) {
        const bool named = link.first == id || link.second == id;
        if (named) link.node->leaveParent();
        return named;
    });
}

void GIItemBlackSorbel::balckSorbelMatch(const ItemBase* item) {
    if (item->getItemLevel() < 1) {
        playSound(kBreakSound);
        return showBreak(item);
    }
    const auto [once, loop] = stepDownTo(item->getItemLevel());
    performItem(item, once, loop);
    playSound(kCrackSound);
}
