/*
 * Shows a popup with a contest's ranking. init builds the frame, the list and a loading sign and
 * listens for the ranking's message; the request goes out from the callback given to the opening
 * animation. The message hides the sign and makes the list copy the rows and jump to one of them,
 * while a request that fails hides the sign and shows an error. The sign's visibility is thus the
 * shared state that tells whether an answer is still awaited.
 */
#include "core/Constants.h"
#include "engine/shortened.h"
#include "events/collection/screens/CollectionPopup.h"
#include "gamedata/AppRecords.h"
#include "net/RequestWait.h"
#include "net/ServerDataManager.h"
#include "storage/DataSave.h"
#include "ui/nodes/Lettering.h"
#include "ui/widgets/LoopList.h"
#include "ui/widgets/SpriteEx.h"

using namespace ui;
using namespace collection_style;

namespace {

constexpr Size kView{830, 890}, kRow{800, 128};
constexpr int kMedals = 3, kLastNamedRank = 100;

// Keeps its own copy of a player's record, since the list holds pointers to these rows for as long
// as it shows them.
struct RankRow : LoopListBaseData {
    void calculateSize() override { size = kRow; }

    StrDataCollectedRank player;
    bool own = false;
};

class RankItem : public LoopListBaseItem {
public:
    // Nothing is built ahead, because refreshUI makes the whole row anew.
    void initUI() override {}

    void refreshUI() override {
        const RankRow& row = *static_cast<const RankRow*>(m_data);
        // A node may be refreshed more than once, and without this the old pictures and labels
        // would pile up under the new ones.
        removeChildren();
        const auto item = Ui<Node>{this}.named(row.own ? "ownRow" : "row").at(kView.width / 2, row.centre);
        const auto ground = item.picture(row.own ? "christmas_img_list_1.png" : "christmas_img_list_0.png");
        ground.picture("christmas_img_player_collect.png").atShare(0.92f, 0.5f);
        addRank(ground, row.player.rank);
        addHead(row.player);
        addName(row);
        item.label(plain(row.player.count), kNumber).anchor(1, 0.5f).scale(0.6f).at(255, 0);
    }

private:
    void addRank(Ui<Sprite> ground, int rank) {
        // Ranks 1 to 3 get a medal, 4 to 100 their number, and 101 and beyond "100+". A rank of 0
        // or below draws nothing.
        if (rank > kMedals)
            Ui{this}
                .label(rank > kLastNamedRank ? plain("100+") : plain(rank), kNumber)
                .scale(0.7f)
                .at(-328, 0);
        else if (rank > 0)
            ground.picture(filled("rank_awardicon_%d.png", rank)).anchor(0.5f, 1).atShare(0.08f, 1);
    }

    void addHead(const StrDataCollectedRank& player) {
        constexpr Vec2 kPlace{-210, 0};
        const std::string url = UiUtils::transHeadUrl(player.icon, false);
        Ui{this}.add(SpriteEx::createWithUrl(url, {94, 94}, "rank_head_default_bg.png")).at(kPlace);
        const auto frame = Ui{this}.picture("christmas_img_player.png").at(kPlace);
        const std::string badge = filled("christmas_img_player_gift_%d.png", player.badge);
        // A badge number that has no matching frame is skipped, and the head keeps its plain
        // frame.
        if (player.badge > 0 && engine::Frames::find(badge)) frame.picture(badge).at(124, 30);
    }

    void addName(const RankRow& row) {
        constexpr Size kBox{240, 90};
        const TextStyle style{
            .font = "AmericanTypewriter-Bold", .size = 35, .color = row.own ? 0xFFFFFFFF : 0xFF8A0FFF};
        std::string name = engine::legible(row.player.name);
        // The check follows legible, which may leave nothing of a name. Player 42 is then shown as
        // "User42".
        if (name.empty()) name = "User" + row.player.playerId;
        const std::string shown = engine::shortened(name, style.size * languageScale(), kBox.width, 2);
        Ui{this}.field(plain(shown), style, kBox, 0, Align::Start).anchor(0, 0.5f).at(-107, 0);
    }
};

// A copy of the ranking, of which only the rows in view have nodes and heads.
class RankList : public LoopListBaseView {
public:
    bool init() override { return LoopListBaseView::init(kView, 28, 1, 1); }

