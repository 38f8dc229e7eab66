/*
 * Fills the bubble with a sentence above a row of event icons and keeps both up to date. In each
 * frame update compares the number of running events and the doubling with the copies in m_data,
 * then leaves the bubble alone, closes it or has refreshUI build the body anew. refreshUI draws
 * from m_data alone, so that has to be changed first.
 */
#include "ui/notices/PopupLayerCollectPreview.h"

#include "gamedata/ActivityManager.h"
#include "gamedata/DebugSwitches.h"
#include "net/NetDataActivity2.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

constexpr float kIconsHeight = 160, kIconStep = 180;
constexpr int kHardLevelPoints = 3;
constexpr TextStyle kPoints{.size = 96, .color = 0x913207FF, .outline{0xFFF5D5FF, 6}};
constexpr TextStyle kDoubledPoints{.size = 96, .color = 0xB3FF37FF, .outline{0x2E6808FF, 6}};

} // namespace

bool PopupLayerCollectPreview::init(const CollectPreviewData& data) {
    m_data = data;
    makeBubble(data.position, data.anchorSize, data.direction);
    setNeedNotificationWhenExit(false); // the popup that it explains is still open
    refreshUI();
    intoAnimate();
    everyFrame(true);
    return true;
}

void PopupLayerCollectPreview::refreshUI() {
    // This runs again after each change, so the old sentence and icons have to go first. The arrow
    // is no child of the body and stays.
    m_body->removeChildren();
    const char* key = m_data.points != kHardLevelPoints ? "Sorbelpass_044"
                      : m_data.doubled                  ? "Sorbelpass_043"
                                                        : "Sorbelpass_042";
    const float middle = m_data.width / 2, textWidth = m_data.width - 2 * kMargin.width;
    const auto sentence =
        m_body.add(createRichLabel(2 * textWidth, {{translated(key), kSentence}}, Align::Centre));
    sentence.scale(0.5f).anchor(0.5f, 0).at(middle, kMargin.height + kIconsHeight);
    for (size_t i = 0; i < m_data.events.size(); ++i)
        addEvent(m_data.events[i],
                 {rowX(i, m_data.events.size(), kIconStep, middle), kMargin.height + kIconsHeight / 2});
    // Only the sentence varies in height, and half of it counts because it is shown at half scale:
    // 200 gives 100 + 2 * 40 + 160 = 340.
    setBodySize({m_data.width, sentence->contentSize().height / 2 + 2 * kMargin.height + kIconsHeight});
}

void PopupLayerCollectPreview::addEvent(int event, Vec2 place) {
    const auto node = m_body.group().named(filled("event%d", event)).at(place);
    if (event == NetDataActivity2::SorbelCup) node.picture("act_sorbelcup_icon.png").scale(0.5f).at(-35, -5);
    if (event == NetDataActivity2::SorbelPass)
        node.picture("act_sorbelpass_icon.png").rotated(20).scale(0.7f).at(-35, -5);
    node.label(plain("X%d", m_data.points * (m_data.doubled ? 2 : 1)),
               m_data.doubled ? kDoubledPoints : kPoints)
        .scale(0.5f)
        .at(35, -35);
}

void PopupLayerCollectPreview::update(float) {
    std::vector<int> events = ActivityManager::getInstance()->checkCollectActivitys();
    const bool doubled = Debug::DoubleCollect.isOn();
    // A level of one point keeps its bubble while doubling is on, since it then earns 2.
    if (events.empty() || (m_data.points == 1 && !doubled)) {
        // Without this, the next frames would ask for the close again while the bubble is still
        // shrinking.
        everyFrame(false);
        return layerClose();
    }
    if (events.size() == m_data.events.size() && doubled == m_data.doubled) return;
    m_data.events = std::move(events);
    m_data.doubled = doubled;
    refreshUI();
}
