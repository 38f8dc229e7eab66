#include "events/Announcements.h"
#include "map/scene/CSceneStage.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

// Introduces the daily challenge, once a day, and leads to its map.
class PopupLayerDescribeDailyStage : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeNotice({
            .frame{.name = "LayerPostDailyStage",
                   .panel = "single/level_information_box.png",
                   .panelName = "panel",
                   .title = "game_grandchallenge_title",
                   .titleAt{530, 1330},
                   .closeName = "closeBtn",
                   .closeAt{933, 1190}},
            .picture{.picture = "single/dailychallenge_content.png", .at{535, 745}},
            .button{.title = "collect.button.ok", .click = [this] { onClickBtnOK(); }, .at{515, 160}},
        });
        panel.field("game_grandchallenge", kBody.sized(84), {1300, 400}).scale(0.5).at(530, 360);
        intoAnimate();
        DailyChallenge::recordIntroduction();
        return true;
    }

private:
    void onClickBtnOK() {
        closeThen([] {
            if (CSceneStage* map = CSceneStage::getInstance()) map->switchEnterDailyStageLayer();
        });
    }
};
POPUP_MAKER(PopupLayerDescribeDailyStage)
