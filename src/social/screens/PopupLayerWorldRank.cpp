/*
 * Stacks three bars, hangs two tabs with two lists each below them, and keeps the lists in step
 * with the ranking data. A tap on a tab runs through changeType() to changePage(), which selects
 * one RankList and deselects the others. init() has to make the tabs before the pages and the
 * Facebook area, which hang on the tabs' nodes, and it selects a tab after that because selecting
 * touches every button and list. In each frame update() asks for data, adapts the friends' tab to
 * the connection and then refreshes the lists, while replies arrive as messages.
 */
#include "core/Constants.h"
#include "engine/widgets/button.h"
#include "social/Binding.h"
#include "social/SocialProvider.h"
#include "social/WorldRank.h"
#include "social/screens/FacebookButton.h"
#include "social/screens/RankList.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;
using engine::Button;

namespace {

enum Type : int { WorldTab, FriendsTab }; // the tabs, with two pages each
// A page's number holds both its tab and its place there: page 3 gives 3 / 2 = tab 1 and 3 % 2 =
// the second button.
constexpr int kTypes = 2, kPagesOfType = 2;

const Rect kBarCaps{4, 4, 100, 100};
constexpr float kTitleBarHeight = 199, kTabBarHeight = 174, kPageBarHeight = 208;
constexpr float kFacebookAreaHeight = 220; // under the friends' lists
constexpr TextStyle kInvitation{.size = 48, .color = 0xFFFDE1FF, .outline{0xBB5237FF, 3}};

} // namespace

// The leaderboard, which fills the screen: the world and the player's friends, by level and by stars.
class PopupLayerWorldRank : public PopupLayerBase {
public:
    bool init() override;
    void onExit() override;
    void update(float dt) override;
    // The screen comes and goes without an animation, but outAnimate() still has to run its
    // callback, or whatever waits for the end of the animation would never happen.
    void intoAnimate(Call) override {}
    void outAnimate(Call then) override { then(); }

private:
    struct Tab {
        Ui<Node> content, background, title;
        Ui<WbxButton> button;
        // The page to return to when this tab is chosen again; it always belongs to this tab.
        int lastPage = 0;
    };

    Ui<Node> addBars(float notchOffset);
    void addTab(int type, Ui<Node> pageBar, float height);
    void createPage(int page, float worldListHeight);
    void addFacebookArea();
    void hearMessages();

    void changeType(int type);
    void changePage(int page);
    void showFriends(WorldRank::Friends state);

    Size m_size;
    Tab m_tabs[kTypes];
    Ui<Button> m_pageButtons[WorldRank::kPages];
    Ui<RankList> m_pageViews[WorldRank::kPages];
    Ui<Node> m_connectButton, m_shareButton, m_trophyPanel, m_otherLoginText;
    int m_currentPage = 0;
};
POPUP_MAKER(PopupLayerWorldRank)

bool PopupLayerWorldRank::init() {
    makeFrame({.name = "PopupLayerWorldRank", .sheet = "popup_worldrank_#0"});
    WorldRank::open();
    m_size = VisibleRect::getVisibleSize();
    m_panel = self().piecePanel("worldrank_panel_1.png", m_size, kBarCaps).at(VisibleRect::center());
    const float notchOffset = UiUtils::getNotchTopWithFactor() / 2;
    const auto pageBar = addBars(notchOffset);
    // The 50 gives back what the bars overlap, 20 at the tab bar and 30 at the page bar. On a
    // screen 1920 high without a notch this makes 1920 - 581 + 50 = 1389, which is where the page
    // bar ends.
    const float height =
        m_size.height - (notchOffset + kTitleBarHeight + kTabBarHeight + kPageBarHeight) + 50;
    addTab(WorldTab, pageBar, height);
    addTab(FriendsTab, pageBar, height - kFacebookAreaHeight);
    for (int page = 0; page < WorldRank::kPages; ++page)
        createPage(page, height - 50);
    addFacebookArea();
    changeType(WorldTab);
    hearMessages();
    // Frames start last, since update() uses the buttons, lists and labels made above.
    everyFrame(true);
    return true;
}

void PopupLayerWorldRank::onExit() {
    // The flag is global and would outlast the popup, so it is reset on the way out.
    G_LoginNotShare = false;
    PopupLayerBase::onExit();
}

// ---- building

