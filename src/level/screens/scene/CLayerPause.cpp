#include "level/screens/scene/CLayerPause.h"

#include "core/Constants.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/end/FilishLayerManager.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "popups/debug/DebugPanel.h"
#include "storage/LevelEnergy.h"
#include "ui/Sounds.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;

namespace {

constexpr TextStyle kTagText{.size = 60, .color = 0x851F00FF, .shadow{0xE5913BFF, -1, 0, 5}};
constexpr TextStyle kSwitchText{.font = Font_TTF_FZCY, .size = 60, .shadow{0x2C4F01C0, -1, 0, 5}};

struct Tag {
    const char *picture, *name, *text, *textName;
};
constexpr Tag kTags[] = {
    {"gamepause_tag_sound.png", "TagSound", "gamepause_sound", "labTagSound"},
    {"gamepause_tag_music.png", "TagMusic", "gamepause_music", "labTagMusic"},
    {"gamepause_tag_hint.png", "spTagHint", "gamepause_hint", "labTagHint"},
};

struct Switch {
    const char* name;
    bool (VoiceControl::*get)() const;
    void (VoiceControl::*set)(bool);

    bool isOn() const { return (VoiceControl::shared()->*get)(); }
    const char* picture() const { return isOn() ? "common_switch_on_btn.png" : "common_switch_off_btn.png"; }
};
constexpr Switch kSwitches[] = {
    {"BtnMusic", &VoiceControl::getMusicEnable, &VoiceControl::setMusicEnable},
    {"BtnSound", &VoiceControl::getEffectEnable, &VoiceControl::setEffectEnable},
    {"m_spHint", &VoiceControl::getSwapTipsEnable, &VoiceControl::setSwapTipsEnable},
};

void showState(Sprite* sprite, const Switch& option) {
    setPicture(sprite, option.picture());
    sprite->child("labSwitchOn")->setVisible(option.isOn());
    sprite->child("labSwitchOff")->setVisible(!option.isOn());
}

void recordInterstitial() {
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowAdsGamePause);
    StatisticManager::getInstance()->statisticWatchInterstitial(InterstitialPTType::Pause);
    BrivaneAdjustManager::getInstance()->recordWatchInterVideo();
    BrivaneFirebaseManager::getInstance()->recordWatchInterVideo();
}

} // namespace

// It is there at once, without the drop and the sound of other popups.
bool CLayerPause::init() {
    PopupLayerBase::init();
    m_openSoundId = kNoSound;
    setName("PauseLayer");
    initUI();
    addDebugButton(this);
    m_touchListener->began = [this](Touch* touch, Event*) {
        if (visible()) toggleSwitchAt(m_panel->toLocal(touch->point()));
        return true;
    };
    listen(this, Msg_CloseInterstitial, Call(recordInterstitial));
    return true;
}

void CLayerPause::initUI() {
    makePanel("single/confirmbuy_bg.png").named("bgPanel").layout("Bg");
    makeTitle("gamepause_pause").layout("labTitle");
    initSwitches();
    initButtons();
    applyLayout("pause");
    m_panel.scale(0.9f).at(VisibleRect::center());
}

void CLayerPause::initSwitches() {
    for (const Tag& tag : kTags)
        m_panel.picture(tag.picture).layout(tag.name).label(tag.text, kTagText).layout(tag.textName);
    for (const Switch& option : kSwitches) {
        const auto sprite = m_panel.picture(option.picture()).layout(option.name);
        sprite.label("gamepause_switch_on", kSwitchText).named("labSwitchOn").at(100, 72);
        sprite.label("gamepause_switch_off", kSwitchText).named("labSwitchOff").at(240, 72);
        showState(sprite, option);
    }
}

void CLayerPause::initButtons() {
    const TextStyle style = kButtonText.in(Font_TTF_FZCY);
    m_panel.button("common_btn_green_9.png", [this] { layerClose(); })
        .title("gamepause_retry", style, {316, 87})
        .named("retry_btn")
        .layout("btnRetry");
    const auto quit = m_panel.button("common_btn_red_2.png", [this] { onClickBtnQuit(); })
                          .title("gamepause_quit", style, {316, 88})
                          .named("quit_btn")
                          .layout("btnQuit");
    if (levelCostsEnergy()) {
        const auto title = titleOf(quit);
        title.at(title->position() + Vec2{60, 0});
        quit.picture("gamepause_quit_icon.png").named("spIcon").at(100, title->position().y);
    }
    makeCloseButton().named("close_btn").layout("close");
}

void CLayerPause::toggleSwitchAt(Vec2 point) {
    for (const Switch& option : kSwitches) {
        auto* sprite = static_cast<Sprite*>(m_panel->child(option.name));
        if (!sprite->box().contains(point)) continue;
        (VoiceControl::shared()->*option.set)(!option.isOn());
        showState(sprite, option);
        return playSound(kButtonSound);
    }
}

void CLayerPause::outAnimate(Call then) {
    const Vec2 above = VisibleRect::top() + Vec2{0, 0.6f * m_panel->contentSize().height};
    outWith(ease(BackIn, moveTo(0.4f, above)), std::move(then));
}

void CLayerPause::layerClose() {
    closeThen([] { CSceneGame::getInstance()->gameCanclePause(); });
}

void CLayerPause::onClickBtnQuit() {
    closeThen([] {
        FilishLayerManager::getInstance()->resetFaildLayerIndex();
        FilishLayerManager::getInstance()->showFaildLayer();
    });
}
