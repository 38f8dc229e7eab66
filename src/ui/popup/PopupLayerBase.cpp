/*
 * Builds popups from descriptions and takes them through their life on the scene. makeFrame and
 * makeNotice put the panel together, intoAnimate slides it in, and closeThen or parkThen slides it
 * out, either to leave for good or to wait hidden behind a child. The panel's motions go through
 * move, which blocks touches until they end. m_closing, once set by closeThen, keeps the popup
 * from being brought in, parked or closed a second time.
 */
#include "ui/popup/PopupLayerBase.h"

#include "core/PopupLayerEnum.h"
#include "core/Screens.h"
#include "gamedata/AppRecords.h"
#include "gamedata/SorbelMatchCommon.h"
#include "ui/Sounds.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/MemoryManager.h"

using namespace ui;

namespace {

constexpr uint8_t kBackdropAlpha = 150;
constexpr float kSlideSeconds = 0.4f;
constexpr int kIntoTag = 0x1270;

// A zero place means that the layout decides: the node is marked under its name and gets its
// position when applyLayout runs. A node therefore can't be put at {0, 0} through this.
void placeOrMark(Ui<Node> node, Name name, Vec2 place) {
    place == Vec2{} ? node.layout(name) : node.named(name).at(place);
}

} // namespace

bool PopupLayerBase::init() {
    // makeFrame calls init as well, so it can run twice on one popup. The mask shows that it has
    // run, and no second touch listener or backdrop is added.
    if (m_maskLayer) return true;
    m_openSoundId = kPopupSound;
    m_touchListener = SorbelMatchCommon::addTouchSwallow(this);
    m_maskLayer = self().shade(kBackdropAlpha);
    return true;
}

void PopupLayerBase::onEnter() {
    ++DataCommon.modalLayers;
    ControlResourceLayer::onEnter();
    LayerOrderCtrl::getInstance()->push(this);
    dk::MessageCenter::getInstance()->addObserver(this, "");
    engine::Input::cancelTouches();
    setSideButtonsHidden(true);
}

void PopupLayerBase::onExit() {
    --DataCommon.modalLayers;
    ControlResourceLayer::onExit();
    LayerOrderCtrl::getInstance()->remove(this);
    dk::MessageCenter::getInstance()->removeObserver(this);
    setSideButtonsHidden(false);
    // True when the popup alone is going, false when its parent or the whole scene goes with it.
    // Only in the first case may the manager be asked to notify, and the cache be unloaded.
    const bool sceneStays = parent() && parent()->onStage() && !engine::Stage::changing();
    PopupLayerManager::getInstance()->popupLeft(this, m_needNotificationWhenExit && sceneStays);
    if (sceneStays) MemoryManager::unloadCache();
}

void PopupLayerBase::setSideButtonsHidden(bool hidden) {
    const Node* scene = engine::Stage::scene();
    if (m_hideSideButtons && scene && scene->name() == "StageScene") screens().setSideButtonsHidden(hidden);
}

void PopupLayerBase::handleBackPress() {
    if (!touchesLocked(this) && !UiUtils::checkShowWaitingLayer()) layerClose();
}

// ---- building

Ui<Node> PopupLayerBase::makeFrame(const PopupFrame& frame) {
    PopupLayerBase::init();
    setName(frame.name);
    if (!frame.sheet.empty()) loadSheet(frame.sheet);
    // A frame without a picture leaves the panel to the caller, as PreviewBubble does when it
    // makes its arrow.
    if (frame.panel.empty()) return m_panel;
    makePanel(frame.panel).named(frame.panelName).scale(frame.panelScale);
    if (frame.panelInLayout) m_panel.layout(frame.panelName);
    if (!frame.title.value.empty())
        placeOrMark(makeTitle(frame.title, frame.titleStyle), "labTitle", frame.titleAt);
    if (!frame.closeName.empty()) placeOrMark(makeCloseButton(), frame.closeName, frame.closeAt);
    return m_panel;
}

Ui<Node> PopupLayerBase::makeNotice(const Notice& notice) {
    makeFrame(notice.frame);
    if (const NoticePicture& picture = notice.picture; !picture.picture.empty())
        placeOrMark(m_panel.picture(picture.picture), picture.name, picture.at);
    if (const NoticeText& text = notice.text; text.box != Size{})
        placeOrMark(m_panel.field(text.text, text.style, text.box, text.lineHeight), text.name, text.at);
    for (const NoticeButton& wanted : {notice.button, notice.second}) {
        // A button without a title isn't wanted, which is how a notice gets by with one or none.
        // One without a click of its own closes the popup.
        if (wanted.title.value.empty()) continue;
        const auto button =
            m_panel.button(wanted.picture, wanted.click ? wanted.click : [this] { layerClose(); });
        wanted.titleAt == Vec2{} ? button.title(wanted.title, wanted.style)
                                 : button.title(wanted.title, wanted.style, wanted.titleAt);
        placeOrMark(button, wanted.name, wanted.at);
    }
    // Comes last, because the layout can only place nodes that have been made and marked by then.
    if (!notice.layout.empty()) applyLayout(notice.layout);
    return m_panel;
}

Ui<Sprite> PopupLayerBase::makePanel(Name picture) {
    const auto panel = self().picture(picture).at(VisibleRect::center());
    m_panel = panel;
    return panel;
}

Ui<Node> PopupLayerBase::makePanel(Size size) {
    return m_panel = self().group(size).anchor(0.5f, 0.5f).at(VisibleRect::center());
}

