#include "engine/widgets/scroll_view.h"
#include "gamedata/DataGame.h"
#include "map/MapLayouts.h"
#include "map/scene/CSceneStage.h"
#include "storage/DataSave.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

namespace {

constexpr Size kList{910, 1216};
constexpr float kGap = 5;
constexpr int kStarsOfLevel = 3;
constexpr TextStyle kName{.size = 42, .color = 0xFFCF97FF, .outline{0x972B09FF, 5}};
constexpr TextStyle kCount{.font = Font_TTF_FZCY, .size = 90, .color = 0xFFDDB1FF, .outline{0x982B08FF, 5}};

void addStarCount(Ui<WbxButton> row, int chapter) {
    const int won = CDataSave::getInstance()->getHaveGetStarWithChapter(chapter);
    const int possible = CDataGame::getInstance()->getTotalLevelWithChapter(chapter) * kStarsOfLevel;
    const auto star = row.picture("map_icon_star.png").at(406, 74);
    const auto slash = row.group().at(star->position() + Vec2{140, 0}).scale(0.6f).label(plain("/"), kCount);
    slash.label(plain(won), kCount.colored(0xFFFFFFFF)).anchor(1, 0.5f).atShare(0, 0.5f);
    slash.label(plain(possible), kCount).anchor(0, 0.5f).atShare(1, 0.5f);
}

} // namespace

// Lists all chapters with their stars, the first at the bottom, and takes the map to the one that is tapped.
class PopupLayerMapSelect : public PopupLayerBase {
public:
    bool init() override {
        makeFrame({.name = "PopupLayerMapSelect",
                   .sheet = "popup_mapselect_#0",
                   .panel = "single/ice_cream_bg.png",
                   .panelName = "bgpanel"});
        initUI();
        intoAnimate();
        return true;
    }

private:
    void initUI() {
        makeTitle("stageselect_mapSelect").layout("title");
        makeCloseButton().named("btnClose").z(1).layout("closeBtn");
        m_panel.slice("common_res_bg_1.png", {70, 75, 60, 52}, {920, 1320}).layout("contentPanel");
        const auto list = m_panel.add(make<ScrollView>(kList)).layout("rankView");
        applyLayout("PopupLayerMapSelect");
        // Rows that are scrolled out of sight must not be tapped.
        m_panel.add(SwallowTouchLayer::create(kList)).at(list->position() - UiUtils::sizeToVec2(kList) / 2);

        float y = kGap;
        for (int chapter = 1; chapter <= CDataGame::getInstance()->getTotalChapterNum(); ++chapter) {
            const auto row = addRow(list, chapter);
            row.at(kList.width / 2, y + row->contentSize().height / 2);
            y += row->contentSize().height + kGap;
        }
        list->setInnerSize({kList.width, y});
        list->setOffset({});
    }

    Ui<WbxButton> addRow(Ui<ScrollView> list, int chapter) {
        const bool open = CDataSave::getInstance()->getCurrentMaxUnlockLevel() >=
                          CDataGame::getInstance()->getStartLevelWithChapter(chapter);
        const auto row = list.button(open ? "map_img_list_0.png" : "map_img_list_1.png",
                                     [this, chapter] { onClickChapterCallback(chapter); });
        row.inList().still().tagged(chapter).named(filled("chapter_%d", chapter));
        row->setZoomScale(0.96f);
        row->setTouchDownColor({255, 255, 255});
        row->m_bEnable = open;

        const int mapID = getMapIDWithChapter(chapter);
        const auto frame = row.picture("map_img_frame.png").at(142, 109);
        row.picture(open ? getMapIcon(mapID) : "map_icon_clock.png").at(frame->position());
        row.label(getMapNameWithMapID(mapID), kName).at(549, 140);
        addStarCount(row, chapter);
        return row;
    }

    void onClickChapterCallback(int chapter) {
        closeThen([chapter] {
            if (CSceneStage* map = CSceneStage::getInstance()) map->gotoFixedChapterScrollMap(chapter);
            PopupLayerManager::getInstance()->clear();
        });
    }
};
POPUP_MAKER(PopupLayerMapSelect)
