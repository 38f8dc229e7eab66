/*
 * Runs a carousel of offers that checks itself in each frame. An update moves the dots' mark,
 * looks at which offers still hold, then carries out a pending jump or counts towards the next
 * turn. A changed set of offers has refreshUI rebuild the pages, and an empty one makes the
 * carousel leave. Going round rests on copies at both ends: scrollEvent notes the arrival at a
 * copy, and a later update jumps to the real page.
 */
#include "level/screens/end/LoopPagePurchase.h"

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/messages/MessageCenter.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "store/IapManager.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

namespace {

constexpr float kTurnEvery = 5; // seconds

void announceChange() {
    dk::MessageCenter::getInstance()->postMessage(Msg_LoopPagePurchase_Change);
}

} // namespace

LoopPagePurchase::Types LoopPagePurchase::checkShowTypes(Types types) {
    std::erase_if(types, [](EPurchaseType type) {
        // A type other than these two is dropped as well. The order of the rest is kept, which
        // updateTypes needs when it compares lists.
        return !(type == RebornPromotion ? checkShowRebron() : type == SorbelPass && checkShowSorbelPass());
    });
    return types;
}

bool LoopPagePurchase::checkShowRebron() {
    return UserDataActivityRebornPromotion::getInstance()->checkShowGift();
}

bool LoopPagePurchase::checkShowSorbelPass() {
    const UserDataActivitySorbelPass& pass = *UserDataActivitySorbelPass::getInstance();
    return pass.checkCanPurchase() && pass.getProduct();
}

bool LoopPagePurchase::init(Types types) {
    if (!PageView::init(kPageSize)) return false;
    setName("LoopPagePurchase");
    setMargin(30);
    setTurnTime(0.5f);
    setListener([this](ScrollView*, engine::ScrollEvent event) { scrollEvent(event); });
    m_allTypes = std::move(types);
    return true;
}

void LoopPagePurchase::onExit() {
    // The dots are a child of the parent, so they wouldn't vanish along with the carousel.
    if (m_indicator) m_indicator->setVisible(false);
    PageView::onExit();
}

void LoopPagePurchase::update(float dt) {
    PageView::update(dt);
    // Comes before updateTypes so that in the first frame the dots already exist when refreshUI
    // passes them their count.
    updateIndicator();
    if (UiUtils::checkShowWaitingLayer()) return; // no page is taken away under a purchase
    // The pages are new or the carousel has left its parent, so nothing more may be done with them
    // in this frame.
    if (updateTypes()) return;
    if (m_forcedPage != kNoPage) return jumpToPage(std::exchange(m_forcedPage, kNoPage));
    updateAutoTurn(dt);
}

void LoopPagePurchase::updateIndicator() {
    if (!m_indicator) return makeIndicator();
    // With three offers the pages are 0 to 4: page 1 gives (1 + 2) % 3 = 0, the copy at 0 gives 2
    // and the copy at 4 gives 0, so a copy marks the same dot as its original.
    m_indicator->selectedIndex(loops() ? (currentPage() + offerCount() - 1) % offerCount() : currentPage());
}

void LoopPagePurchase::makeIndicator() {
    const auto dots = Ui{parent()}.add(make<LoopPageIndicator>(), z()).named("LoopPageIndicator");
    dots.at(position() - Vec2{0, kPageSize.height / 2 + 40});
    dots->setFiles("carousel_point_1.png", "carousel_point_2.png");
    dots->setInterval(72);
    m_indicator = dots.get();
}

bool LoopPagePurchase::updateTypes() {
    Types types = checkShowTypes(m_allTypes);
    if (types.empty()) {
        announceChange();
        leaveParent();
        return true;
    }
    if (types == m_shownTypes) return false;
    m_shownTypes = std::move(types);
    refreshUI();
    return true;
}

void LoopPagePurchase::updateAutoTurn(float dt) {
    // While a finger is down the sum isn't even reached, so no time builds up.
    if (!m_turning || (m_sinceTurn += dt) < kTurnEvery) return;
    m_sinceTurn = 0;
    turnToPage(currentPage() + 1);
}

// A copy gives way to the page that it looks like.
void LoopPagePurchase::scrollEvent(engine::ScrollEvent event) {
    if (event != engine::ScrollEvent::Arrived || !loops()) return;
    // With two offers the pages are 0 to 3: arriving at 0 asks for page 2, arriving at 3 asks for
    // page 1.
    if (currentPage() == 0) m_forcedPage = offerCount();
    if (currentPage() == offerCount() + 1) m_forcedPage = 1;
}

void LoopPagePurchase::refreshUI() {
    stopScrolling();
    removeAllPages();
    Types pages = m_shownTypes;
    // Offers A and B become the pages B, A, B, A, and the view starts at page 1, the real A.
    if (loops()) {
        pages.insert(pages.begin(), m_shownTypes.back());
        pages.push_back(m_shownTypes.front());
    }
    for (const EPurchaseType type : pages) {
        const auto page =
            Ui{make<Node>()}.sized(kPageSize).anchor(0.5f, 0.5f).named(filled("page%d", pageCount()));
        addPage(page);
        type == RebornPromotion ? makeRebron(page) : makeSorbelPass(page);
    }
    if (loops()) jumpToPage(1);
    if (m_indicator) m_indicator->setPointCount(offerCount());
    // A jump asked for under the old pages would point into the wrong list now.
    m_forcedPage = kNoPage;
    m_sinceTurn = 0;
    announceChange();
}

// ---- fingers

bool LoopPagePurchase::onTouchBegan(Touch* touch, Event* event) {
    if (!PageView::onTouchBegan(touch, event)) return false;
    m_turning = false;
    m_sinceTurn = 0;
    return true;
}

void LoopPagePurchase::onTouchEnded(Touch* touch, Event* event) {
    PageView::onTouchEnded(touch, event);
    fingerLifted();
}

void LoopPagePurchase::onTouchCancelled(Touch* touch, Event* event) {
    PageView::onTouchCancelled(touch, event);
    fingerLifted();
}

// A mere tap has stopped a turn that was under way.
void LoopPagePurchase::fingerLifted() {
    m_turning = true;
    if (!dragging()) turnToPage(currentPage());
}

void LoopPagePurchase::buyRebornPromotion(const std::string& identifier) {
    // Asked again at the tap, since update leaves old pages standing while the waiting layer is
    // up.
    if (checkShowRebron()) IapManager::getInstance()->purchase(identifier);
}

void LoopPagePurchase::buySorbelPass() {
    if (checkShowSorbelPass())
        PopupLayerManager::getInstance()->show(PopupLayerEnum_ActSorbelPassPurchase, engine::Stage::scene(),
                                               z());
}
