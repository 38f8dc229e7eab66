// The two steps before an account is deleted: a warning, and a word to type.

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/text/Text.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_button.h"
#include "gamedata/DataGame.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "social/screens/InputFrame.h"
#include "ui/nodes/Lettering.h"
#include "ui/notices/PopupLayerException.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/RichLabel.h"
#include "ui/widgets/TextWell.h"

using namespace ui;
using engine::EditBox;

namespace {

constexpr TextStyle kHeading = kTitle.in(Font_TTF_FZCY).sized(75);

struct Choice {
    const char *name, *picture, *title;
    uint32_t outline;
};
constexpr Choice kDelete{"deleteButton", "common_btn_red_7.png", "delete_delete_button", 0x852100FF};
// Bears the same title as kDelete, whose place it takes until the right word has been typed.
constexpr Choice kNotYet{"deleteButtonGray", "common_btn_gray_27.png", "delete_delete_button", 0x3F3F3FFF};
constexpr Choice kCancel{"cancelButton", "common_btn_green_27.png", "delete_cancel_button", 0x177C0AFF};

// The click may be empty, as it is for the gray button.
Ui<WbxButton> addChoice(const Parent& panel, const Choice& choice, Call click) {
    return panel.button(choice.picture, std::move(click))
        .title(choice.title, {.font = Font_TTF_FZCY, .size = 64, .outline{choice.outline, 5}}, {195, 108})
        .named(choice.name)
        .scale(1.1f);
}

Label* paragraph(const Text& text, uint32_t color) {
    constexpr TextStyle kStyle{
        .font = Font_SYS_ArialBoldMT, .size = 48, .outline{0x712100FF, 5}, .shadow{0x712100FF, -2, 2, 0}};
    // The width is fixed at 840, while the height is left open. It depends on the translation, so
    // addWarning() measures it afterwards.
    return UiUtils::createTextField(text, kStyle.colored(color),
                                    {.dimensions{840, 0}, .hAlignment = Align::Start});
}

void onClickUrl(engine::TextButton*) {
    // The translated text is both what the link shows and the address it opens, so each
    // translation must be a complete address and nothing more. In other store channels a tap does
    // nothing.
    if (currentIapChannel() == IapChannel::AppStore)
        PlatformInterface::gotoUrl(translated("delete_warning_text2"));
}

// The warning from the top of the frame down, and under it the address of the details.
void addWarning(const Parent& frame) {
    constexpr Size kView{880, 980};
    constexpr float kGap = 10;
    const auto view = frame.add(make<engine::ScrollView>(kView)).at(30, 50);
    const auto content = view.group();
    const auto link =
        content.add(make<engine::TextButton>(paragraph("delete_warning_text2", 0x76F7FFFF), onClickUrl));
    // The content is built from the bottom up. The link stands at height 0, and its own height
    // must be known before the warning can be set above it.
    const float linkHeight = link.named("link").anchor(0.5f, 0).at(440, 0)->contentSize().height;
    const auto warning = content.add(paragraph("delete_warning_text1", 0xFFF5E9FF));
    // One gap lies between the two texts and one above the warning: a link of 60 and a warning of
    // 1100 make 60 + 1100 + 20 = 1180.
    const float height =
        warning.anchor(0.5f, 0).at(440, linkHeight + kGap)->box().size.height + linkHeight + 2 * kGap;
    view->setInnerSize({kView.width, height});
    // A text that fits into the view has nothing to scroll.
    view->setTouchEnabled(height > kView.height);
    // The content hangs by its top edge. At a height of 1180 the top lies at 1180 and the rest is
    // reached by scrolling. At 580 it lies at 980, so that a short warning starts at the top of
    // the view and not at its bottom.
    content.sized({kView.width, height}).anchor(0, 1).at(0, std::max(height, kView.height));
}

Ui<Node> addExplanation(const Parent& panel) {
    constexpr TextStyle kStyle =
        TextStyle{.font = Font_TTF_FZCY, .size = 58, .color = 0xFFF5E9FF}.edged(0x852100FF, 2, -5);
    // Thai takes the whole text from one key, in one colour and a smaller size, inside a field of
    // fixed dimensions. The other languages need three keys, the second of which is set in yellow
    // for emphasis. A change of wording has to be made in both forms.
    if (UiUtils::CurLanguage == UiUtils::TH) // its words have no spaces to break the lines at
        return panel.field("delete_text", kStyle.sized(54), {820, 400}, 22, Align::Start);
    return panel.add(createRichLabel(820, {{translated("delete_text_1"), kStyle},
                                           {translated("delete_text_2"), kStyle.colored(0xFFEA00FF)},
                                           {translated("delete_text_3"), kStyle}}));
}

} // namespace

