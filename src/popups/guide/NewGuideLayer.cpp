#include "popups/guide/NewGuideLayer.h"

#include <algorithm>

#include "popups/guide/NoviceGuideManager.h"
#include "popups/guide/Spotlight.h"
#include "ui/widgets/TextWell.h"

using namespace ui;

namespace {

constexpr float kFadeSeconds = 0.3f, kTitleFadeSeconds = 0.2f;
constexpr float kSettleSeconds = 0.4f; // whatever comes or goes keeps touches away for so long
constexpr char kPanel[] = "single/target_bg.png";
constexpr TextStyle kPanelText{.font = Font_TTF_FZCY, .size = 56};
constexpr uint32_t kPanelInk = 0xAB6427FF;
constexpr Size kPanelTextBox{750, 400};

void bob(Node* arrow) {
    arrow->run(forever(steps({moveBy(0.5f, {0, 20}), moveBy(0.5f, {0, -20})})));
}

// The panel goes to `start`, and comes back to where it stands now.
void slideIn(Node* panel, Vec2 start) {
    panel->run(ease(BackOut, moveTo(kFadeSeconds, panel->position())));
    panel->setPosition(start);
}

void slideUp(Node* panel) {
    slideIn(panel, VisibleRect::bottom() + Vec2{0, panel->contentSize().height / 2});
}

} // namespace

NewGuideLayer::~NewGuideLayer() {
    if (s_instance == this) s_instance = nullptr;
}

bool NewGuideLayer::init(int guideType) {
    setName("NewGuideLayer");
    m_guideType = guideType;
    s_instance = this;
    m_touchListener = engine::listenForTouches(this, true, [this](Touch* touch, Event*) {
        OnTouchBegan(touch->point());
        return true;
    });
    initUI();
    everyFrame(true);
    return true;
}

void NewGuideLayer::initUI() {
    m_spotlight = self().add(make<Spotlight>());
    m_spotlight->veil().opacity(0)->run(fadeTo(kFadeSeconds, Spotlight::kDarkness));

    m_skipButton =
        self()
            .button("common_btn_green_1.png", [] { NoviceGuideManager::getInstance()->skipNoviceGuide(); })
            .title("quest_skip", kButtonText, {242, 90})
            .at(VisibleRect::leftBottom() + Vec2{100, 200})
            .z(100)
            .layout("m_btnSkip");
    applyLayout(this, "NewGuideLayer");
    appear(m_skipButton);
    titleOf(m_skipButton).opacity(0)->run(fadeIn(kTitleFadeSeconds));
}

void NewGuideLayer::update(float dt) {
    if (m_forbidTouchTime > 0) m_forbidTouchTime -= dt;
}

void NewGuideLayer::setClickAnyWhereContinue(bool on) {
    if (std::exchange(m_clickAnywhere, on) != on && m_continueLabel) m_continueLabel.shown(on);
}

void NewGuideLayer::setForbidTouchTime(float seconds) {
    m_forbidTouchTime = std::max(m_forbidTouchTime, seconds);
}

void NewGuideLayer::OnTouchBegan(Vec2 point) {
    m_touchListener->swallows = true;
    if (m_forbidTouchTime > 0.0001f) return;
    NoviceGuideManager* guides = NoviceGuideManager::getInstance();
    if (m_clickAnywhere) return guides->tryCompleteGuide(CompleteGuide_TouchAnywhere);
    if (!m_spotlight->isInHole(point)) return;
    m_touchListener->swallows = false;
    guides->tryCompleteGuide(CompleteGuide_TouchHighlight);
}

// ---- holes

void NewGuideLayer::addHighLightRegion(const std::string& image, bool fromFrameCache, Vec2 position) {
    m_spotlight->addHole(fromFrameCache ? Sprite::fromFrame(image) : Sprite::fromFile(image), position);
}

void NewGuideLayer::addHighLightRegion(const std::string& image, bool fromFrameCache,
                                       const std::vector<Vec2>& points) {
    for (const Vec2 point : points)
        addHighLightRegion(image, fromFrameCache, point);
}

void NewGuideLayer::addHighLightRegion(Vec2 position, Size size) {
    const auto hole = m_spotlight->holes().picture("common_res_bg_27.png").at(position);
    hole.scale(size.width / hole->contentSize().width, size.height / hole->contentSize().height);
}

void NewGuideLayer::addHighLightRegion(Sprite* sprite, Vec2 position) {
    m_spotlight->addHole(sprite, position);
}

