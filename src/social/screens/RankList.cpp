/*
 * Shows a long ranking with a small pool of row nodes and finds a place for the player's banner in
 * each frame. select() either asks for the rows or lays out those already there, and
 * showFreshList() does the latter for a reply. Laying out only clears the tags; refresh() then
 * draws the rows that are due, places the banner by them, and moves a climb on. That order
 * matters, because the banner and the climb look rows up by their tags.
 */
#include "social/screens/RankList.h"

#include <algorithm>
#include <cmath>

#include "events/pass/UserDataActivitySorbelPass.h"
#include "social/WorldRank.h"

using namespace ui;

bool RankList::init(int page, Size size, Docks docks) {
    if (!ScrollView::init(size)) return false;
    m_page = page;
    m_docks = docks;
    m_spinner = Ui{this}.frames("Waiting_%d.png", 1, 8, 1.0f / 12).additive().named("TAG_SP_LOADING");
    m_spinner.at(size.width / 2, size.height / 2).z(100);
    return true;
}

void RankList::select(bool on) {
    setVisible(on);
    // Without rows the page asks for them; with rows that aren't laid out it shows them and lets
    // the player climb; a list already laid out just becomes visible.
    if (on && rows().empty()) {
        setTouchEnabled(false);
        setLoading(!WorldRank::isAnswered(m_page));
        WorldRank::getRankData(m_page);
    } else if (on && !m_shown) {
        WorldRank::localRefresh(m_page);
        showList();
        // The climb needs the player's row, but showList() has just cleared the tags. The delay
        // gives refresh() time to draw the rows; without it the climb would end at once.
        play(this, {0.1, [this] { scrollBetweenOrder(myRank(), targetRank()); }});
    }
    updateMyBannder();
}

void RankList::showFreshList() {
    WorldRank::localRefresh(m_page);
    WorldRank::moveToTarget(m_page);
    showList();
    updateMyBannder();
}

void RankList::showList() {
    m_shown = true;
    setName("TAG_SV_SHOWED");
    setTouchEnabled(true);
    setLoading(false);
    const int lines = length() + (myRank() > length() ? 1 : 0); // one more for a player without a row
    setInnerSize({contentSize().width, float(lines) * kCellHeight});
    // A view 1339 high gives 7 + 2 = 9 nodes. It can touch 8 rows at most, with a part of one at
    // either edge, which leaves one to spare.
    const size_t poolSize = size_t(std::ceil(contentSize().height / kCellHeight)) + 2;
    while (m_cellPool.size() < poolSize)
        m_cellPool.push_back(Ui{this}.add(make<RankRow>(WorldRank::isByLevel(m_page), false)));
    jumpToOrder(myRank());
}

void RankList::clearCells() {
    // updateCells() skips an index that some row already carries, so a row that kept its tag would
    // keep its old contents.
    for (RankRow* row : m_cellPool)
        row->setTag(kNoTag);
    if (m_myBanner) m_myBanner->setVisible(false);
}

void RankList::removePassFrames() {
    for (RankRow* row : m_cellPool)
        row->showPassFrame(false);
}

void RankList::refresh() {
    if (m_shown && rows().empty()) { // a log-out, another account or a new day has taken the list away
        setLoading(true);
        m_shown = false;
        m_movingCell = nullptr;
        // Drops the delayed steps of a climb, which would otherwise act on a list that is gone.
        stopAll();
        setInnerSize(contentSize());
    }
    updateCells();
    if (visible() && m_myBanner) placeBanner();
    updateMyRank();
}

// ---- rows

float RankList::rowY(int index) const {
    // Rows count from the top but y from the bottom: in a list 2160 high, row 0 is centred at 2160
    // - 108 = 2052.
    return innerSize().height - (float(index) + 0.5f) * kCellHeight;
}

RankRow* RankList::rowAt(int index) const {
    const auto found = std::ranges::find(m_cellPool, index, &Node::tag);
    return index < 0 || found == m_cellPool.end() ? nullptr : *found;
}

