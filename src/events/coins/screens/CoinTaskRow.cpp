#include "events/coins/screens/CoinTaskRow.h"

#include "ads/AdsControler.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "storage/AwardKinds.h"
#include "ui/awards/AwardRows.h"
#include "ui/widgets/Bar.h"

using namespace ui;

namespace {

constexpr TextStyle kTaskText{.font = Font_TTF_FZCY, .color = 0xFFF3D1FF};
constexpr TextStyle kButton = kButtonText.sized(40).outlined(0x00000097, 3);
constexpr float kVideoTitleShare = 0.6f;

struct ButtonLook {
    const char *picture, *title;
};
constexpr ButtonLook kShop{"common_btn_yellow_2.png", "moment_Purchase"};
constexpr ButtonLook kPlay{"common_btn_green_14.png", "moment_eran_button_pg"};
constexpr ButtonLook kVideo{"common_btn_wathet_3.png", "currency_free"};
constexpr ButtonLook kClaim{"common_btn_green_14.png", "claim_currency"};
constexpr ButtonLook kClaimed{"common_btn_gray_4.png", "VIP_claimed"};

std::string titleText(const SorbelCoinTaskInfo& task) {
    const Awards awards = awardsOf(task.award);
    const int coins = awards.empty() ? 0 : wholeAmount(awards[0].count);
    switch (task.id) {
    case kCoinRowRecharge:
        return translated("moment_eran_Recharge");
    case SorbelCoinTask_UseProp:
        return translated("moment_eran_boosters", task.target, coins);
    case SorbelCoinTask_ContinueAfterAd:
        return translated("moment_eran_Revive", task.target, coins);
    case SorbelCoinTask_WatchAd:
        return translated("moment_eran_video", task.target, coins);
    case SorbelCoinTask_NewLevel:
        return task.complete > 0 ? translated("moment_eran_cc", task.complete)
                                 : translated("moment_eran_level");
    }
    return "";
}

ButtonLook buttonLook(const SorbelCoinTaskInfo& task) {
    if (task.target > 0 && task.hadClaim) return kClaimed;
    if (task.target > 0 && task.isClaimable()) return kClaim;
    if (task.id == kCoinRowRecharge) return kShop;
    if (task.id == SorbelCoinTask_WatchAd) return kVideo;
    return task.id == SorbelCoinTask_NewLevel && task.complete > 0 ? kClaim : kPlay;
}

void addProgress(Ui<Node> row, const SorbelCoinTaskInfo& task) {
    const auto groove = row.slice("common_progress_bg.png", {45, 30, 6, 1}, {660, 61});
    groove.anchor(0, 0.5f).at(30, 42).scale(0.65f);
    const auto bar = addBar(groove, "common_progress.png").anchor(0, 0.5f).at(4, 35);
    bar->setPercent(float(int64_t{task.complete} * 100 / task.target));
    groove.label(plain("%d/%d", task.complete, task.target), {.size = 56, .outline{0x00000097, 4}})
        .atShare(0.5f, 0.55f);
}

// The button is grey until a video is ready; from then on it stays as it is.
void followVideo(Ui<WbxButton> button) {
    constexpr char kTimer[] = "video";
    const bool ready = AdsControler::getInstance()->checkEnableShowAd(AdsControler::CoinTask);
    UiUtils::updateLabel(titleOf(button), ready ? kVideo.title : "free_processing",
                         ready ? kButton : kButton.sized(25).outlined(0x00000097, 2));
    titleOf(button).fit(kVideoTitleShare * button->contentSize().width);
    for (const auto& part : button->children()) // the small title must stay readable
        if (part.get() != titleOf(button).get())
            part->setColor(ready ? Color3B{255, 255, 255} : engine::kGrey);
    button->m_bEnable = ready;
    if (ready)
        button->stopTimer(kTimer);
    else
        button->every(1, kTimer, [button](float) { followVideo(button); });
}

} // namespace

void fillCoinTaskRow(Ui<Node> row, const SorbelCoinTaskInfo& task, Call click) {
    const bool counts = task.target > 0;
    row.field(plain(titleText(task)), kTaskText, {450, 200}, 20, Align::Start)
        .anchor(0, 0.5f)
        .at(30, counts ? 120 : 98);
    if (counts) addProgress(row, task);

    const ButtonLook look = buttonLook(task);
    const auto button = row.button(look.picture, std::move(click)).title(look.title, kButton, {138, 54});
    button.named(filled("taskBtn_%d", task.id)).inList().at(650, row->contentSize().height / 2);
    button->m_bEnable = !task.hadClaim;
    if (task.id != SorbelCoinTask_WatchAd) return;
    titleOf(button).fit(kVideoTitleShare * button->contentSize().width);
    if (task.hadClaim || task.isClaimable()) return;
    button.picture("moment_ad_normal.png").at(55, 55);
    titleOf(button).at(170, 54);
    followVideo(button);
}