// ---- tips

void NewGuideLayer::appear(Ui<Node> tip) {
    setForbidTouchTime(kSettleSeconds);
    tip.opacity(0)->run(fadeIn(kFadeSeconds));
}

void NewGuideLayer::addArrowTips(Vec2 position, Vec2 offset) {
    m_arrow = self().picture("comon_res_ng_arrow.png");
    bob(m_arrow.at(toLocal(position) + offset + Vec2{0, 1.2f * m_arrow->contentSize().height}));
    appear(m_arrow);
}

Ui<Sprite> NewGuideLayer::makeFinger(Vec2 from, Vec2 to) {
    const auto finger = self().picture("common_shou.png").anchor(0, 1).at(from);
    finger->run(forever(steps({moveTo(0.5f, from), moveTo(0.5f, to)})));
    return finger;
}

void NewGuideLayer::addFingerTips(Vec2 from, Vec2 to) {
    m_finger = makeFinger(toLocal(from), toLocal(to));
    appear(m_finger);
}

void NewGuideLayer::addTextWithPanel(const std::string& textKey, Vec2 position) {
    m_textPanel = self().picture(kPanel).at(toLocal(position));
    m_continueLabel =
        m_textPanel.field("continue", kPanelText.sized(40).colored(kPanelInk), kPanelTextBox, 30)
            .at(m_textPanel->contentSize().width / 2, 90)
            .shown(false);
    m_continueLabel->run(forever(steps({fadeTo(1.5f, 150), fadeTo(1.5f, 255)})));
    m_textPanel.field(textKey, kPanelText.colored(kPanelInk), kPanelTextBox, 30)
        .centred()
        ->setMaxLineWidth(1000);
    slideUp(m_textPanel);
    setForbidTouchTime(kSettleSeconds);
}

void NewGuideLayer::closeLayer() {
    setForbidTouchTime(kSettleSeconds);
    if (m_textPanel) m_textPanel->setPassOpacity(true);
    for (Node* node : {m_spotlight->veil(), m_textPanel, m_arrow, m_finger, m_skipButton})
        if (node) node->run(fadeOut(kFadeSeconds));
    titleOf(m_skipButton)->run(fadeOut(kTitleFadeSeconds));
    play(this, {kSettleSeconds, removeSelf()});
}

// ---- whole lessons

Ui<Sprite> NewGuideLayer::makeLessonPanel(const Text& text, Vec2 position) {
    const auto panel = self().picture(kPanel).at(position);
    textWell(panel, {944, panel->contentSize().height - 70}).atShare(0.5f, 0.51f);
    panel.field(text, TextStyle{.size = 62}.outlined(0xAE651FFF, 4), {928, 280}, 36).centred();
    return panel;
}

void NewGuideLayer::showGuideThreeMatch(bool withFinger) {
    constexpr const char* kLessons[] = {"battlescene_txt_8", "battlescene_txt_9", "battlescene_txt_1",
                                        "battlescene_txt_2", "battlescene_txt_3"};
    const auto& cells = NeophytyGuidePosList;
    for (const auto [column, row] : cells)
        m_spotlight->addCellHole(column, row);
    if (Play_GuideType >= 0 && Play_GuideType < int(std::size(kLessons)))
        slideUp(makeLessonPanel(kLessons[Play_GuideType], VisibleRect::center() + Vec2{0, 500}));
    if (withFinger && cells.size() >= 2)
        makeFinger(cellCentre(cells[0].column, cells[0].row), cellCentre(cells[1].column, cells[1].row));
}

void NewGuideLayer::showGuideUseItemInGame(Vec2 position) {
    constexpr int kFirstBoosterGuide = 5, kLastBoosterGuide = 8;
    Play_GuideType = m_guideType;
    addHighLightRegion(Spotlight::boosterHole(), true, position);
    const auto frame = self().picture("battlescene_add_icon_zhishi_k.png").at(toLocal(position));
    const auto arrow = self().picture("battlescene_add_icon_zhishi.png");
    bob(arrow.at(frame->position() + Vec2{0, 1.5f * arrow->contentSize().height}));

    const bool ofBooster = m_guideType >= kFirstBoosterGuide && m_guideType <= kLastBoosterGuide;
    const auto panel =
        makeLessonPanel(ofBooster ? Text("battlescene_txt_4") : plain(""), VisibleRect::center());
    slideIn(panel, VisibleRect::top() + Vec2{0, panel->contentSize().height / 2});
}
