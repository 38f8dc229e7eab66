// The guides and their course. What a step looks like stands in GuideSteps.cpp.

#include "popups/guide/NoviceGuideManager.h"

#include <algorithm>
#include <cstdlib>

#include "base/files.h"
#include "base/json.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/GuideBooster.h"
#include "gamedata/SorbelMatchDirector.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/guide/GuideSteps.h"
#include "popups/guide/NewGuideLayer.h"
#include "storage/DataSave.h"

using namespace ui;
using engine::Settings;
namespace json = engine::json;

namespace {

constexpr int kOverlayZ = 999;
constexpr float kSecondsBetweenSteps = 0.5f;

int numberOf(const json::Value& value) {
    return value.IsNumber() ? json::toInt(value) : 0;
}

std::vector<int> readNumbers(const json::Value& list) {
    std::vector<int> numbers;
    for (size_t i = 0; i < json::size(list); ++i)
        numbers.push_back(numberOf(json::element(list, i)));
    return numbers;
}

std::vector<ColumnRowData> readCells(const json::Value& list) {
    const std::vector<int> numbers = readNumbers(list);
    std::vector<ColumnRowData> cells;
    for (size_t i = 0; i + 1 < numbers.size(); i += 2)
        cells.push_back({numbers[i], numbers[i + 1]});
    return cells;
}

// A step is a list of its fields, in their order.
NoviceGuideNode readStep(const json::Value& step) {
    const auto field = [&](size_t index) -> const json::Value& { return json::element(step, index); };
    return {.number = numberOf(field(0)),
            .start = StartGuideType(numberOf(field(1))),
            .hudHighlight = numberOf(field(2)),
            .boosters = readNumbers(field(3)),
            .arrow = numberOf(field(4)) == 1,
            .highlightCells = readCells(field(5)),
            .fingerCells = readCells(field(6)),
            .textKey = json::toText(field(7)),
            .textPosition = numberOf(field(8)),
            .complete = CompleteGuideType(numberOf(field(9)))};
}

std::string neverKey(const NoviceGuideInfo& guide) {
    return filled("NeverGuide_%d_%d", guide.type, guide.level);
}

void report(GA_Type_Enum event, const NoviceGuideInfo& guide) {
    GameAnalyticsManager::getInstance()->gaCommonEvent(event, {guide.level});
}

} // namespace

// Sits on the HUD or the popup that a guide plays on, and ends the guide when that leaves.
class NoviceGuideManager::Run final : public engine::Attachment {
public:
    bool init() { return true; }
    void nodeLeft() override {
        if (getInstance()->m_run == this) getInstance()->endGuide();
    }
};

NoviceGuideManager* NoviceGuideManager::getInstance() {
    static NoviceGuideManager* const manager = [] {
        auto* made = new NoviceGuideManager;
        made->init();
        return made;
    }();
    return manager;
}

// ---- the guides

void NoviceGuideManager::init() {
    const bool groupB = CDataSave::getInstance()->checkLevelTestAorB() == TestAB_B;
    const char* file =
        groupB ? "confignoviceguide/noviceguide_b.json" : "confignoviceguide/noviceguide_a.json";
    json::Document document;
    if (!json::parse(engine::Files::readText(file), document, file) || !document.IsObject()) return;

    for (const auto& member : document.GetObject()) {
        const std::string key = member.name.GetString(); // "1_12": the place and the level
        const size_t cut = key.find('_');
        const int level = cut == key.npos ? 0 : std::atoi(key.c_str() + cut + 1);
        NoviceGuideInfo& guide = getOrCreateNoviceGuideInfo(std::atoi(key.c_str()), level);
        guide.fs = numberOf(json::member(member.value, "fs")) == 1;
        guide.once = numberOf(json::member(member.value, "once")) == 1;
        const json::Value& list = json::member(member.value, "guidenode");
        for (size_t i = 0; i < json::size(list); ++i)
            guide.steps.push_back(readStep(json::element(list, i)));
        std::ranges::stable_sort(guide.steps, {}, &NoviceGuideNode::number);
    }
}

void NoviceGuideManager::reloadData() {
    closeOverlay();
    endGuide();
    m_guides.clear();
    init();
}

NoviceGuideInfo& NoviceGuideManager::getOrCreateNoviceGuideInfo(int type, int level) {
    if (NoviceGuideInfo* guide = getNoviceGuideInfo(NoviceGuideType(type), level)) return *guide;
    NoviceGuideInfo& guide = m_guides.emplace_back();
    guide.type = type;
    guide.level = level;
    return guide;
}

NoviceGuideInfo* NoviceGuideManager::getNoviceGuideInfo(NoviceGuideType type, int level) {
    for (NoviceGuideInfo& guide : m_guides)
        if (guide.type == type && guide.level == level) return &guide;
    return nullptr;
}

