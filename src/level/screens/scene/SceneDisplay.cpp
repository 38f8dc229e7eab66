// The layers of the level scene, the ground of the board, and the registry of the nodes on it.

#include "level/screens/scene/CSceneGame.h"

#include <algorithm>

#include "ads/AdsControler.h"
#include "ads/AdsItemLevelInGift.h"
#include "board/model/MatchDataPool.h"
#include "boardview/BoardShow.h"
#include "boardview/GIChessBoard.h"
#include "boardview/GIItemBlackSorbel.h"
#include "boardview/GIItemTransBoard.h"
#include "engine/clip.h"
#include "events/Moments.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "level/screens/scene/UIGameLayer.h"
#include "ui/nodes/Backdrop.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;

namespace {

constexpr int kLevelMusic = 2;
constexpr float kBoardBelowCentre = 70;
// Number 0 is free for the clip tile because a corner mask of 0 draws nothing, which leaves 1 to
// 15 for the corner pictures.
constexpr int kClipTile = 0, kLightTile = 16; // those between them are the corners, by their mask

// By chapter, from 1.
constexpr const char* kBackgrounds[] = {"sorbelcutton_blur.jpg",
                                        "factory_blur.jpg",
                                        "sorbelback_blur.jpg",
                                        "helloween_blur.jpg",
                                        "festbck_blur.jpg",
                                        "garage_blur.jpg",
                                        "icecream_blur.jpg",
                                        "lollypark_blur.jpg",
                                        "christmas_blur.jpg",
                                        "jelly_blur.jpg",
                                        "chocmountains_blur.jpg",
                                        "marshmallow_blur.jpg",
                                        "mountains_creame_blur.jpg",
                                        "sugar_blur.jpg",
                                        "beefactory_blur.jpg",
                                        "jamvolcano_blur.jpg",
                                        "zooofjellydrops_blur.png",
                                        "frostyfalls_blur.png",
                                        "fantasyforest_blur.png",
                                        "windmills_blur.png",
                                        "sorbelfarm_blur.png",
                                        "sorbelmountains_blur.png",
                                        "rinbow_blur.png",
                                        "sorbelparadise_blur.png",
                                        "beach_blur.png",
                                        "jellybeancity_blur.png",
                                        "mountainsorbel_blur.png",
                                        "terracedfields_blur.jpg",
                                        "cottage_blur.jpg",
                                        "sorbel_park_blur.jpg",
                                        "sweet_kingdom_blur.jpg",
                                        "icecreamforest_blur.png",
                                        "tortoise_blur.png",
                                        "music_blur.png",
                                        "prince_frog_blur.jpg",
                                        "sorbel_palace_blur.jpg",
                                        "animal_paradise_blur.jpg",
                                        "thailand_blur.jpg",
                                        "cakejungle_blur.jpg",
                                        "japan_blur.jpg",
                                        "ice_kingdom_blur.jpg",
                                        "camp_blur.jpg",
                                        "goldbeach_blur.jpg",
                                        "circuit_blur.jpg",
                                        "sorbelfactory_blur.jpg",
                                        "dream_blur.jpg"};

Ui<Sprite> addTile(Ui<Node> layer, int number, Vec2 place) {
    return layer.picture(filled("Tile_%d.png", number)).scale(TileScaleNumber).at(place);
}

// Which of the four cells around the lower left corner of this one exist.
int cornerMask(int column, int row) {
    // The answers are turned into ints so that they can be shifted and joined into one mask. The
    // function is also asked about column or row -1 and about one past the last, so it has to
    // answer for places outside the board.
    const auto has = [](int c, int r) {
        return int(GameDirector::getInstance()->tilesExistAtColumnRow(c, r));
    };
    // Left is 1, the cell itself 2, the diagonal one 4 and the one below 8. A cell with no
    // neighbours thus gives 2 at its own lower left corner, 1 at the corner to the right of that,
    // 8 at the one above and 4 at the one across.
    return has(column - 1, row) | has(column, row) << 1 | has(column - 1, row - 1) << 2 |
           has(column, row - 1) << 3;
}

} // namespace

