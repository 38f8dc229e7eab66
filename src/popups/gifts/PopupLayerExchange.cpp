#include "core/Constants.h"
#include "core/text/Text.h"
#include "engine/widgets/edit_box.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "platform/SystemFeature.h"
#include "popups/awards/PopupLayerReward.h"
#include "social/SocialSettings.h"
#include "storage/DataSave.h"
#include "ui/nodes/UIWaitingLayer.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;
using engine::EditBox;

namespace {

constexpr char kWaitName[] = "waitingLayer";

// The partner may never answer, so the back key stays the popup's.
class CodeWait final : public UIWaitingLayer {
public:
    void handleBackPress() override { static_cast<PopupLayerBase*>(parent())->handleBackPress(); }
};

bool isPartnerChannel() {
    return currentIapChannel() == IapChannel::TaVik;
}

void tip(Name textKey, const std::string& detail = {}) {
    AutoRemoveTipsLayer::show(translated(textKey) + detail);
}

void onClickBtnCopy() {
    PlatformInterface::Pasteboard(PartnerAccount);
    tip("exchange.copysuccess");
}

} // namespace

// Takes a gift code. The partner store checks it first, then the game server, whose reply grants the gift.
class PopupLayerExchange : public PopupLayerBase {
public:
    bool init() override;

private:
    void initUI();
    void onClickBtnExchange();
    void showResult();

    Ui<EditBox> m_editBox;
};
POPUP_MAKER(PopupLayerExchange)

bool PopupLayerExchange::init() {
    initUI();
    intoAnimate();
    listen(this, Msg_ExchangeCodeResult, [this] { showResult(); });
    return true;
}

void PopupLayerExchange::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerExchange",
                                  .sheet = "popup_exchange_#0",
                                  .panel = "single/confirmbuy_bg.png",
                                  .panelName = "bgpanel"});
    const auto title = panel.picture("game_exchange_img_title.png").layout("titleSprite");
    makeCloseButton().named("btnClose").layout("closeButton");
    panel.slice("common_res_bg_4.png", {50, 50, 76, 67}, {920, 280}).layout("contentPanel");
    const auto input =
        panel.slice("common_res_bg_6.png", {30, 35, 78, 69}, {520, 130}).layout("inputCodePanel");
    m_editBox = input.add(
        make<EditBox>(Size{504, 80}, EditBox::Pictures::fromFrames("game_exchange_enter_empty.png")));
    m_editBox.named("editBoxInput").centred()->setMode(EditBox::Mode::Email);
    m_editBox->setMaxLength(100);
    m_editBox->setFont(Font_SYS_ArialBoldMT, 58);
    m_editBox->setTextColor(UiUtils::int32ToColor4B(kBody.color));
    panel.button("game_exchange_btn_exchange.png", [this] { onClickBtnExchange(); }).layout("btn_Exchange");
    panel.picture("game_exchange_img_tavik.png").layout("contentSprite");
    panel.picture(isPartnerChannel() ? "game_exchange_img_tavik_1.png" : "game_exchange_img_tavik_0.png")
        .layout("content_2");
    panel.button("game_exchange_btn_copy.png", onClickBtnCopy).layout("btn_Copy").shown(!isPartnerChannel());
    applyLayout("PopupLayerExchange");
    title.fit(UiUtils::TitleLongLimit);
}

void PopupLayerExchange::onClickBtnExchange() {
    const std::string code = dk::replace_all_distinct(m_editBox->string(), " ", "");
    if (code.empty()) return tip("exchange.error.1");
    if (!isPartnerChannel()) return;
    if (!CDataSave::getInstance()->getExchangeCodeExist(code))
        FunctionForJava::ExchangeCode_TaVik(code);
    else if (ServerDataManager::getInstance()->requestNetData(RequestNet_ExchangeCode, {{"code", code}}) ==
             ServerDataManager::NotSent)
        return tip("exchange.error.3");
    add(make<CodeWait>(), 9999, kWaitName);
}

void PopupLayerExchange::showResult() {
    if (Node* wait = child(kWaitName)) wait->leaveParent();
    switch (DataExchangeCode.state) {
    case StrDataExchangeCode::Redeemed:
        parent()->add(PopupLayerReward::create(translated("exchange.success"), DataExchangeCode.reward), z());
        return DataExchangeCode.reset();
    case StrDataExchangeCode::RefusedByPartner:
        return tip("exchange.error.2", DataExchangeCode.message);
    case StrDataExchangeCode::Failed:
        return tip("exchange.error.3");
    case StrDataExchangeCode::RefusedByServer:
        return tip("exchange.error.4");
    }
}
