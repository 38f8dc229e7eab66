#pragma once

#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "engine/particles.h"
#include "engine/sprite.h"

class PiecesSprite;

// The kinds of particles that the pool keeps.
enum ObjectCacheEnum : int {
    ObjectCache_Red = 1, // to Purple: in the order of PiecesType
    ObjectCache_Yellow,
    ObjectCache_Orange,
    ObjectCache_Blue,
    ObjectCache_Green,
    ObjectCache_Purple,
    ObjectCache_LittleStars,
    ObjectCache_WhiteCircle,
    ObjectCache_Mud,
    ObjectCache_StoneBlue = 10,
    ObjectCache_StoneGreen,
    ObjectCache_StoneOrange,
    ObjectCache_StonePurple,
    ObjectCache_StoneRed,
    ObjectCache_StoneYellow,
    ObjectCache_EggBubbles,
    ObjectCache_Ice,
    ObjectCache_LineStars,
    ObjectCache_Vine,
    ObjectCache_Chocolate = 20,
    ObjectCache_Walnut,
    ObjectCache_WhiteChoc,
    ObjectCache_Lollipop,
    ObjectCache_BombStars,
    ObjectCache_SpecialStars,
    ObjectCache_MagicStone3,
    ObjectCache_MagicStone2,
    ObjectCache_IceBox,
    ObjectCache_MagicBox2,
    ObjectCache_MagicBox1 = 30,
    ObjectCache_MagicBoxBomb,
    ObjectCache_HardStone1,
    ObjectCache_HardStone2,
    ObjectCache_Rocket1,
    ObjectCache_Rocket2,
    ObjectCache_ShoutStar1,
    ObjectCache_ShoutStar,
    ObjectCache_ShoutGlow,
    ObjectCache_Fireworks,
    ObjectCache_ConfettiLeft = 40,
    ObjectCache_ConfettiRight,
};

// Numbered frames, counting up. The format is a literal: "star_%d.png", or what stands before the number.
struct FrameRun {
    const char* format;
    int first, last;
    float secondsEach;
    engine::Blend blend = engine::Blend::Normal;
};

// What the shows of one level use again and again, made when the level is set up so that no frame of a
// cascade has to. An object is free while it has no parent: add it before asking for the next of its kind.
class ObjectCachePool {
public:
    using Emitters = std::vector<engine::Ptr<engine::Emitter>>;

    static ObjectCachePool* getInstance();

    void loadObjectCache(); // for the elements of Play_ElementTypeList
    void unloadObjectCache();

    PiecesSprite* getPiecesSpriteObject(int piecesType, int effectType, int level);
    engine::Sprite* getNormalSpriteObject();                  // has the picture and blend of its last user
    engine::Emitter* getParticleObject(ObjectCacheEnum kind); // running from its start
    Emitters& getParticleListAndFileName(int kind, std::string& fileName);
    engine::FrameAnimation* getAnimation(const FrameRun& run);

private:
    std::map<int, Emitters> m_particles;
    std::vector<engine::Ptr<PiecesSprite>> m_pieces;
    std::vector<engine::Ptr<engine::Sprite>> m_sprites;
    std::map<std::tuple<std::string_view, int, int, float>, engine::Ptr<engine::FrameAnimation>> m_animations;
    std::vector<engine::Ptr<engine::Node>> m_specimens; // keep the files of skeletons and particles in memory
};

// From the pool's animations.
engine::ActionInterval* animateFrames(const FrameRun& run);
engine::Sprite* passingFrames(const FrameRun& run); // a new sprite, gone after the last frame
engine::Sprite* loopingFrames(const FrameRun& run); // a new sprite