void CSceneGame::initBackground() {
    const int index = CDataGame::getInstance()->getChapterIDWithLevel(Play_LevelID) - 1;
    // Chapter 3 gives index 2, the third picture. A chapter below 1 or past the end of the table
    // falls back to the first picture, so a new chapter shows that one until it gets an entry.
    const char* land = kBackgrounds[index >= 0 && index < std::ssize(kBackgrounds) ? index : 0];
    m_Background = Ui{this}.picture(std::string("single/scenebackground_") + land);
    m_Background.at(VisibleRect::center()).scale(backdropScale(m_Background, 2 * G_LongScreeScale));
}

// Builds the scene from the bottom up: layers, then board views, then ground, pieces and items.
// Later steps use the layers and views set up by earlier ones, so the order matters.
// unloadGameDisplay takes it all down again.
void CSceneGame::loadGameDisplay() {
    using engine::Layer;
    const Ui self{this};
    m_ShakeEnable = true;
    Moments::boardBuilt();

    // Whatever hangs below this layer moves with the shake, which shifts only this node. The HUD
    // and the top layer are its siblings in the scene and stay still. The z numbers 4, 6 and 7
    // order the layers inside the board, 1 and 2 those of the scene.
    m_BoardLayer = self.add(make<Layer>()).named("boardLayer");
    m_TileLayer = m_BoardLayer.add(make<Layer>());
    m_PieceLayer = m_BoardLayer.add(make<Layer>(), 4);
    m_OverLayer = m_BoardLayer.add(make<Layer>(), 6);
    m_EffectLayer = m_BoardLayer.add(make<Layer>(), 7);
    uiGameLayer = self.add(make<UIGameLayer>(), 1);
    m_TopLayer = self.add(make<Layer>(), 2);
    // The views join the scene as nodes and stay in the map, where getView looks them up by key.
    m_ViewMap = createBoardViews();
    for (const auto& [key, view] : m_ViewMap)
        add(view);

    addTiles();
    addSpritesForPieces();
    loadItemSpriteShow();
    // getView gives null for an unknown key and the result is used unchecked here, so
    // createBoardViews has to supply both of these views.
    static_cast<GIItemTransBoard*>(getView(GIType_TransBoard))->loadTransBoardShow();
    static_cast<GIItemBlackSorbel*>(getView(GIType_BlackSorbel))->loadBlackSorbelShow();
    GIChessBoard::prepareShouts();

    VoiceControl::shared()->playMusic(kLevelMusic);
    if (AdsItemLevelInGift::getInstance()->checkActivityEnable())
        AdsControler::getInstance()->joinLayer("GuanNei");
    else
        AdsControler::getInstance()->quitLayer();
}

void CSceneGame::addTiles() {
    const Ui stencil = make<Node>();
    // What is added to m_ClippedLayer shows only where the stencil has a tile, that is, over cells
    // that exist. The clip node takes the stencil now, and the loop below fills that same node.
    m_ClippedLayer =
        m_PieceLayer.add(make<engine::ClipNode>(stencil.get()), PiecesSprite::kZ).add(make<engine::Layer>());

    const Vec2 halfTile{Cof_TileWidth / 2, Cof_TileHeight / 2};
    // Both loops go one past the board. A cell draws only the corner at its lower left, so the
    // corners along the top and right edges belong to cells just outside.
    for (int row = 0; row <= TotalNumRows; ++row)
        for (int column = 0; column <= TotalNumColumns; ++column) {
            const Vec2 centre = pointForColumnRow(column, row);
            if (const int mask = cornerMask(column, row)) addTile(m_TileLayer, mask, centre - halfTile);
            // Skipping comes after the corner on purpose: a missing cell still needs a corner
            // piece when one of its neighbours exists.
            if (!GameDirector::getInstance()->tilesExistAtColumnRow(column, row)) continue;
            addTile(stencil, kClipTile, centre);
            // Light squares form a checkerboard: (0, 0) and (1, 1) get one, (0, 1) does not. The z
            // of 1 puts them over the corner pieces.
            if ((column + row) % 2 == 0) addTile(m_TileLayer, kLightTile, centre).opacity(127).z(1);
        }
}

