/*
 * Lets the player change nickname and head, and log in to Facebook from the grid of heads. What is
 * stored is copied to m_oldName and m_oldHead, the choice is kept as the name of m_selectFrame,
 * and onClickBtnOK compares the two and saves what differs. A click on the Facebook slot of an
 * unbound account starts a login; its success message leads to followLogin, which reads the name
 * again, rebuilds the grid if the account has changed and waits for the picture. Closing the popup
 * can save as well, by way of layerClose.
 */
#include "core/Constants.h"
#include "core/text/DirtyWordsManager.h"
#include "core/text/Text.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"
#include "social/Binding.h"
#include "social/SorbelFacebookManager.h"
#include "social/screens/InputFrame.h"
#include "storage/PlayerInfo.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/widgets/SpriteEx.h"

using namespace ui;
using engine::Button;
using engine::EditBox;

namespace {

constexpr char kFacebookSlot[] = "head_fb.png", kFirstIcon[] = "head_icon_1.png";
constexpr char kPicturePoll[] = "picture";
constexpr int kIcons = 10, kColumns = 3;
constexpr float kColumnStep = 280, kRowStep = 272;

const SPlayerInfo& player() {
    return CDataSave::getInstance()->getPlayerInfo();
}

// The heads won in jigsaws, the newest first, and then those that everybody has.
std::vector<std::string> ownIcons() {
    std::vector<std::string> icons;
    // Inserting at the front turns the order round: a and b, won in that order, come out as b, a,
    // head_icon_1.png and so on. A head whose picture isn't loaded is left out, as its slot would
    // have nothing to show.
    for (const std::string& won : player().puzzleAvatars)
        if (engine::Frames::find(won)) icons.insert(icons.begin(), won);
    for (int i = 1; i <= kIcons; ++i)
        icons.push_back(filled("head_icon_%d.png", i));
    return icons;
}

// Translates a stored head into the key of a slot. An empty or built-in head goes through
// transHeadUrl; anything else belongs to the Facebook slot, or to the first icon when Facebook
// isn't bound.
std::string slotOf(const std::string& head) {
    if (head.empty() || head.starts_with("head_icon")) return UiUtils::transHeadUrl(head, true);
    return isBound(SocialType_Facebook) ? kFacebookSlot : kFirstIcon;
}

std::string deleteInactiveWord(std::string name) {
    // A name of nothing but spaces becomes empty: the first search finds nothing and returns npos,
    // so everything is erased. The second search then returns npos too, and adding 1 wraps it to
    // 0, which is a valid position in an empty string.
    name.erase(0, name.find_first_not_of(' '));
    name.erase(name.find_last_not_of(' ') + 1);
    name = dk::replace_all_distinct(name, "&", "＆"); // which would end it on its way to the server
    return dk::replace_all_distinct(name, "\n", " ");
}

} // namespace

// The player's nickname and head. For an account that isn't bound, the Facebook slot is a login button.
class PopupLayerSettingPlayerInfo : public PopupLayerBase, private engine::EditBoxDelegate {
public:
    bool init() override;
    void onExit() override;
    void layerClose() override;

private:
    void addNameField();
    void addHeadGrid();
    void removeHeadGrid();
    void addSlot(const std::string& head, Vec2 place);
    void showFacebookPicture(const std::string& address);

    // The cleaned name goes back into the box, so that the player sees, and OK reads, the text as
    // it will be stored.
    void editBoxEditingDidEnd(EditBox* box) override { box->setString(deleteInactiveWord(box->string())); }
    void onClickHead(const std::string& head);
    void select(const std::string& head);
    void followLogin();
    void takeStoredName();
    void onClickBtnOK();

