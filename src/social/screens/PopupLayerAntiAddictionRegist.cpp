/*
 * Registers a player's real name and identity number through AntiAddictionManager. The click on
 * the first page locks the popup and sends the two texts; the answer comes back as
 * Msg_AntiAddiction_Regist and is shown as a passing tip. After a success the end of that tip
 * calls changeToConfirm, which either closes the popup or turns to the second page. There the
 * player goes back to correct the entries or closes the popup and logs in. Both pages are built at
 * the start and live side by side on the panel, with showPage deciding which one is seen.
 */
#include "core/Constants.h"
#include "engine/widgets/edit_box.h"
#include "social/AntiAddictionManager.h"
#include "social/screens/MinorsPopups.h"
#include "ui/nodes/Lettering.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;
using engine::EditBox;

// The form for a real name and an identity number. A minor has to confirm them on a second page. There is no
// other way out.
class PopupLayerAntiAddictionRegist : public MinorsPopup {
public:
    bool init() override;
    void handleBackPress() override {}

private:
    static Ui<Node> addStressedText(const Parent& page, std::string before, std::string stressed,
                                    std::string after);
    void addRegistPage();
    Ui<EditBox> addInputRow(Name keyFormat, float y);
    void addConfirmPage();
    void addTip();

    void onClickBtnRegist();
    void showTip(bool ok);
    void changeToConfirm();
    void showPage(const Node* page);

    Ui<Node> m_registNode, m_confirmNode, m_tipNode;
    Ui<Label> m_tipText, m_reminder;
    Ui<EditBox> m_name, m_idNumber;
};
POPUP_MAKER(PopupLayerAntiAddictionRegist)

bool PopupLayerAntiAddictionRegist::init() {
    makeMinorsFrame("PopupLayerAntiAddictionRegist");
    m_panel.at(VisibleRect::center() + Vec2{0, 150}); // clear of the keyboard
    addRegistPage();
    addConfirmPage();
    addTip();
    // showPage reaches into both pages, so it can be called only when both have been built.
    showPage(m_registNode);
    intoAnimate();
    // The message carries a pointer to a bool. Without one the wait still ends, but no tip appears
    // and the player stays on the form.
    listen(this, Msg_AntiAddiction_Regist, [this](void* ok) {
        endWait(this);
        if (ok) showTip(*static_cast<bool*>(ok));
    });
    return true;
}

// ---- building

Ui<Node> PopupLayerAntiAddictionRegist::addStressedText(const Parent& page, std::string before,
                                                        std::string stressed, std::string after) {
    // Text colours are written as RGBA while a rich text cell takes RGB, so the shift drops the
    // alpha: 0x24508FFF becomes 0x24508F.
    const auto cell = [](std::string text, const TextStyle& style) {
        return RichTextCellInfo{std::move(text), style.font, style.size, style.color >> 8};
    };
    // Anchored at its top edge, so that a longer translation grows downwards from 1000.
    return page
        .add(createRichText({840, 0}, {cell(std::move(before), kText), cell(std::move(stressed), kHighlight),
                                       cell(std::move(after), kText)}))
        .anchor(0.5f, 1)
        .at(530, 1000);
}

void PopupLayerAntiAddictionRegist::addRegistPage() {
    m_registNode = m_panel.group();
    addStressedText(m_registNode, translated("realname_text_1"), translated("realname_text_2"),
                    translated("realname_text_3"));
    m_name = addInputRow("realname_name_%d", 620).named("editBoxName");
    m_idNumber = addInputRow("realname_id_%d", 470).named("editBoxId");
    m_registNode.button("common_btn_green_1.png", [this] { onClickBtnRegist(); })
        .title("realname_confirm", kOnButton)
        .named("btnRegist")
        .at(530, 200);
}

// One format yields both keys of a row: "realname_name_%d" filled with 1 is the caption, filled
// with 2 the placeholder.
Ui<EditBox> PopupLayerAntiAddictionRegist::addInputRow(Name keyFormat, float y) {
    m_registNode.label(filled(keyFormat, 1), kText).fit(260).anchor(0, 0.5f).at(110, y);
    const auto bar = m_registNode.picture("common_bar_1.png").at(670, y);
    const auto box = bar.add(make<EditBox>(Size{520, 80})).centred();
    box->setMaxLength(20);
    // The box is given its font directly, so the size is scaled for the language here: a scale of
    // 0.8 makes 33.6 of 42.
    const float size = 42 * languageScale();
    box->setFont(fontFor(Font_TTF_FZCY), size);
    box->setTextColor(UiUtils::int32ToColor4B(kText.color));
    box->setPlaceholderFont(fontFor(Font_TTF_FZCY), size);
    box->setPlaceholderColor({170, 170, 180, 255});
    box->setPlaceholder(translated(filled(keyFormat, 2)));
    return box;
}

