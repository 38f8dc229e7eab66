// The overlay's top bar: settings or the way back, energy and gold.

#include <algorithm>

#include "ads/EventControler.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Time.h"
#include "gamedata/DataGame.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/BalanceFlash.h"

using namespace ui;
using Common::Time;
using overlay::kClockScale, overlay::kClockStyle;

namespace {

constexpr float kBarY = -100;
constexpr float kGoldScale = 0.5f, kWidestGold = 112, kWordScale = 0.6f;
constexpr float kFrameSeconds = 1.0f / 30;

bool isEnergyOfferDue() {
    constexpr int kProductType = 3, kProductId = 2;
    CDataSave& save = *CDataSave::getInstance();
    // Asks for the player's real energy, without taking off hidden awards as updateEnergyNum does.
    // The product's data must be there and the offer switched on as well.
    return save.getPlayerEnergy() < 1 && Energy_UnLimitRemain < 1 &&
           CDataGame::getInstance()->getFixedTypeIDIapData(kProductType, kProductId) &&
           save.getGameSwitchData().iap_activity_2;
}

// A player without energy sees the offer first, and the shop after it.
void onClickBtnAddEnergy() {
    PopupLayerManager& popups = *PopupLayerManager::getInstance();
    // The shop is pushed first though it is seen last: the popup pushed last comes up first.
    // Swapping the two would turn the order round, and both must be waiting before the pop.
    popups.push(PopupLayerEnum_EnergyShop, CSceneStage::getInstance(), CSceneStage::kPopupZ);
    for (const EventControlEnum event :
         {EventControl_EnergyShopLeft, EventControl_EnergyVideoAsked, EventControl_EnergyShopOpened})
        EventControler::getInstance()->markEventControl(event);
    if (isEnergyOfferDue())
        popups.push(PopupLayerEnum_EnergyPost, CSceneStage::getInstance(), CSceneStage::kPopupZ);
    popups.pop();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_BtnMapEnergyShop);
}

void onClickBtnAddGold() {
    showOnMap(PopupLayerEnum_Shop);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_BtnMapGoldShop);
}

void write(Ui<Label> label, const std::string& text, float scale) {
    label.scale(scale)->setString(text);
}

// `surplus` is the energy minus the cap. With a cap of 5, an energy of 3 gives -2 and shows the
// time to the next unit, 5 shows "MAX" and 7 shows "+2". The caller's scale is for the time alone;
// the words have their own.
void writeRefill(Ui<Label> label, int surplus, float timeScale) {
    if (surplus < 0) return write(label, Time::NormalizeTimeString(Energy_RecoverRemain, "M"), timeScale);
    write(label, surplus == 0 ? "MAX" : filled("+%d", surplus), kWordScale);
}

} // namespace

void StageConstantUI::makeTopBar() {
    const auto add = [this](SideButtonId id, Name name, Name picture, float x, Call click) {
        const auto button =
            m_parentOfBtn.button(picture, std::move(click)).named(name).tagged(id).at(x, kBarY);
        // Being in this list puts a button under the hide counts: each layout sets its visibility
        // from them. To hide one for longer, go through hideSideBtn, as a plain setVisible is
        // overwritten by the next layout.
        m_topButtons.push_back(button);
        return button;
    };
    const float width = VisibleRect::getVisibleSize().width;

    // The maps hide one of these two.
    const auto setting = add(SideButton_Setting, "m_btnSetting", "stage_setup_btn.png", 120,
                             [] { showOnMap(PopupLayerEnum_SettingStage); });
    m_settingTip = overlay::addTip(setting).atShare(0.8f, 0.8f);
    add(SideButton_Back, "m_btnBack", "stage_back_btn.png", 120,
        [] { CSceneStage::getInstance()->switchEnterNormalStageLayer(); });

    makeEnergyPanel(
        add(SideButton_Energy, "btnEnergy", "energy_display_bg2.png", width / 2 - 50, onClickBtnAddEnergy));

    m_goldButton = add(SideButton_Gold, "btnGold", "gold_display_bg.png", width - 162, onClickBtnAddGold);
    const auto ring = m_goldButton.frames("effect_frames_ui_tipscircle_", 1, 23, kFrameSeconds);
    ring.named("goldTips").additive().centred().shown(false);
    m_goldLabel = m_goldButton.label(plain(""), kClockStyle).named("goldLabel").at(152, 56);
}

