#include <algorithm>

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "engine/widgets/scroll_view.h"
#include "gamedata/DataGame.h"
#include "gamedata/SorbelMatchCommon.h"
#include "net/ServerDataManager.h"
#include "popups/awards/AwardStage.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "store/screens/StorePopup.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/widgets/Bar.h"

using namespace ui;

namespace {

constexpr Size kListSize{960, 1244};
constexpr float kCardWidth = 917, kCardGap = 35.5f, kListMargin = 17.5f;
constexpr TextStyle kWhite{.font = Font_TTF_FZCY};
constexpr TextStyle kButton = kButtonText.sized(50);

// Hangs things on a card, one below the other.
struct Column {
    float y;

    template <class T>
    Ui<T> add(Ui<T> node, float gapBelow) {
        const float height = node->contentSize().height;
        node.at(kCardWidth / 2, y - height / 2);
        y -= height + gapBelow;
        return node;
    }
};

int skipPrice(const MissionData& mission) {
    return CDataGame::getInstance()->getFixedMissionSkipGold(mission.missionid, mission.skiptimes + 1);
}

void fillPart(Ui<Node> box, int type, int progress, int target) {
    box.picture(filled("mission_icon_%d.png", type)).at(99, 102);
    box.field(CDataGame::getInstance()->getMissionDescribe(type), kWhite.sized(46), {600, 150}, 0,
              Align::Start)
        .anchor(0, 0.5)
        .at(198, 144);
    addBar(box, "facebook_quest_icon_strip.png")
        .at(519, 56)
        ->setPercent(target > 0 ? progress * 100.f / target : 100);
    box.label(plain("%d/%d", std::min(progress, target), target), kWhite.outlined(0x2A0D40FF, 3)).at(519, 56);
}

void fillAward(Ui<Node> box, const std::string& award) {
    std::vector<std::pair<std::string, std::string>> goods;
    SorbelMatchCommon::parseConfigData(award, goods, "+", "=");
    const float step =
        Sprite::fromFrame(SorbelMatchCommon::getGoodsIconFileName(1))->contentSize().width / 2 + 15;
    const auto [width, height] = box->contentSize();
    for (size_t i = 0; i < goods.size(); ++i) {
        const Vec2 place{rowX(i, goods.size(), step, width / 2), height / 2};
        box.picture(SorbelMatchCommon::getFileNameWithAwardString(goods[i].first)).scale(0.5).at(place);
        const auto count = box.label(plain("x%s", goods[i].second), kWhite.sized(90).outlined(0x921A21FF, 6));
        count.anchor(0, 1).at(place - Vec2{5, 20}).scale(0.6).z(1);
    }
}

} // namespace

// The player's running missions, a card for each: claim one that is done, or pay gold for another.
class PopupLayerMission : public StorePopup {
public:
    bool init() override;

private:
    void initUI();
    void updateMissionUI();
    Node* addCard(const MissionData& mission, const MissionConfigData& definition);
    void addButtons(Ui<Node> card, float top, const MissionData& mission, bool complete,
                    engine::CheckBox* share);
    void onClickClaimCallback(int id, bool share);
    void onClickSkipCallback(int id);

    Ui<engine::ScrollView> m_list;
};
POPUP_MAKER(PopupLayerMission)

bool PopupLayerMission::init() {
    initUI();
    updateMissionUI();
    intoAnimate();
    listen(this, Msg_ConsumeGoldSuccess, [this](void* purpose) {
        if (purpose && static_cast<std::string*>(purpose)->find("SkipMission") != std::string::npos)
            updateMissionUI();
    });
    return true;
}

void PopupLayerMission::initUI() {
    const auto panel = makeFrame({.name = "MissionLayer",
                                  .sheet = "popup_mission_#0",
                                  .panel = "single/ice_cream_bg.png",
                                  .panelScale = 0.9});
    makeTitle("facebook_quest").layout("title");
    addGoldBar();
    makeCloseButton().named("closeButton").layout("closeButton");
    m_list = panel.add(make<engine::ScrollView>(kListSize)).layout("m_ScrollView");
    panel.picture("ice_cream_bg_box_zhe.png").layout("m_bttopLinenGold");
    panel.picture("ice_cream_bg_box_zhe.png").layout("bottomLine");
    applyLayout("MissionLayer");
    // Cards that are scrolled out of sight can't be pressed.
    panel.add(SwallowTouchLayer::create(kListSize))
        .at(m_list->position() - UiUtils::sizeToVec2(kListSize) / 2);
}

