// What helps a player on the jigsaw's screen: a glow on the pieces that can be had, and the first visit's
// guide.

#include <algorithm>
#include <ranges>

#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "events/collection/screens/PopupLayerActJigsawMain.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/guide/PopupLayerActGuide.h"
#include "ui/resources/SpriteFactory.h"

using namespace ui;

namespace {

constexpr char PopupLayerActJigsawMain_Guide[] = "PopupLayerActJigsawMain_Guide"; // it is still to come

Ui<Sprite> region(Name picture) {
    return make<Sprite>(Common::SpriteFactory::GetInstance()->GetFrame(picture));
}

} // namespace

// The glows lie on the gray picture, so they show in unlit pieces only.
void PopupLayerActJigsawMain::showHint() {
    hideHint();
    size_t used = 0;
    for (const auto& [id, sprite] : m_pieceSprites) {
        const auto* piece = pieceOf(id);
        if (!piece || piece->lighted || piece->star > DataJigsaw.star) continue;
        if (used == m_hintAnimations.size()) {
            m_hintAnimations.push_back(
                m_grayPicture.skeleton("spine_tx_pintu_complete_remind").named("hint"));
            perform(m_hintAnimations.back(), "", "animation");
        }
        m_hintAnimations[used++].at(sprite->position()).shown(true);
    }
}

void PopupLayerActJigsawMain::hideHint() {
    for (const auto& hint : m_hintAnimations)
        hint.shown(false);
}

// The first visit without stars uses the guide up, even where a lit piece makes it needless.
void PopupLayerActJigsawMain::showGuideIfDue() {
    if (DataJigsaw.star != 0 || !engine::Settings::getBool(PopupLayerActJigsawMain_Guide, true)) return;
    engine::Settings::setBool(PopupLayerActJigsawMain_Guide, false);
    if (std::ranges::none_of(DataJigsaw.pieces | std::views::values, &StrDataJigsaw::PieceInfo::lighted) &&
        m_headAnimation)
        showGuide();
}

void PopupLayerActJigsawMain::showGuide() {
    constexpr int kPieceInColumn = 9;
    endWait(this);
    m_guided = true;

    const auto column = region("single/unitsize.png");
    column.scale(kCell / column->contentSize().width, 1050 / column->contentSize().height);
    const auto whole = region(pictureName("content")).scale(1.03f);
    whole.picture("head_icon_1.png").scale(0.75f, 0.8f).at(945, -62);

    const Vec2 textPlace = VisibleRect::top() - Vec2{0, 250};
    const auto showHelp = [this] {
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_JigsawJoin);
        showOver(PopupLayerEnum_ActJigsawHelp);
    };
    const auto guide = self().add(make<PopupLayerActGuide>(), PopupLayerActGuide::kOverScreen);
    guide->addGuideInfos(
        {{.sprite = column.get(),
          .highlightPos = m_plate->toWorld(m_pieceSprites[kPieceInColumn]->position()) + Vec2{10, 45},
          .text = "puzzleactivity_guide_1",
          .textPos = textPlace},
         {.sprite = whole.get(),
          .highlightPos = m_gridNet->toWorld(kMiddle),
          .text = "puzzleactivity_guide_2",
          .textPos = textPlace,
          .showArrow = true,
          .arrowPos = m_plate->toWorld(m_headAnimation->position()) + Vec2{80, -80}}},
        showHelp);
    guide->nextGuide();
}