    Ui<EditBox> m_editBox;
    Ui<engine::ScrollView> m_grid;
    std::map<std::string, Ui<Button>> m_headButtons;
    Ui<Sprite> m_selectFrame;                // named after the chosen head
    Ui<Node> m_facebookClip, m_connectLabel; // null without a Facebook slot
    // m_oldName and m_oldHead are the stored values that OK compares with; m_gridOwner is the
    // account for which the grid was built.
    std::string m_oldName, m_oldHead, m_gridOwner;
    // Set by a login from any place while the popup is open; makes layerClose save instead of just
    // closing.
    bool m_fbLoginDone = false;
};
POPUP_MAKER(PopupLayerSettingPlayerInfo)

bool PopupLayerSettingPlayerInfo::init() {
    const auto panel = makeFrame({.name = "PopupLayerSettingPlayerInfo",
                                  .sheet = "popup_optionplayerinfo_#0",
                                  .panel = "single/ice_cream_bg.png",
                                  .panelName = "bgpanel",
                                  .panelScale = 0.9f,
                                  .title = "popup_option_profile_2",
                                  .titleAt{530, 1645}});
    DirtyWordsManager::getInstance();
    makeCloseButton().at(985, 1623).z(10);
    panel.button("common_btn_green_1.png", [this] { onClickBtnOK(); })
        .title("currency_ok", kButtonText, {242, 92})
        .named("btnOK")
        .at(525, 210)
        .z(10);
    panel.label("popup_option_name", kBody.in(Font_TTF_FZCY).sized(60).shadowed(0xF0952BFF, -5))
        .at(530, 1455);
    addNameField();
    addHeadGrid();
    intoAnimate();
    listen(this, Msg_LoginFacebookSuccess, [this] { followLogin(); });
    return true;
}

void PopupLayerSettingPlayerInfo::onExit() {
    // The flag is global and set by a click on the Facebook slot. Without the reset here it would
    // still hold for a login started elsewhere later on.
    G_LoginNotShare = false;
    PopupLayerBase::onExit();
}

// ---- building

void PopupLayerSettingPlayerInfo::addNameField() {
    constexpr Size kFrame{720, 143};
    constexpr float kMargin = 80;
    const auto frame = inputFrame(m_panel, kFrame).at(525, 1325).z(10);
    // m_editBox is made further down. The lambda reads it through this at the click, when it has
    // been set.
    const auto edit = frame.button("common_btn_green_23.png", [this] { m_editBox->openKeyboard(); });
    const float editWidth = edit->contentSize().width;
    edit.named("btnEdit").at(kFrame.width - editWidth / 2 - 12, kFrame.height / 2).z(10);
    edit.picture("optionplayerinfo_edit.png").centred();

    // The box takes what the button and the margin leave. With a button 120 wide it measures 520
    // and is centred at 300, so it runs from 40 to 560, and the button from 588 to 708.
    const Size size{kFrame.width - editWidth - kMargin, kFrame.height};
    m_editBox = frame.add(make<EditBox>(size), 10).named("editBox");
    m_editBox.at((size.width + kMargin) / 2, size.height / 2)->setDelegate(this);
    m_editBox->setPlaceholderFont(Font_SYS_ArialBoldMT, 60);
    m_editBox->setPlaceholderColor({219, 119, 76, 255});
    m_editBox->setPlaceholder(translated("popup_option_default"));
    m_editBox->setMode(EditBox::Mode::Name);
    m_editBox->setMaxLength(16);
    m_editBox->setFont(Font_SYS_ArialBoldMT, 60);
    m_editBox->setTextColor({255, 255, 255, 255});
    takeStoredName();
}

