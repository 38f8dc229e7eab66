// The gift box that may drop once in a level, and the moves, boosters and special pieces that its video
// brings.

#include "ads/AdsControler.h"
#include "ads/AdsItemLevelInGift.h"
#include "base/random.h"
#include "engine/particles.h"
#include "engine/widgets/button.h"
#include "gamedata/SorbelMatchCommon.h"
#include "level/GameDirector.h"
#include "level/screens/scene/Boosters.h"
#include "level/screens/scene/UIGameLayer.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "ui/notices/AutoRemoveTipsLayer.h"

using namespace ui;
using engine::Button;

namespace {

constexpr int kBoxZ = 99, kButtonZ = 100, kFlightZ = 100;
constexpr int kDropSound = 95, kOpenSound = 96, kArrivalSound = 97;

bool videoIsReady() {
    return AdsControler::getInstance()->checkEnableShowAd(AdsControler::LevelInGift);
}

void report(GA_Type_Enum event) {
    GameAnalyticsManager::getInstance()->gaCommonEvent(event);
}

void recordVideo() {
    report(GA_LevelinGift_Watch);
    StatisticManager::getInstance()->statisticWatchVideo(AwardVideoPTType::LevelHud,
                                                         AdsControler::getInstance()->getPlayedAdStyle());
}

// Something on its way from the box to where it belongs, in a whirl of sparks.
struct Flight {
    Vec2 from, control1, control2, to;
    Name landing; // the skeleton that plays there
    Call arrive;
};

void fly(Ui<Node> carrier, Node* cargo, const Flight& flight) {
    const auto whirl = carrier.skeleton("spine_tx_weirao");
    perform(whirl, {}, "breath");
    const auto landing = carrier.skeleton(flight.landing).shown(false);
    const auto sparks = carrier.particles("home_par03.plist").at(-5, -9);
    const auto land = [=] {
        sparks.shown(false);
        whirl.shown(false);
        perform(landing.shown(true), "start");
    };
    carrier.at(flight.from).scale(0).z(kFlightZ);
    carrier->run(together({scaleTo(0.4f, 1), bezierTo(0.8f, flight.control1, flight.control2, flight.to)}));
    play(carrier,
         {0.7, [cargo] { cargo->setVisible(false); }, 0.1, land, 0.1, flight.arrive, 0.5, removeSelf()});
}

} // namespace

// The button can't be seen: the player taps it through the box.
void UIGameLayer::initGiftButton() {
    const auto button =
        self().add(make<Button>(Button::Pictures::fromFrames("icon_props_lock.png")), kButtonZ);
    const Size size = button->contentSize();
    m_AdsButton = button.named("gift_btn").opacity(0).shown(false);
    m_AdsButton.at(VisibleRect::rightBottom() + Vec2{-0.7f * size.width, 1.8f * size.height});
    button->setHandler([this](Button*, Button::Event event) {
        if (event == Button::Event::Released) onClickAdsBtn();
    });
}

// ---- the box

bool UIGameLayer::tryMakeLevelinProps(Vec2 from) {
    if (m_LevelinGiftState != GiftState::None || !videoIsReady()) return false;
    if (GameDirector::getInstance()->checkAllMissionComplete()) return false; // nobody could open it
    if (!AdsItemLevelInGift::getInstance()->checkShowGiftBox(GameDirector::getInstance()->getMoveStep()))
        return false;
    makeLevelinPropsBox(from);
    m_LevelinGiftState = GiftState::Offered;
    playSound(kDropSound);
    report(GA_LevelinGift_Show);
    return true;
}

void UIGameLayer::makeLevelinPropsBox(Vec2 from) {
    const auto box = m_GiftBoxSkeleton = self().skeleton("spine_ui_jili", "spine_ui_jililihe_#0.atlas");
    perform(box.at(from).z(kBoxZ), "in");
    box->queueAnimation("move", false);
    box->queueAnimation("breath", true);

    const Vec2 to = m_AdsButton->position();
    const auto offer = [this, box] {
        m_AdsButton.shown(box->visible()); // unless the level has been won meanwhile
        CSceneGame::getInstance()->openTouch();
    };
    CSceneGame::getInstance()->closeTouch();
    play(box, {1.03, bezierTo(0.6f, from + Vec2{100, 500}, {to.x - 100, from.y + 600}, to), 0.2, offer});
}

void UIGameLayer::onClickAdsBtn() {
    if (!videoIsReady()) return void(AutoRemoveTipsLayer::show(translated("free_processing")));
    if (GameDirector::getInstance()->getGameMatchState() != GameState::PlayerTurn) return;
    if (CSceneGame::getInstance()->getUseItemType() != UseItem_None) return;
    if (m_LevelinGiftState != GiftState::Offered) return;

    m_AdsButton.shown(false);
    m_GiftBoxSkeleton.shown(false);
    m_LevelinGiftState = GiftState::Watching;
    m_LevelinGift = AdsItemLevelInGift::getInstance()->getGift(); // now: the offer may end during the video
    showVideo(this, {.adType = AdsControler::LevelInGift, .grant = recordVideo, .rewarded = [this] {
                         claimLevelinPropsByAds();
                     }});
    report(GA_LevelinGift_Click);
}