// The usual cap has a cell for each unit; the higher one of the season pass has a number.
void StageConstantUI::makeEnergyPanel(Ui<WbxButton> button) {
    const Size size = button->contentSize();
    m_energyCellPanel = button.group().named("cellPanel");
    for (int i = 0; i < Energy_MaxLimit; ++i) {
        const auto cell = m_energyCellPanel.picture("energy_green_smalldark.png");
        // Cells stand 1.04 of their width apart, after a margin of 0.02 of the button. On a button
        // 300 wide with cells of 40, the first has its middle at 26 and the second at 67.6.
        cell.at(0.02f * size.width + (1.04f * i + 0.5f) * cell->contentSize().width, 0.6f * size.height);
        // updateEnergyNum finds the bright picture by this name; the dark one behind it is what an
        // empty cell shows.
        cell.picture("energy_green_small.png").named("energy").centred();
        m_energyCells.push_back(cell);
    }
    m_energyTimeLabel = m_energyCellPanel.label(plain(""), kClockStyle).at(378, 57).z(11);
    m_energyUnlimitIcon = m_energyCellPanel.picture("stage_icon_energyunlimit.png").scale(0.5f).at(186, 54);

    m_energyCountPanel = button.group().named("countPanel");
    m_energyCountPanel.picture("energy_green_big.png").at(64, 55);
    constexpr TextStyle kCount{.size = 50, .color = 0xFFFCD5FF, .outline{0x01367FFF, 3}};
    m_energyCountLabel = m_energyCountPanel.label(plain(""), kCount).at(100, 20).z(11);
    m_energyCountTimeLabel = m_energyCountPanel.label(plain(""), kClockStyle).at(270, 56).z(11);
}

void StageConstantUI::updateEnergyNum() {
    CDataSave& save = *CDataSave::getInstance();
    const int cap = save.getEnergyMaxLimit();
    // Must stay above the lines that write the countdowns, or they would show the values from
    // before. It is needed even while energy is unlimited and the figure itself isn't seen. Awards
    // still hidden are taken off, but never to below zero.
    const int energy = std::max(save.getPlayerEnergy() - hiddenCount("Energy"), 0); // winds both countdowns
    // There are three looks: unlimited, a number for a cap other than the usual one, and cells for
    // the rest. Unlimited wins over a raised cap.
    const bool unlimited = save.checkEnergyUnLimit(), counted = !unlimited && cap != Energy_MaxLimit;

    // Stays up while energy is unlimited too, because the icon and the label for the remaining
    // time are its children.
    m_energyCellPanel.shown(!counted);
    m_energyCountPanel.shown(counted);
    m_energyUnlimitIcon.shown(unlimited);
    // An energy above the number of cells simply lights them all; the surplus appears in the
    // label.
    for (int i = 0; i < std::ssize(m_energyCells); ++i) {
        m_energyCells[i]->setVisible(!unlimited);
        m_energyCells[i]->child("energy")->setVisible(i < energy);
    }

    if (unlimited) {
        write(m_energyTimeLabel, Time::NormalizeTimeString(Energy_UnLimitRemain, "H"), kClockScale);
    } else if (counted) {
        // The number stops at the cap and the label beside it carries the rest: 12 with a cap of
        // 10 reads 10 and "+2".
        m_energyCountLabel->setString(std::to_string(std::min(energy, cap)));
        writeRefill(m_energyCountTimeLabel, energy - cap, kWordScale);
    } else {
        writeRefill(m_energyTimeLabel, energy - cap, kClockScale);
    }
}

void StageConstantUI::updateGoldNum() {
    // Runs when the overlay is built and on its message, not each second, so whatever changes the
    // shown gold has to send Msg_UpdateGoldNum. The text is set before the flash, which is given
    // the label along with its greatest width.
    m_goldLabel->setString(std::to_string(shownCount("Gold")));
    flashBalance(m_goldButton, m_goldLabel,
                 {.scale = kGoldScale, .widest = kWidestGold, .firstFrame = 1, .at{0.3f, 0.7f}});
}