// The heads of the account that plays now, with the frame on the stored one.
void PopupLayerSettingPlayerInfo::addHeadGrid() {
    constexpr Size kFrame{920, 900};
    m_gridOwner = CDataSave::getInstance()->getPlayerID();
    m_oldHead = player().head_url;
    const auto frame = m_panel.piecePanel("common_res_bg_5.png", kFrame, {50, 50, 76, 43}).at(527, 770);
    m_grid = frame.add(make<engine::ScrollView>(Size{kFrame.width, kFrame.height - 40})).at(0, 20);
    frame.add(SwallowTouchLayer::create(kFrame), 1);

    std::vector<std::string> heads = ownIcons();
    // Counted before the Facebook slot joins, with room for it: 10 heads give 10 / 3 + 1 = 4 rows,
    // which also hold 11, and a height of 4 * 272 + 40 = 1128. With 11 heads there are still 4
    // rows, filled by the twelfth.
    const float height = float(heads.size() / kColumns + 1) * kRowStep + 40;
    m_grid->setInnerSize({kFrame.width, height});
    if (!isBoundElsewhere()) heads.insert(heads.begin(), kFacebookSlot);
    // Rows are counted from the top while y grows upwards. At a height of 1128, index 4 is row 1,
    // column 1, and lands at 460, 705.
    for (size_t i = 0; i < heads.size(); ++i)
        addSlot(heads[i],
                {180 + float(i % kColumns) * kColumnStep, height - 151 - float(i / kColumns) * kRowStep});

    m_selectFrame = m_grid.picture("head_frame_select.png").z(100);
    m_selectFrame.picture("optionplayerinfo_ok.png").at(m_selectFrame->contentSize().width - 38, 48).z(1);
    const std::string stored = slotOf(m_oldHead);
    // The stored head may have no slot, for instance when its picture isn't loaded. select needs
    // an existing one, so the first icon steps in.
    select(m_headButtons.contains(stored) ? stored : kFirstIcon);
    // With the Facebook head stored, its own address is shown; otherwise the one from the login
    // data, which may still be empty and then just hides the connect label.
    if (isBound(SocialType_Facebook))
        showFacebookPicture(stored == kFacebookSlot ? UiUtils::transHeadUrl(m_oldHead, true)
                                                    : DataFacebook.picture);
}

// The grid's parent is the frame, and removing it takes the slots and the selection frame along.
// The handles to them are dropped here, except m_grid and m_selectFrame, which addHeadGrid has to
// set again before they are used.
void PopupLayerSettingPlayerInfo::removeHeadGrid() {
    m_grid->parent()->leaveParent();
    m_headButtons.clear();
    m_facebookClip = m_connectLabel = nullptr;
}

void PopupLayerSettingPlayerInfo::addSlot(const std::string& head, Vec2 place) {
    const auto slot = m_grid.add(make<Button>(Button::Pictures::fromFrames("head_mask.png")));
    m_headButtons[head] = slot.named(head).at(place);
    // head is captured by value: the reference points into a list that is gone when addHeadGrid
    // returns.
    slot->setHandler([this, head](Button*, Button::Event event) {
        if (event == Button::Event::Released) onClickHead(head);
    });
    // The mask gives the picture its shape. Above it lie the connect label at 1 and the border at
    // 2.
    const auto clip = slot.add(make<engine::ClipNode>(Sprite::fromFrame("head_mask.png"))).centred();
    clip->setAlphaThreshold(0);
    clip.picture(head);
    slot.picture("head_frame_1.png").centred().z(2);
    if (head != kFacebookSlot) return;
    m_facebookClip = clip;
    constexpr TextStyle kConnect = TextStyle{.font = Font_TTF_FZCY, .size = 36}.edged(0x213E83FF, 3, -5);
    m_connectLabel = slot.label("popup_option_connect", kConnect).fit(190).z(1);
    m_connectLabel.at(slot->contentSize().width / 2, 76);
}

// An empty address means that the account is bound but its picture isn't known yet: the label goes
// and the slot keeps its present picture. Without a Facebook slot there is nothing to do.
void PopupLayerSettingPlayerInfo::showFacebookPicture(const std::string& address) {
    if (!m_facebookClip) return;
    m_connectLabel.shown(false);
    if (address.empty()) return;
    constexpr char kLoading[] = "head_icon_loading.png";
    m_facebookClip->removeChildren();
    m_facebookClip.add(SpriteEx::createWithUrl(address, engine::Frames::get(kLoading)->size(), kLoading));
}

