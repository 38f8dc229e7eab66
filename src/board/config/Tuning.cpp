/*
 * Fills the board's global settings from a YAML text or from shipped values. Cof_SetConfigData
 * parses the text and lets a TuningReader go through it; a setting that is missing or wrong is
 * logged and replaced singly, while a text that yields no map brings in the whole shipped set.
 * Both ways expand the same Tuning.inc under different macros, so a setting listed there is
 * covered by both. The effect weights are derived from other settings and must be built last.
 */
#include "board/config/Tuning.h"

#include "base/log.h"
#include "board/model/BoardTypes.h"

#include <yaml-cpp/yaml.h>

namespace {

constexpr int modelA = 1;

// The eight cells around a bomb; the 5 by 5 square around two of them.
const std::vector<int> shippedBombRange{-1, 1, 0, 1, 1, 1, -1, 0, 1, 0, -1, -1, 0, -1, 1, -1};
const std::vector<int> shippedBombWithBombRange{
    -2, 2, -1, 2, 0,  2,  1,  2,  2, 2,  -2, 1,  -1, 1,  0,  1,  1,  1,  2, 1,  -2, 0,  -1, 0,
    1,  0, 2,  0, -2, -1, -1, -1, 0, -1, 1,  -1, 2,  -1, -2, -2, -1, -2, 0, -2, 1,  -2, 2,  -2};
// Seconds by mission number, as readMissionDelays fills them; in MissionTypeEnum these are
// MissionBearBottomIce, MissionBearInHoney and MissionCat.
const std::map<int, float> shippedMissionDelays{{24, 1.0f}, {28, 0.6f}, {39, 0.6f}};

// Reads one document key by key, and remembers whether everything was there.
class TuningReader {
public:
    explicit TuningReader(const YAML::Node& document)
        : m_document(document) {}

    bool readAll() {
        int model = modelA;
        read(m_document, "Option_GameModel", model, modelA);
        // Any number but 1 selects model B. A missing or unreadable one counts as model A, with a
        // complaint.
        const bool isA = model == modelA;
        const YAML::Node found = m_document[isA ? "Option_Model_A" : "Option_Model_B"];
        // Looking up a key in an undefined node or a scalar throws in yaml-cpp. With an empty map
        // in its place, each setting of the section takes its shipped value and is logged.
        const YAML::Node section =
            found.IsDefined() && found.IsMap() ? found : YAML::Node(YAML::NodeType::Map);

#define TUNING_MODEL(type, variable, key, builtIn, shippedA, shippedB)                                       \
    read<type>(section, key, variable, isA ? shippedA : shippedB);
// The built-in value is set first, so under model B the variable doesn't keep what an earlier load
// of model A left in it.
#define TUNING_MODEL_A(type, variable, key, builtIn, shippedA)                                               \
    variable = builtIn;                                                                                      \
    if (isA) read<type>(section, key, variable, shippedA);
#define TUNING(type, variable, key, builtIn, shipped) read<type>(m_document, key, variable, shipped);
#include "board/config/Tuning.inc"

        readOffsets("Match_Bomb_Range", Cof_Match_Bomb_Range, shippedBombRange);
        readOffsets("Match_BombWithBomb_Range", Cof_Match_BombWithBomb_Range, shippedBombWithBombRange);
        readMissionDelays();
        return m_complete;
    }

private:
    // Calls decode directly because it reports a wrong type by returning false, where as<T>()
    // would throw. The shipped value is assigned after a failure, whatever decode left in the
    // variable.
    template <class T>
    void read(const YAML::Node& place, const char* key, T& variable, T shipped) {
        const YAML::Node value = place[key];
        if (value.IsDefined() && YAML::convert<T>::decode(value, variable)) return;
        variable = shipped;
        complain(key);
    }

    // The lists may be left out; then nothing stands in them.
    void readOffsets(const char* key, std::vector<int>& offsets, const std::vector<int>& shipped) {
        offsets.clear();
        const YAML::Node list = m_document[key];
        if (!list.IsDefined()) return;
        constexpr int farthest = 99; // cells; no board is larger
        for (size_t i = 0; list.IsSequence() && i < list.size(); ++i)
            if (int offset = 0;
                YAML::convert<int>::decode(list[i], offset) && offset >= -farthest && offset <= farthest)
                offsets.push_back(offset);
        // Entries that are no whole number or too far away were skipped, which shows as a
        // difference in size. The numbers form pairs, so an odd count fails too: [-1, 0, 1] is
        // replaced by the whole shipped list. An empty list passes.
        if (list.IsSequence() && offsets.size() == list.size() && offsets.size() % 2 == 0) return;
        offsets = shipped;
        complain(key);
    }

    // Unlike the offsets, the delays don't fall back to shipped values: a wrong entry is left out
    // and the others stay, and something other than a map leaves them empty.
    void readMissionDelays() {
        Cof_CompleteMissionDelayTimeInfo.clear();
        const char* const name = "CompleteMissionDelayTimeInfo";
        const YAML::Node delays = m_document[name];
        if (!delays.IsDefined()) return;
        if (!delays.IsMap()) return complain(name);
        for (const auto& entry : delays) {
            int mission = 0;
            float seconds = 0;
            if (YAML::convert<int>::decode(entry.first, mission) &&
                YAML::convert<float>::decode(entry.second, seconds))
                Cof_CompleteMissionDelayTimeInfo[mission] = seconds;
            else
                complain(name);
        }
    }

    // Reading goes on afterwards, so one pass logs every setting that is wrong.
    void complain(const char* key) {
        m_complete = false;
        engine::logLine("board tuning: \"%s\" is missing or wrong", key);
    }

    const YAML::Node m_document;
    bool m_complete = true;
};

// Copies the four weights into the map, so it has to run again after they change.
void weighStepToEffect() {
    Cof_StepToEffectWeight = {{EffectFish, Cof_StepToEffectFish},
                              {EffectVertical, Cof_StepToEffectVertical},
                              {EffectHorizontal, Cof_StepToEffectHorizontal},
                              {EffectBomb, Cof_StepToEffectBomb}};
}

} // namespace

// True when nothing had to be complained about. On false the settings are still complete and
// usable, with shipped values filling the gaps.
bool Cof_SetConfigData(const std::string& text) {
    YAML::Node document;
    try {
        document = YAML::Load(text);
    } catch (const YAML::Exception& error) {
        engine::logLine("board tuning: %s", error.what());
    }
    // After a syntax error the document is still the null node it began as, so that case lands
    // here, as do an empty text and a bare list.
    if (!document.IsMap()) {
        engine::logLine("board tuning: no document; the shipped values hold");
        Cof_SetShippedConfig();
        return false;
    }
    const bool complete = TuningReader(document).readAll();
    weighStepToEffect();
    return complete;
}

// Where a setting differs between the models, this takes the one for model A, the same choice
// readAll makes when no model is given.
void Cof_SetShippedConfig() {
#define TUNING_MODEL(type, variable, key, builtIn, shippedA, shippedB) variable = shippedA;
#define TUNING_MODEL_A(type, variable, key, builtIn, shippedA) variable = shippedA;
#define TUNING(type, variable, key, builtIn, shipped) variable = shipped;
#include "board/config/Tuning.inc"
    Cof_Match_Bomb_Range = shippedBombRange;
    Cof_Match_BombWithBomb_Range = shippedBombWithBombRange;
    Cof_CompleteMissionDelayTimeInfo = shippedMissionDelays;
    weighStepToEffect();
}