// Title and close button lie over whatever is put on the panel after them.
Ui<Label> PopupLayerBase::makeTitle(const Text& text, const TextStyle& style) {
    return m_title = m_panel.label(text, style).named("labTitle").fit(UiUtils::TitleLongLimit).z(1);
}

Ui<WbxButton> PopupLayerBase::makeCloseButton(Name picture) {
    return m_panel.button(picture, [this] { onClickBtnClose(); }).named("closeBtn").z(1);
}

void PopupLayerBase::applyLayout(Name group) {
    ui::applyLayout(this, group);
    // The layout may have scaled the title, so it is fitted to the limit once more, starting from
    // that scale.
    if (m_title) m_title.fit(UiUtils::TitleLongLimit, m_title->scale());
}

// ---- moving

void PopupLayerBase::setPanelPos(Vec2 position) {
    if (m_panel) m_panel.at(position);
}

Vec2 PopupLayerBase::aboveScreen() {
    return VisibleRect::top() + Vec2{0, mover()->contentSize().height};
}

void PopupLayerBase::intoAnimate(Call then) {
    if (m_closing) return;
    if (!m_panel) return intoWith(nullptr, std::move(then));
    // During a way in the panel is somewhere between the top and its goal. Its position is then no
    // place to rest, and the one remembered from the first call is kept.
    if (!m_panel->runs(kIntoTag)) m_restPlace = getPanelPos();
    setPanelPos(aboveScreen());
    intoWith(ease(BackOut, moveTo(kSlideSeconds, m_restPlace)), std::move(then));
}

void PopupLayerBase::outAnimate(Call then) {
    outWith(m_panel ? ease(BackIn, moveTo(kSlideSeconds, aboveScreen())) : nullptr, std::move(then));
}

void PopupLayerBase::intoWith(ActionInterval* motion, Call then) {
    if (m_closing) return;
    move(motion, std::move(then))->setTag(kIntoTag);
    if (m_openSoundId != kNoSound) playSound(m_openSoundId);
    for (const auto& [into, out] : m_companions)
        into();
}

// Unlike intoWith, this doesn't ask m_closing: closeThen has already set it when it calls
// outAnimate.
void PopupLayerBase::outWith(ActionInterval* motion, Call then) {
    move(motion, std::move(then));
    for (const auto& [into, out] : m_companions)
        out();
}

// A way in that is still running ends here: it would open the lock in the middle of the next motion.
engine::Action* PopupLayerBase::move(ActionInterval* motion, Call then) {
    mover()->stop(kIntoTag);
    addSwallowTouchLayer();
    // `then` runs last, after touches are free again, as it may take the popup off its parent.
    return play(mover(), {motion, [this] { removeSwallowTouchLayer(); }, std::move(then)});
}

void PopupLayerBase::movesWithPanel(Call into, Call out) {
    m_companions.emplace_back(std::move(into), std::move(out));
}

// ---- leaving

bool PopupLayerBase::closeThen(Call then) {
    // The exchange sets the flag and returns its old value, so the first call goes on, while a
    // later one gets false and its `then` is never run.
    if (std::exchange(m_closing, true)) return false;
    const Ptr<Node> alive(this);
    outAnimate([this, then = std::move(then)] {
        // `then` may drop the last other reference to the popup, which is needed until leaveParent
        // returns. It runs before the leaving because callers such as openInstead still ask for
        // parent().
        const Ptr<Node> leaving(this);
        if (then) then();
        leaveParent();
    });
    return true;
}

void PopupLayerBase::parkThen(Call open) {
    if (m_closing || std::exchange(m_parking, true)) return;
    // Taken before the way out moves the panel, as this is where it has to stand when the popup
    // comes back.
    const Vec2 place = mover()->runs(kIntoTag) ? m_restPlace : getPanelPos();
    outAnimate([this, place, open = std::move(open)] {
        m_parking = false;
        // A close may have begun while the panel was moving out. The popup is then leaving, so it
        // isn't parked and no child opens.
        if (m_closing) return;
        // Shows whether `open` brought anything: if the count was 1 and is still 1, no modal layer
        // has entered, and the pop undoes the push.
        const int layersBefore = DataCommon.modalLayers;
        PopupLayerManager* manager = PopupLayerManager::getInstance();
        manager->pushWithHide({}, this, place);
        open();
        // Hidden, it would cover the screen for good while it waits for a child that never came.
        if (!visible() && DataCommon.modalLayers == layersBefore) manager->pop();
    });
}

void PopupLayerBase::openChild(PopupLayerEnum child) {
    parkThen([this, child] { PopupLayerManager::getInstance()->show(child, parent(), z()); });
}

void PopupLayerBase::openInstead(PopupLayerEnum next) {
    closeThen([this, next] {
        // Set even if the popup had switched it off, so that onExit reports the leaving to the
        // manager that has just been given the next popup.
        m_needNotificationWhenExit = true;
        PopupLayerManager::getInstance()->push(next, parent(), z());
    });
}

void PopupLayerBase::openGoldShop(PopupLayerEnum own) {
    closeThen([this, own] {
        m_needNotificationWhenExit = true;
        // The popup's own type goes in before the shop, both with the parent and z that this popup
        // still has at that moment.
        for (const PopupLayerEnum type : {own, PopupLayerEnum_Shop})
            PopupLayerManager::getInstance()->push(type, parent(), z());
    });
}

void PopupLayerBase::closeWithError(ExceptionState state) {
    // The popup can serve as the screen for the error, since closeThen runs this before it leaves
    // its parent.
    closeThen([this, state] { showError(this, state); });
}
