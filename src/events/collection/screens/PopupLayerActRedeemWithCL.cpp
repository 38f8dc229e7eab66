#include "core/Constants.h"
#include "engine/particles.h"
#include "events/EventTime.h"
#include "events/collection/screens/CollectionPopup.h"
#include "gamedata/AppRecords.h"
#include "net/ServerDataManager.h"
#include "popups/awards/PopupLayerReward.h"
#include "ui/notices/GoldConsumeLayer.h"
#include "ui/widgets/Bar.h"

using namespace ui;

namespace {

constexpr char kHatchedKey[] = "CallRabbit"; // once for the app, not for each period
constexpr TextStyle kSpeech = collection_style::kText.sized(40);
constexpr TextStyle kOnBar = collection_style::kProgress.outlined(0x7A2D24FF, 3); // the fill is pale

StrDataCollected& record = DataRedeemWithCL;

enum Stage { Egg, Collecting, Claimable, Received };

struct StageLook {
    const char *speech, *buttonName, *buttonTitle;
};
constexpr StageLook kLooks[] = {
    {"happyeaster_whatsthis", "continue", "common_res_continue"},
    {"happyeaster_hiiambrivaneeasterbunny", "letsgo", "happyeaster_letsgo"},
    {"happyeaster_hisorbelbrivaner", "claim", "claim_currency"},
    {"happyeaster_im_woohoo", "ok", "currency_ok"},
};

Stage currentStage() {
    if (!engine::Settings::getBool(kHatchedKey)) return Egg;
    if (record.receive_enable == 0) return Received;
    return record.count < record.collect_target ? Collecting : Claimable;
}

} // namespace

// The redeem phase of the collected-line contest: an egg hatches into a rabbit, who trades a gift for lines.
class PopupLayerActRedeemWithCL : public CollectionPopup {
public:
    bool init() override;
    void onExit() override;

private:
    void addContent();
    void updateContent();
    void touchRabbit(Vec2 point);
    void openEgg();
    void onClickBtnClaim();
    void claimAnswered();

    Ui<Skeleton> m_rabbit;
    Ui<Sprite> m_bar, m_gift;
    Ui<engine::ProgressSprite> m_fill;
    Ui<Label> m_progress, m_speech;
    Ui<WbxButton> m_button;
    Stage m_stage = Egg;
    bool m_hopping = false, m_claiming = false;
};
POPUP_MAKER(PopupLayerActRedeemWithCL)

bool PopupLayerActRedeemWithCL::init() {
    makeFrame({.name = "PopupLayerActRedeemWithCL",
               .sheet = "activity_happyeaster_#0",
               .panel = "single/ice_cream_bg.png",
               .panelName = "bgpanel",
               .title = "happyeaster_easter"});
    makeCloseButton().named("btnClose").layout("closeButton");
    addCountdown(record.countdown);
    addContent();
    m_button = addGreenButton("happyeaster_letsgo", [this] { onClickBtnClaim(); }).layout("claimButton");
    applyLayout("PopupLayerActRedeemWithCL");
    updateContent();
    listen(this, Msg_GetActRedeemCLResult, [this] { claimAnswered(); });
    closeWhenOver(record.countdown);
    intoAnimate();
    return true;
}

// The time may run out under the cover of a claim.
void PopupLayerActRedeemWithCL::onExit() {
    if (m_claiming) GoldConsumeLayer::showConsumeLayer(ConsumeState_Done);
    CollectionPopup::onExit();
}

void PopupLayerActRedeemWithCL::addContent() {
    const auto content =
        m_panel.slice("common_res_bg_1.png", {70, 75, 60, 52}, {906, 1070}).layout("rankPanel");
    content.picture("happyeaster_meadow.png").centred();
    m_rabbit = content.skeleton("spine_tuzi").layout("spineRabbit");
    m_bar = content.picture("happyeaster_bar_time_0.png").layout("processBarBg");
    m_fill = addBar(m_bar, "happyeaster_bar_time_1.png").layout("m_ProgressTimer");
    m_progress = m_bar.label(plain(""), kOnBar).layout("labelProgress");
    m_bar.picture("happyeaster_img_collect.png").layout("iconSprite");
    m_gift = m_bar.picture("happyeaster_img_gift.png").layout("boxSprite");
    m_speech = content.field(kLooks[Egg].speech, kSpeech, {800, 200}, 20).layout("labContent");
    engine::listenForTouches(content, false, [this, content](Touch* touch, Event*) {
        touchRabbit(content->toLocal(touch->point()));
        return false;
    });
}

