/*
 * Builds the settings panel, whose two pages share one place with one of them visible at a time.
 * init makes the frame, the tabs and the pages; afterwards taps and messages drive the update
 * methods, which look at the saved data and VoiceControl again instead of keeping copies. When the
 * language changes, the pages and tabs are thrown away and built anew by the same methods, so
 * these must work a second time on a panel that already stands.
 */
#include "app/Navigation.h"
#include "base/files.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "engine/clip.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/DataGame.h"
#include "gamedata/DataVersion.h"
#include "platform/AIHelp.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/debug/DebugPanel.h"
#include "popups/settings/HelpCards.h"
#include "social/Binding.h"
#include "social/SorbelFacebookManager.h"
#include "storage/PlayerInfo.h"
#include "ui/Sounds.h"
#include "ui/nodes/RefreshLanguageUI.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/VoiceControl.h"
#include "ui/widgets/SpriteEx.h"

using namespace ui;
using engine::Settings;

namespace {

constexpr Size kPage{1079, 1777};
constexpr float kLeft = 305, kMiddle = 530, kRight = 745, kWidestTab = 430;
constexpr TextStyle kText{.font = Font_TTF_FZCY, .size = 62, .color = 0xFFF5E9FF, .outline{0x852100FF, 4}};

// Describes a switch by pointers to VoiceControl's getter and setter, so one loop each can build,
// show and toggle them. The switch holds no state; isOn asks VoiceControl every time.
struct Switch {
    const char *name, *icon;
    Vec2 place;
    bool (VoiceControl::*get)() const;
    void (VoiceControl::*set)(bool);

    bool isOn() const { return (VoiceControl::shared()->*get)(); }
};
// The names of the two icons are crossed.
constexpr Switch kSwitches[] = {
    {"soundSwitch",
     "popup_option_tag_music.png",
     {300, 1220},
     &VoiceControl::getEffectEnable,
     &VoiceControl::setEffectEnable},
    {"musicSwitch",
     "popup_option_tag_sound.png",
     {760, 1220},
     &VoiceControl::getMusicEnable,
     &VoiceControl::setMusicEnable},
};

const std::string& playerId() {
    return CDataSave::getInstance()->getPlayerInfo().playerid;
}

// Ten digits, of which at least the first is a zero.
std::string paddedId() {
    // An id of 4 digits gets 6 zeros; one of 10 digits still gets one and becomes 11 long. The
    // size is cast to int because 10 minus a larger unsigned size would wrap around to a huge
    // number.
    return std::string(size_t(std::max(10 - int(playerId().size()), 1)), '0') + playerId();
}

void copyId() {
    // Copies the same padded form that the id line shows, without the text in front of it.
    PlatformInterface::Pasteboard(paddedId());
    AutoRemoveTipsLayer::show(translated("UserID"));
}

void onClickBtnShare() {
    SorbelFacebookManager* facebook = SorbelFacebookManager::getInstance();
    // An unbound player is sent to the login first, and hearMessages opens the dialog once that
    // has succeeded. The analytics event is sent in each case, even if no dialog can be offered.
    if (!isBoundToAny())
        facebook->requestLogin(); // the dialog follows its success
    else if (SorbelFacebookManager::isOffered())
        facebook->showShareDialog(ShareDialog_Energy);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_BtnSettingShare);
}

} // namespace

// The settings on the map, with a page of help cards behind a second tab.
class PopupLayerSettingStage : public PopupLayerBase, private RefreshLanguageUI {
public:
    bool init() override;

private:
    void addTabs();
    void initLayerSetting();
    void initLayerHowto();
    void addSwitch(const Switch& option);
    void addProfileButton();
    Ui<WbxButton> addButton(Name name, Name picture, Name icon, const Text& title, Call click);
    void addLeavingButtons();
    void addIdLine();
    void hearMessages();

    void showPage(bool help);
    void toggleSwitchAt(Vec2 point);
    void updateMusicSound();
    void updateHead();
    void refreshLanguage();
    void onClickBtnEdit();
    void onClickDeleteAccount();

