/*
 * Lines up the scores of one level in a list that scrolls sideways, best first. updateData shows a
 * ranking that is already saved at once; otherwise it asks the server and lets update look each
 * frame until the save has it. The entries then go through updateUI, which sorts them and sizes
 * the list, to addEntry, which places head, medal, name and score. If the ranking is empty,
 * updateMyself puts the player there alone.
 */
#include "map/friends/FriendsRankView.h"

#include <algorithm>

#include "engine/shortened.h"
#include "engine/widgets/scroll_view.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "map/HeadPicture.h"
#include "net/ServerDataManager.h"
#include "social/FacebookData.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "ui/widgets/StreamLightLabel.h"

using namespace ui;

namespace {

constexpr float kCell = 192, kMargin = 0.7f * kCell, kStep = 1.5f * kCell;
// Being negative, it sorts below scores from 0 up; addEntry shows it as a question mark and gives
// it no medal.
constexpr int kNoScore = -1;
constexpr const char* kMedals[] = {"friends_head_medal_gold.png", "friends_head_medal_silver.png",
                                   "friends_head_medal_bronze.png"};
constexpr TextStyle kName{.font = Font_SYS_ArialBoldMT, .size = 26};
constexpr Size kNameBox{220, 100};

// Rank 0 is centred at 134.4, rank 2 at 710.4.
float entryX(size_t rank) {
    return kMargin + kStep * float(rank);
}

Node* makeName(const std::string& name, bool privileged) {
    if (privileged)
        return createStreamLightTextField(name, 22, kNameBox, Align::Centre, Align::Centre, 0xEFC415FF,
                                          0x913207FF, 0xFFEA0030, 0.6f);
    return UiUtils::createTextField(plain(name), kName, {.dimensions = kNameBox});
}

} // namespace

bool FriendsRankView::init(Size size) {
    setContentSize(size);
    m_list = Ui{this}.add(make<ScrollView>(size, ScrollView::Direction::Horizontal)).anchor(0, 0);
    return true;
}

void FriendsRankView::updateMyself(int level) {
    const int score = CDataSave::getInstance()->getStageScore(level);
    updateUI({{.name = DataFacebook.name,
               .pictureUrl = DataFacebook.picture,
               .score = score < 1 ? kNoScore : score,
               .privilege = UserDataActivitySorbelPass::getInstance()->checkPrivilege()}});
}

void FriendsRankView::updateData(int level) {
    m_level = level;
    if (CDataSave::getInstance()->fixedLevelFriendsRankExist(level)) return update(0);
    ServerDataManager::getInstance()->requestFBFriendsLevelScore(level);
    everyFrame(true);
}

void FriendsRankView::update(float) {
    CDataSave& save = *CDataSave::getInstance();
    if (!save.fixedLevelFriendsRankExist(m_level)) return;
    // Switched off before the entries are added, or the next frame would add them again.
    everyFrame(false);
    std::vector<FBRankData> entries = save.getFriendsRankData(m_level);
    if (entries.empty()) return updateMyself(m_level); // nobody has won this level yet
    updateUI(std::move(entries));
}

void FriendsRankView::updateUI(std::vector<FBRankData> entries) {
    // Equal scores keep the order they came in, which also decides who gets the better medal.
    std::ranges::stable_sort(entries, std::greater{}, &FBRankData::score);
    for (size_t rank = 0; rank < entries.size(); ++rank)
        addEntry(entries[rank], rank);
    // The list ends one margin after the last centre: three entries need 710.4 + 134.4 = 844.8.
    m_list->setInnerSize(
        {(entries.empty() ? 0 : entryX(entries.size() - 1)) + kMargin, contentSize().height});
}

void FriendsRankView::addEntry(const FBRankData& entry, size_t rank) {
    const SPlayerInfo& player = CDataSave::getInstance()->getPlayerInfo();
    // The player's own entry is known by its name, which is why updateMyself fills that in;
    // picture and pet name then come from the save.
    const bool self = entry.name == DataFacebook.name;
    const Vec2 centre{entryX(rank), 0.6f * contentSize().height};
    const Ui list{m_list};

    const HeadPicture::Look look{self ? player.head_url : entry.headPicture, self, entry.privilege,
                                 "head_icon_1.png"};
    const auto head = list.add(make<HeadPicture>(look), 1).at(centre);
    m_heads.push_back(head);
    if (rank < std::size(kMedals) && entry.score != kNoScore) {
        const Vec2 corner = UiUtils::sizeToVec2(head->contentSize()) / 2 + Vec2{-85, 85};
        head.picture(kMedals[rank]).anchor(0, 1).at(corner).z(HeadPicture::kUnderFrameZ).named("medal");
    }

    const std::string name = UiUtils::transPetName(self ? player.pet_name : entry.displayName);
    list.add(makeName(engine::shortened(name, kName.size, kNameBox.width), entry.privilege))
        .at(centre - Vec2{0, 0.7f * kCell});
    list.label(entry.score == kNoScore ? plain("?") : plain(entry.score), kName.sized(30))
        .at(centre - Vec2{0, 0.9f * kCell});
}

void FriendsRankView::hideVipHead() {
    for (HeadPicture* head : m_heads)
        head->setPrivileged(false);
}
