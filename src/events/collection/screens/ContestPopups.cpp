// The small popups of the collected-line contest: its rules, the award for taking part, and that for a rank.

#include "core/PopupLayerEnum.h"
#include "events/Announcements.h"
#include "events/collection/screens/CollectionPopup.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "popups/awards/AwardStage.h"
#include "social/SorbelFacebookManager.h"
#include "ui/awards/AwardRows.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;
using namespace collection_style;

namespace {

PopupFrame contestFrame(Name name, Name sheet) {
    return {.name = name, .sheet = sheet, .panel = "single/confirmbuy_bg.png", .title = "christmas_currency"};
}

using Result = StrDataContestResults::Result;

Result takeResult() {
    std::vector<Result>& unshown = DataContestResults.unshown;
    if (unshown.empty()) return {};
    const Result first = unshown.front();
    unshown.erase(unshown.begin());
    return first;
}

std::string verdictKey(const Result& result) {
    constexpr int kAnyOtherRank = 4;
    if (result.award.empty()) return "christmas_thecontest";
    const int rank = result.rank;
    return filled("christmas_text_congrats_%d", rank >= 1 && rank < kAnyOtherRank ? rank : kAnyOtherRank);
}

} // namespace

// What to collect, and how far it is to the award for taking part.
class PopupLayerActCLDescribe : public CollectionPopup {
public:
    bool init() override {
        const auto panel = makeFrame(contestFrame("PopupLayerCLDescribe", "activity_cl_describe_#0"));
        addCountdown(DataCollectedLine.countdown);
        const auto counter = panel.picture("activity_cl_describe_collect.png").layout("collectedPanel");
        counter.label(plain("%d/%d", DataCollectedLine.count, LineContest::kAttendanceTarget), kNumber)
            .layout("label_Collected");
        panel.picture("christmas_img_collect_pic.png").layout("des_1");
        panel.field("christmas_collectsorbels", kText, {819, 240}, 20).layout("des_2");
        makeCloseButton().layout("closeBtn");
        applyLayout("PopupLayerActCLDescribe");
        intoAnimate();
        closeWhenOver(DataCollectedLine.countdown);
        return true;
    }
};
POPUP_MAKER(PopupLayerActCLDescribe)

// Opening it enters the player in the contest, with an award; closing it leads to the ranking.
class PopupLayerActCLAttendingAward : public CollectionPopup {
public:
    bool init() override {
        ActivityManager::getInstance()->claimCollectedLineAttendingAward();
        const auto panel =
            makeFrame(contestFrame("PopupLayerActCLAttendingAward", "activity_cl_attendingaward_#0"));
        panel.picture("attendingaward_box.png").layout("des_1");
        panel.field("attendingaward_wow", kText, {838, 150}, 28).layout("des_2");
        makeCloseButton().layout("closeBtn");
        addGreenButton("claim_currency", [this] { layerClose(); }).layout("claimBtn");
        m_shareBox = shareCheckBox(panel).layout("shareCheckBox").shown(mayOfferSharing());
        applyLayout("PopupLayerActCLAttendingAward");
        intoAnimate();
        return true;
    }

    void layerClose() override {
        closeThen([this] {
            if (m_shareBox->checked())
                SorbelFacebookManager::getInstance()->showShareDialog(ShareDialog_CollectedLine);
            if (ActivityManager::getInstance()->checkCollectedLineEnable())
                PopupLayerManager::getInstance()->push(PopupLayerEnum_ActCLRank, parent(), z());
        });
    }

private:
    Ui<engine::CheckBox> m_shareBox;
};
POPUP_MAKER(PopupLayerActCLAttendingAward)

// The final rank and its award, which the server's reply has granted.
class PopupLayerActCLRankAward : public CollectionPopup {
public:
    bool init() override {
        const Result result = takeResult();
        const std::string& award = result.award;
        const auto panel = makeFrame(contestFrame("PopupLayerActCLRankAward", "activity_cl_rankaward_#0"));
        panel.picture(award.empty() ? "act_cl_rankaward_image.png" : "act_cl_rankaward_box.png")
            .layout("des_1");
        panel.field(verdictKey(result), kText, {750, 150}, 30).layout("des_2");
        panel.add(UIAwardHorizontal::create(award)).layout("awardContent");
        makeCloseButton().layout("closeBtn");
        addGreenButton("claim_currency", [this] { layerClose(); }).layout("claimBtn").shown(!award.empty());
        applyLayout("PopupLayerActCLRankAward");
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerActCLRankAward)