    Ui<Sprite> m_tabMarker, m_headFrame;
    Ui<WbxButton> m_btnSetting, m_btnHowto, m_idButton;
    Ui<Node> m_settingPage, m_helpPage, m_headClip, m_tipMark, m_underline;
    Ui<Label> m_idLabel;
};
POPUP_MAKER(PopupLayerSettingStage)

bool PopupLayerSettingStage::init() {
    const auto panel = makeFrame({.name = "PopupLayerSettingStage",
                                  .sheet = "popup_option_#0",
                                  .panel = "single/ice_cream_bg.png",
                                  .panelName = "bgpanel",
                                  .panelScale = 0.9f});
    m_tabMarker = panel.picture("single/ice_cream_bg_box.png").at(527, 1218);
    m_title = panel.add(createRefreshLabelWithInfo("title.stage.setting", kTitle.in(Font_TTF_FZCY)));
    m_title.fit(UiUtils::TitleLongLimit).at(530, 1645);
    makeCloseButton().named("m_btnClose").at(985, 1623).z(10);
    addTabs();
    initLayerSetting();
    initLayerHowto();
    m_helpPage.label(plain("Ver:%d", G_CurrentDataVersion), kBody.in(Font_SYS_ArialBoldMT).sized(20))
        .atShare(0.5f, 0.05f)
        .opacity(150);
    addDebugButton(this);

    // The switches are plain pictures, not buttons, so their taps are found here. The page must be
    // visible, or the help page would toggle them too. The point is converted because the
    // switches' boxes are in the page's coordinates.
    m_touchListener->began = [this](Touch* touch, Event*) {
        if (m_settingPage->visibleInTree()) toggleSwitchAt(m_settingPage->toLocal(touch->point()));
        return true;
    };
    hearMessages();
    intoAnimate();
    return true;
}

// ---- building

void PopupLayerSettingStage::addTabs() {
    const auto addTab = [&](Name name, const Text& title, float x, bool help) {
        const auto tab = m_panel.button("common_btn_opaque_1.png", [this, help] { showPage(help); });
        // The picture is made 2.5 times as high to give the finger more room.
        tab.sized({kWidestTab, 2.5f * tab->contentSize().height}).title(title, kText);
        // The z of 1 keeps the tabs above both pages, whichever of them is built first; scrolled
        // help cards pass beneath them.
        return tab.named(name).at(x, 1430).z(1);
    };
    m_btnSetting = addTab("m_btnSetting", "popup_option_setting", 295, false);
    m_btnHowto = addTab("m_btnHowto", "popup_option_community", 782, true);
}

void PopupLayerSettingStage::initLayerHowto() {
    // Starts hidden, as the popup opens on the settings page.
    m_helpPage = m_panel.group(kPage).shown(false);
    addHelpList(m_helpPage, readHelpCards(engine::Files::readText("settinghelp.yaml")));
}

// Also called by refreshLanguage. The two updates come last because they fill nodes made by the
// steps before: the head, the id line and both sides of each switch.
void PopupLayerSettingStage::initLayerSetting() {
    m_settingPage = m_panel.group(kPage);
    for (const Switch& option : kSwitches)
        addSwitch(option);
    addProfileButton();

    constexpr char kNarrow[] = "common_btn_yellow_23.png";
    // With sharing, two narrow buttons divide the row. Without it the language button takes the
    // wide picture and the middle.
    const bool sharing = currentIapChannel() != IapChannel::TaVik && !isBoundElsewhere();
    addButton("btnLanguage", sharing ? kNarrow : "common_btn_yellow_1.png", "language", "language_button",
              [this] { openChild(PopupLayerEnum_Language); })
        .at(sharing ? kLeft : kMiddle, 730);
    if (sharing)
        addButton("btnShare", kNarrow, "share", "popup_award_share", onClickBtnShare).at(kRight, 730);
    addButton("btnHelp", kNarrow, "help", "popup_option_help", AIHelp::showHelp).at(kLeft, 515);
    addButton("btnFeedback", kNarrow, "feedback", "feedback_popup", AIHelp::showFeedback).at(kRight, 515);
    addLeavingButtons();
    addIdLine();
    updateHead();
    updateMusicSound();
}

