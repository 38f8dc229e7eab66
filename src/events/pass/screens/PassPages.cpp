// The pass's two shows that fill the screen: its help, and the gifts that came with the gold track.

#include "core/Constants.h"
#include "events/pass/screens/PassLooks.h"
#include "ui/awards/AwardRows.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;
using namespace seasonpass;

namespace {

constexpr TextStyle kSand{.color = 0xF3E8ACFF};

// A skeleton lays the page out: texts and icons ride on its bones, which give them place and size. A tap
// anywhere, or the back key, goes on once the page is ready for it.
class SkeletonPages : public PopupLayerBase {
public:
    // Doesn't close anything itself: it hands over to goOn, which must lead on or leave. The flag
    // is cleared in the same step, so a second tap does nothing until the next page is ready.
    void layerClose() override {
        if (std::exchange(m_takesTap, false)) goOn();
    }

protected:
    // Sets up the parts but shows none of them. The subclass then adds its widgets with ride and
    // starts the page with playPage.
    void makePages(Name name, Name skeleton, float hintY);
    void ride(Ui<Node> widget, Name bone, float scale, int z = 0);
    void playPage(const std::string& suffix);
    void scaleHint(float scale) { m_hint->run(scaleTo(0.1f, scale)); }
    void leaveWith(const char* message);
    virtual void goOn() = 0;

    Ui<Node> m_widgets; // hidden at first
    // Set by a subclass once its page can be left, and used up by layerClose.
    bool m_takesTap = false;

private:
    Ui<Skeleton> m_skeleton;
    Ui<Node> m_hint;
};

void SkeletonPages::makePages(Name name, Name skeleton, float hintY) {
    makeFrame({.name = name});
    m_maskLayer.opacity(220);
    onTap(makePanel(VisibleRect::getVisibleSize()).named("bgpanel"), [this] { layerClose(); });
    m_skeleton = m_panel.skeleton(skeleton).centred().shown(false);
    m_widgets = m_panel.group().named("widgets").shown(false);
    // Starts at scale 0, and scaleHint(1) brings it out later. hintY is its height above the lower
    // edge of the screen.
    m_hint = m_panel.picture("common_btn_skip.png").named("tapHint").scale(0).z(3);
    looping(m_hint.at(VisibleRect::bottom() + Vec2{0, hintY}), "spine_tx_commonskip", "animation")
        .centred()
        .z(-1);
    m_hint.label("certificates_tap", {.size = 56, .color = 0xE9E9E9FF, .outline{0x823410FF, 4}})
        .fit(390)
        .centred();
}

// A widget whose bone the skeleton lacks stays hidden. A text is drawn for the scale that it has at first.
void SkeletonPages::ride(Ui<Node> widget, Name bone, float scale, int z) {
    // The bone's scale multiplies the widget's own: a text at 0.5 on a bone at 1.2 shows at 0.6.
    follow(widget.scale(scale).z(z).shown(false), m_skeleton, bone, {},
           [widget, scale](const engine::Bone& now) {
               widget.shown(true).scale(scale * now.scaleX, scale * now.scaleY);
           });
}

// The suffix picks a pair of animations: "_1" plays "in_1" and goes on to "breath_1", and an empty
// one plays "in" and "breath".
void SkeletonPages::playPage(const std::string& suffix) {
    perform(m_skeleton.shown(true), "in" + suffix, "breath" + suffix);
}

// Posts the message after 0.2 seconds and then removes the popup. The pointer is captured, not the
// text, so the message must be a string that outlives the delay.
void SkeletonPages::leaveWith(const char* message) {
    play(this, {0.2, [message] { dk::MessageCenter::getInstance()->postMessage(message); }, removeSelf()});
}

// How the pass works, on one page.
class PopupLayerActSorbelPassHelp : public SkeletonPages {
public:
    bool init() override {
        // The skeleton depends on whether the gold track is bought, and initSpineInfo has to match
        // that choice.
        makePages("PopupLayerActSorbelPassHelp",
                  DataSorbelPass.purchased ? "spine_sorbelpass_shuoming_1" : "spine_sorbelpass_shuoming_2",
                  120);
        initSpineInfo();
        // The delays add up: the skeleton starts at 0.1 seconds, the texts appear at 0.2, the hint
        // at 0.74, and taps count from 0.94.
        play(this, {0.1, [this] { playPage(""); }, 0.1, [this] { m_widgets.shown(true); }, 0.54,
                    [this] { scaleHint(1); }, 0.2, [this] { m_takesTap = true; }});
        return true;
    }

private:
    void initSpineInfo() {
        constexpr TextStyle kRule = kSand.sized(84).edged(kBrown, 4, -4);
        ride(m_widgets.label("Sorbelpass_002", kYellow.sized(176).edged(kBrown, 8, -8)), "control_sorbel",
             0.5f, 2);
        ride(m_widgets.label("certificates_notice_1", kYellow.sized(88).edged(0x752E16FF, 4, -4)),
             "control_victory", 0.5f, 2);
        ride(m_widgets.label("Sorbelpass_011", kRule.sized(96)), "control_beat", 0.5f);
        ride(m_widgets.label("Sorbelpass_012", kRule), "control_collect", 0.5f);
        ride(m_widgets.label("Sorbelpass_013", kRule), "control_unlock", 0.5f);
        ride(framedHead(m_widgets, 0.5f, 40, -60), "control_touxiang", 1);
        // The last text belongs to the skeleton shown before a purchase, so it isn't made after
        // one.
        if (DataSorbelPass.purchased) return;
        ride(m_widgets.field("Sorbelpass_014", kRule.edged(kBrown, 3, -3), {1320, 600}, 50, Align::Start),
             "control_you", 0.5f);
    }

