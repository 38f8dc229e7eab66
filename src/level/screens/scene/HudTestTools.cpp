// What the debug panel of a test build can switch on in a level.

#include "base/random.h"
#include "board/messages/BoardMessages.h"
#include "gamedata/DebugSwitches.h"
#include "level/GameDirector.h"
#include "level/screens/scene/UIGameLayer.h"

using namespace ui;

namespace {

constexpr TextStyle kTool = TextStyle{.font = Font_TTF_FZCY, .size = 36}.outlined(0x000000FF, 3);
constexpr std::pair<int, const char*> kCountedColours[] = {
    {PiecesRed, "红色"}, {PiecesBlue, "蓝色"}, {PiecesGreen, "绿色"}};

void endLevel(bool won) {
    GameDirector* driver = GameDirector::getInstance();
    if (driver->getGameMatchState() != GameState::PlayerTurn) return;
    MsgGameOver result;
    result.win = won;
    result.stars = won ? engine::Random::between(1, 3) : 0;
    result.score = won ? 10000 : driver->getCurrentScore();
    driver->setGameMatchState(GameState::Idle);
    MsgDispatch::getInstance()->postMsg(result);
}

std::string counterName(int colour) {
    return filled("colourCount%d", colour);
}

} // namespace

void UIGameLayer::initTestTools() {
    if (Debug::ShowSkip.isOn()) {
        for (const bool won : {true, false})
            self()
                .button("common_btn_green_1.png", [won] { endLevel(won); })
                .title(plain(won ? "胜利" : "失败"), kButtonText)
                .scale(0.35f)
                .at(VisibleRect::rightTop() - Vec2{won ? 280.0f : 100.0f, 36});
    }
    if (Debug::ColorsStatistics.isOn()) {
        Vec2 place = VisibleRect::leftBottom() + Vec2{400, 330};
        for (const auto& [colour, word] : kCountedColours) {
            self().label(plain(""), kTool).named(counterName(colour)).tagged(0).anchor(0, 0.5f).at(place);
            place.y -= 44;
        }
        handleStatistic({});
    }
    if (Debug::BattleUi.isOff()) {
        m_ScorePanel.shown(false);
        m_PauseButton.shown(false);
        for (const auto& [id, prop] : m_Props)
            prop.button.shown(false);
    }
}

void UIGameLayer::handleStatistic(const std::map<StatisticTypeEnum, int>& counts) {
    for (const auto& [colour, word] : kCountedColours) {
        auto* label = static_cast<Label*>(child(counterName(colour)));
        if (!label) return;
        if (const auto found = counts.find(StatisticTypeEnum(colour)); found != counts.end())
            label->setTag(label->tag() + found->second);
        label->setString(filled("收集%s棋子：%d", word, label->tag()));
    }
}
