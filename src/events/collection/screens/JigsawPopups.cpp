#include "core/PopupLayerEnum.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "map/scene/MapPopups.h"
#include "ui/popup/EventPostPopup.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

// Announces a cycle of the jigsaw. Stars count from the moment it is built.
class PopupLayerActJigsawPost : public EventPostPopup {
public:
    bool init() override {
        showPost({.name = "PopupLayerActJigsawPost",
                  .title = "PuzzleChallenge_title",
                  .picture = "single/" + DataJigsaw.picture("post_content"),
                  .words = "puzzleactivity_open_tips",
                  .buttonTitle = "currency_ok",
                  .buttonStyle = kButtonText.outlined(0x00000097, 3),
                  .start = [this] { onClickBtnStart(); },
                  .timeLeft = timeLeftOf(DataJigsaw.countdownId)});
        UserDataActivityJigsaw::getInstance()->recordShowPostLayer();
        return true;
    }

private:
    void onClickBtnStart() {
        closeThen(
            [this] { PopupLayerManager::getInstance()->show(PopupLayerEnum_ActJigsawMain, parent(), z()); });
    }
};
POPUP_MAKER(PopupLayerActJigsawPost)

// Says that a piece costs more stars than the player has, and offers a level to win some.
class PopupLayerActJigsawFail : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerActJigsawFail",
                                      .panel = "single/confirmbuy_bg.png",
                                      .title = "PuzzleChallenge_title",
                                      .titleAt{540, 1190},
                                      .closeName = "closeBtn",
                                      .closeAt{985, 1168}});
        panel.slice("hintlayer_fail_bg.png", {100, 100, 414, 194}, {930, 654}).atShare(0.5f, 0.52f);
        panel.field("not_enough_stars", {.size = 48, .shadow{0x8A3805FF, -10}}, {800, 300})
            .atShare(0.5f, 0.63f);

        // These two pictures are those of the jigsaw's screen, which lies below.
        const auto stars =
            panel.slice("jigsaw_star_bg_3.png", {70, 50, 12, 19}, {388, 119}).atShare(0.5f, 0.45f);
        stars.picture("jigsaw_star.png").atShare(0.35f, 0.45f);
        stars.label(plain(DataJigsaw.star), {.font = Font_TTF_FZCY, .size = 64, .outline{0x692313FF, 4}})
            .anchor(0, 0.5f)
            .atShare(0.6f, 0.45f);

        panel.button("common_btn_green_1.png", [this] { closeThen(openNewestLevelOnMap); })
            .title("collect.button.go", kButtonText, {242, 92})
            .named("playBtn")
            .atShare(0.5f, 0.15f);
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerActJigsawFail)
