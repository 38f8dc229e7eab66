/*
 * Draws one line of the ranking, used both for the rows of the list and for the player's banner.
 * init() builds the parts once, and show() and refreshOrder() then fill them again for each player
 * the node stands for, so they must set or hide whatever the last player left behind. Player data
 * and rank come in separately, which lets a climb renumber a row without touching its name or
 * head.
 */
#include "social/screens/RankRow.h"

#include "engine/shortened.h"
#include "ui/widgets/SpriteEx.h"
#include "ui/widgets/StreamLightLabel.h"

using namespace ui;

namespace {

constexpr int kMedals = 3, kNameSize = 44;
constexpr float kHeight = 207, kMiddle = 105;
// Shared by the plain and the golden name, which take turns in the same place.
constexpr Vec2 kNameAt{325, kMiddle};

struct Colours {
    uint32_t orderEdge, name, nameShadow, scoreOutline, caption, captionShadow;
};
constexpr Colours kPlain{0xAE8571FF, 0xBB5940FF, 0xA96553FF, 0xB74C09FF, 0x831B07FF, 0x925741FF};
constexpr Colours kOwn{0x3684B0FF, 0xFFFFFFFF, 0x3684B0FF, 0x2C7AA5FF, 0x074483FF, 0xBAFFFFFF};

} // namespace

bool RankRow::init(bool byLevel, bool own) {
    if (!NineSlice::init(engine::Frames::get("worldrank_cell_bg.png"), {50, 100, 50, 7})) return false;
    m_byLevel = byLevel;
    m_own = own;
    const float width = VisibleRect::getVisibleSize().width; // of the screen
    // The x set here is final for a row in the list: RankList::drawRow() keeps it and sets just y.
    // The row stays hidden until then.
    const auto self = Ui{this}.sized({width - 80, kHeight}).at(width / 2, 0).shown(false);
    const Colours& colours = own ? kOwn : kPlain;
    // The glow is 110 wider than the row and so reaches 55 beyond it on either side.
    if (own) self.slice("worldrank_cell_light.png", {150, 100, 19, 71}, {width + 30, 271}).centred();
    addOrder(colours.orderEdge);

    const TextStyle name{.font = Font_SYS_ArialBoldMT,
                         .size = kNameSize,
                         .color = colours.name,
                         .shadow{colours.nameShadow, -3}};
    // Rows by level leave 100 more for the trophy: on a screen 1080 wide the name gets 305 there
    // and 405 in rows by stars.
    m_name = self.field(plain(""), name, {width - (byLevel ? 775 : 675), 150}, 0, Align::Start);
    m_name.named("TAG_LAB_NAME_1").anchor(0, 0.5f).at(kNameAt).z(1);

    self.picture("worldrank_txt_board.png").at(width - 200, 75).z(1);
    m_score = self.label(plain("0000"), {.size = 44, .outline{colours.scoreOutline, 3}});
    m_score.named("TAG_LAB_SCORE").at(width - 200, 77).z(1);
    const TextStyle caption{.color = colours.caption, .shadow{colours.captionShadow, -3}};
    (byLevel ? Ui<Node>{self.label("top_players_lv", caption).fit(190)}
             : self.picture("worldrank_flag_star.png"))
        .at(width - 200, 145)
        .z(1);
    m_trophy = self.picture("worldrank_trophy.png").named("TAG_NODE_TROPHY").at(width - 360, kMiddle).z(1);
    m_scoreEx = self.label(plain("999"), {.outline{0x475AAAFF, 3}}).named("TAG_LAB_SCORE_EX");
    m_scoreEx.at(width - 360, kMiddle - 32).z(1);

    // Scaling the group shrinks the head and its frames together: a head of 167 appears about 120
    // wide.
    m_headNode = self.group().named("TAG_NODE_HEAD").scale(0.72f).at(234, 108).z(1);
    // The frames need the higher z because showHead() adds the head after them, and it would cover
    // them otherwise.
    m_frame = m_headNode.picture("head_frame_1.png").named("TAG_SP_HEAD_FRAME_1").scale(0.81f).at(0, -6).z(1);
    m_passFrame = m_headNode.picture("head_frame_2.png").named("TAG_SP_HEAD_FRAME_2").scale(0.81f).z(1);
    return true;
}