void PopupLayerSettingStage::addSwitch(const Switch& option) {
    const auto sprite = m_settingPage.picture("common_switch_on_btn.png").named(option.name).at(option.place);
    // Both sides are built once and updateMusicSound shows one of them. Icon and text change
    // places: the icon is at 245 when on and at 75 when off.
    const auto addSide = [&](Name name, const Text& text, float iconX, float textX) {
        const auto side = sprite.group().named(name);
        side.picture(option.icon).at(iconX, 80);
        side.label(text, {.font = Font_TTF_FZCY, .size = 60}).fit(130).at(textX, 72);
    };
    addSide("ndSwitchOn", "gamepause_switch_on", 245, 100);
    addSide("ndSwitchOff", "gamepause_switch_off", 75, 240);
}

void PopupLayerSettingStage::addProfileButton() {
    const auto button = m_settingPage.button("common_btn_yellow_1.png", [this] { onClickBtnEdit(); });
    button.title("popup_option_profile_1", kText, {500, 108}).named("btnEdit").scale(1.1f).at(kMiddle, 970);
    constexpr Vec2 kHeadAt{125, 105};
    const auto clip = button.add(make<engine::ClipNode>(Sprite::fromFrame("head_mask.png"))).at(kHeadAt);
    clip->setAlphaThreshold(0);
    // Left empty here; updateHead puts the picture in and can replace it without touching the mask
    // or the frame.
    m_headClip = clip;
    // The frame is chosen once, when the page is built. If the pass is reset while the popup is
    // open, a message puts the plain frame back.
    const bool gold = UserDataActivitySorbelPass::getInstance()->checkPrivilege();
    m_headFrame = button.picture(gold ? "head_frame_2.png" : "head_frame_1.png").at(kHeadAt).z(1);
    m_tipMark = button.picture("gamemap_new_icon_exclamation.png").named("tipMark").at(234, 246).z(10);
    m_tipMark.shown(Settings::getBool(UserDataActivityJigsaw_TipInfo));
}

// The icon stands left of the title, and a wide button has both in its middle.
Ui<WbxButton> PopupLayerSettingStage::addButton(Name name, Name picture, Name icon, const Text& title,
                                                Call click) {
    const auto button = m_settingPage.button(picture, std::move(click)).named(name).scale(1.1f);
    const float middle = button->contentSize().width / 2;
    // Wide means over 600. A picture 640 wide has its middle at 320, with the icon at 130 and the
    // title around 370, at most 360 wide. One of 440 has the icon at 100 and the title around 270,
    // at most 200 wide.
    const bool wide = middle > 300;
    button.picture(filled("popup_option_icon_%s.png", icon)).at(middle - (wide ? 190 : 120), 108);
    // The caller then adds its own text, as the delete button does with a field that can take
    // several lines.
    if (title.value.empty()) return button;
    titleOf(button.title(title, kText.sized(wide ? 62 : 52), {middle + 50, 108})).fit(wide ? 360 : 200);
    return button;
}

void PopupLayerSettingStage::addLeavingButtons() {
    // Only the App Store channel has the delete button. There the two red buttons share the row;
    // elsewhere the way home stands alone in the middle.
    const bool deleting = currentIapChannel() == IapChannel::AppStore;
    if (deleting)
        addButton("btnDeleteAccount", "common_btn_red_7.png", "delete", {},
                  [this] { onClickDeleteAccount(); })
            .at(kLeft, 300)
            .field("delete_setting_button", kText.sized(45), {220, 200}, 32)
            .at(230, 108);
    addButton("btnBackHome", deleting ? "common_btn_red_6.png" : "common_btn_red_1.png", "rateexit",
              "option_rate_exit", [this] { closeThen([] { changeScene(GoToHomeScene()); }); })
        .at(deleting ? kRight : kMiddle, 300);
}

void PopupLayerSettingStage::addIdLine() {
    // Still without text; updateHead sets it and then fits the line and the button to it. Both are
    // children of the label, so they move and hide with it.
    m_idLabel = m_settingPage.label(plain(""), kText.sized(52).colored(0xFFE5ADFF)).at(kMiddle, 156);
    m_underline = m_idLabel.picture("popup_option_underline.png").atShare(0.5f, 0);
    m_idButton = m_idLabel.button("common_btn_opaque_1.png", copyId).named("btnCopyId").still().centred();
}

