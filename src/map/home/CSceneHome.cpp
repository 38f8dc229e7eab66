#include "map/home/CSceneHome.h"

#include <utility>

#include "ads/AdsControler.h"
#include "app/Navigation.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/Screens.h"
#include "core/time/Days.h"
#include "core/time/ServerClock.h"
#include "core/time/StoredSecond.h"
#include "engine/particles.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SceneFlags.h"
#include "gamedata/ThisDay.h"
#include "map/home/GameEntry.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "popups/PopupLayerLicenseNew.h"
#include "popups/debug/DebugPanel.h"
#include "social/AntiAddictionManager.h"
#include "social/Binding.h"
#include "social/SorbelFacebookManager.h"
#include "social/screens/FacebookButton.h"
#include "social/screens/PopupLayerLogoutConfirm.h"
#include "storage/DataSave.h"
#include "ui/nodes/Backdrop.h"
#include "ui/notices/FullStorage.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;
using engine::Settings;

namespace {

constexpr int kHomeMusic = 0;
constexpr int kPopupZ = 100, kTopPopupZ = 999;
constexpr char kUpdatePoll[] = "updateForceUpdate";
constexpr char kInvitedAtKey[] = "RecordLoginPostTime";
constexpr int kInvitationPause = 4 * dk::one_day_second;

constexpr TextStyle kFacebookText{
    .font = Font_TTF_FZCY, .size = 80, .color = 0xFFFCD5FF, .outline{0x253C9997, 5}};
constexpr TextStyle kOnYellow{.size = 60, .color = 0xFFFDE7FF, .outline{0xA2660DFF, 5}};

bool isUpdateDue() {
    return DataForceUpdate.mode == StrDataForceUpdate::Force ||
           DataForceUpdate.mode == StrDataForceUpdate::Tips;
}

void report(GA_Type_Enum event) {
    GameAnalyticsManager::getInstance()->gaCommonEvent(event);
}

// Once in a run of the app, and not before the player has consented.
void updateLoadAds(float) {
    static bool preloaded = false;
    if (preloaded || !PopupLayerLicenseNew::accepted()) return;
    preloaded = true;
    AdsControler::getInstance()->setAudioMuted(!VoiceControl::shared()->getMusicEnable());
    AdsControler::getInstance()->loadADRewardVideo();
    AdsControler::getInstance()->loadADInterstitial();
}

} // namespace

engine::Scene* CSceneHome::createScene() {
    auto* scene = make<engine::Scene>();
    scene->add(make<CSceneHome>());
    return scene;
}

bool CSceneHome::init() {
    setName("SceneHome");
    if (!Layer::init()) return false;
    BrivaneAdjustManager::getInstance()->recordSessionStart();
    LayerOrderCtrl::hearKeysOn(this);

    CDataSave& save = *CDataSave::getInstance();
    save.loadCoonectedState();
    if (!SorbelFacebookManager::getInstance()->isLoggedIn() && isBound(SocialType_Facebook))
        save.setConnetedServer(SocialType_Facebook, false);

    LayerOrderCtrl::getInstance()->clear();
    initUI();
    addTestBuildMark(this);
    hearMessages();
    every(0.05f, "updateAni", [this](float dt) { updateAni(dt); });
    every(0.1f, "updateSocialBtns", [this](float) { updateSocialBtns(); });
    if (DataForceUpdate.mode == StrDataForceUpdate::Unknown)
        every(0.02f, kUpdatePoll, [this](float) { updateForceUpdate(); });

    if (isUpdateDue()) {
        play(this, {0, [this] { show(PopupLayerEnum_ForceUpdate, kPopupZ); }});
        listen(this, Msg_VersionAccepted, [this] { greet(); });
    } else {
        greet();
    }
    return true;
}

void CSceneHome::greet() {
    if (PopupLayerLicenseNew::accepted()) PopupLayerLicenseNew::complyWithGDPR();
    play(this,
         {0.2, [this] {
              if (Debug::AntiAddiction.isOff() || !AntiAddictionManager::getInstance()->tryRegistOrLogin())
                  tryShowLicenseLayer();
          }});
    every(0.1f, "updateLoadAds", updateLoadAds);
    updateSocialBtns();
}

void CSceneHome::onEnter() {
    ControlResourceLayer::onEnter();
    VoiceControl::shared()->playMusic(kHomeMusic);
    LayerOrderCtrl::getInstance()->push(this);
    G_HadEnterGame = true;
}