void PopupLayerActRedeemWithCL::updateContent() {
    m_stage = currentStage();
    m_hopping = false;
    perform(m_rabbit.named(m_stage == Egg ? "egg" : "rabbit"), "",
            m_stage == Egg ? "animation1" : "animation3");

    const StageLook& look = kLooks[m_stage];
    const bool farewell = m_stage == Received && secondsLeft(record.countdown) <= dk::one_day_second;
    UiUtils::updateLabel(m_speech, farewell ? "happyeaster_img_theeastercontestisover" : look.speech,
                         kSpeech);
    UiUtils::updateLabel(titleOf(m_button.named(look.buttonName)), look.buttonTitle, kButtonText);
    titleOf(m_button).fit(0.8f * m_button->contentSize().width);

    const int target = record.collect_target;
    const int count = record.receive_enable == 0 ? 0 : std::min(record.count, target);
    m_bar.shown(m_stage != Egg);
    m_fill->setPercent(m_stage == Claimable ? 100 : float(count * 100.0 / std::max(target, 1)));
    m_progress->setString(filled("%d/%d", count, target));
    setPicture(m_gift, m_stage == Received ? "happyeaster_img_gift_open.png" : "happyeaster_img_gift.png");
}

void PopupLayerActRedeemWithCL::touchRabbit(Vec2 point) {
    constexpr Size kArea{800, 750};
    if (m_hopping || !Rect(m_rabbit->position() - UiUtils::sizeToVec2(kArea) / 2, kArea).contains(point))
        return;
    if (m_stage == Egg) return openEgg();
    m_hopping = true;
    perform(m_rabbit, "animation4", "animation3", {{"", [this] { m_hopping = false; }}});
}

void PopupLayerActRedeemWithCL::openEgg() {
    const auto crack = [this] {
        for (const char* file : {"effect_particle_tuzi_caidai.plist", "effect_particle_tuzi_danke.plist"})
            Ui{m_rabbit->parent()}.burst(file).scale(2).at(m_rabbit->position() + Vec2{40, 80});
    };
    const auto hatched = [this] {
        if (!closing()) removeSwallowTouchLayer();
        engine::Settings::setBool(kHatchedKey, true);
        updateContent();
    };
    addSwallowTouchLayer();
    perform(m_rabbit, "animation2", "animation3", {{"lizi", crack}, {"", hatched}});
}

void PopupLayerActRedeemWithCL::onClickBtnClaim() {
    if (m_stage == Egg) return openEgg();
    if (m_stage != Claimable) return layerClose();
    m_claiming = ServerDataManager::getInstance()->requestNetData(RequestNet_GetRedeemCLAward, nullptr) ==
                 ServerDataManager::Sent;
    GoldConsumeLayer::showConsumeLayer(m_claiming ? ConsumeState_Waiting : ConsumeState_ConnectionFailed);
}

void PopupLayerActRedeemWithCL::claimAnswered() {
    m_claiming = false;
    if (record.rankAwardRequest != StrDataCollected::Answered)
        return GoldConsumeLayer::showConsumeLayer(ConsumeState_ConnectionFailed);
    GoldConsumeLayer::showConsumeLayer(ConsumeState_Done);
    const std::string award = std::exchange(record.rankAwardGoods, "");
    record.rankAwardRequest = StrDataCollected::Failed; // shown: the next reply has to set it anew
    parent()->add(PopupLayerReward::create(translated("common.congratulation.1"), award), z());
    updateContent();
}