// ---- choosing

void PopupLayerSettingPlayerInfo::onClickHead(const std::string& head) {
    // A click that starts a login doesn't move the selection; followLogin does that when the
    // picture has come.
    if (head != kFacebookSlot || isBound(SocialType_Facebook)) return select(head);
    G_LoginNotShare = true;
    SorbelFacebookManager::getInstance()->requestLogin();
}

// The head must have a slot, because at throws for an unknown key. Slots and selection frame are
// both children of the grid, so the position can be taken over as it is.
void PopupLayerSettingPlayerInfo::select(const std::string& head) {
    m_selectFrame.named(head).at(m_headButtons.at(head)->position());
}

// The login may have led to another account, whose name and head the guest's must not replace.
void PopupLayerSettingPlayerInfo::followLogin() {
    m_fbLoginDone = true;
    takeStoredName();
    if (m_gridOwner != CDataSave::getInstance()->getPlayerID()) {
        removeHeadGrid();
        addHeadGrid();
    }
    showFacebookPicture("");
    // The address of the picture can arrive later than the login message, so it is looked for ten
    // times a second until it is there. The name is read again with it, and the slot is selected
    // only if the present grid has one.
    every(0.1f, kPicturePoll, [this](float) {
        if (DataFacebook.picture.empty()) return;
        takeStoredName();
        showFacebookPicture(DataFacebook.picture);
        if (m_facebookClip) select(kFacebookSlot);
        stopTimer(kPicturePoll);
    });
}

// Box and m_oldName are set together, so that an untouched name doesn't count as a change.
void PopupLayerSettingPlayerInfo::takeStoredName() {
    m_oldName = player().pet_name;
    m_editBox->setString(m_oldName);
}

void PopupLayerSettingPlayerInfo::onClickBtnOK() {
    // Ends the editing first, so that the name read below is the cleaned one.
    m_editBox->closeKeyboard();
    const bool refused = !DirtyWordsManager::getInstance()->checkWord(m_editBox->string());
    // A refused name falls back to the stored one, but the head is still saved if it differs.
    std::string name = refused ? m_oldName : m_editBox->string();
    if (name.empty()) name = translated("popup_option_default");
    std::string head = m_selectFrame->name();
    // The slot's key is no head that could be stored: the picture's address takes its place or,
    // while that is unknown, the head stored so far.
    if (head == kFacebookSlot) head = DataFacebook.picture.empty() ? player().head_url : DataFacebook.picture;

    // Who had neither name nor head gets those that stand here, without a word when nothing was chosen.
    const bool chosen =
        m_editBox->string() != m_oldName || head != (m_oldHead.empty() ? kFirstIcon : m_oldHead);
    if (refused || chosen)
        AutoRemoveTipsLayer::show(translated(refused ? "popup_option_failed" : "popup_option_success"));
    // Compares with the raw stored values, unlike chosen: with both of them empty, chosen is
    // false, yet the default name and head_icon_1.png differ from "" and are saved.
    if (name != m_oldName || head != m_oldHead) CDataSave::getInstance()->setPlayerProfile(name, head);
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateHead);
    // Calls the base class directly, because this class's own layerClose can lead back here and
    // the two would call each other without end.
    PopupLayerBase::layerClose();
}

// A player who has never had a head, or has just logged in for one, gets it in any case.
void PopupLayerSettingPlayerInfo::layerClose() {
    // With a head stored and no login in between, closing discards what was typed or selected.
    if (!m_oldHead.empty() && !m_fbLoginDone) return PopupLayerBase::layerClose();
    // Renaming the frame is enough to choose the Facebook head, as onClickBtnOK reads just the
    // name; the frame needn't move in a popup that is closing.
    if (!m_oldHead.empty()) m_selectFrame.named(kFacebookSlot);
    onClickBtnOK();
}
