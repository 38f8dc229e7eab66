#pragma once

#include <set>

#include "core/Singleton.h"
#include "events/minor/DataStory.h"

// What the fairy of the chase says. A scene is asked for by its kind and a number, and may have variants, of
// which none comes twice in a row. The file only counts the lines; all show the same figure at the same
// place.
class DataStoryChase final : public DataStory {
public:
    enum SceneType : int {
        GuidanceAtStage = 1, // the race starts
        GuidanceAtDialogues, // in the chase popup
        GirlMove,            // she runs on
        GetGiftBefor,        // caught; the number is the round
        GetGiftAfter,        // the same, after its gift
        Finish,              // the number is that of the catches
        FinishZero,          // the end without a catch
    };
    using SceneInof = BaseSceneInof;
    using DialoguesInfo = BaseDialoguesInfo;

    static DataStoryChase* getInstance() { return Singleton<DataStoryChase>::getInstance(); }

    void loadData() override;
    void tryLoadLanguage() override;

    const BaseSceneInof* getSceneInfo(SceneType type, int level); // null: there is none

private:
    friend class Singleton<DataStoryChase>;
    DataStoryChase() { loadData(); }

    void addVariant(const std::string& key, int variant, int lineCount);
    void fillFinishScenes(const std::set<int>& written);
    const SceneInof& drawVariant(const std::string& key);

    std::map<std::string, std::map<int, SceneInof>> scenesByKey; // "kind_number", then the variant from 1
    std::map<std::string, DialoguesInfo> dialogueById;
    BaseCoordInfo fixedCoord = {.id = 1, .x = 240};
    std::map<std::string, int> lastVariant;
};
