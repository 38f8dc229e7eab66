#pragma once

// What all board views work with.

#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/messages/BoardMessages.h"
#include "boardview/GIItemBase.h"
#include "boardview/ObjectCachePool.h"
#include "boardview/PiecesSprite.h"
#include "level/screens/scene/CSceneGame.h"

namespace boardview {

inline constexpr char kShoutName[] = "shoutTextSprite"; // the praise for a combo, on the top layer
inline constexpr int kLandingTag = 100;                 // of the bounce of a piece that has come to rest
inline constexpr int kSwapTag = 103;                    // of a swap's move, and of the shake of a refused one

inline CSceneGame& scene() {
    return *CSceneGame::getInstance();
}

// The item of a hit (MsgItemMatch) when it is of this type; null for any other message.
ItemBase* hitItem(int id, MsgBase* msg, ItemTypeEnum type);

// --- The nodes of board objects; null for an object that is null or has none ---

Node* nodeOf(const BlockBase* block);
PiecesSprite* spriteOf(const Pieces* piece);
Vec2 cellPoint(const BlockBase* block);

PiecesSprite* addPieceSprite(const Pieces* piece, Node* layer); // from the pool, placed and registered
void stopMoving(Node* sprite);                                  // before something else moves it
void moveToLayer(Node* node, Node* layer); // it keeps its position, z and actions; nothing when it is there

// --- Effects that remove themselves, on the effect layer unless another is named ---

ui::Ui<ui::Emitter> showBurst(ObjectCacheEnum kind, Vec2 at, int z, Node* layer = nullptr);
ui::Ui<ui::Sprite> showFrames(const FrameRun& run, Vec2 at, int z, Node* layer = nullptr);

} // namespace boardview