void RankRow::addOrder(uint32_t edge) {
    const Ui self{this};
    for (int rank = 1; rank <= kMedals; ++rank)
        m_medals[rank - 1] = self.picture(filled("worldrank_flag_%d.png", rank))
                                 .named(filled("TAG_SP_ORDER_%d", rank))
                                 .at(100, kMiddle)
                                 .z(2);
    // As a child of the first medal, the crown appears and vanishes with it.
    m_medals[0].picture("worldrank_flag_crown.png").at(240, 120);
    m_order = self.label(plain(""), TextStyle{.size = 60}.edged(edge, 4, -8)).named("TAG_LAB_ORDER_4");
    m_order.at(100, kMiddle).z(2);
}

void RankRow::show(const RankCellInfo& player) {
    showName(UiUtils::transPetName(player.name), player.passFrame);
    m_score->setString(std::to_string(player.score));
    // Fitted again after each new text, as the width depends on the digits.
    m_score.fit(160);
    m_scoreEx->setString(std::to_string(player.scoreEx));
    m_scoreEx.fit(120);
    // Rows by stars have a trophy too, but it stays hidden there, as it does for a count of zero.
    // The number follows it.
    m_trophy.shown(m_byLevel && player.scoreEx > 0);
    m_scoreEx.shown(m_trophy->visible());
    showHead(player.head);
    showPassFrame(player.passFrame);
}

// A golden name has a picture of its own, so it is made only when needed.
void RankRow::showName(const std::string& name, bool golden) {
    // The plain label gets the text even while hidden, because the golden one copies the shortened
    // name from it below.
    m_name.shown(!golden)->setString(engine::shortened(name, kNameSize, m_name->contentSize().width, 2));
    if (golden && !m_goldenName) {
        m_goldenName = createStreamLightTextField("", kNameSize, m_name->contentSize(), Align::Start,
                                                  Align::Centre, 0xEFC415FF, 0x913207FF, 0xFFEA0030, 0.6f);
        Ui{this}.add(m_goldenName.get(), 1).named("TAG_LAB_NAME_2").anchor(0, 0.5f).at(kNameAt);
    }
    if (m_goldenName) m_goldenName.shown(golden);
    if (golden) m_goldenName->setString(m_name->string());
}

void RankRow::showHead(const std::string& head) {
    const std::string picture = UiUtils::transHeadUrl(head, m_own);
    // Nodes are refilled often while the list scrolls, so a head that hasn't changed is kept
    // rather than built again.
    if (std::exchange(m_shownHead, picture) == picture) return;
    if (m_head) m_head->leaveParent();
    constexpr Size kSize{167, 167};
    m_head = m_headNode.add(UiUtils::checkUseFbHead(head, m_own)
                                ? SpriteEx::createWithUrl(picture, kSize, "head_icon_1.png")
                                : SpriteEx::createWithUrl({}, kSize, picture));
    m_head.named("TAG_SP_HEAD");
}

void RankRow::showPassFrame(bool on) {
    m_frame.shown(!on);
    m_passFrame.shown(on);
}

void RankRow::refreshOrder(int rank) {
    // Rank 2 shows the second medal and no number; rank 4 hides the three medals and shows "4".
    for (int medal = 1; medal <= kMedals; ++medal)
        m_medals[medal - 1].shown(rank == medal);
    m_order.shown(rank > kMedals)->setString(std::to_string(rank));
    m_order.fit(110);
}

void RankRow::showOrderBeyond(int rows) {
    // Changes the text alone. Whether the label is visible was settled by the refreshOrder()
    // before it.
    m_order->setString(filled("%d+", rows));
    m_order.fit(110);
}
