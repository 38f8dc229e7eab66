// The bar of the four boosters that are used during a level.

#include "core/PopupLayerEnum.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "level/GameDirector.h"
#include "level/screens/scene/Boosters.h"
#include "level/screens/scene/UIGameLayer.h"
#include "platform/analytics/PlayerMilestones.h"
#include "popups/guide/NoviceGuideManager.h"
#include "storage/Boosters.h"
#include "storage/DataSave.h"
#include "store/BuyItem.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/UITimekeepingLabel.h"

using namespace ui;

namespace {

constexpr char kTimekeeper[] = "timekeepingLabel";
constexpr char kHintEffect[] = "hintEffect";

bool isPlayersTurn() {
    return GameDirector::getInstance()->getGameMatchState() == GameState::PlayerTurn;
}

bool isUnlimited(int id) {
    return CDataSave::getInstance()->isPropUnlimit(GoodsTypeEnum(id));
}

// The count, or the time left while the booster is free.
void addTimekeeper(Ui<Node> button, int id, Node* badge, Label* count) {
    const auto frame = button.picture("common_frame_1.png").atShare(0.5f, 0.1f).scale(0.9f);
    const auto time = frame.add(make<Label>("", Font_TTF_INSANIBU, 32)).atShare(0.5f, 0.6f);
    frame.picture("common_flag_infinity.png").at(92, 76).scale(0.6f);

    const auto keeper = button.add(UITimekeepingLabel::create(id, count, time)).named(kTimekeeper);
    keeper->setCountFormat("%d", "+");
    keeper->setCountScale(0.4f);
    keeper->setRelevanceRNodes({badge}, {frame});
    keeper->refreshUI();
}

} // namespace

void UIGameLayer::initPropsUI() {
    const Size size =
        Sprite::fromFrame(SorbelMatchCommon::geItemBgNameWithItemType(kHammer.id))->contentSize();
    const float step = 1.1f * size.width;
    Vec2 place{VisibleRect::right().x - float(std::size(kBoosters)) * step + size.width / 2,
               VisibleRect::bottom().y + 0.6f * size.height + 0.5f * UiUtils::getNotchBottomWithFactor()};
    for (const Booster& booster : kBoosters) {
        initProp(booster, place);
        place.x += step;
    }
    updatePropsNumber();
    refreshLevelinPropsBar();
}

void UIGameLayer::initProp(const Booster& booster, Vec2 place) {
    const int id = booster.id;
    Prop& prop = m_Props[id];
    prop.locked = Play_StageType == StageType_Normal &&
                  Play_LevelID < GameConfigManager::getInstance()->getPropUnlockLevel(id);
    const std::string face = prop.locked ? SorbelMatchCommon::getLockedItemBgNameWithItemType(id)
                                         : SorbelMatchCommon::geItemBgNameWithItemType(id);
    prop.button = self().button(face, [this, booster] { usePropsCallback(booster); });
    prop.button.still().named(booster.buttonName).tagged(id).at(place)->m_bEnable = !prop.locked;

    const auto badge = prop.button.picture("level_start_powerup_number_btn.png").atShare(0.5f, 0.1f);
    prop.countLabel = badge.shown(!prop.locked).label(plain(""), kNumber.sized(80)).named("label").centred();
    if (!prop.locked) addTimekeeper(prop.button, id, badge, prop.countLabel);
    if (isUnlimited(id))
        prop.button.frames("effect_frames_ui_xuanzhong_", 1, 20, 1.0f / 30).centred().additive();
    initLevelinOverlay(prop);
}

void UIGameLayer::updatePropsNumber() {
    for (const auto& [id, prop] : m_Props) {
        auto* keeper = static_cast<UITimekeepingLabel*>(prop.button->child(kTimekeeper));
        if (!keeper) continue;
        keeper->setAutoRefresh(!isUnlimited(id));
        keeper->refreshUI();
        if (isUnlimited(id)) prop.countLabel.scale(0.65f)->setString("∞");
    }
}

