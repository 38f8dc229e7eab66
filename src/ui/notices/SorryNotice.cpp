/*
 * Builds a notice with a sad face and lets its words be replaced later. makeSorry has to run
 * before showWithTips, which writes to the label made there.
 */
#include "ui/notices/SorryNotice.h"

using namespace ui;

void SorryNotice::makeSorry(Name name, const Text& tips, int tipsSize) {
    const auto panel = makeNotice({
        .frame{.name = name, .panel = "single/shop_point_box.png"},
        .button{.title = "att_continue", .titleAt{242, 92}, .at{474, 170}},
    });
    makeTitle("title_failed", kTitle.sized(88)).at(474, 1112).fit(680);
    makeCloseButton().at(880, 990);
    panel.picture("single/exception_icon_sad.png").scale(0.9).at(474, 760);
    panel.picture("common_res_fork_sign.png").scale(0.8).at(140, 430);
    m_tips = panel.field(tips, kBody.sized(tipsSize), {660, 200}, 33, Align::Start).at(540, 430);
}

void SorryNotice::showWithTips(const std::string& text) {
    m_tips->setString(text);
    stopAll();
    // Even in the middle of a way in the panel ends at its proper place, which intoAnimate
    // remembers.
    intoAnimate();
}
