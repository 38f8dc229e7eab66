#include "popups/debug/SetMapLayer.h"

#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/Switches.h"
#include "map/MapLayouts.h"
#include "popups/debug/DebugPanel.h"

using namespace ui;

namespace {

constexpr int kPreviews[] = {21, 11, 19, 12, 20, 24, 26}, kLastLook = 46;
constexpr int kButtons = 14;
constexpr int kBehindZ = 10, kButtonZ = 20, kBeforeZ = 30;
constexpr char kPage[] = "preview", kScenery[] = "scenery";

float mapScale() {
    return VisibleRect::getVisibleSize().width / kMapPage.width;
}

Ui<Node> addScenery(const Parent& parent, int look) {
    std::string json, atlas;
    SorbelMatchCommon::getMapSpineWithID(look, json, atlas);
    const auto scenery = parent.skeleton(json, atlas).named(kScenery).scale(mapScale());
    perform(scenery, "", "breath");
    return scenery;
}

void addCornerButton(const Parent& page, Call click) {
    page.touchArea({200, 200}, std::move(click)).named("btnCorner").anchor(0, 1).atShare(0, 1).z(100);
}

void addMockUp(const Parent& layer, int number) {
    const auto button = layer.picture("gamemap_new_icon_notpass.png");
    button.scale(std::max(mapScale(), 0.9f)).z(kButtonZ).layout(filled("btn_%d", number));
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

bool SetMapLayer::init() {
    setName("SetMapLayer");
    SorbelMatchCommon::addTouchSwallow(this);
    initUiShotScreen();
    initLevelBtns();
    return true;
}

void SetMapLayer::initUiShotScreen() {
    const int look = kPreviews[s_previewsShown++ % std::size(kPreviews)];
    const auto page = showPage(look);
    addScenery(page, look).centred().z(kBeforeZ);
    addCornerButton(page, [this] { initUiShotScreen(); });
}

void SetMapLayer::initUiEdit() {
    const auto page = showPage(kLastLook);
    const auto scenery = addScenery(Ui<Node>{this}, kLastLook).at(page->position()).z(kBehindZ);
    addCornerButton(page, [scenery] { scenery.z(scenery->z() == kBehindZ ? kBeforeZ : kBehindZ); });
}

Ui<Node> SetMapLayer::showPage(int look) {
    for (const char* name : {kPage, kScenery})
        if (Node* earlier = child(name)) earlier->leaveParent();
    const auto page = Ui<Node>{this}.picture(SorbelMatchCommon::getMapBgWithID(look));
    return page.named(kPage).tagged(look).at(VisibleRect::center()).scale(mapScale());
}

void SetMapLayer::initLevelBtns() {
    for (int number = 1; number <= kButtons; ++number)
        addMockUp(Ui<Node>{this}, number);
    applyLayout(this, "SetMapLayer");
}

void addMapLayoutTool(Node* map) {
    if (Switch_Game_Test && Switch_SetNewMap) map->add(make<SetMapLayer>(), 100);
}