void PopupLayerMission::updateMissionUI() {
    m_list->removeChildren();
    std::vector<Node*> cards;
    float height = 2 * kListMargin - kCardGap;
    for (const MissionData& mission : CDataSave::getInstance()->getMissionList()) {
        const MissionConfigData* definition = CDataGame::getInstance()->getFixedIdMission(mission.missionid);
        if (!definition) continue; // an update has removed it
        cards.push_back(addCard(mission, *definition));
        height += cards.back()->contentSize().height + kCardGap;
    }
    m_list->setInnerSize({kListSize.width, height});
    float top = m_list->innerSize().height - kListMargin;
    for (Node* card : cards) {
        card->setPosition(kListSize.width / 2, top - card->contentSize().height / 2);
        top -= card->contentSize().height + kCardGap;
    }
    m_list->jumpToPercent(0);
}

Node* PopupLayerMission::addCard(const MissionData& mission, const MissionConfigData& definition) {
    const size_t parts = definition.targetList.size();
    const float height = parts * 230 + (sharingIsOffered() ? 670 : 540);
    const auto card = m_list.slice("facebook_quest_task_d.png", {86, 66, 645, 54}, {kCardWidth, height});
    card.named(filled("mission_%d", mission.missionid));

    Column column{height - 20};
    column.add(card.label(definition.title, kWhite.sized(70).colored(0xFEDF56FF)), 0);
    bool complete = true;
    for (size_t i = 0; i < parts; ++i) {
        const auto [type, target] = definition.targetList[i];
        const int progress = i < mission.parts.size() ? mission.parts[i].second : 0;
        fillPart(column.add(card.picture("facebook_quest_task_box.png"), 20), type, progress, target);
        complete = complete && progress >= target;
    }
    fillAward(column.add(card.picture("mission_item_box.png"), 10), definition.award);
    engine::CheckBox* share = sharingIsOffered() ? column.add(shareCheckBox(card), 15).get() : nullptr;
    addButtons(card, column.y, mission, complete, share);
    return card;
}

void PopupLayerMission::addButtons(Ui<Node> card, float top, const MissionData& mission, bool complete,
                                   engine::CheckBox* share) {
    const int id = mission.missionid;
    const auto claim = card.button(complete ? "common_btn_green_7.png" : "common_btn_gray_7.png",
                                   [=, this] { onClickClaimCallback(id, share && share->checked()); });
    const auto [width, height] = claim->contentSize();
    claim.title("facebook_quest_claimreward", kButton, {210, 80}).named("btnClaim").inList();
    claim.at(0.27f * kCardWidth, top - height / 2)->m_bEnable = complete;

    const auto skip = card.button("common_btn_green_7.png", [this, id] { onClickSkipCallback(id); });
    skip.title("quest_skipquest", kButton, {210, 100}).named("btnSkip").inList();
    skip.at(0.73f * kCardWidth, claim->position().y);
    skip.picture("common_jb.png").scale(0.15).at(0.4f * width, 0.32f * height);
    skip.label(plain(skipPrice(mission)), kWhite.sized(72).outlined(0x015000FF, 6))
        .anchor(0, 0.5)
        .at(198, 46)
        .scale(0.5);
}

void PopupLayerMission::onClickClaimCallback(int id, bool share) {
    CDataSave::getInstance()->claimMissionAward(id);
    if (share) SorbelFacebookManager::getInstance()->showShareDialog(ShareDialog_Mission);
    updateMissionUI();
}

void PopupLayerMission::onClickSkipCallback(int id) {
    const MissionData* mission = CDataSave::getInstance()->getFixedIDMission(id);
    if (!mission) return updateMissionUI(); // the account has changed
    const int price = skipPrice(*mission);
    if (CDataSave::getInstance()->getPlayerGold() < price)
        openGoldShop(PopupLayerEnum_Mission);
    else
        ServerDataManager::getInstance()->requestConsumeGold(price, filled("SkipMission_%d", id));
}