void NoviceGuideManager::getGuidePosInChessBoard(NoviceGuideType type, int level,
                                                 std::vector<ColumnRowData>& out) {
    if (const NoviceGuideInfo* guide = getNoviceGuideInfo(type, level))
        for (const NoviceGuideNode& step : guide->steps)
            out.insert(out.end(), step.highlightCells.begin(), step.highlightCells.end());
}

void NoviceGuideManager::tagGuideNeverAppear(const NoviceGuideInfo& guide) {
    Settings::setBool(neverKey(guide), true);
}

// ---- their course

bool NoviceGuideManager::tryStartNoviceGuide(NoviceGuideType type, int level) {
    closeOverlay();
    endGuide();
    NoviceGuideInfo* guide = getNoviceGuideInfo(type, level);
    Node* host = guideHost(type);
    if (!guide || !host || Settings::getBool(neverKey(*guide))) return false;

    m_running = guide;
    host->attach(m_run = make<Run>());
    guide->currentStep = 1;
    report(GA_StartNG_Level, *guide);
    DKFirebase::setTutorialBegin();
    if (!tryContinueNoviceGuide(StartGuide_AtOnce)) return false;
    m_announced = true;
    dk::post(Msg_NoviceGuideStart);
    return true;
}

const NoviceGuideNode* NoviceGuideManager::currentStep() const {
    if (!m_running || m_running->currentStep > int(m_running->steps.size())) return nullptr;
    return &m_running->steps[m_running->currentStep - 1];
}

bool NoviceGuideManager::tryContinueNoviceGuide(StartGuideType start) {
    if (!m_running) return false;
    // A short match is over before its step has faded. The next step must not wait for another turn then.
    if (m_betweenSteps) return m_boardWaits = true;

    const NoviceGuideNode* step = currentStep();
    if (!step) return finishGuide(), false;
    if (step->start != start) return false;
    if (!step->boosters.empty() && CDataSave::getInstance()->getStageStar(m_running->level) > 0) {
        const bool announced = m_announced;
        tagGuideNeverAppear(*m_running);
        endGuide();
        if (announced) dk::post(Msg_NoviceGuideComplete);
        return false;
    }
    if (!m_overlay) buildStep(*step);
    return true;
}

void NoviceGuideManager::buildStep(const NoviceGuideNode& step) {
    NewGuideLayer* overlay = Ui{m_run->node()}.add(make<NewGuideLayer>(), kOverlayZ);
    m_overlay = overlay;
    showGuideStep(*overlay, NoviceGuideType(m_running->type), step);
    if (m_running->fs) overlay->hideSkipButton();
    if (step.arrow) std::ranges::for_each(step.boosters, claimGuideBooster);
}

void NoviceGuideManager::tryCompleteGuide(CompleteGuideType event) {
    if (const NoviceGuideNode* step = currentStep(); step && step->complete == event) completeCurrentGuide();
}

void NoviceGuideManager::completeCurrentGuide() {
    if (std::exchange(m_betweenSteps, true)) return;
    SorbelMatchDirector::getInstance()->setGameTouchEnable(false);
    closeOverlay();
    play(Ui<Node>{engine::Stage::scene()}.group(),
         {kSecondsBetweenSteps, [this] { advance(); }, removeSelf()});
}

void NoviceGuideManager::advance() {
    const bool boardWaits = std::exchange(m_boardWaits, false);
    if (std::exchange(m_betweenSteps, false) && m_running) {
        ++m_running->currentStep;
        if (!tryContinueNoviceGuide(StartGuide_AtOnce) && boardWaits)
            tryContinueNoviceGuide(StartGuide_WaitSwap);
    }
    SorbelMatchDirector::getInstance()->setGameTouchEnable(true);
}

void NoviceGuideManager::finishGuide() {
    const NoviceGuideInfo& guide = *m_running;
    report(GA_ComNG_Level, guide);
    DKFirebase::setTutorialComplete();
    if (!guide.steps.empty() && !guide.steps.back().boosters.empty()) report(GA_CompleteNGProp, guide);
    if (guide.once) tagGuideNeverAppear(guide);
    endGuide();
    dk::post(Msg_NoviceGuideComplete);
}

void NoviceGuideManager::skipNoviceGuide() {
    if (!m_running) return;
    report(GA_SkipNG_Level, *m_running);
    tagGuideNeverAppear(*m_running);
    closeOverlay();
    endGuide();
    dk::post(Msg_NoviceGuideComplete);
}

void NoviceGuideManager::closeOverlay() {
    if (m_overlay) m_overlay->closeLayer();
    m_overlay = {};
    NeophytyGuidePosList.clear();
}

void NoviceGuideManager::endGuide() {
    if (m_running) m_running->currentStep = 0;
    m_running = nullptr;
    m_run = nullptr;
    m_announced = m_betweenSteps = m_boardWaits = false;
    m_overlay = {};
    NeophytyGuidePosList.clear();
}
