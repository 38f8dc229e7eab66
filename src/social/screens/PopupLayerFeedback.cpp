/*
 * Sends the player's name, email address and letter to the server, and limits how often that can
 * be done. A field is judged when its editing ends, and a click on submit goes to the server only
 * if both fields have passed and the letter isn't empty. The answer returns as Msg_UpdateFeedback:
 * a success empties the form and starts the cool-down, a failure leaves the form as it is.
 * updateSubmit ties the button to that cool-down, on opening as well as after a success.
 */
#include <regex>

#include "base/base64.h"
#include "core/Constants.h"
#include "core/time/TimeRecover.h"
#include "engine/widgets/edit_box.h"
#include "net/ServerDataManager.h"
#include "ui/notices/GoldConsumeLayer.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;
using engine::EditBox;

namespace {

constexpr int kCoolDownSeconds = 120;
const Rect kFieldCaps{60, 60, 60, 50};
constexpr TextStyle kCaption = TextStyle{.size = 64, .color = 0x851F00FF}.edged(0xFFD87780, 4, -10);

int TimeID_Feedback = 0; // the cool-down outlasts the popup

// The whole text has to match. After the @ come lower-case letters and digits, then an ending of
// two or three letters and perhaps another of two: .com and .co.uk pass, a capital letter in the
// domain or an ending of four letters doesn't. The pattern is static so that it is compiled once.
bool isEmailAddress(const std::string& text) {
    static const std::regex pattern(R"(([0-9A-Za-z\-_\.]+)@([0-9a-z]+\.[a-z]{2,3}(\.[a-z]{2})?))");
    return std::regex_match(text, pattern);
}

// Base64 leaves plain ASCII of whatever was typed, line breaks and non-Latin letters included.
std::string encoded(const EditBox* box) {
    const Name text = box->string().c_str();
    return base64_encode(reinterpret_cast<const unsigned char*>(text.data()), unsigned(text.size()));
}

Ui<EditBox> addEditBox(const Parent& frame, Name name, Size size, float fontSize) {
    const auto box = frame.add(make<EditBox>(size)).named(name).centred();
    box->setFont(Font_SYS_ArialBoldMT, fontSize);
    box->setTextColor(UiUtils::int32ToColor4B(kBody.color));
    return box;
}

// Stopping the old animation and starting from scale 1 keeps quick clicks from adding up. The node
// is shown as well, because the mark of an untouched field is still hidden.
void pulse(Ui<Node> node, float scale) {
    node.shown(true).scale(1)->stopAll();
    play(node, {scaleTo(0.1f, scale), scaleTo(0.1f, 1)});
}

// A line of the form, with the mark beside it that says whether it will do.
struct Field {
    // The verdict is kept in the name of the mark's node, not in a member. Copies of a Field
    // therefore agree, since they point to the same nodes.
    bool valid() const { return mark->name() == "true"; }
    void judge(bool good) const {
        setPicture(mark, good ? "common_email_icon_o.png" : "common_email_icon_x.png");
        mark.named(good ? "true" : "error").shown(true);
    }
    // Leaves the field invalid but without a visible cross: judge shows the mark, so it has to be
    // hidden afterwards.
    void clear() const {
        box->setString("");
        judge(false);
        mark.shown(false);
    }

    Ui<EditBox> box;
    Ui<Sprite> mark;
};

} // namespace

// A letter to the game's makers. After one has arrived, the next has to wait two minutes.
class PopupLayerFeedback : public PopupLayerBase, private engine::EditBoxDelegate {
public:
    bool init() override;

private:
    void initUI();
    Field addField(Name boxName, Name frameName, Name markName);
    void editBoxEditingDidEnd(EditBox* box) override;
    void onClickBtnSubmit();
    void answered(bool taken);
    void updateSubmit();
    void setReady(bool ready);

    Field m_name, m_email;
    Ui<EditBox> m_textField;
    Ui<WbxButton> m_submit;
    Ui<Label> m_timeLeft;
};
POPUP_MAKER(PopupLayerFeedback)

bool PopupLayerFeedback::init() {
    initUI();
    updateSubmit();
    intoAnimate();
    // A message without a payload counts as a failure.
    listen(this, Msg_UpdateFeedback, [this](void* taken) { answered(taken && *static_cast<bool*>(taken)); });
    return true;
}