// Each bar hangs on the one above it. Returns the lowest.
Ui<Node> PopupLayerWorldRank::addBars(float notchOffset) {
    const float width = m_size.width;
    const auto hang = [width](const Parent& on, Name picture, float height, float y) {
        return on.piecePanel(picture, {width, height}, kBarCaps).anchor(0.5f, 1).at(width / 2, y);
    };
    const auto titleBar =
        hang(m_panel, "worldrank_panel_2.png", notchOffset + kTitleBarHeight, m_size.height).z(1);
    const auto line = titleBar.picture("worldrank_line.png").at(width - 200, 105 + notchOffset / 2);
    // The line grows by exactly the notch's share: a picture 100 high with an offset of 40 is
    // scaled by 1.4 to 140. Its place moves up by half of that, so the lower end stays where it
    // was.
    line.scale(1, 1 + notchOffset / line->contentSize().height);
    constexpr TextStyle kHeading{
        .size = 72, .color = 0xFDF0E3FF, .outline{0x8F341EFF, 3}, .shadow{0xD4745AFF, -10}};
    titleBar.label("top_players_Title", kHeading).fit(UiUtils::TitleLongLimit).at(width / 2, 105);
    titleBar.button("worldrank_btn_close.png", [this] { layerClose(); })
        .named("closeBtn")
        .at(width - 100, 105)
        .z(1);
    const auto tabBar = hang(titleBar, "worldrank_panel_3.png", kTabBarHeight, 20).z(-1);
    return hang(tabBar, "worldrank_panel_4.png", kPageBarHeight, 30);
}

void PopupLayerWorldRank::addTab(int type, Ui<Node> pageBar, float height) {
    Tab& tab = m_tabs[type];
    // The first page of the tab: 0 for the world and 2 for the friends.
    tab.lastPage = type * kPagesOfType;
    tab.background =
        pageBar.piecePanel("worldrank_panel_5.png", {m_size.width - 20, height}, {50, 50, 20, 20});
    tab.background.anchor(0.5f, 1).at(m_size.width / 2, 4);

    const Size size{std::max(0.4f * m_size.width, 465.0f), 139};
    // The centres lie at one and three quarters of the width.
    const float x = m_size.width / 4 * float(2 * type + 1);
    const auto addFace = [&](const Parent& on, Name picture) {
        return on.slice(picture, {200, 50, 65, 39}, size).anchor(0.5f, 0).at(x, kPageBarHeight - 20);
    };
    // The normal face is always there. The pressed one belongs to the tab's content and covers it
    // while that is shown, so changeType() needn't swap pictures.
    addFace(pageBar, "worldrank_btn1_normal.png").z(-1);
    // This group also takes the page buttons, so hiding it takes them away together with the
    // pressed face.
    tab.content = pageBar.group(pageBar->contentSize());
    addFace(tab.content, "worldrank_btn1_press.png");
    tab.button = pageBar.touchArea({size.width, size.height - 20}, [this, type] { changeType(type); });
    tab.button.named(filled("typeButton_%d", type)).at(x, kPageBarHeight + 45).z(10);
    tab.title = pageBar
                    .label(type == WorldTab ? "top_players_wo" : "top_players_fr",
                           {.size = 55, .outline{0xBB5237FF, 3}})
                    .fit(size.width - 60)
                    .at(tab.button->position())
                    .z(10);
}

void PopupLayerWorldRank::createPage(int page, float worldListHeight) {
    const Tab& tab = m_tabs[page / kPagesOfType];
    constexpr char kPressed[] = "worldrank_btn2_press.png";
    const auto button = tab.content.add(
        make<Button>(Button::Pictures::fromFrames("worldrank_btn2_normal.png", kPressed, kPressed)));
    button.title(WorldRank::isByLevel(page) ? "top_players_lv" : "top_players_st",
                 {.size = 55, .shadow{0x6F2704FF, -10}}, {150, 64});
    button.named(filled("pageButton_%d", page));
    button.at(m_size.width / 4 * float(2 * (page % kPagesOfType) + 1), kPageBarHeight / 2);
    button->setHandler([this, page](Button*, Button::Event event) {
        if (event == Button::Event::Released) changePage(page);
    });
    m_pageButtons[page] = button;

    // The friends' lists end higher to leave room for the Facebook button. With a world list of
    // 1339 theirs is 1119 high and the lower dock rises from 140 to 360, while the upper dock
    // stays at 1279 for both.
    const float raised = page >= WorldRank::FriendsLevel ? kFacebookAreaHeight : 0;
    const RankList::Docks docks{m_panel, worldListHeight - 60, 140 + raised};
    m_pageViews[page] =
        tab.background.add(make<RankList>(page, Size{m_size.width, worldListHeight - raised}, docks));
    m_pageViews[page].at(-10, 42);
}

