/*
 * Works out which files a destination needs, hands the list to AutoResourceLoader and answers the
 * transfer scene that leads there. The three GoTo functions all end in transferTo; those for the
 * map and the level first prepare shared state, namely the level and chapter in shownMap, or the
 * elements in Play_ElementTypeList. The list has to be set before the transfer scene goes on
 * stage, because its onEnter starts the loading. Building a transfer scene does not show it: that
 * is left to changeScene or to Stage::replace.
 */
#include "app/Navigation.h"

#include <algorithm>
#include <utility>

#include "app/CommonTransferScene.h"
#include "gamedata/DataGame.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "level/GameDirector.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/guide/NoviceGuideManager.h"
#include "storage/DataSave.h"
#include "ui/resources/AutoResourceLoader.h"

using Common::AutoResourceLoader;
using engine::Scene;
using engine::Stage;

namespace {

using Names = std::vector<std::string>;

// Inclusive: normal level 26 still loads the help files, level 27 does not.
constexpr int kLastLevelWithHelp = 26;

// Different elements can name the same sheet: EleTransmitIn and EleTransmitOut both ask for
// chuansongmen_#.plist, which enters the list once. The first place is kept.
void addStringToList(Names& list, const std::string& name) {
    if (std::ranges::find(list, name) == list.end()) list.push_back(name);
}

void addPermanentRes() {
    AutoResourceLoader::GetInstance()->SetPermanentRes(
        {"target_icon_#.plist", "operate_result_#.plist", "Waiting_#.plist", "hintlayer_#0.plist",
         "TextureFont0.plist", "daily_reward_#0.plist", "ice_cream_bg.webp", "confirmbuy_bg.webp",
         "level_information_box.webp", "ice_pink_cream_bg.webp"});
}

// Answers a fresh list on each call, so GoToGameScene can append to it without affecting the next
// level.
Names resourcesOfEveryLevel() {
    return {"Tile_#.plist",
            "new_qizi_#.plist",
            "bonusText_#.plist",
            "game_fatgirl_#0.webp",
            "effect_frames_cb_clear_line_#.plist",
            "boom9_#.plist",
            "star01_#.plist",
            "getstar01_#.plist",
            "bigbang01_#.plist",
            "effect_frames_cb_hecheng_#.plist",
            "effect_frames_cb_clear_light_#.plist",
            "effect_frames_cb_clear_mingzhong_#.plist",
            "effect_frames_cb_clear_lizi_#.plist",
            "effect_frames_cb_clear_baozha_#.plist",
            "effect_frames_cb_clear_guangquan_#.plist",
            "spine_cb_quanxiao_#0.webp",
            "zzz_icehammer01_#.plist",
            "effect_frames_cb_djdh_#.plist",
            "level_start_p_cross_#0.webp",
            "spine_ui_qipao_#0.webp",
            "effect_frames_hint_item_#.plist"};
}

// Gives the files that an element needs beyond the common ones. Elements that share their effects
// share a case, and an element not named here adds nothing. A new element with its own sheets
// needs a case, or they will be absent from the list.
Names resourcesOfElement(int element) {
    switch (element) {
    case EleMarshmallowNet:
    case EleMarshmallowLump:
        return {"effect_frames_cb_mianhuatang_shengzhang2_#.plist",
                "effect_frames_cb_mianhuatang_shengzhang1_#.plist",
                "effect_frames_cb_mianhuatang_xiaochu_#.plist"};
    case EleTransmitIn:
    case EleTransmitOut:
        return {"chuansongmen_#.plist"};
    case EleChameleon:
        return {"effect_frames_cb_pass_#.plist"};
    case EleFly:
        return {"bug1_#0.webp", "bug2_#0.webp"};
    case EleEgg:
        return {"effect_frames_cb_paopao_mingzhong_#.plist", "spine_cb_ele_egg_yellowbox_#0.webp"};
    case EleChocMachine:
        return {"effect_frames_cb_chocmachine_#.plist"};
    case EleBearBottomIce:
        return {"effect_qqlion_star_#.plist"};
    case EleTransBoard:
        return {"effect_transboard_#.plist"};
    case EleGiftBox:
        return {"effect_frames_giftbox_#.plist"};
    case EleJellyCake:
        return {"xiaochu8_#.plist", "spine_cb_cornsorbel#0.webp", "ring_0.webp"};
    case EleJam:
        return {"effect_chessboard_createjam_#.plist"};
    case EleMagicStone:
        return {"effect_frames_cb_cornsorbel3_1_#.plist", "effect_frames_cb_cornsorbel3_2_#.plist",
                "effect_frames_cb_baozha_#.plist"};
    case EleMagicBox:
        return {"spine_cb_magicbox_#0.webp"};
    case ElePoppingSorbel:
        return {"spine_cb_tiaotiaotang_#0.webp"};
    case EleHoney:
        return {"effect_frames_cb_jelly_#.plist"};
    case EleHardStone:
        return {"spine_cb_pumpkinlantern_#0.webp"};
    case EleRocketShell:
        return {"spine_cb_tangguodai#0.webp"};
    default:
        return {};
    }
}

// The empty resource name makes the transfer scene fall back on the scene's own name, so a trip to
// GameScene counts the sheets of GameScene.plist.
Scene* transferTo(const char* scene, const Names& resources) {
    AutoResourceLoader::GetInstance()->SetCustomRes(resources);
    return Common::CommonTransferScene::createScene(scene, "");
}

} // namespace