void CSceneHome::onExit() {
    VoiceControl::shared()->pauseMusic();
    LayerOrderCtrl::getInstance()->remove(this);
    ControlResourceLayer::onExit();
}

// ---- building

void CSceneHome::initUI() {
    const Ui<Node> self{this};
    const auto background = self.picture("single/gamestart_bg.png").at(VisibleRect::center());
    const Size size = background->contentSize();
    background.scale(backdropScale(background));
    background.picture("single/gamestart_bg_0.png").anchor(0.5f, 0).at(size.width / 2, size.height);
    background.picture("single/gamestart_bg_1.png").anchor(0.5f, 1).at(size.width / 2, 0);

    m_figure = self.skeleton("home_fatgirl", "home_#0.atlas").layout("spLogo");
    const bool chinese = UiUtils::CurLanguage == UiUtils::ZH_CN;
    perform(m_figure, chinese ? "cn_pull" : "pull", chinese ? "cn_breath" : "breath");

    self.button("common_btn_green_6.png", [this] { onClickBtnStart(); })
        .title("enter_game", kButtonText.in(Font_TTF_FZCY).sized(80), {357, 166})
        .named("start_game_btn")
        .layout("btnStart");
    makeFacebookButton();
    constexpr TextStyle kTips{.size = 42, .color = 0xFEFFFFFF, .shadow{0x6925059A, -10}};
    m_awardTips = self.field("game_loginusingfacebook", kTips, {1000, 150}, 28)
                      .layout("m_facebookAwardTips")
                      .shown(false);
    applyLayout(this, "home");

    for (const Ui<Node>& title : {m_connectTitle, m_disconnectTitle})
        title.fit(0.6f * m_facebookButton->contentSize().width);
    m_freeLabel.fit(0.7f * m_facebookBadge->contentSize().width);
    makeOtherSocialButtons();
    self.particles("home_par02.plist").at(m_figure->position());
}

void CSceneHome::makeFacebookButton() {
    const auto button = Ui<Node>{this}.button("common_btn_blue_3.png", [this] { onClickBtnFacebook(); });
    m_facebookButton = button.named("btn_facebook").layout("btnFacebook").shown(false);
    const bool chinese = UiUtils::CurLanguage == UiUtils::ZH_CN || UiUtils::CurLanguage == UiUtils::TW;
    m_connectTitle = button.label("connect_btn", kFacebookText.sized(chinese ? 80 : 60))
                         .named("labTitle1")
                         .layout("labTitle");
    m_disconnectTitle =
        button.label("disconnect_op", kFacebookText).named("labTitle2").layout("labTitle").shown(false);
    m_facebookBadge = addLoginAward(button).layout("awardOnButton").shown(false);
    m_freeLabel = m_facebookBadge.label("game_icon_freegold", {.size = 45, .outline{0x7F0D0166, 1}})
                      .layout("labFree")
                      .shown(false);
}

// All four share one place, and at most one of them shows.
void CSceneHome::makeOtherSocialButtons() {
    const auto add = [this](Name name, Name picture, Call click) {
        const auto button = Ui<Node>{this}.button(picture, std::move(click)).named(name);
        return button.at(m_facebookButton->position()).scale(m_facebookButton->scale()).shown(false);
    };
    m_appleButton = add("btn_apple", "common_btn_apple_1.png", [this] { confirmLogout(SocialType_Apple); });
    m_appleButton.title("disconnect_op", kButtonText.outlined(0x686867FF, 5), {420, 160});
    titleOf(m_appleButton).fit(355); // clear of the apple

    m_wechatButton =
        add("btn_wechat", "common_btn_yellow_4.png", [this] { confirmLogout(SocialType_Wechat); });
    m_wechatButton.title("disconnect_op", kOnYellow, {450, 150})
        .picture("common_icon_wechat.png")
        .at(180, 150);
    titleOf(m_wechatButton).fit(305);

    m_socialButton =
        add("btn_social", "common_btn_yellow_4.png", [this] { show(PopupLayerEnum_SocialLogin, kPopupZ); });
    m_socialBadge =
        addLoginAward(m_socialButton.title("connect_btn", kOnYellow, {374, 148})).at(680, 230).scale(1);
}

