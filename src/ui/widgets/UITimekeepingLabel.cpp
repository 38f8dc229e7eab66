#include "ui/widgets/UITimekeepingLabel.h"

#include "core/time/Time.h"
#include "storage/Boosters.h"
#include "storage/DataSave.h"

using namespace ui;

namespace {

constexpr int kTwoDays = 172800;

void setShown(const std::vector<Weak<Node>>& nodes, bool shown) {
    for (Node* node : nodes)
        if (node) node->setVisible(shown);
}

} // namespace

UITimekeepingLabel* UITimekeepingLabel::create(int goodsId, Label* countLabel, Label* timeLabel) {
    return create(goodsKeyOf(goodsId), countLabel, timeLabel);
}

UITimekeepingLabel* UITimekeepingLabel::create(std::string goodsKey, Label* countLabel, Label* timeLabel) {
    return make<UITimekeepingLabel>(std::move(goodsKey), countLabel, timeLabel);
}

bool UITimekeepingLabel::init(std::string goodsKey, Label* countLabel, Label* timeLabel) {
    m_goodsKey = std::move(goodsKey);
    m_countLabel = countLabel;
    m_timeLabel = timeLabel;
    every(0.5f, "refreshUI", [this](float) { refreshUI(); });
    return true;
}

void UITimekeepingLabel::setCountFormat(std::string countFormat, std::string zeroText) {
    m_countFormat = std::move(countFormat);
    m_zeroText = std::move(zeroText);
}

void UITimekeepingLabel::setRelevanceRNodes(const std::vector<Node*>& countNodes,
                                            const std::vector<Node*>& timedNodes) {
    m_countNodes.assign(countNodes.begin(), countNodes.end());
    m_timedNodes.assign(timedNodes.begin(), timedNodes.end());
}

void UITimekeepingLabel::checkStatus(TimekeepingLabelType& type, int& count, int& seconds) const {
    CDataSave* save = CDataSave::getInstance();
    seconds = std::max(save->checkUnlimitGoodsRemaining(m_goodsKey), 0);
    type = seconds > 0 ? TimekeepingLabel_Timed : TimekeepingLabel_Counted;
    count = seconds > 0 ? 0 : save->getFixedIdGoodsCount(m_goodsKey);
}

void UITimekeepingLabel::refreshUI() {
    if (!m_autoRefresh) return;
    TimekeepingLabelType type;
    int count, seconds;
    checkStatus(type, count, seconds);
    type == TimekeepingLabel_Counted ? showCount(count) : showTime(seconds);
    const TimekeepingLabelType previous = std::exchange(m_previousType, type);
    if (m_callback) m_callback(m_goodsKey, previous, type, count, seconds);
}

void UITimekeepingLabel::showCount(int count) {
    if (Label* label = m_countLabel)
        Ui{label}
            .shown(true)
            .scale(m_countScale)
            ->setString(count ? filled(m_countFormat, count) : m_zeroText);
    setShown(m_countNodes, true);
    if (m_timeLabel) m_timeLabel->setVisible(false);
    setShown(m_timedNodes, false);
}

void UITimekeepingLabel::showTime(int seconds) {
    if (m_countLabel) {
        m_countLabel->setVisible(false);
        setShown(m_countNodes, false);
    }
    if (Label* label = m_timeLabel)
        Ui{label}.shown(true)->setString(
            Common::Time::NormalizeTimeString(seconds, seconds >= kTwoDays ? "D" : "H"));
    setShown(m_timedNodes, true);
}

void UITimekeepingLabel::setString(const std::string& text) {
    m_autoRefresh = false;
    if (m_timeLabel) {
        m_timeLabel->setVisible(false);
        setShown(m_timedNodes, false);
    }
    setShown(m_countNodes, false);
    if (Label* label = m_countLabel) Ui{label}.shown(true)->setString(text);
}
