#include "ads/screens/PopupLayerActFinishTips.h"

using namespace ui;

bool PopupLayerActFinishTips::init() {
    const auto panel = makeNotice({
        .frame{.name = "PopupLayerActFinishTips",
               .panel = "single/shop_point_box.png",
               .closeName = "closeBtn",
               .closeAt{880, 990}},
        .button{.title = "att_continue", .at{474, 170}},
    });
    makeTitle("title_failed").at(474, 1112).fit(680);
    panel.picture("single/exception_icon_sad.png").scale(0.9).at(474, 720);
    panel.picture("common_res_fork_sign.png").scale(0.8).at(160, 420);
    m_tips = panel.field("moment_error_closed", kBody.sized(52), {660, 200}, 0, Align::Start).at(550, 420);
    intoAnimate();
    return true;
}

void PopupLayerActFinishTips::showWithTips(const std::string& text) {
    m_tips->setString(text);
    stopAll();
    intoAnimate();
}
