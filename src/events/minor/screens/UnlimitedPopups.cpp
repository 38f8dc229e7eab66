// The two notices of the endless mode.

#include "events/minor/UserDataActivityUnlimitModel.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

// A picture and a text over a button that leads to the next endless level.
class UnlimitedNotice : public PopupLayerBase {
protected:
    // What differs between the notices; the layout in build() is shared.
    struct Content {
        Name name;
        Text title;
        Name picture;
        Vec2 pictureOffset; // from the panel's middle
        Text text;
        // A plain function pointer, so a lambda given here cannot capture anything.
        void (*openLevel)();
    };

    // Serves as the whole init() of a derived popup.
    bool build(const Content& content) {
        // The pointer is copied out of the content, which is a temporary of the caller and gone by
        // the time of the click. The inner callback holds only that pointer and not the popup, so
        // it does not depend on the popup still being there.
        const auto start = [this, openLevel = content.openLevel] {
            closeThen([openLevel] {
                // Tested when the callback runs, not when the popup opens, as the data or the map
                // scene may have changed meanwhile. If the test fails, the popup just closes. The
                // callback of PopupLayerActUnlimiteStar relies on it, as it uses the scene without
                // a test of its own.
                if (!DataUnlimitModel.needUpdate && CSceneStage::getInstance()) openLevel();
            });
        };
        const auto panel = makeNotice({
            .frame{.name = content.name,
                   .panel = "single/confirmbuy_bg.png",
                   .panelName = "bgpanel",
                   .title = content.title,
                   .titleAt{540, 1190},
                   .closeName = "closeBtn",
                   .closeAt{985, 1168}},
            .text{.text = content.text, .style = kBody.sized(45), .box{760, 300}, .at{530, 380}},
            .button{.title = "happyeaster_letsgo", .name = "btnStart", .click = start, .at{515, 200}},
        });
        // On a panel of 1000 by 1300 an offset of {50, 60} gives the point {550, 710}.
        panel.picture(content.picture)
            .at(UiUtils::sizeToVec2(panel->contentSize()) / 2 + content.pictureOffset);
        intoAnimate();
        return true;
    }
};

} // namespace

// Congratulates on the last level of the map.
class PopupLayerActUnlimiteGreet : public UnlimitedNotice {
public:
    bool init() override {
        return build({"PopupLayerActUnlimiteGreet",
                      "champions_title",
                      "single/unlimite_congratulation.png",
                      {0, 50},
                      "champions_text",
                      openEndlessLevelOnMap});
    }
};
POPUP_MAKER(PopupLayerActUnlimiteGreet)

// Tells how many stars the treasure box still needs.
class PopupLayerActUnlimiteStar : public UnlimitedNotice {
public:
    bool init() override {
        // The number is worked out once, on opening: a box that needs 20 stars and holds 14 gives
        // 6.
        const TreasureBoxInfo box = UserDataActivityUnlimitModel::getInstance()->getCurTreasureBoxInfo();
        return build({"PopupLayerActUnlimiteStar",
                      "champions_star_title",
                      "single/unlimite_treasurebox.png",
                      {50, 60},
                      plain(translated("champions_star_text", std::to_string(box.need - box.starsInBox))),
                      [] { CSceneStage::getInstance()->openStageInfoWithMaxLevel(); }});
    }
};
POPUP_MAKER(PopupLayerActUnlimiteStar)