void CSceneHome::hearMessages() {
    listen(this, Msg_AcceptLicenseNew, [this] {
        if (PopupLayerLicenseNew::accepted())
            play(this, {0.5, [] { AntiAddictionManager::getInstance()->tryRegistOrLogin(); }});
    });
    listen(this, Msg_Home_Waiting, [] { UiUtils::showWaitingLayer(false); });
    for (const char* message : {Msg_LoginFacebookSuccess, Msg_LoginAppleSuccess})
        listen(this, message, [] { report(GA_ComFBLoginHome); });
    listen(this, Msg_AntiAddiction_RegistLayerClose, [this] { tryShowLicenseLayer(); });
    for (const char* message : {Msg_AntiAddiction_Login, Msg_AntiAddiction_Over})
        listen(this, message, [] { UiUtils::hideWaitingLayer(); });
}

void CSceneHome::show(PopupLayerEnum popup, int zOrder) {
    PopupLayerManager::getInstance()->show(popup, this, zOrder);
}

// ---- what goes on by itself

void CSceneHome::updateAni(float dt) {
    const engine::Bone* wand = m_figure->bone("bz");
    if (!wand) return;
    const Vec2 place = m_figure->toWorld({wand->x, wand->y});
    if (Node* emitter = child("emitter"))
        emitter->run(moveTo(dt, place));
    else
        Ui<Node>{this}.particles("home_par01.plist").named("emitter").at(place);
}

void CSceneHome::updateSocialBtns() {
    if (currentIapChannel() == IapChannel::TaVik) return;
    const bool facebook = isBound(SocialType_Facebook);
    const bool apple = !facebook && isBound(SocialType_Apple);
    m_connectTitle.shown(!facebook);
    m_disconnectTitle.shown(facebook);

    const bool offersAward = !facebook && wasNeverBound();
    for (const Ui<Node>& sign : {m_facebookBadge, m_socialBadge, m_awardTips})
        sign.shown(offersAward);

    m_facebookButton.shown(facebook);
    m_appleButton.shown(apple);
    m_wechatButton.shown(!facebook && !apple && isBound(SocialType_Wechat));
    m_socialButton.shown(!isBoundToAny());
}

void CSceneHome::updateForceUpdate() {
    if (thisDay.hasLeftHome || !isUpdateDue()) return;
    stopTimer(kUpdatePoll);
    show(PopupLayerEnum_ForceUpdate, kPopupZ);
}

void CSceneHome::tryShowLicenseLayer() {
    if (!PopupLayerLicenseNew::accepted()) return show(PopupLayerEnum_LicenseNew, kPopupZ);
    if (isBoundToAny()) return;
    const int64_t now = dk::trueSecond(), invitedAt = dk::storedSecond(kInvitedAtKey);
    if (invitedAt != 0 && now - invitedAt < kInvitationPause) return;
    Settings::setDouble(kInvitedAtKey, double(now));
    show(PopupLayerEnum_SocialLogin, kTopPopupZ);
}

// ---- what the player does

void CSceneHome::onClickBtnStart() {
    if (isNewPlayer() && !hasRoomToSave(this)) return;
    thisDay.hasLeftHome = true;
    logInDevice();
    if (isNewPlayer()) return goToFirstLevel();
    shownMap = {};
    changeScene(GoToMapScene());
    report(GA_Start);
}

void CSceneHome::onClickBtnFacebook() {
    if (!SorbelFacebookManager::isOffered()) return;
    if (isBound(SocialType_Facebook)) return confirmLogout(SocialType_Facebook);
    thisDay.hasLeftHome = true;
    SocialProvider::of(SocialType_Facebook)->requestLogin();
    report(GA_FBLoginHome);
}

void CSceneHome::confirmLogout(SocialType type) {
    PopupLayerLogoutConfirm* question = PopupLayerLogoutConfirm::create();
    question->setAcceptCallBack([type] {
        ServerDataManager::getInstance()->logout(type);
        screens().showSocialLoginLayer(SocialLoginState_Disconnected);
    });
    add(question, kTopPopupZ);
}

void CSceneHome::handleBackPress() {
    if (!PopupLayerLicenseNew::accepted() && currentIapChannel() == IapChannel::Amazon) return;
    PopupLayerManager::getInstance()->show(PopupLayerEnum_ExitGame, parent(), z());
}