void PopupLayerFeedback::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerFeedback",
                                  .sheet = "feedback_#0",
                                  .panel = "single/ice_cream_bg.png",
                                  .panelName = "bgpanel"});
    makeTitle("feedback_popup").layout("title");
    makeCloseButton().named("btnClose").layout("closeBtn");
    panel.label("feedback_name", kCaption).layout("labName");
    m_name = addField("editBox_name", "namePanel", "nameCheckSpr");
    panel.label("feedback_email", kCaption).layout("labEmail");
    m_email = addField("editBox_email", "emailPanel", "emailCheckSpr");
    m_email.box->setMode(EditBox::Mode::Email);

    const auto page = panel.slice("common_res_bg_4.png", kFieldCaps, {910, 880}).layout("textPanel");
    m_textField = addEditBox(page, "textField", {800, 800}, 50);
    m_textField->setMode(EditBox::Mode::Lines);
    m_textField->setPlaceholderFont(Font_SYS_ArialBoldMT, 50);
    m_textField->setPlaceholderColor({200, 200, 200, 255});
    m_textField->setPlaceholder(translated("feedback.1"));

    m_submit = panel.button("common_btn_green_8.png", [this] { onClickBtnSubmit(); })
                   .title("submit_btn", kButtonText, {374, 131})
                   .layout("submitBtn");
    m_timeLeft =
        panel.label(plain("00:00"), kBody.in(Font_SYS_ArialBoldMT).sized(50)).layout("timeRecoverLable");
    // Comes last, when the nodes that the layout places have been made and given their layout
    // names.
    applyLayout("PopupLayerFeedback");
}

Field PopupLayerFeedback::addField(Name boxName, Name frameName, Name markName) {
    const auto frame = m_panel.slice("common_res_bg_4.png", kFieldCaps, {500, 100}).layout(frameName);
    const Field field{addEditBox(frame, boxName, {470, 65}, 40),
                      m_panel.picture("common_email_icon_x.png").layout(markName)};
    field.box->setMaxLength(40);
    // Of the three boxes only the two made here report to the popup; the letter is checked at the
    // click.
    field.box->setDelegate(this);
    field.clear();
    return field;
}

// Only name and email have this delegate, so a box that isn't the name is the email.
void PopupLayerFeedback::editBoxEditingDidEnd(EditBox* box) {
    if (box == m_name.box)
        m_name.judge(!box->string().empty());
    else
        m_email.judge(isEmailAddress(box->string()));
}

void PopupLayerFeedback::onClickBtnSubmit() {
    for (const Field& field : {m_name, m_email}) {
        field.box->closeKeyboard(); // what is being typed is judged too
        if (!field.valid()) pulse(field.mark, 1.3f);
    }
    // An empty letter ends the click here, after both fields have had their chance to pulse, so
    // one click points out everything that is lacking.
    if (m_textField->string().empty()) return pulse(m_textField, 1.1f);
    if (m_name.valid() && m_email.valid())
        ServerDataManager::getInstance()->sendFeedback(encoded(m_name.box), encoded(m_email.box),
                                                       encoded(m_textField));
}

void PopupLayerFeedback::answered(bool taken) {
    GoldConsumeLayer::showConsumeLayer(taken ? ConsumeState_Done : ConsumeState_ConnectionFailed);
    // After a failure the texts stay, so that the player can send them again without retyping.
    if (!taken) return;
    m_textField->setString("");
    m_name.clear();
    m_email.clear();
    // The cool-down has to be running before updateSubmit, which reads what is left of it.
    TimeRecover::getInstance()->addRecover(TimeID_Feedback, kCoolDownSeconds, 0);
    updateSubmit();
}

// Locks the button first and leaves it to the countdown to unlock it. A popup that is reopened 70
// seconds after a letter thus stays locked for the remaining 50.
void PopupLayerFeedback::updateSubmit() {
    setReady(false);
    countdown(m_timeLeft, {.left = timeLeftOf(TimeID_Feedback), .every = 0, .form = "M", .atZero = [this] {
                               setReady(true);
                           }});
}

// The click, the picture and the remaining time change together: the time is visible just while
// the button is grey.
void PopupLayerFeedback::setReady(bool ready) {
    m_submit->m_bEnable = ready;
    m_submit->changeNormalButtonFrame(ready ? "common_btn_green_8.png" : "common_btn_gray_8.png");
    m_timeLeft.shown(!ready);
}
