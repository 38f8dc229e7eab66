#pragma once

#include "core/Singleton.h"
#include "events/minor/DataStory.h"

// The story of the nine event's garden: at most one scene for each level of its map.
class DataStoryGarden final : public DataStory {
public:
    using CoordInfo = BaseCoordInfo;
    struct DialoguesInfo : BaseDialoguesInfo {
        std::string npc; // figures at places: "1_3+2_5"
    };
    struct SceneInof : BaseSceneInof {
        int id = -1;
        int level = -1;
        int dialogues = -1; // number of lines
    };

    static DataStoryGarden* getInstance() { return Singleton<DataStoryGarden>::getInstance(); }

    void loadData() override;
    void tryLoadLanguage() override;

    const BaseSceneInof* getSceneInfo(int level); // null: the level has no scene
    std::vector<int> getStoryInLevel() const;     // the levels that have one, ascending
    int checkShowStoryWithLevel(int level) const; // the scene's id; 0 without one
    int checkChangeBgWithLevel(int level) const;  // its decoration; below 1: none

private:
    friend class Singleton<DataStoryGarden>;
    DataStoryGarden() { loadData(); }

    static std::vector<SceneInof> loadDataScene(const std::string& fileName);
    static std::vector<DialoguesInfo> loadDataDialogues(const std::string& fileName);
    static std::vector<CoordInfo> loadDataCoord(const std::string& fileName);
    void addLine(DialoguesInfo line);
    void addScene(SceneInof scene);

    std::map<int, SceneInof> sceneByLevel;
    std::map<std::string, DialoguesInfo> dialogueById;
    std::map<int, CoordInfo> coordById;
};
