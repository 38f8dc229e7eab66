#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/Switches.h"
#include "map/MapLayouts.h"
#include "popups/debug/DebugPanel.h"
#include "ui/Kit.h"

using namespace ui;

namespace {

constexpr int kPreviews[] = {21, 11, 19, 12, 20, 24, 26}; // looks of the map
constexpr int kButtons = 14;

// A tool for working out where the level buttons of a map go: mock-ups, which the layout editor moves, over
// one look of the map after the other. A tap on its upper left corner shows the next.
class SetMapLayer final : public engine::Layer {
public:
    bool init() override;

private:
    void initUiShotScreen();
    void initLevelBtn(int number);
    static float mapScale() { return VisibleRect::getVisibleSize().width / kMapPage.width; }

    static inline size_t s_previewsShown = 0;
};

bool SetMapLayer::init() {
    setName("SetMapLayer");
    SorbelMatchCommon::addTouchSwallow(this);
    initUiShotScreen();
    for (int number = 1; number <= kButtons; ++number)
        initLevelBtn(number);
    applyLayout(this, "SetMapLayer");
    return true;
}

void SetMapLayer::initUiShotScreen() {
    const int look = kPreviews[s_previewsShown++ % std::size(kPreviews)];
    const auto page = Ui<Node>{this}.picture(SorbelMatchCommon::getMapBgWithID(look));
    page.named("preview").tagged(look).at(VisibleRect::center()).scale(mapScale());

    std::string json, atlas;
    SorbelMatchCommon::getMapSpineWithID(look, json, atlas);
    if (!json.empty()) perform(page.skeleton(json, atlas).centred().z(30), "", "breath");

    constexpr Size kCorner{200, 200};
    const auto next = [this, page] {
        initUiShotScreen();
        page->leaveParent();
    };
    page.touchArea(kCorner, next)
        .named("btnNext")
        .at(kCorner.width / 2, page->contentSize().height - kCorner.height / 2)
        .z(100);
}

void SetMapLayer::initLevelBtn(int number) {
    const auto button = Ui<Node>{this}.picture("gamemap_new_icon_notpass.png");
    button.scale(std::max(mapScale(), 0.9f)).z(20).layout(filled("btn_%d", number));
    button.label(plain(number), TextStyle{.font = Font_TTF_FZCY, .size = 80}.outlined(0x2B3A86FF, 5))
        .atShare(0.5f, 0.67f);
    button.picture("gamemap_new_icon_star3.png").centred();
    for (const float x : {-30, 30}) {
        const auto head = button.picture("friends_head_tx_bg.png").scale(0.5f).z(20);
        head.at(UiUtils::sizeToVec2(button->contentSize()) / 2 + Vec2{x, 120});
        head.picture("head_frame_1.png")
            .scale(0.81f)
            .z(2)
            .at(UiUtils::sizeToVec2(head->contentSize()) / 2 - Vec2{0, 8});
    }
}

} // namespace

void addMapLayoutTool(Node* map) {
    if (Switch_Game_Test && Switch_SetNewMap) map->add(make<SetMapLayer>(), 100);
}
