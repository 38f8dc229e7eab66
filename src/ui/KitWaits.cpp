// Waiting for the server. Each wait is attached to its owner and ends with it.

#include "net/RequestWait.h"
#include "ui/Kit.h"
#include "ui/notices/PopupLayerException.h"

namespace ui {

namespace {

// One owner's share in the waiting layer.
class Wait final : public engine::Attachment {
public:
    bool init() {
        ++s_owners;
        return true;
    }
    // The flag is cleared before the count goes down, so a second call on the same Wait changes
    // nothing. With two owners waiting, the first to leave takes the count from 2 to 1 and the
    // layer stays; the second hides it.
    void nodeLeft() override {
        if (std::exchange(m_holds, false) && --s_owners == 0) UiUtils::hideWaitingLayer();
    }
    static Wait* of(const Node* owner) {
        for (const auto& attachment : owner->attachments())
            if (auto* wait = dynamic_cast<Wait*>(attachment.get()); wait && wait->m_holds) return wait;
        return nullptr;
    }

private:
    static inline int s_owners = 0;
    bool m_holds = true;
};

// A claim under way, as a child of its owner that leaves with the first outcome.
class ClaimWatch final : public Node {
public:
    bool init(Claim claim) {
        m_claim = std::move(claim);
        return true;
    }

    void start() {
        if (!m_request.start(m_claim.request, [this](RequestEnd) { fail(ExceptionState_Data); }))
            return fail(ExceptionState_Network);
        // The watch itself owns the wait, so leaving its parent, on either outcome, ends the wait
        // as well.
        beginWait(this, m_claim.spinnerAfter);
        listen(this, m_claim.reply, [this](void* data) { answered(data); });
    }

    void onExit() override {
        m_request.cancel();
        Node::onExit();
    }

private:
    void answered(void* data) {
        if (!(m_claim.good ? m_claim.good(data) : data != nullptr)) return fail(ExceptionState_Data);
        leaveParent();
        if (m_claim.granted) m_claim.granted(data);
    }

    void fail(ExceptionState state) {
        // Leaving may drop the last reference to this node, yet m_claim is still read below. The
        // parent is fetched now because it can't be asked for after leaving.
        const Ptr<Node> alive(this), owner(parent());
        m_request.cancel();
        leaveParent();
        m_claim.failed ? m_claim.failed(state) : showError(owner.get(), state);
    }

    Claim m_claim;
    RequestWait m_request;
};

Node* addError(Node* screen, ExceptionState state) {
    constexpr int kOverWholeScene = 999999; // for who names the scene itself
    Node* parent = screen->parent();
    PopupLayerException* error = PopupLayerException::create(state);
    error->setNeedNotificationWhenExit(false);
    parent ? parent->add(error, screen->z()) : screen->add(error, kOverWholeScene);
    return error;
}

} // namespace

void beginWait(Node* owner, float spinnerAfter) {
    // A repeated call adds no second share, so one endWait is enough.
    if (!Wait::of(owner)) owner->attach(make<Wait>());
    // A positive number picks the overload that delays; otherwise the comparison yields a bool and
    // picks the other one, where true means invisible.
    if (spinnerAfter > 0)
        UiUtils::showWaitingLayer(spinnerAfter);
    else
        UiUtils::showWaitingLayer(spinnerAfter == kNoSpinner);
}

void endWait(Node* owner) {
    owner->detach(Wait::of(owner));
}

void showError(Node* screen, ExceptionState state) {
    addError(screen, state);
}

void showExceptionLayer(Node* screen, ExceptionState state) {
    Node* error = addError(screen, state);
    if (state == ExceptionState_Data) error->setName(kExceptionLayer);
}

void claim(Node* owner, Claim claim) {
    // The watch joins its owner before it starts, because a request refused at once already needs
    // parent() to show the error.
    Ui{owner}.add(make<ClaimWatch>(std::move(claim)))->start();
}

} // namespace ui