    // Opens at the player's own row, or else at the end.
    void updateRankUI(const std::vector<StrDataCollectedRank>& ranking) {
        // The list must let go of its pointers into m_rows before the vector is filled again.
        clearAll();
        // The vector gets its full size at once: relevanceData takes the addresses of its
        // elements, and later growth could move them.
        m_rows.assign(ranking.size(), {});
        int shown = int(ranking.size()) - 1;
        for (size_t index = 0; index < ranking.size(); ++index) {
            m_rows[index].index = int(index);
            m_rows[index].player = ranking[index];
            m_rows[index].own = ranking[index].playerId == CDataSave::getInstance()->getPlayerID();
            if (m_rows[index].own) shown = int(index);
        }
        relevanceData();
        initData();
        jumpToIndex(shown);
    }

private:
    void relevanceData() override {
        // Appends without clearing, so it counts on the clearAll at the start of updateRankUI; a
        // second call alone would list each row twice.
        for (RankRow& row : m_rows)
            m_datas.push_back(&row);
    }

    LoopListBaseItem* addItem() override {
        return m_items.emplace_back(Ui{this}.add(make<RankItem>()).get());
    }

    std::vector<RankRow> m_rows;
};

} // namespace

// The ranking of the collected-line contest, fetched anew at each opening.
class PopupLayerActCLRank : public CollectionPopup {
public:
    bool init() override;

private:
    void requestRanking();

    Ui<Node> m_loading;
    RequestWait m_request;
};
POPUP_MAKER(PopupLayerActCLRank)

bool PopupLayerActCLRank::init() {
    constexpr TextStyle kHeading{.size = 88, .outline{0x0C2A00D2, 3}, .shadow{0x278105C0, -3}};
    constexpr int kSnowflakes = 6;
    const auto panel = makeFrame({.name = "PopupLayerCollectLineRank",
                                  .sheet = "activity_cl_rank_#0",
                                  .panel = "activity_cl_rank_window.png"});
    panel.picture("activity_cl_rank_decoration.png").layout("des_1");
    panel.field("christmas_currency_2line", kHeading, {440, 150}, 38).layout("des_2");
    panel.field("christmas_text_passlevels", kText.sized(40), {666, 180}, 18).layout("des_3");
    for (int flake = 0; flake < kSnowflakes; ++flake)
        panel.picture("christmas_img_snowflake.png").layout(filled("snow_%d", flake));
    makeCloseButton().layout("closeBtn");
    addCountdown(DataCollectedLine.countdown);
    panel.slice("common_res_bg_1.png", {70, 75, 60, 52}, {850, 956}).layout("rankPanel");
    const auto list = panel.add(make<RankList>()).layout("rankView");
    m_loading = panel.frames("Waiting_", 1, 8, 1.0f / 12).additive().layout("loadingSprite");
    applyLayout("PopupLayerActCLRank");

    // The listener is in place before requestRanking can run, so the answer can't slip past it.
    // Later messages fill the list again in the same way.
    listen(this, Msg_UpdateActCLRank, [this, list] {
        m_loading.shown(false);
        list->updateRankUI(DataCollectedLine.rankList);
    });
    intoAnimate([this] { requestRanking(); });
    closeWhenOver(DataCollectedLine.countdown);
    return true;
}

// A ranking that doesn't come sends no message.
void PopupLayerActCLRank::requestRanking() {
    ServerDataManager::getInstance()->requestNetData(RequestNet_GetCollectedLineRank, nullptr);
    m_request.start(RequestNet_GetCollectedLineRank, [this](RequestEnd end) {
        // A hidden sign means that the ranking has already arrived, and a popup on its way out
        // needs no error. Of the other ends, NotSent is shown as a network error and the rest as a
        // data error.
        if (!m_loading->visible() || closing()) return;
        m_loading.shown(false);
        showError(this, end == RequestEnd::NotSent ? ExceptionState_Network : ExceptionState_Data);
    });
}