void CSceneGame::unloadGameDisplay() {
    // With true, only the idle time and the remembered pair are reset. The sprites are left as
    // they are, since they go with the board.
    clearTipSwapAnimate(true);
    removeUseItemLayer();
    // The three layers are made together in loadGameDisplay, so one test covers them all and
    // unloading without a display does not touch null pointers.
    if (m_BoardLayer) {
        m_BoardLayer->leaveParent();
        uiGameLayer->leaveParent();
        m_TopLayer->leaveParent();
    }
    // The map is emptied before the first view leaves, so getView finds nothing while they are
    // going.
    for (const auto& [key, view] : std::exchange(m_ViewMap, {}))
        view->leaveParent();
    GIItemBase::cleanMapItemUnit();

    // The handles have to be cleared as well as detached: hideGameDisplay and the shake take a set
    // m_BoardLayer to mean that there is a board.
    m_BoardLayer = m_TileLayer = m_PieceLayer = m_ClippedLayer = m_OverLayer = m_EffectLayer =
        m_TopLayer = {};
    m_SelectBox = {};
    uiGameLayer = nullptr;
    removeBoxSelected();
    m_SpriteMap.clear();
    m_EffectDelays.clear();
    m_RelyOnMap.clear();
    m_SwallowCount = 0; // the lock and whoever has put it up have gone with the HUD

    AdsControler::getInstance()->quitLayer();
    GameDirector::getInstance()->exitGame();
}

// Nothing is destroyed here. The layers, the registry and the director's game remain, so the end
// popups can still ask for moves and score. Without a board the call does nothing.
void CSceneGame::hideGameDisplay() {
    if (!m_BoardLayer) return;
    removeUseItemLayer(); // the player may have quit with a booster in hand
    uiGameLayer->setVisible(false);
    m_TopLayer.shown(false);
    m_BoardLayer.shown(false);
}

GIItemBase* CSceneGame::getView(GITypeEnum key) const {
    const auto found = m_ViewMap.find(key);
    return found != m_ViewMap.end() ? found->second : nullptr;
}

Vec2 CSceneGame::pointForColumnRow(int column, int row) {
    return GameDirector::getInstance()->pointForColumnRow(column, row);
}

Vec2 CSceneGame::getChessboardCenterPos() {
    return VisibleRect::center() - Vec2{0, kBoardBelowCentre};
}

// --- The registry ---

void CSceneGame::addSpriteToList(ObjectId id, Node* node) {
    // An id has one node: a later one takes the place of the earlier in the map, but the earlier
    // is not taken off its parent.
    m_SpriteMap[id] = node;
}

Node* CSceneGame::getSpriteByID(ObjectId id) const {
    const auto found = m_SpriteMap.find(id);
    return found != m_SpriteMap.end() ? found->second.get() : nullptr;
}

void CSceneGame::removeSpriteFromList(Node* node) {
    // The map is keyed by id, so finding a node means going through the entries. A node that is
    // not registered changes nothing.
    const auto found =
        std::ranges::find_if(m_SpriteMap, [node](const auto& entry) { return entry.second.get() == node; });
    if (found != m_SpriteMap.end()) m_SpriteMap.erase(found);
}

void CSceneGame::refreshSpriteToList(ObjectId id, Node* node) {
    // Only an id that is still registered gets the new node, so a late change of picture cannot
    // bring back an object that has already been removed.
    if (m_SpriteMap.contains(id)) addSpriteToList(id, node);
}

void CSceneGame::nodeRemoveWithDelay(Node* node, float delay) {
    constexpr float kNoDelay = 0.0001f;
    if (!node) return;
    const auto remove = [this, node] {
        // This reference keeps the node alive while first the registry and then the parent let go
        // of it.
        const Ptr<Node> held(node);
        removeSpriteFromList(node);
        node->leaveParent();
    };
    if (delay <= kNoDelay)
        remove();
    else
        play(node, {delay, remove});
}

void CSceneGame::addRelyOnSpriteToList(Node* node, ObjectId id) {
    // The list may hold the last reference to the node, so it is held here before its old entry
    // goes. Afterwards the node has exactly one entry, with the newest id.
    const Ptr<Node> held(node);
    removeRelyOnSpriteFromList(node);
    m_RelyOnMap.emplace_back(held, id);
}

void CSceneGame::removeRelyOnSpriteFromList(Node* node) {
    std::erase_if(m_RelyOnMap, [node](const auto& entry) { return entry.first.get() == node; });
}

void CSceneGame::updateRelyOnDelete() {
    // A node tied to id 7 leaves the scene at the first call after 7 has gone from m_SpriteMap.
    // Its entry is still intact inside the predicate, so it can be taken off its parent there
    // before it is erased.
    std::erase_if(m_RelyOnMap, [this](const auto& entry) {
        if (m_SpriteMap.contains(entry.second)) return false;
        entry.first->leaveParent();
        return true;
    });
}
