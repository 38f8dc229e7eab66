#pragma once

#include <deque>
#include <string>
#include <vector>

#include "level/screens/scene/LevelGlobals.h"
#include "ui/nodes/Weak.h"

class NewGuideLayer;

using ColumnRowData = CoordinateInt;

enum NoviceGuideType : int { NoviceGuide_Level = 1, NoviceGuide_StageInfo };
enum StartGuideType : int { StartGuide_AtOnce = 1, StartGuide_WaitSwap };
enum CompleteGuideType : int {
    CompleteGuide_Booster = 1,
    CompleteGuide_TouchHighlight,
    CompleteGuide_Swap,
    CompleteGuide_TouchAnywhere,
};

// One step of a guide.
struct NoviceGuideNode {
    enum Hud : int { Moves = 1, Targets };
    enum TextPlace : int { Above = 1, Below = 3 };

    int number = 0;
    StartGuideType start{};
    int hudHighlight = 0;
    std::vector<int> boosters;
    bool arrow = false; // boosters with an arrow are also handed out, once
    std::vector<ColumnRowData> highlightCells, fingerCells;
    std::string textKey;
    int textPosition = 0;
    CompleteGuideType complete{};
};

struct NoviceGuideInfo {
    int type = 0, level = 0;
    bool fs = false;     // forced: it can't be skipped
    bool once = false;   // once completed, it never comes again
    int currentStep = 0; // from 1; 0 while it doesn't run
    std::vector<NoviceGuideNode> steps;
};

// Leads a new player through the guides of "confignoviceguide/": one overlay for each step, until the event
// that completes it. A guide ends with the HUD or the popup that it plays on, and is then not marked as seen.
class NoviceGuideManager {
public:
    static NoviceGuideManager* getInstance();
    void init();
    void reloadData();

    NoviceGuideInfo& getOrCreateNoviceGuideInfo(int type, int level);
    NoviceGuideInfo* getNoviceGuideInfo(NoviceGuideType type, int level);
    void getGuidePosInChessBoard(NoviceGuideType type, int level, std::vector<ColumnRowData>& out);

    bool isExistNoviceGuide() const { return m_running != nullptr; }
    bool tryStartNoviceGuide(NoviceGuideType type, int level);
    bool tryContinueNoviceGuide(StartGuideType start); // true when a step was built
    void tryCompleteGuide(CompleteGuideType event);
    void completeCurrentGuide();
    void skipNoviceGuide();
    void tagGuideNeverAppear(const NoviceGuideInfo& guide);

private:
    class Run;

    const NoviceGuideNode* currentStep() const;
    void buildStep(const NoviceGuideNode& step);
    void advance();
    void finishGuide();
    void endGuide();
    void closeOverlay();

    std::deque<NoviceGuideInfo> m_guides;
    NoviceGuideInfo* m_running = nullptr;
    Run* m_run = nullptr;        // its hold on the node that it plays on
    bool m_announced = false;    // its start message was posted
    bool m_betweenSteps = false; // a completed step is fading
    bool m_boardWaits = false;   // and meanwhile the board has come to rest
    ui::Weak<NewGuideLayer> m_overlay;
};