void RankList::updateCells() {
    m_dueRows = m_shown ? std::min(int(m_cellPool.size()), length()) : 0;
    const float scrolled = innerSize().height + offset().y - contentSize().height;
    // Scrolled down by 500, the first row due is 500 / 216 = 2. The upper bound keeps the range
    // inside the list: with 20 rows and 9 nodes it starts at 11 at the latest.
    m_firstDue = std::clamp(int(scrolled / kCellHeight), 0, length() - m_dueRows);
    for (RankRow* row : m_cellPool) {
        const bool due = row->tag() >= m_firstDue && row->tag() < m_firstDue + m_dueRows;
        // The climbing row keeps its tag and stays visible even outside the range, or its node
        // could be reused in the middle of the climb. The others are freed before the next loop
        // looks for nodes.
        if (!due && row != m_movingCell) Ui{row}.tagged(kNoTag).shown(false);
    }
    for (int index = m_firstDue; index < m_firstDue + m_dueRows; ++index) {
        if (rowAt(index)) continue;
        const auto free = std::ranges::find(m_cellPool, kNoTag, &Node::tag);
        if (free != m_cellPool.end()) drawRow(*free, index);
    }
}

void RankList::drawRow(RankRow* row, int index) {
    // A reused node may still be moving or be enlarged from a climb, so its scale and actions are
    // reset.
    Ui{row}.tagged(index).shown(true).scale(1).at(row->position().x, rowY(index))->stopAll();
    row->refreshOrder(index + 1);
    RankCellInfo player = rows()[index];
    player.passFrame = player.passFrame && UserDataActivitySorbelPass::getInstance()->checkInActivityTime();
    row->show(player);
}

// ---- the banner

void RankList::updateMyBannder() {
    const bool wanted = visible() && (m_page >= WorldRank::FriendsLevel || !rows().empty());
    if (wanted && !m_myBanner)
        m_myBanner = Ui{make<RankRow>(WorldRank::isByLevel(m_page), true)}.named("myBanner").get();
    if (m_myBanner) m_myBanner->setVisible(wanted);
    if (!wanted) return;
    m_myBanner->refreshOrder(std::max(myRank(), 1));
    // This must follow refreshOrder(), whose number it overwrites: rank 250 in a list of 100 reads
    // "100+".
    if (myRank() > length()) m_myBanner->showOrderBeyond(length());
    m_myBanner->show(WorldRank::ownRow(m_page));
}

void RankList::placeBanner() {
    RankRow* own = m_movingCell ? m_movingCell : rowAt(myRank() - 1);
    if (own) {
        const float y = own->position().y + offset().y;
        // The own row may stick out by up to 20 below or 10 above the view before the banner
        // leaves it for a dock.
        const bool inView = y > kCellHeight / 2 - 20 && y < contentSize().height - kCellHeight / 2 + 10;
        if (m_movingCell || inView) return changeMyBanner(own, UiUtils::sizeToVec2(own->contentSize()) / 2);
    }
    const float x = contentSize().width / 2;
    if (docksAtTop()) return changeMyBanner(m_docks.parent, {x, m_docks.top});
    if (offset().y <= -1) return changeMyBanner(m_docks.parent, {x, m_docks.bottom});
    // At the list's end the banner takes the extra line: with 100 rows and 101 lines, rowY(100) is
    // 108. The lower limit keeps it inside a list without that line.
    changeMyBanner(content(), {x, std::max(rowY(length()), kCellHeight / 2)});
}

bool RankList::docksAtTop() const {
    if (myRank() < 1 || myRank() > length()) return myRank() < 1;
    if (offset().y > 0) return true; // dragged beyond its end
    if (innerSize().height + offset().y < contentSize().height) return false;
    // Docks on the side where the rank lies, seen from the middle of the drawn rows: with 9 rows
    // from index 20 the limit is 49 / 2 = 24, so rank 24 docks at the top and 25 at the bottom.
    return targetRank() <= (2 * m_firstDue + m_dueRows) / 2;
}

void RankList::changeMyBanner(Node* parent, Vec2 place) {
    if (m_myBanner->parent() != parent) {
        m_myBanner->leaveParent(false);
        parent->add(m_myBanner.get(), 10);
    }
    m_myBanner->setPosition(place);
}
