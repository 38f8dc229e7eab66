/*
 * Runs a dialogue popup as a small state machine: Opening until the first update, Typing while the
 * text grows, Shown once the line is complete. update() drives the typing and onTouchEnded()
 * handles taps; refreshTalk() is the one place that moves on to Shown. getNextDialogues() picks a
 * line and must run before makeNewTalk(), which builds the box and the figures from it. The two
 * showStoryLayer() methods are the ways in: each looks up a scene in its own story and hands it to
 * tell().
 */
#include "core/Constants.h"
#include "events/minor/DataStoryGarden.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/race/UserDataActivityChase.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

constexpr int kNpcCount = 3;
constexpr int kMirrored = 2; // a figure's direction
// The box lies above the figures, whose z values count up from 1.
constexpr int kStoryZ = 10000, kBoxZ = 10000;
constexpr float kBoxHeight = 360;
constexpr float kSlideSeconds = 0.2f, kTypeInterval = 0.01f;
constexpr Vec2 kSkipCorner{300, 120}; // a tap left of and below it skips

constexpr TextStyle kLineText{.font = Font_TTF_FZCY, .size = 48, .color = 0xAD2B00FF};
constexpr TextStyle kSkipText{.font = Font_SYS_ArialBoldMT, .size = 48, .color = 0xCD8E5FFF, .outline{0, 5}};

// Plays one scene of a story: figures stand on a box in which each line is typed. A tap completes the line,
// the next one goes on. At its end it posts Msg_StoryPlayEnd with its opener's tag.
class PopupLayerStory final : public PopupLayerBase {
public:
    bool init(const DataStory* story, const BaseSceneInof* scene, std::string tag);
    void update(float dt) override;
    void intoAnimate(Call then = {}) override;
    void outAnimate(Call then) override;
    void layerClose() override;

private:
    enum class State { Opening, Typing, Shown };

    using PopupLayerBase::init;
    void initUI();
    void getNextDialogues();
    void makeNewTalk();
    void showNpcs();
    void refreshTalk();
    void onTouchEnded(Vec2 point);
    Vec2 besideScreen(const Node* npc) const;
    Vec2 belowScreen() const { return {m_dialogBox->position().x, -kBoxHeight / 2}; }
    float width() const { return m_panel->contentSize().width; }

    // Story, scene and line are borrowed and not deleted here, so they must outlive the popup.
    const DataStory* m_storyData = nullptr;
    const BaseSceneInof* m_sceneInfo = nullptr;
    const BaseDialoguesInfo* m_currentLine = nullptr;
    std::string m_endTag, m_fullText;
    State m_storyState = State::Opening;
    float m_elapsed = 0;
    size_t m_lineIndex = 0;   // lines taken so far
    size_t m_shownLength = 0; // bytes
    Ui<Node> m_dialogBox;
    Ui<Label> m_textLabel;
    // Keyed from 1 to kNpcCount, made once and reused for every line.
    std::map<int, Ui<Skeleton>> m_npcNodes;
    // The figures of the current line, which are also the ones that slide in and out.
    std::vector<Node*> m_shownNpcs;
};

// A null scene fails before anything is built. The story must not be null and the scene needs at
// least one line, as initUI() takes the first without a test.
bool PopupLayerStory::init(const DataStory* story, const BaseSceneInof* scene, std::string tag) {
    if (!scene) return false;
    m_storyData = story;
    m_sceneInfo = scene;
    m_endTag = std::move(tag);
    initUI();
    intoAnimate();
    m_touchListener->ended = [this](Touch* touch, Event*) { onTouchEnded(touch->point()); };
    return true;
}

void PopupLayerStory::initUI() {
    makeFrame({.name = "PopupLayerStory", .sheet = "popup_story_#0"});
    makePanel(VisibleRect::getVisibleSize());
    for (int n = 1; n <= kNpcCount; ++n) {
        m_npcNodes[n] = m_panel.skeleton(filled("spine_npc_%d", n)).named(filled("npc_%d", n)).shown(false);
        perform(m_npcNodes[n], "", "breath");
    }
    // Both must be done before intoAnimate(), which moves the box and the figures made here.
    getNextDialogues();
    makeNewTalk();
}

