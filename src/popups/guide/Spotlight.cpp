#include "popups/guide/Spotlight.h"

#include <algorithm>
#include <cmath>

#include "gamedata/SorbelMatchCommon.h"
#include "level/GameDirector.h"
#include "storage/Boosters.h"

using namespace ui;

std::string Spotlight::boosterHole() {
    return SorbelMatchCommon::geItemBgNameWithItemType(GoodsType_Hammer);
}

bool Spotlight::init() {
    setStencil(make<engine::Layer>());
    setInverted(true);
    setAlphaThreshold(0.05f);
    m_veil = Ui<Node>{this}.shade(kDarkness);
    return true;
}

void Spotlight::addHole(Node* picture, Vec2 world) {
    holes().add(picture).at(holes()->toLocal(world));
}

void Spotlight::addCellHole(int column, int row) {
    holes().picture(kCellHole).at(cellCentre(column, row));
}

bool Spotlight::isInHole(Vec2 point) const {
    return std::ranges::any_of(holes()->children(), [point](const Ptr<Node>& hole) {
        const Vec2 offset = point - hole->position();
        const Size size = hole->contentSize();
        return std::abs(offset.x) <= size.width / 2 && std::abs(offset.y) <= size.height / 2;
    });
}

Vec2 cellCentre(int column, int row) {
    const MatchVec2 point = GameDirector::getInstance()->pointForColumnRow(column, row);
    return {point.x, point.y};
}