    // The hint shrinks first, so Msg_SorbelPass_HelpEnd goes out about 0.3 seconds after the tap.
    // The main page waits for it to go on with its guidance.
    void goOn() override {
        play(this, {0.1, [this] { scaleHint(0); }, [this] { leaveWith(Msg_SorbelPass_HelpEnd); }});
    }
};

// Presents what the purchase has granted already, a page each for the energy, the frame and the gift.
class PopupLayerActSorbelPassPurchaseClaim : public SkeletonPages {
public:
    bool init() override {
        // Cleared at the start, so the confirmation popup won't lead here again for the same
        // purchase.
        DataSorbelPass.showPurchaseClaim = false;
        makePages("PopupLayerActSorbelPassPurchaseClaim", "spine_sorbelpass_lingqu", 240);
        initSpineInfo();
        play(this, {0.1, [this] { animationStep(); }});
        return true;
    }

private:
    static constexpr int kPages = 3;

    void initSpineInfo() {
        ride(m_widgets.label("campion1_upgarde_1", kYellow.sized(196).edged(kBrown, 10, -10)), "control_cong",
             0.5f, 2);
        ride(m_widgets.field("Sorbelpass_040", kSand.sized(144).edged(kBrown, 8, -8), {1600, 600}, 80),
             "control_wenzi_1", 0.5f, 2);
        ride(m_widgets.field("Sorbelpass_025", kSand.sized(96).edged(kBrown, 6, -6), {1600, 580}, 50),
             "control_wenzi_2", 0.5f);
        ride(framedHead(m_widgets, 1, 80, -170), "control_touxiang", 0.5f);
        ride(energyCap(m_widgets), "control_yaoshuiping", 0.6f);
        ride(makeGift(), "control_liwuhe", 1, 1);
    }

    // Shows up to three awards of the gold box at level 0. If that box is missing the group stays
    // empty, but there is still a node for ride.
    Ui<Node> makeGift() {
        constexpr Vec2 kPlaces[] = {{-80, 110}, {80, 110}, {0, 65}};
        const auto gift = m_widgets.group().named("gift");
        const StrAwardBox* box = state().getAwardBox(0, false);
        const Awards awards = box ? awardsOf(box->award) : Awards{};
        // Stops at the shorter of the two, so of five awards the first three are shown and kPlaces
        // isn't overrun.
        for (size_t i = 0; i < std::min(awards.size(), std::size(kPlaces)); ++i)
            gift.add(UiAwardFactory::create(AwardPage_PassPurchaseClaim, awards[i].type, awards[i].count), 1)
                .at(kPlaces[i]);
        return gift;
    }

    void goOn() override {
        stopAll(); // the page would turn once more by itself
        animationStep();
    }

    // Shows the next page, or leaves after the last. m_step runs 0, 1, 2 with the suffixes "",
    // "_1" and "_2", and at 3 the closing message goes out.
    void animationStep() {
        const int page = m_step++;
        if (page == kPages) return leaveWith(Msg_SorbelPass_Purchased);
        playPage(page == 0 ? "" : filled("_%d", page));
        const auto ready = [this] {
            m_widgets.shown(true);
            m_takesTap = true;
        };
        // The first two pages turn after 0.5 + 2 seconds through layerClose, just as a tap would
        // turn them. The last one waits for the player: its hint comes at 0.5 seconds and taps
        // count from 0.7.
        if (page < kPages - 1)
            play(this, {0.5, ready, 2, [this] { layerClose(); }});
        else
            play(this, {0.5, [this] { scaleHint(1); }, 0.2, ready});
    }

    // The page that animationStep will show next.
    int m_step = 0;
};

} // namespace

POPUP_MAKER(PopupLayerActSorbelPassHelp)
POPUP_MAKER(PopupLayerActSorbelPassPurchaseClaim)