void PopupLayerStory::getNextDialogues() {
    // The index ends up one past the line taken: in a scene of three lines the last call reads
    // lines[2] and leaves 3, which onTouchEnded() takes as the end. The caller must make sure that
    // a line is left.
    m_currentLine = m_sceneInfo->lines[m_lineIndex++];
    m_fullText = m_storyData->textOf(*m_currentLine);
    m_shownLength = 0;
}

void PopupLayerStory::makeNewTalk() {
    // The box is built anew for each line with an empty text, while the figures stay and are only
    // placed again.
    if (m_dialogBox) m_dialogBox->leaveParent();
    m_dialogBox = m_panel.piecePanel("story_dialogbox_1.png", {width(), kBoxHeight}, {50, 50, 22, 22});
    m_dialogBox.named("dialogBox").tagged(m_currentLine->dialogbox).at(width() / 2, kBoxHeight / 2).z(kBoxZ);
    const auto edge = m_dialogBox.picture("story_dialogbox_edge.png").atShare(0.5f, 1);
    edge.scale(width() / edge->contentSize().width);

    m_textLabel =
        m_dialogBox.field(plain(""), kLineText, {width() - 80, 280}, 26, Align::Start, Align::Start);
    m_textLabel.named("text").centred();
    const auto arrow = m_dialogBox.picture("story_arrow_2.png").at(width() - 66, 30).z(1);
    arrow->run(forever(steps({moveBy(0.4f, {0, 30}), moveBy(0.4f, {0, -30})})));
    const auto skip = m_dialogBox.label("skip_text", kSkipText).named("skip").anchor(0, 0).at(30, 16).z(1);
    skip.picture("story_arrow_1.png").anchor(0, 0.5f).atShare(1, 0.5f);
    showNpcs();
}

void PopupLayerStory::showNpcs() {
    // Empties the list while hiding the old figures; one that is also in the new line is shown
    // again below.
    for (Node* npc : std::exchange(m_shownNpcs, {}))
        npc->setVisible(false);
    int order = 0;
    for (const auto& [number, place] : m_currentLine->npcCoords) {
        // Counted before the test, so a number without a figure still uses up a z value.
        ++order;
        if (!m_npcNodes.contains(number)) continue;
        // A positive x counts from the left edge, anything else back from the right: at a width of
        // 1080, -200 becomes 880 and 0 is the right edge itself. The y counts from the top of the
        // box.
        const auto npc =
            m_npcNodes[number].at(place->x > 0 ? place->x : width() + place->x, kBoxHeight + place->y);
        m_shownNpcs.push_back(npc.scale(place->direction == kMirrored ? -1 : 1, 1).z(order).shown(true));
    }
}

void PopupLayerStory::update(float dt) {
    m_elapsed += dt;
    // The first update only starts the typing and drops its own time, so no text appears in that
    // frame.
    if (m_storyState == State::Opening) {
        m_storyState = State::Typing;
        m_elapsed = 0;
    } else if (m_storyState == State::Typing && m_elapsed > kTypeInterval) {
        // Takes at most one step per update and drops the time left over. At 60 frames a second
        // each frame lasts about 0.017, more than 0.01, so every frame types one step.
        refreshTalk();
        m_elapsed = 0;
    }
}

// Chinese comes by the character, everything else by the word.
void PopupLayerStory::refreshTalk() {
    const bool byCharacter =
        m_storyData->storyLanguage == Texts::ZH_CN || m_storyData->storyLanguage == Texts::TW;
    // Searching from one past the last stop skips the space found before. "Good day to you" stops
    // at 4, 8 and 11; then no space is found and the huge result is cut to the full length, 15.
    const size_t next = byCharacter ? m_shownLength + 1 : m_fullText.find(' ', m_shownLength + 1);
    m_shownLength = std::min(next, m_fullText.size());
    m_textLabel->setString(byCharacter ? UiUtils::chineseStringSubstr(m_fullText, 0, m_shownLength)
                                       : m_fullText.substr(0, m_shownLength));
    // Holds for an empty text too, which is complete after its first step.
    if (m_shownLength == m_fullText.size()) m_storyState = State::Shown;
}

