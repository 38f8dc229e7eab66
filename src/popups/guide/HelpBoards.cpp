// The help of chase, cooking and jigsaw: one board with three pages.

#include "events/collection/UserDataActivityJigsaw.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

constexpr TextStyle kHelpTitle{.size = 64, .color = 0xFFCF47FF};
constexpr TextStyle kHeading = TextStyle{.size = 62, .color = 0xFFFACEFF}.edged(0x792706FF, 2, -10);
constexpr TextStyle kHelpText{.size = 42, .color = 0xFFFDE1FF};
constexpr TextStyle kTapText{.size = 56, .color = 0xE9E9E9FF, .outline{0x823410FF, 4}};
constexpr uint8_t kVeil = 225; // darker than usual: the texts stand right on the event's own screen
constexpr int kUnderBoard = 0, kBoardZ = 1, kOverBoard = 2, kTapZ = 3;

// The texts ride on the bones "control_zi_1" and so on: first the lines, then the block.
struct HelpPage {
    struct Line {
        const char* key;
        TextStyle style = kHelpText;
        int z = kUnderBoard;
    };
    struct Block {
        const char* key;
        Size box;
        int lineHeight = 0;
        float anchorY = 0.5f;
    };

    Name name, skeleton;
    std::vector<Line> lines;
    Block block;
    std::string picture; // on "control_pic_1"; may be empty
    float holdSeconds, outSeconds;
};

constexpr HelpPage::Line kTitleLine{"certificates_notice_title", kHelpTitle, kOverBoard};
constexpr HelpPage::Line kHeadingLine{"certificates_notice_1", kHeading, kOverBoard};

// Explains an event with a skeleton that plays in, waits for a tap and plays out.
class HelpBoard : public PopupLayerBase {
public:
    bool init(const HelpPage& page) {
        makeFrame({.name = page.name});
        m_maskLayer.opacity(kVeil);
        makePanel(VisibleRect::getVisibleSize()).named("bgpanel");
        m_spine = m_panel.skeleton(page.skeleton).centred().z(kBoardZ).shown(false);
        initSpineInfo(page);
        onTap(m_panel, [this, seconds = page.outSeconds] {
            if (std::exchange(m_closeEnabled, false)) animationOut(seconds);
        });
        animationIn(page.holdSeconds);
        return true;
    }

private:
    static constexpr float kBeat = 0.1f, kAfterButton = 0.2f;

    void initSpineInfo(const HelpPage& page) {
        int bone = 0;
        for (const HelpPage::Line& line : page.lines)
            ride(m_panel.label(line.key, line.style).z(line.z), filled("control_zi_%d", ++bone));
        const HelpPage::Block& block = page.block;
        ride(m_panel.field(block.key, kHelpText, block.box, block.lineHeight).anchor(0.5f, block.anchorY),
             filled("control_zi_%d", ++bone));
        if (!page.picture.empty()) ride(m_panel.picture(page.picture), "control_pic_1");

        m_skipButton =
            m_panel.picture("common_btn_skip.png").at(VisibleRect::bottom() + Vec2{0, 120}).z(kTapZ).scale(0);
        perform(m_skipButton.skeleton("spine_tx_commonskip").centred().z(-1), "", "animation");
        m_skipButton.label("certificates_tap", kTapText).centred();
    }

    void ride(Ui<Node> rider, Name bone) {
        follow(rider, m_spine, bone, {}, [this, rider](const engine::Bone& pose) {
            rider.shown(m_textsVisible).scale(pose.scaleX, pose.scaleY);
        });
    }

    void animationIn(float holdSeconds) {
        play(this,
             {kBeat, [this] { perform(m_spine.shown(true), "in"); }, kBeat, [this] { m_textsVisible = true; },
              holdSeconds, [this] { m_skipButton->run(scaleTo(kBeat, 1)); }, kAfterButton,
              [this] { m_closeEnabled = true; }});
    }

    void animationOut(float seconds) {
        perform(m_spine, "out");
        play(this, {seconds, [this] { m_skipButton->run(scaleTo(kBeat, 0)); }, kAfterButton, removeSelf()});
    }

    Ui<Skeleton> m_spine;
    Ui<Node> m_skipButton;
    bool m_closeEnabled = false, m_textsVisible = false;
};

} // namespace

PopupLayerBase* makePopupLayerActChaseHelp() {
    return make<HelpBoard>(HelpPage{
        .name = "PopupLayerActChaseHelp",
        .skeleton = "spine_ui_hideandseek_help",
        .lines{kTitleLine, kHeadingLine, {"naughtyfairy_notice_1"}, {"naughtyfairy_notice_2"}},
        .block{"naughtyfairy_notice_3", {800, 240}, 24, 0.6f},
        .holdSeconds = 0.54f,
        .outSeconds = 0.7f,
    });
}

PopupLayerBase* makePopupLayerActCookingHelp() {
    return make<HelpBoard>(HelpPage{
        .name = "PopupLayerActCookingHelp",
        .skeleton = "spine_ui_cook_help",
        .lines{kHeadingLine, {"sorbelstore_help_1", kHelpText, kOverBoard}, {"sorbelstore_help_2"}},
        .block{"sorbelstore_help_3", {600, 150}, 20},
        .holdSeconds = 0.72f,
        .outSeconds = 0.72f,
    });
}

PopupLayerBase* makePopupLayerActJigsawHelp() {
    return make<HelpBoard>(HelpPage{
        .name = "PopupLayerActJigsawHelp",
        .skeleton = "spine_ui_pintu_help",
        .lines{kTitleLine, kHeadingLine, {"certificates_notice_2"}, {"certificates_notice_8"}},
        .block{"certificates_notice_9", {640, 240}},
        .picture = filled("single/jigsawex_%d_help.png", DataJigsaw.cycling),
        .holdSeconds = 0.8f,
        .outSeconds = 0.9f,
    });
}