// Says what will be lost.
class PopupLayerDeleteAccountTip : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerDeleteAccountTip",
                                      .panel = "single/ice_cream_bg.png",
                                      .panelName = "bgpanel",
                                      .panelScale = 0.9f,
                                      .title = "delete_warning_title",
                                      .titleStyle = kHeading,
                                      .titleAt{528, 1644},
                                      .closeName = "closeBtn",
                                      .closeAt{977, 1628}});
        addChoice(panel, kDelete, [this] { onClickDeleteAccount(); }).at(300, 240);
        // Closing is all that cancelling takes, as nothing has been sent to the server at this
        // step.
        addChoice(panel, kCancel, [this] { layerClose(); }).at(760, 240);
        addWarning(textFrame(panel, {920, 1080}).at(530, 900));
        intoAnimate();
        return true;
    }

private:
    void onClickDeleteAccount() {
        parkThen([this] {
            // The next popup is given this one's parent, so it doesn't hang on the popup that it
            // follows.
            PopupLayerManager::getInstance()->show(PopupLayerEnum_DeleteAccountConfirm, parent(), kZ);
        });
    }
};
POPUP_MAKER(PopupLayerDeleteAccountTip)

// Asks the server for the deletion once the word is typed. When that agrees, the app wipes itself and ends.
class PopupLayerDeleteAccountConfirm : public PopupLayerBase, private engine::EditBoxDelegate {
public:
    bool init() override;

private:
    void addEditBox();
    void editBoxTextChanged(EditBox*, const std::string& text) override;
    void onClickDeleteAccount();
    void showRefusal();

    // Both stand in the same place, and exactly one is shown at a time. editBoxTextChanged() swaps
    // them.
    Ui<WbxButton> m_deleteButton, m_deleteButtonGray;
};
POPUP_MAKER(PopupLayerDeleteAccountConfirm)

bool PopupLayerDeleteAccountConfirm::init() {
    const auto panel = makeFrame({.name = "PopupLayerDeleteAccountConfirm",
                                  .panel = "single/confirmbuy_bg.png",
                                  .panelName = "bgpanel",
                                  .title = "delete_warning_title",
                                  .titleStyle = kHeading,
                                  .titleAt{540, 1190},
                                  .closeName = "closeBtn",
                                  .closeAt{985, 1168}});
    // Starts hidden, because the box is empty when the popup opens.
    m_deleteButton = addChoice(panel, kDelete, [this] { onClickDeleteAccount(); }).at(300, 285).shown(false);
    m_deleteButtonGray = addChoice(panel, kNotYet, {}).at(300, 285);
    // The gray button has no click handler and is disabled too, so the deletion can be requested
    // only through the red one.
    m_deleteButtonGray->m_bEnable = false;
    addChoice(panel, kCancel, [this] { layerClose(); }).at(760, 285);
    textFrame(panel, {900, 310}).at(530, 850);
    addExplanation(panel).at(530, 850);
    addEditBox();
    intoAnimate();
    // Only a refusal is handled here. It can arrive long after the tap, and it has to end the wait
    // that the tap began.
    listen(this, Msg_DeleteAccount_Faild, [this] { showRefusal(); });
    return true;
}

// Called after makeFrame(), since the box is placed on the panel.
void PopupLayerDeleteAccountConfirm::addEditBox() {
    const auto frame = inputFrame(m_panel, {720, 160}).at(525, 570).z(10);
    const auto box = frame.add(make<EditBox>(Size{640, 160})).named("editBox").centred();
    // Without the delegate, editBoxTextChanged() would not be called and the red button would stay
    // hidden.
    box->setDelegate(this);
    box->setPlaceholderFont(fontFor(Font_TTF_FZCY), 62);
    box->setPlaceholderColor({249, 145, 82, 255});
    box->setPlaceholder(translated("Enter_Confirm"));
    // The translation of "text_confirm" must fit into this limit. A longer word could not be typed
    // in full, and the account could not be deleted in that language.
    box->setMaxLength(10);
    box->setTextColor({255, 233, 0, 255});
    box->setFont(fontFor(Font_TTF_FZCY), 80);
}

void PopupLayerDeleteAccountConfirm::editBoxTextChanged(EditBox*, const std::string& text) {
    // Both sides are raised to capitals, so the player's use of them doesn't matter: if the word
    // is "Delete", then "delete" matches and "delet" does not. The word comes from the current
    // translation and must be the one that the explanation and the placeholder ask for.
    const bool matches = dk::String2Upper(text) == dk::String2Upper(translated("text_confirm"));
    // Runs at every change of the text, so removing a letter brings the gray button back.
    m_deleteButton.shown(matches);
    m_deleteButtonGray.shown(!matches);
}

void PopupLayerDeleteAccountConfirm::onClickDeleteAccount() {
    // True starts the wait, which showRefusal() ends if the server says no. False means that there
    // is no answer to wait for, and the network error is shown at once.
    if (ServerDataManager::getInstance()->requestDeleteAccount())
        beginWait(this);
    else
        showError(this, ExceptionState_Network);
}

void PopupLayerDeleteAccountConfirm::showRefusal() {
    // The wait ends before the error is shown, so that it doesn't go on after the answer. The
    // typed word and the red button are left as they were, and the player can try again without
    // typing.
    endWait(this);
    showExceptionLayer(this, ExceptionState_Data);
}