void UIGameLayer::udpateItemButtonsLock() {
    const bool disabled = !isPlayersTurn();
    if (std::exchange(m_PropButtonsDisabled, disabled) == disabled) return;
    for (const auto& [id, prop] : m_Props)
        prop.button->m_bEnable = !disabled && !prop.locked;
}

Vec2 UIGameLayer::getFixedPropWorldPos(int id) const {
    const auto found = m_Props.find(id);
    return found == m_Props.end() ? Vec2{} : toWorld(found->second.button->position());
}

// ---- using one

void UIGameLayer::usePropsCallback(const Booster& booster) {
    if (!isPlayersTurn()) return;
    hintItmeEnd();
    CSceneGame* scene = CSceneGame::getInstance();
    if (booster.kind != UseItem_Shuffle && scene->getUseItemType() != UseItem_None)
        return scene->removeUseItemLayer(); // the second tap takes it back

    if (!tryUseProp(booster)) {
        Show_BuyItemType = booster.id;
        PopupLayerManager::getInstance()->show(PopupLayerEnum_ItemShop, scene, CSceneGame::kPopupZ);
    }
    NoviceGuideManager* guides = NoviceGuideManager::getInstance();
    if (guides->isExistNoviceGuide()) scene->hideUseItemLayer();
    guides->tryCompleteGuide(CompleteGuide_Booster);
}

// False when the player has none. The shuffle is paid for here, the others when they have acted.
bool UIGameLayer::tryUseProp(const Booster& booster) {
    CDataSave* save = CDataSave::getInstance();
    const bool atOnce = booster.kind == UseItem_Shuffle;
    const bool available = m_Props.at(booster.id).levelin.count > 0 ||
                           (atOnce ? save->consumeFixedTypeProp(booster.id, 1)
                                   : isUnlimited(booster.id) || save->getFixedTypePropCount(booster.id) > 0);
    if (!available) return false;

    if (Node* lesson = child("newGuideLayer"); lesson && Play_GuideType == booster.guideType)
        lesson->leaveParent();
    if (atOnce) {
        GameDirector::getInstance()->useShuffleItem();
        useItemSuccess(booster.kind);
    } else {
        CSceneGame::getInstance()->showUseItemLayer(booster.kind, getFixedPropWorldPos(booster.id));
    }
    return true;
}

void UIGameLayer::useItemSuccess(UseItemEnum kind) {
    const Booster* booster = findBooster(kind);
    if (!booster) return;
    BrivaneFirebaseManager::getInstance()->recordUseItem();
    udpateItemButtonsLock();
    if (useLevelinPropsbBar(*booster)) return;

    if (kind != UseItem_Shuffle) CDataSave::getInstance()->consumeFixedTypeProp(booster->id, 1);
    updatePropsNumber();
    if (Play_GuideType == booster->guideType)
        Play_GuideType = -1;
    else if (!isUnlimited(booster->id))
        CSceneGame::recordBoosterUse(goodsKeyOf(booster->id),
                                     CDataSave::getInstance()->getFixedTypePropCount(booster->id));
}

// ---- when the moves run low

Node* UIGameLayer::hammerHint() const {
    return m_Props.at(kHammer.id).button->child(kHintEffect);
}

void UIGameLayer::hintItemBegin() {
    m_StepsLabel->stopAll();
    m_StepsLabel->run(forever(steps({ease(SineOut, scaleTo(0.43f, 1.2f)), ease(SineIn, scaleTo(0.43f, 1))})));
    const Prop& hammer = m_Props.at(kHammer.id);
    if (hammer.locked || hammerHint()) return;
    hammer.button.frames("effect_frames_hint_item_", 1, 15, 1.0f / 30).named(kHintEffect).centred().z(1);
}

void UIGameLayer::hintItmeEnd() {
    m_StepsLabel.scale(1)->stopAll();
    if (Node* hint = hammerHint()) hint->leaveParent();
}