void PopupLayerWorldRank::addFacebookArea() {
    const Ui<Node> background = m_tabs[FriendsTab].background;
    const Vec2 below{background->contentSize().width / 2, -120};
    // The connect and share buttons have the same place, so they must not be visible together;
    // showFriends() sees to that in each frame.
    m_connectButton = facebookButton(background, WorldRank::loginFB).named("connectButton").at(below);
    if (wasNeverBound()) addLoginAward(m_connectButton);
    m_shareButton = background.button("common_btn_green_1.png", WorldRank::shareFB)
                        .title("popup_award_share", kButtonText, {242, 90})
                        .named("shareButton")
                        .at(below);
    m_trophyPanel = background.picture("worldrank_centent_trophy.png").named("trophyPanel").centred().z(10);
    m_trophyPanel.picture("worldrank_centent_trophy_bg.png").centred().z(-1);
    m_trophyPanel.field("facebook_fd_look", kInvitation, {700, 650})
        .at(m_trophyPanel->contentSize().width / 2, -200);
    m_otherLoginText = m_tabs[FriendsTab]
                           .content.field("top_players_cp", kInvitation.sized(42), {m_size.width - 160, 300})
                           .centred();
}

void PopupLayerWorldRank::hearMessages() {
    // A reply without data is ignored, and so is one for a page that isn't in front. Such a page
    // lays out its rows in RankList::select() when the player turns to it.
    listen(this, Msg_GetWorldRank, [this](void* reply) {
        if (reply && WorldRank::pageOf(*static_cast<const rapidjson::Value*>(reply)) == m_currentPage)
            m_pageViews[m_currentPage]->showFreshList();
    });
    listen(this, Msg_LoginFacebookSuccess, [this] {
        for (RankList* list : m_pageViews)
            list->clearCells();
    });
    listen(this, Msg_SorbelPass_ResetData, [this] {
        for (RankList* list : m_pageViews)
            list->removePassFrames();
    });
}

// ---- selecting

void PopupLayerWorldRank::changeType(int type) {
    // The chosen tab's button is switched off, so a second tap on it can't select the page again.
    for (int each = 0; each < kTypes; ++each) {
        const Tab& tab = m_tabs[each];
        tab.content.shown(each == type);
        tab.background.shown(each == type);
        tab.button->m_bEnable = each != type;
        tab.title.tinted(each == type ? Color3B{255, 253, 241} : Color3B{255, 253, 105});
    }
    changePage(m_tabs[type].lastPage);
}

void PopupLayerWorldRank::changePage(int page) {
    // The page is also stored in its tab, which is how changeType() finds it later.
    m_currentPage = m_tabs[page / kPagesOfType].lastPage = page;
    for (int each = 0; each < WorldRank::kPages; ++each) {
        m_pageButtons[each]->setEnabled(each != page);
        m_pageViews[each]->select(each == page);
    }
}

// ---- each frame

void PopupLayerWorldRank::update(float) {
    WorldRank::tryUpdateWorldData(m_currentPage);
    showFriends(WorldRank::tryUpdateFriendData());
    // Hidden lists are refreshed too, so one that loses its rows off screen is reset and asks for
    // them again when it is next selected.
    for (RankList* list : m_pageViews)
        list->refresh();
}

// Sets the whole friends' tab from the state alone, so it can run in each frame and needs no
// memory of the last one. With another service neither button is shown, without a connection the
// connect button is, and in the remaining states the share button.
void PopupLayerWorldRank::showFriends(WorldRank::Friends state) {
    using enum WorldRank::Friends;
    const bool connected = state != OtherService && state != NotConnected;
    m_shareButton.shown(connected);
    m_connectButton.shown(state == NotConnected);
    m_otherLoginText.shown(!connected);
    m_trophyPanel.shown(!connected);
    for (const int page : {WorldRank::FriendsLevel, WorldRank::FriendsStars}) {
        // The spinner stays until the friends' ids are known and this page has its own answer, so
        // one of the two pages can be ready while the other still waits.
        const bool waiting = connected && (state == WaitingForIds || !WorldRank::isAnswered(page));
        m_pageButtons[page].shown(connected);
        m_pageViews[page]->setLoading(waiting);
        if (waiting || !connected) m_pageViews[page]->setTouchEnabled(false);
    }
    if (state == Ready) m_pageViews[WorldRank::FriendsLevel]->setTouchEnabled(true);
}