void PopupLayerSettingStage::hearMessages() {
    listen(this, Msg_UpdateHead, [this] { updateHead(); });
    listen(this, Msg_RefreshLanguageUI, [this] { refreshLanguage(); });
    listen(this, Msg_LoginFacebookSuccess, [this] {
        // A login that was started for something else sets this flag, and then no share dialog
        // must follow.
        if (G_LoginNotShare) return;
        updateHead();
        SorbelFacebookManager::getInstance()->showShareDialog(ShareDialog_Energy);
    });
    listen(this, Msg_SorbelPass_ResetData, [this] { setPicture(m_headFrame, "head_frame_1.png"); });
}

// ---- what it shows

void PopupLayerSettingStage::showPage(bool help) {
    // One marker picture serves both tabs and is mirrored for the right one.
    m_tabMarker->setFlippedX(help);
    m_settingPage.shown(!help);
    m_helpPage.shown(help);
    // The tab of the open page is switched off, so only the other one can be tapped.
    m_btnSetting->m_bEnable = help;
    m_btnHowto->m_bEnable = !help;
}

void PopupLayerSettingStage::updateMusicSound() {
    for (const Switch& option : kSwitches) {
        // Relies on addSwitch, which gives a sprite this name and its two sides theirs.
        auto* sprite = static_cast<Sprite*>(m_settingPage->child(option.name));
        setPicture(sprite, option.isOn() ? "common_switch_on_btn.png" : "common_switch_off_btn.png");
        sprite->child("ndSwitchOn")->setVisible(option.isOn());
        sprite->child("ndSwitchOff")->setVisible(!option.isOn());
    }
}

void PopupLayerSettingStage::updateHead() {
    // Without this each update would lay another head over the last.
    m_headClip->removeChildren();
    m_headClip.add(UiUtils::getMyHead("head_icon_loading.png"));
    // An id of "0" hides the line. The text is set all the same, and before the next two lines,
    // which measure it.
    m_idLabel.shown(playerId() != "0")->setString("UserID:" + paddedId());
    m_idButton.sized(m_idLabel->contentSize());
    // A label 480 wide over a line of 320 stretches the line by 1.5; its thickness stays as it is.
    m_underline.scale(m_idLabel->contentSize().width / m_underline->contentSize().width, 1);
}

void PopupLayerSettingStage::refreshLanguage() {
    refreshLanguageLabels();
    // The title is the one text that stays and is changed in place, so its width has to be fitted
    // again.
    m_title.fit(UiUtils::TitleLongLimit);
    // The old nodes have to go before the methods below put new ones into the same members.
    for (Node* old : std::initializer_list<Node*>{m_settingPage, m_helpPage, m_btnSetting, m_btnHowto})
        old->leaveParent();
    initLayerSetting();
    initLayerHowto();
    addTabs();
}

// ---- what the player does

void PopupLayerSettingStage::toggleSwitchAt(Vec2 point) {
    for (const Switch& option : kSwitches) {
        // Both the box and the point are in the page's coordinates; toggleSwitchAt expects the
        // caller to have converted the point.
        if (!m_settingPage->child(option.name)->box().contains(point)) continue;
        (VoiceControl::shared()->*option.set)(!option.isOn());
        updateMusicSound();
        playSound(kButtonSound);
    }
}

void PopupLayerSettingStage::onClickBtnEdit() {
    m_tipMark.shown(false);
    // Clearing the saved setting as well keeps the mark away when the page is built again, for
    // instance after a change of language.
    Settings::setBool(UserDataActivityJigsaw_TipInfo, false);
    openChild(PopupLayerEnum_SettingPlayerInfo);
}

void PopupLayerSettingStage::onClickDeleteAccount() {
    // Nothing is deleted here. The popup that deals with it is shown in this one's parent, not as
    // a child of this one.
    parkThen(
        [this] { PopupLayerManager::getInstance()->show(PopupLayerEnum_DeleteAccountTip, parent(), kZ); });
}