// A video that pays at once may find a swap under way, and a late one the board in motion, or the level lost
// and a continue on offer.
void UIGameLayer::claimLevelinPropsByAds() {
    if (CSceneGame::getInstance()->getGameSceneState() != GameSceneState_Playing ||
        !GameDirector::getInstance()->isAwaitingPlayer()) {
        play(this, {0.2, [this] { claimLevelinPropsByAds(); }});
        return;
    }
    m_LevelinGiftState = GiftState::Claimed;
    const auto box = std::exchange(m_GiftBoxSkeleton, nullptr);
    perform(box.shown(true), "open");
    play(box, {1, removeSelf()});

    const auto burst = self().skeleton("spine_tx_liheopen").at(m_AdsButton->position()).z(kBoxZ).shown(false);
    const auto handOut = [this, burst] {
        perform(burst.shown(true), "start");
        addLevelinProps(m_LevelinGift);
    };
    CSceneGame::getInstance()->closeTouch();
    play(burst, {0.9, handOut, 1.5, [] { CSceneGame::getInstance()->openTouch(); }, removeSelf()});
    playSound(kOpenSound);
    play(this, {1.6, [] { playSound(kArrivalSound); }});
}

// ---- what it holds

void UIGameLayer::addLevelinProps(const std::string& goods) {
    std::vector<std::pair<std::string, int>> entries;
    SorbelMatchCommon::parseConfigData(goods, entries, "+", "=");
    const Vec2 from = m_AdsButton->position();
    int moves = 0;
    std::map<int, int> effects;
    for (const auto& [key, count] : entries) {
        if (key == "Steps") moves += count;
        if (key == "Goods_1") effects[EffectColor] += count;
        if (key == "Goods_2") effects[EffectBomb] += count;
        if (key == "Goods_3")
            effects[engine::Random::next() % 2 ? EffectHorizontal : EffectVertical] += count;
        for (const Booster& booster : kBoosters)
            if (booster.id == SorbelMatchCommon::getItemTypeWithGoodsStr(key))
                addLevelinPropsBar(from, booster, count);
    }
    if (moves > 0) addLevelinPropsSteps(from, moves);
    if (!effects.empty()) addLevelinPropsChessboard(effects);
}

void UIGameLayer::addLevelinPropsBar(Vec2 from, const Booster& booster, int count) {
    Prop& prop = m_Props.at(booster.id);
    const auto arrive = [this, &prop, count] {
        prop.levelin.count += count;
        refreshLevelinPropsBar();
    };
    const Vec2 to = prop.button->position();
    const auto carrier = self().group();
    fly(carrier, carrier.picture(booster.icon).scale(0.72f),
        {from, from + Vec2{0, 500}, to + Vec2{0, 600}, to, "spine_tx_toufang", arrive});
}

void UIGameLayer::addLevelinPropsSteps(Vec2 from, int moves) {
    const auto arrive = [this, moves] {
        GameDirector::getInstance()->increaseStep(moves);
        play(m_StepsLabel, {ease(SineOut, scaleTo(0.15f, 1.2f)), ease(SineIn, scaleTo(0.15f, 1))});
    };
    const Vec2 to = stepsPosition();
    const auto carrier = self().group();
    fly(carrier, makeMovesSign(carrier, moves).scale(0.75f),
        {from, from + Vec2{0, 100}, {(from.x + to.x) / 2, to.y}, to, "spine_tx_fenzhifankui", arrive});
}

// The board's view hears of the pieces, and asks for them, before the driver returns.
void UIGameLayer::addLevelinPropsChessboard(const std::map<int, int>& effects) {
    for (const auto& [effect, count] : effects)
        if (count > 0) m_PutinProps[effect] += count;
    std::vector<std::pair<int, int>> list(effects.begin(), effects.end());
    GameDirector::getInstance()->randomChangeToEffectPieces(list, nullptr);
}

bool UIGameLayer::checkPutinProps(int effectType) const {
    return m_PutinProps.contains(effectType);
}

void UIGameLayer::recordPutinProps(int effectType) {
    const auto found = m_PutinProps.find(effectType);
    if (found != m_PutinProps.end() && --found->second == 0) m_PutinProps.erase(found);
}

// ---- boosters for this level only, which are spent before the player's own

void UIGameLayer::initLevelinOverlay(Prop& prop) {
    constexpr TextStyle kOnlyHere{.font = Font_TTF_FZCY, .size = 24, .color = 0x752814FF};
    const auto overlay = prop.levelin.overlay = prop.button.group(prop.button->contentSize()).z(100);
    prop.levelin.countLabel = overlay.picture("level_start_powerup_number_btn_lv.png")
                                  .atShare(0.5f, 0.1f)
                                  .label(plain(""), kNumber.sized(80).outlined(0x1E4005FF, 5))
                                  .named("levelinCount")
                                  .centred()
                                  .scale(0.4f);
    overlay.picture("level_start_powerup_number_btn_hint.png")
        .anchor(0.5f, 0)
        .atShare(0.5f, 0.86f)
        .field("level_only", kOnlyHere, {124, 50}, 12)
        .centred();
}

void UIGameLayer::refreshLevelinPropsBar() {
    for (const auto& [id, prop] : m_Props) {
        prop.levelin.overlay.shown(prop.levelin.count > 0);
        prop.levelin.countLabel->setString(std::to_string(prop.levelin.count));
    }
}

bool UIGameLayer::useLevelinPropsbBar(const Booster& booster) {
    int& count = m_Props.at(booster.id).levelin.count;
    if (count <= 0) return false;
    --count;
    refreshLevelinPropsBar();
    return true;
}
