#pragma once

#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"

class Spotlight;

// One step of a tutorial: it darkens the screen but for some holes, points at them and says what to do. Only
// touches in a hole pass. Make it with engine::make<NewGuideLayer>(), add it to its parent, and then fill it;
// points are those of the screen.
class NewGuideLayer : public ControlResourceLayer {
public:
    static NewGuideLayer* create(int guideType) { return engine::make<NewGuideLayer>(guideType); }
    static NewGuideLayer* getInstance() { return s_instance; } // the newest
    ~NewGuideLayer() override;
    bool init() override { return init(0); }
    bool init(int guideType);
    void update(float dt) override;

    int getGuideType() const { return m_guideType; }
    void setGuideType(int type) { m_guideType = type; }
    void setClickAnyWhereContinue(bool on); // after the text panel, which then shows its hint
    void setForbidTouchTime(float seconds); // never lowers it
    void hideSkipButton() { m_skipButton.shown(false); }

    // Holes. Touches pass within a picture's unscaled size.
    void addHighLightRegion(const std::string& image, bool fromFrameCache, Vec2 position);
    void addHighLightRegion(const std::string& image, bool fromFrameCache, const std::vector<Vec2>& points);
    void addHighLightRegion(Vec2 position, Size size);
    void addHighLightRegion(ui::Sprite* sprite, Vec2 position);

    void addArrowTips(Vec2 position, Vec2 offset = {});
    void addFingerTips(Vec2 from, Vec2 to);
    void addTextWithPanel(const std::string& textKey, Vec2 position);
    void closeLayer(); // fades, then removes itself

    // Whole lessons, by Play_GuideType and by this overlay's guide type.
    void showGuideThreeMatch(bool withFinger);
    void showGuideUseItemInGame(Vec2 position);

private:
    ui::Ui<Node> self() { return this; }
    void initUI();
    void appear(ui::Ui<Node> tip);
    ui::Ui<ui::Sprite> makeFinger(Vec2 from, Vec2 to);
    ui::Ui<ui::Sprite> makeLessonPanel(const ui::Text& text, Vec2 position);
    void OnTouchBegan(Vec2 point);

    static inline NewGuideLayer* s_instance = nullptr;

    int m_guideType = 0;
    Spotlight* m_spotlight = nullptr;
    engine::TouchListener* m_touchListener = nullptr;
    ui::Ui<Node> m_textPanel, m_arrow, m_finger, m_skipButton, m_continueLabel;
    bool m_clickAnywhere = false;
    float m_forbidTouchTime = 0;
};