void PopupLayerAntiAddictionRegist::addConfirmPage() {
    m_confirmNode = m_panel.group();
    m_reminder =
        m_confirmNode.field("realname_Reconfirm_14", kText, {840, 300}, 0, Align::Start, Align::Start);
    // It gets its place in changeToConfirm, when the height of the text above it is known.
    m_reminder.named("lbTip2").anchor(0.5f, 1);
    // The first page was merely hidden, so its boxes still hold what was typed.
    m_confirmNode.button("common_btn_red_4.png", [this] { showPage(m_registNode); })
        .title("realname_Reconfirm_rewrite", kOnButton)
        .named("btnRewrite")
        .at(300, 200);
    // The inner lambda runs after the popup has closed, so it captures nothing of it.
    const auto login = [this] { closeThen([] { AntiAddictionManager::getInstance()->login(); }); };
    m_confirmNode.button("common_btn_green_7.png", login)
        .title("realname_notice_confirm", kOnButton)
        .named("btnLogin")
        .at(760, 200);
}

void PopupLayerAntiAddictionRegist::addTip() {
    const Size band{VisibleRect::getVisibleSize().width, 200};
    m_tipNode = m_panel.slice("common_time_bg_1.png", {40, 30, 160, 4}, band).z(2).shown(false);
    // Lets the fades of the band reach the letters on it as well.
    m_tipNode->setPassOpacity(true);
    m_tipText = m_tipNode.field(plain(""), kText.colored(0xFFFFFFFF), {band.width - 100, band.height});
    m_tipText.named("lbTip").centred();
}

// ---- registering

void PopupLayerAntiAddictionRegist::onClickBtnRegist() {
    if (m_name->string().empty() || m_idNumber->string().empty()) return;
    m_name->closeKeyboard();
    m_idNumber->closeKeyboard();
    // Locks the form until the answer arrives; the listener in init ends the wait.
    beginWait(this, kNoSpinner);
    AntiAddictionManager::getInstance()->regist(m_name->string(), m_idNumber->string());
}

void PopupLayerAntiAddictionRegist::showTip(bool ok) {
    // The listener has just ended the wait, so a success starts a new one that covers the tip.
    // changeToConfirm has to end it on both of its ways.
    if (ok) beginWait(this, kNoSpinner);
    m_tipText->setString(translated(ok ? "realname_ok" : "realname_fail"));
    // A tip that is still running is stopped first, or its last step would hide the new one. The
    // place is set afresh because the moves are relative: from 75 below the panel's middle to 75
    // above it, a pause of a second, then on to 225 above.
    m_tipNode.shown(true).opacity(0)->stopAll();
    m_tipNode.at(UiUtils::sizeToVec2(m_panel->contentSize()) / 2 - Vec2{0, 75});
    constexpr float kFade = 0.2f;
    constexpr Vec2 kRise{0, 150};
    const auto end = [this, ok] {
        if (ok) changeToConfirm();
        m_tipNode.shown(false);
    };
    play(m_tipNode, {together({fadeIn(kFade), moveBy(kFade, kRise)}), 1,
                     together({fadeOut(kFade), moveBy(kFade, kRise)}), end});
}

void PopupLayerAntiAddictionRegist::changeToConfirm() {
    const int userType = AntiAddictionManager::getInstance()->getUserType();
    // These two types need no second page. The popup stays locked for another 1.5 seconds, then
    // closes and posts the message once it has gone.
    if (userType == -1 || userType == 0) {
        const auto tell = [] {
            dk::MessageCenter::getInstance()->postMessage(Msg_AntiAddiction_RegistLayerClose);
        };
        play(this, {1.5, [this] { endWait(this); }, [this, tell] { closeThen(tell); }});
        return;
    }
    endWait(this);
    showPage(m_confirmNode);
    // Left over when the player went back to rewrite and has registered again; without this the
    // two texts would lie on top of each other.
    if (Node* earlier = m_confirmNode->child("lbTip1")) earlier->leaveParent();
    const auto limits =
        addStressedText(m_confirmNode, translated("realname_Reconfirm_1"),
                        translated("realname_Reconfirm_2", Name("18")), translated("realname_Reconfirm_5"));
    // Both texts hang from their top edges, so the reminder goes 60 below the lower edge of the
    // limits: with a height of 200 below 1000 it starts at 740.
    m_reminder.at(limits.named("lbTip1")->position() - Vec2{0, limits->contentSize().height + 60});
}

void PopupLayerAntiAddictionRegist::showPage(const Node* page) {
    for (const Ui<Node>& each : {m_registNode, m_confirmNode})
        each.shown(each.get() == page);
}
