// The garden's gift boxes. The server's reply grants their awards; here they are asked for and shown.

#include <algorithm>

#include "base/json.h"
#include "core/Constants.h"
#include "core/text/Text.h"
#include "events/minor/UserDataActivityNine.h"
#include "map/MapShows.h"
#include "map/nine/LayerStageMapActvityNine.h"
#include "map/scene/MapPopups.h"
#include "net/RequestKinds.h"
#include "popups/awards/PopupLayerFullScreenAward.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/notices/PopupLayerException.h"

using namespace ui;
using engine::Button;

namespace {

// The skeleton that opens, for each gift that the garden has room for.
constexpr int kOpeningBoxes[] = {4, 2, 7};
constexpr int kShadeZ = 998, kAwardZ = 999; // on the running scene
constexpr int kClaimedBefore = 1;           // a reply's status

UserDataActivityNine& nine() {
    return *UserDataActivityNine::getInstance();
}

bool claimable(int level) {
    return nine().getStarWithLevel(level) > 0 && !nine().getGiftBoxHadCliam(level);
}

void showAward(const std::string& award) {
    engine::Stage::scene()->add(PopupLayerFullScreenAward::create(award), kAwardZ);
}

} // namespace

void LayerStageMapActvityNine::addGiftButtons() {
    for (const auto& [level, award] : DataActivityNine.giftBoxes)
        m_gifts.push_back({level, award});
    for (size_t i = 0; i < std::min(m_gifts.size(), std::size(kOpeningBoxes)); ++i) {
        const auto button = m_garden.add(
            make<Button>(Button::Pictures::fromFrames(filled("reward_giftbox_%d.png", i + 1))), kDecorationZ);
        button->setHandler([this, i](Button*, Button::Event event) {
            if (event == Button::Event::Released && !m_inputLocked) onGiftClick(i);
        });
        m_gifts[i].button = button.tagged(int(i)).layout(filled("gift_btn_%d", i + 1));
    }
}

void LayerStageMapActvityNine::addGiftBoxes() {
    for (size_t i = 0; i < m_gifts.size() && m_gifts[i].button; ++i) {
        const std::string name = filled("gift_box%d", i + 1);
        const auto box = m_garden.skeleton(name, name + "#0.atlas").named(name).z(kDecorationZ);
        perform(box.at(m_gifts[i].button->position() + Vec2{0, 30}).scale(0.36f), "", "4");
        m_gifts[i].box = box;
    }
}

// A box dances once the level after it is reached, so the one on the last level never does.
void LayerStageMapActvityNine::setCurrentGift() {
    for (const Gift& gift : m_gifts) {
        if (!gift.button) continue;
        const bool dances = claimable(gift.level) && gift.level < nine().maxUnlockLevel();
        Ui{gift.button}.shown(!nine().getGiftBoxHadCliam(gift.level)).opacity(dances ? 0 : 255);
        gift.box->setVisible(dances);
    }
}

void LayerStageMapActvityNine::onGiftClick(size_t index) {
    const Gift& gift = m_gifts[index];
    if (claimable(gift.level)) return claimGiftBox(index);
    const std::string hint =
        dk::replace_all_distinct(translated("map9.gift.tips"), "[I]", std::to_string(gift.level));
    PopupLayerAwardPreview::show({.position = m_garden->toWorld(gift.button->position()),
                                  .anchorSize{0, 60},
                                  .award = gift.award,
                                  .hint = hint});
}

bool LayerStageMapActvityNine::tryClaimAward() {
    const auto gift = std::ranges::find(m_gifts, m_lastEnteredLevel, &Gift::level);
    if (gift == m_gifts.end() || !claimable(gift->level)) return false;
    claimGiftBox(size_t(gift - m_gifts.begin()));
    return true;
}

void LayerStageMapActvityNine::claimGiftBox(size_t index) {
    nine().requestClaimGiftBox(m_gifts[index].level);
    claim(this, {.request = RequestNet_ClaimGiftBoxActNine,
                 .reply = Msg_ClaimGiftBoxActNine,
                 .good = anyReply,
                 .granted = [this](void* document) { onClaimReply(document); },
                 .failed =
                     [this](ExceptionState state) {
                         if (state == ExceptionState_Network) m_retryOnConfirm = true;
                         addToMap(PopupLayerException::create(state));
                     }});
}

void LayerStageMapActvityNine::onClaimReply(const void* document) {
    namespace json = engine::json;
    if (!document) return addToMap(PopupLayerException::create(ExceptionState_Network));
    const json::Value& reply = *static_cast<const json::Value*>(document);
    if (const int status = json::getInt(reply, "status"); status != 0)
        return addToMap(PopupLayerException::create(status == kClaimedBefore ? ExceptionState_Receive
                                                                             : ExceptionState_Data));
    m_retryOnConfirm = false;
    openGiftBox(json::getInt(reply, "level"), json::getText(reply, "award"));
}

void LayerStageMapActvityNine::openGiftBox(int level, const std::string& award) {
    const auto gift = std::ranges::find(m_gifts, level, &Gift::level);
    if (gift == m_gifts.end() || !gift->button) return showAward(award);
    gift->button->setVisible(false);
    gift->box->setVisible(false);
    beginWait(this, kNoSpinner);

    const Ui scene{engine::Stage::scene()};
    const std::string number = std::to_string(kOpeningBoxes[gift - m_gifts.begin()]);
    const auto box = scene.skeleton("icon_box" + number, "icon_box" + number + "#0.atlas", number).z(kAwardZ);
    perform(box, "", "Animations0");
    dropGift({.box = box,
              .shade = scene.shade(kGiftShade).z(kShadeZ),
              .fallSeconds = 0.3f,
              .opening = "Animations1",
              .opened = "Animations2",
              .openSeconds = 1.1f,
              .then = [garden = Weak(this), award] {
                  showAward(award);
                  if (garden) endWait(garden);
              }});
}
