#include "popups/guide/GuideSteps.h"

#include "level/screens/scene/UIGameLayer.h"
#include "popups/guide/NewGuideLayer.h"
#include "popups/guide/Spotlight.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "ui/resources/SpriteFactory.h"

using namespace ui;

namespace {

constexpr float kTextShift = 600;

Vec2 pointOf(ColumnRowData cell) {
    return cellCentre(cell.column, cell.row);
}

void showBoosterRow(NewGuideLayer& overlay, const std::vector<int>& boosters) {
    if (boosters.empty()) return;
    Vec2 sum;
    for (const int booster : boosters)
        sum = sum + PopupLayerStageInfo::getInstance()->getFixedPropWorldPos(booster);
    overlay.addHighLightRegion(sum / float(boosters.size()), Size{750, 200});
}

// A hole for a part of the banner, with the tag that sits on its upper edge.
void showBannerPart(NewGuideLayer& overlay, Rect part, Vec2 tagOffset) {
    const Ui holder{make<Sprite>()};
    holder.piecePanel("level_start_powerup_hammer_bg.png", part.size, {50, 50, 84, 60}).anchor(0.5f, 0.5f);
    holder.picture("new_scene_top_banner.png").at(Vec2{0, part.size.height / 2} + tagOffset);
    overlay.addHighLightRegion(holder.get(), part.origin);
}

void showHud(NewGuideLayer& overlay, const NoviceGuideNode& step) {
    const UIGameLayer* hud = UIGameLayer::getInstance();
    if (step.hudHighlight == NoviceGuideNode::Moves) showBannerPart(overlay, hud->getStepWorldPos(), {2, -4});
    if (step.hudHighlight == NoviceGuideNode::Targets)
        showBannerPart(overlay, hud->getTargetWorldPos(), {-6, -5});
    for (const int booster : step.boosters) {
        const Vec2 button = hud->getFixedPropWorldPos(booster);
        if (button == Vec2{}) continue;
        overlay.addHighLightRegion(Spotlight::boosterHole(), true, button);
        if (step.arrow) overlay.addArrowTips(button);
    }
}

void showCells(NewGuideLayer& overlay, const NoviceGuideNode& step) {
    const std::string hole = Common::SpriteFactory::GenResName(Spotlight::kCellHole);
    for (const ColumnRowData cell : step.highlightCells)
        overlay.addHighLightRegion(hole, false, pointOf(cell));

    const auto& finger = step.fingerCells;
    if (finger.size() == 1 && step.arrow) overlay.addArrowTips(pointOf(finger[0]), {0, -40});
    if (finger.size() != 2) return;
    overlay.addFingerTips(pointOf(finger[0]), pointOf(finger[1]));
    NeophytyGuidePosList = finger;
}

} // namespace

Node* guideHost(NoviceGuideType type) {
    if (type == NoviceGuide_Level) return UIGameLayer::getInstance();
    if (type == NoviceGuide_StageInfo) return PopupLayerStageInfo::getInstance();
    return nullptr;
}

void showGuideStep(NewGuideLayer& overlay, NoviceGuideType type, const NoviceGuideNode& step) {
    if (type == NoviceGuide_StageInfo) {
        showBoosterRow(overlay, step.boosters);
    } else {
        showHud(overlay, step);
        showCells(overlay, step);
    }
    if (!step.textKey.empty()) {
        Vec2 place = VisibleRect::center();
        if (step.textPosition == NoviceGuideNode::Above) place.y += kTextShift;
        if (step.textPosition == NoviceGuideNode::Below) place.y -= kTextShift;
        overlay.addTextWithPanel(step.textKey, place);
    }
    overlay.setClickAnyWhereContinue(step.complete == CompleteGuide_TouchAnywhere);
}