void PopupLayerStory::onTouchEnded(Vec2 point) {
    // Once closing has begun, taps must not close again or start another line. While Opening, only
    // a tap in the skip corner has an effect.
    if (closing()) return;
    const bool skips = point.x < kSkipCorner.x && point.y < kSkipCorner.y;
    if (skips || (m_storyState == State::Shown && m_lineIndex == m_sceneInfo->lines.size())) {
        layerClose();
    } else if (m_storyState == State::Typing) {
        // With the length already at the end, refreshTalk() can go no further: it shows the whole
        // line and sets Shown.
        m_shownLength = m_fullText.size();
        refreshTalk();
    } else if (m_storyState == State::Shown) {
        getNextDialogues();
        makeNewTalk();
        // Not back to Opening, which belongs to the slide-in alone.
        m_storyState = State::Typing;
    }
}

Vec2 PopupLayerStory::besideScreen(const Node* npc) const {
    const Vec2 place = npc->position();
    // At a width of 1080 a figure at 200 goes to -200 and one at 880 to 1960, each off its nearer
    // side at the same height.
    return {place.x < width() / 2 ? -place.x : place.x + width(), place.y};
}

void PopupLayerStory::intoAnimate(Call then) {
    const auto comeFrom = [](Node* node, Vec2 start) {
        // The target is read from the node's present place, so this must come before the node is
        // put at its start.
        node->run(moveTo(kSlideSeconds, node->position()));
        node->setPosition(start);
    };
    comeFrom(m_dialogBox, belowScreen());
    for (Node* npc : m_shownNpcs)
        comeFrom(npc, besideScreen(npc));
    // The updates begin after 0.3 seconds, when the slides of 0.2 are over. A skip may have
    // started the closing by then, and in that case they stay off.
    play(this, {1.5f * kSlideSeconds, [this] { everyFrame(!closing()); }, std::move(then)});
}

void PopupLayerStory::outAnimate(Call then) {
    m_dialogBox->run(moveTo(kSlideSeconds, belowScreen()));
    for (Node* npc : m_shownNpcs)
        npc->run(moveTo(kSlideSeconds, besideScreen(npc)));
    // Stops the typing while the box slides away. The callback follows after 0.24 seconds, just
    // past the slide of 0.2.
    everyFrame(false);
    play(this, {1.2f * kSlideSeconds, std::move(then)});
}

void PopupLayerStory::layerClose() {
    closeThen([this] {
        // The message is a local that points at m_endTag, so a receiver that needs the tag later
        // must copy it.
        dk::MessageBase message(Msg_StoryPlayEnd, &m_endTag);
        dk::MessageCenter::getInstance()->postMessage(Msg_StoryPlayEnd, &message);
    });
}

void tell(const DataStory* story, const BaseSceneInof* scene, const std::string& tag) {
    // The test covers a scene that init() refuses: no popup is added then, and no Msg_StoryPlayEnd
    // is posted either.
    if (auto* popup = make<PopupLayerStory>(story, scene, tag)) engine::Stage::scene()->add(popup, kStoryZ);
}

} // namespace

void UserDataActivityNine::showStoryLayer(int level, const std::string& tag) {
    DataStoryGarden* story = DataStoryGarden::getInstance();
    tell(story, story->getSceneInfo(level), tag);
}

void UserDataActivityChase::showStoryLayer(DataStoryChase::SceneType kind, int index,
                                           const std::string& key) {
    DataStoryChase* story = DataStoryChase::getInstance();
    tell(story, story->getSceneInfo(kind, index), key);
}
