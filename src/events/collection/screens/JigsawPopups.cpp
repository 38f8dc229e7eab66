#include "events/collection/UserDataActivityJigsaw.h"
#include "map/scene/MapPopups.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

// Announces a cycle of the jigsaw. Stars count from the moment it is built.
class PopupLayerActJigsawPost : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerActJigsawPost",
                                      .panel = "single/ice_cream_bg.png",
                                      .panelName = "bgpanel",
                                      .title = "PuzzleChallenge_title",
                                      .titleAt{535, 1655},
                                      .closeName = "closeBtn",
                                      .closeAt{975, 1625}});
        const auto time = panel.slice("common_res_bg_2.png", {52, 52, 40, 2}, {500, 106})
                              .at(516, 1450)
                              .label(plain(""), {.font = Font_TTF_FZCY, .size = 72, .outline{0x7A2D24FF, 5}})
                              .at(250, 50);
        panel.picture("single/" + DataJigsaw.picture("post_content")).at(530, 940);
        panel.slice("common_res_bg_9.png", {50, 50, 20, 11}, {720, 160})
            .at(panel->contentSize().width / 2, 400)
            .field("puzzleactivity_open_tips", {.shadow{0x963100FF, -10}}, {660, 300})
            .centred();
        panel.button("common_btn_green_1.png", [this] { onClickBtnStart(); })
            .title("currency_ok", kButtonText.outlined(0x00000097, 3), {242, 90})
            .named("startBtn")
            .at(515, 200);

        intoAnimate();
        countdown(time, {.left = timeLeftOf(DataJigsaw.countdownId), .atZero = [this] { layerClose(); }});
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
                                      .title = "gamepause_hint",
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
