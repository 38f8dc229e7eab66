// The treat's two popups: its stages, and the warning before it is lost.

#include <algorithm>

#include "core/PopupLayerEnum.h"
#include "core/text/Text.h"
#include "events/race/TreatRecord.h"
#include "events/race/screens/PopupLayerActSTConfirmQuit.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/scene/CSceneGame.h"
#include "map/scene/CSceneStage.h"
#include "popups/prelevel/LevelEntry.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/SpriteFactory.h"
#include "ui/widgets/Bar.h"
#include "ui/widgets/UiClock.h"

using namespace ui;

namespace {

constexpr int kStages = 3, kThanksgiving = 3;
constexpr char kSheet[] = "activity_sorbeltreat_#0";
constexpr char kTheme[] = "activity_title_thk_1.png", kStagePanel[] = "activity_bg_thk_1.png";

// Kept within 0 to 3, as the result places the marker and picks pictures by number; 0 stands for
// no stage reached.
int currentStage() {
    return std::clamp(ActivityManager::getInstance()->getSorbelTreatCurrentLevel(), 0, kStages);
}

bool isFestive() {
    return DataSorbelTreat.festival == kThanksgiving;
}

// During the festival "activity_title_thk_1.png" becomes "activity_title_thk_1_thanksgiving.png";
// otherwise the name comes back unchanged.
std::string changeFileName(const std::string& name) {
    return isFestive() ? dk::replace_all_distinct(name, ".png", "_thanksgiving.png") : name;
}

std::string dinnerOf(int stage) {
    return changeFileName(filled("single/thk_img_dinner%d.png", stage));
}

std::string propOf(int stage) {
    return filled("thk_img_prop%d.png", stage);
}

// The festival's look is all or nothing.
void checkFestivalLook() {
    if (!isFestive()) return;
    bool whole =
        engine::Frames::find(changeFileName(kTheme)) && engine::Frames::find(changeFileName(kStagePanel));
    // Once one picture is found missing, the && skips the lookup of the others.
    for (int stage = 1; stage <= kStages; ++stage)
        whole = whole && Common::SpriteFactory::GetInstance()->CreateAuto(dinnerOf(stage));
    // Clearing the shared value turns isFestive off for everything built later, so each name falls
    // back to the plain picture instead of mixing the two looks.
    if (!whole) DataSorbelTreat.festival = 0;
}

// The stage before the last level, once; after that the current one.
int takeStageToShow() {
    StrDataSorbelTreat& treat = DataSorbelTreat;
    const bool changed =
        std::exchange(treat.stage_raised, false) || std::exchange(treat.stage_dropped, false);
    // Handing out previous_stage also resets it to 0. After a rise from 1 to 2 this gives 1, and
    // the popup then moves its marker on to 2.
    return changed ? std::clamp(std::exchange(treat.previous_stage, 0), 0, kStages) : currentStage();
}

} // namespace

// The three stages of the treat beside a bar, whose marker moves when a level has just changed the stage.
class PopupLayerActSorbelTreat : public PopupLayerBase {
public:
    bool init() override {
        // Both stages are read once and kept by value, because takeStageToShow uses up its flag
        // and a second call could give another answer.
        const int stage = currentStage(), from = takeStageToShow();
        makeFrame({.name = "PopupLayerActSorbelTreat",
                   .sheet = kSheet,
                   .panel = "single/activity_floor_thk_1.png"});
        // This has to stand before initUI, which asks for the festival's file names while it
        // builds the pictures.
        checkFestivalLook();
        initUI();
        // With no change the current stage is lit at once. With a change the marker starts at the
        // old stage and nothing is lit until it arrives.
        updateTreatUI(from, from == stage);
        intoAnimate([this, from, stage] {
            if (from != stage) circleMove(stage);
        });
        countdown(m_time, {.left = timeLeftOf(DataSorbelTreat.countdown), .every = kTick, .atZero = [this] {
                               layerClose();
                           }});
        return true;
    }

    // Over a running level, closing leads on to the section info layer; elsewhere it just closes.
    // The countdown takes this same path when it reaches zero.
    void layerClose() override {
        closeThen([] {
            if (isLevelSceneRunning()) CSceneGame::getInstance()->showSectionInfoLayer();
        });
    }

private:
    static constexpr float kTick = 0.01f;

    struct StagePanel {
        Ui<Sprite> panel, arrow;
    };

    void initUI() {
        m_panel.picture(changeFileName(kTheme)).layout("themeBg");
        makeTitle(isFestive() ? "thanksgiving_icon" : "title.sorbeltreat").layout("titleLabel");
        makeCloseButton().layout("closeBtn");
        const auto plate = countdownPanel(m_panel).layout("cutdownPanel");
        m_time = plate.label(plain(""), kCountdownText);
        m_time.scale(kCountdownScale).layout("label_CutDownTime");
        m_panel.slice("common_res_bg_7.png", {80, 80, 100, 70}, {908, 868}).layout("contentPanel");

        const auto groove = m_panel.picture("activity_bar_thk_1.png").layout("processBarBg");
        m_bar = addBar(groove, "activity_bar_thk_2.png").layout("m_ProgressTimer");
        // With the midpoint on the lower edge and a change rate in y alone, the bar fills from the
        // bottom upwards at full width.
        m_bar->setMidpoint({0.5f, 0});
        m_bar->setChangeRate({0, 1});
        m_marker = m_bar.picture("activity_bar_thk_3.png").named("marker");

        // Stages count from 1 in the picture and layout names but from 0 in m_stages, so stage 1
        // is m_stages[0].
        for (int stage = 1; stage <= kStages; ++stage) {
            const auto panel = m_panel.picture(changeFileName(kStagePanel)).named("treatPanel");
            panel.layout(filled("treatPanel_%d", stage));
            panel.picture(dinnerOf(stage)).layout(filled("treatImage_%d", stage));
            const auto arrow =
                panel.picture("thk_arrow2.png").named("arrow").layout(filled("arrow_%d", stage));
            panel.picture(propOf(stage)).layout(filled("award_%d", stage));
            m_stages.push_back({panel, arrow});
        }
        m_panel.field("des.sorbeltreat", kBody, {750, 150}).layout("contentLabel");
        m_panel.button("common_btn_green_1.png", [this] { onClickBtnContinue(); })
            .title("common_res_continue", kButtonText, {242, 90})
            .layout("btn_Continue");
        // Runs after the pieces above have been given their layout names, so a new piece has to be
        // added before this call.
        applyLayout("PopupLayerActSorbelTreat");
        // Comes after the layout because it passes on the scale that the title has by then.
        if (isFestive()) m_title.fit(520, m_title->scale()); // between the leaves
    }