Scene* GoToHomeScene() {
    static bool registered = false;
    // exchange sets the flag and answers its old value, so the permanent files are registered on
    // the first visit home and not again.
    if (!std::exchange(registered, true)) addPermanentRes();
    return transferTo("HomeScene", {"home_#0.webp", "gamestart_bg.webp"});
}

void reloadLevels() {
    CDataGame::getInstance()->reLoadStageConfigs();
    NoviceGuideManager::getInstance()->reloadData();
    GameConfigManager::getInstance()->reloadData();
}

// The game may have run for weeks. Between two levels the player can change his group unnoticed.
Scene* GoToMapScene() {
    // This comes before the rest because the chapter is looked up further down in CDataGame, whose
    // stage configs the reload has just read again.
    if (GameAnalyticsManager::getInstance()->renewLevelGroup()) reloadLevels();
    Names list{"effect_frames_ui_tipscircle_#.plist", "star01_#.plist"};
    // An ordered comparison, not a test for one channel: TaVik and every value above it get the
    // three pictures.
    if (currentIapChannel() >= IapChannel::TaVik)
        list.insert(list.end(),
                    {"single_option_howto1.webp", "single_option_howto2.webp", "single_option_howto3.webp"});
    list.push_back("gamemap_new_icon_cloud.webp");

    CDataGame& game = *CDataGame::getInstance();
    game.tryLoadStageDifficultTag();
    playedLevel.dropGoods();
    // Level 0 stands for no choice, and the map then opens at the highest unlocked level. A level
    // chosen earlier is left alone.
    if (shownMap.levelID == 0) shownMap.levelID = CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    // Worked out on each trip, so a chapter that was reset to 0 is filled in again. mySceneFactory
    // relies on this when it sends the player back here.
    shownMap.chapter = game.getChapterIDWithLevel(shownMap.levelID);
    for (const std::string& name : SorbelMatchCommon::getResourceWithChapter(shownMap.chapter))
        list.push_back(name);
    return transferTo("StageScene", list);
}

Scene* GoToGameScene() {
    Names list = resourcesOfEveryLevel();
    CDataGame& game = *CDataGame::getInstance();
    game.tryLoadStageDifficultTag();
    if (Play_StageType == StageType_Normal && Play_LevelID <= kLastLevelWithHelp)
        list.insert(list.end(), {"help_#0.webp", "effect_frames_ui_xuanzhong_#.plist"});

    // Emptied first, so that the elements of the level played before do not bring their sheets
    // along. If no played stage is found the list stays empty and only the common files are
    // loaded.
    Play_ElementTypeList.clear();
    if (const SStageConfig* level = game.getPlayedStage())
        GameDirector::getInstance()->loadElementTypeWithData(level->levelData, Play_ElementTypeList);
    // Only the kind of element matters here; how often it occurs makes no difference to the files.
    for (const auto& [element, count] : Play_ElementTypeList)
        for (const std::string& name : resourcesOfElement(element))
            addStringToList(list, name);
    return transferTo("GameScene", list);
}

void changeScene(Scene* transfer) {
    Stage::replace(transfer, Stage::UnusedTextures::Free);
}