    // Stage 0 is the foot of the bar and stage 3 its top. On a bar 600 high, stage 2 lies at 600 *
    // 2 / 3 = 400.
    Vec2 markerPlace(int stage) const {
        const Size bar = m_bar->contentSize();
        return {bar.width / 2, bar.height * float(stage) / kStages};
    }

    // The fill is worked out from the marker's height, not from the stage, so the two agree even
    // in the middle of a move: 400 of 600 gives about 67 percent.
    void fillToMarker() { m_bar->setPercent(100 * m_marker->position().y / m_bar->contentSize().height); }

    // Lights at most one stage and puts the plain pictures back on the others. Stage 0 lights
    // none, since no index equals -1.
    void updateTreatUI(int stage, bool highlight) {
        for (int i = 0; i < kStages; ++i) {
            const bool lit = highlight && i == stage - 1;
            setPicture(m_stages[i].panel, lit ? "activity_bg_thk_2.png" : changeFileName(kStagePanel));
            setPicture(m_stages[i].arrow, lit ? "thk_arrow1.png" : "thk_arrow2.png");
        }
        m_marker.at(markerPlace(stage));
        fillToMarker();
    }

    void circleMove(int stage) {
        // The timer is named so that the end of the move can stop it; while the marker climbs, it
        // keeps the fill level with it.
        m_bar->every(kTick, "fill", [this](float) { fillToMarker(); });
        play(m_marker, {moveTo(0.5f, markerPlace(stage)), [this, stage] {
                            m_bar->stopTimer("fill");
                            // Setting the stage again puts marker and fill exactly on their end
                            // values and lights the panel reached.
                            updateTreatUI(stage, true);
                        }});
    }

    void onClickBtnContinue() {
        CSceneStage* map = CSceneStage::getInstance();
        // Without a map there is no level entry to open, so the button acts like the close button.
        if (!map) return layerClose();
        // Goes straight to closeThen and not through layerClose, so the section info layer is not
        // asked for on the way to the next level.
        closeThen([map] { map->openStageInfoWithMaxLevel(); });
    }

    Ui<Label> m_time;
    Ui<engine::ProgressSprite> m_bar;
    Ui<Node> m_marker;
    std::vector<StagePanel> m_stages;
};

POPUP_MAKER(PopupLayerActSorbelTreat)

// ---- the warning

bool PopupLayerActSTConfirmQuit::checkShowFaildLayer() {
    // There is nothing to lose outside a treat level or at stage 0. False tells the caller that no
    // warning was put up.
    if (!DataSorbelTreat.in_treat_level || currentStage() == 0) return false;
    PopupLayerManager::getInstance()->show(PopupLayerEnum_ActSTConfirmQuit, CSceneGame::getInstance(), kZ);
    return true;
}

bool PopupLayerActSTConfirmQuit::init() {
    constexpr TextStyle kLevel{
        .font = Font_TTF_FZCY, .size = 76, .color = 0xFFFCD3FF, .outline{0x3E1409FF, 4}};
    constexpr TextStyle kWarning{.font = Font_TTF_FZCY, .size = 54, .color = 0xAD2B00FF};
    // The pictures are numbered from 1, so stage 0 is raised to 1 here.
    const int stage = std::max(currentStage(), 1);
    const auto panel = makeFrame({.name = "PopupLayerActSTConfirmQuit",
                                  .sheet = kSheet,
                                  .panel = "single/level_information_box.png",
                                  .title = plain("Lv.%d", Play_LevelID),
                                  .titleStyle = kLevel,
                                  .titleAt{538, 1322},
                                  .closeName = "giveUpBtn",
                                  .closeAt{944, 1184}});
    panel.field("sorbeltreat.giveup", kWarning, {750, 300}).at(538, 970);
    panel.picture(dinnerOf(stage)).at(440, 600);
    const auto bubble = panel.picture("thk_img_propBg.png").at(720, 740);
    bubble.picture(propOf(stage)).atShare(0.52f, 0.54f);
    bubble.picture("common_res_fork_sign.png").scale(0.66f).atShare(0.68f, 0.33f);
    // The way out that keeps the treat: it calls keepGoing, while the close button is named for
    // giving up and leads to layerClose.
    panel.button("common_btn_green_4.png", [this] { keepGoing(); })
        .title("thk_playon", kButtonText.in(Font_TTF_FZCY), {323, 115})
        .named("keepGoingBtn")
        .at(530, 200);
    intoAnimate();
    return true;
}

// The give-up is carried out in the closing callback, before the next fail layer is asked for.
// Anything that closes this popup through layerClose therefore ends the attempt.
void PopupLayerActSTConfirmQuit::layerClose() {
    closeThen([] {
        selectGiveUp();
        showNextFaildLayer();
    });
}

POPUP_MAKER(PopupLayerActSTConfirmQuit)
