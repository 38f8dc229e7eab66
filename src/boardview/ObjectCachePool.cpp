/*
 * Keeps sprites, pieces and particle emitters ready for reuse, so that effects in play seldom have
 * to create them. loadObjectCache fills the pools for the elements of the level, which must be
 * known by then; the getters hand out an object that has no parent, set back for its new use, and
 * add a new one when all are taken. getAnimation caches runs of pictures as animations, on which
 * the sprites of passingFrames and loopingFrames draw. unloadObjectCache drops all of it.
 */
#include "boardview/ObjectCachePool.h"

#include <algorithm>

#include "board/model/BoardTypes.h"
#include "boardview/PiecesSprite.h"
#include "gamedata/PlayedLevel.h"
#include "ui/Kit.h"

using namespace ui;
using engine::FrameAnimation;

namespace {

constexpr int kPieceSprites = 100, kPlainSprites = 100;
constexpr MyElement kAlways = EleNone;

struct ParticleKind {
    const char* file;
    int count;
    // With one element given, orElement repeats it; with none, both are kAlways and every level
    // loads the row. The chocolate particles load for either of two elements.
    MyElement element = kAlways, orElement = element;
};

// By ObjectCacheEnum, from 1.
constexpr ParticleKind kParticles[] = {
    {"particle_red.plist", 100},
    {"particle_yellow.plist", 100},
    {"particle_orange.plist", 100},
    {"particle_blue.plist", 100},
    {"particle_green.plist", 100},
    {"particle_purple.plist", 100},
    {"particle_littlestars.plist", 100},
    {"particle_whitecircle.plist", 100},
    {"effect_particle_mud.plist", 50, EleSnowCake},
    {"effect_particle_cb_colorstone_blue.plist", 20, EleColourStone},
    {"effect_particle_cb_colorstone_green.plist", 20, EleColourStone},
    {"effect_particle_cb_colorstone_orange.plist", 20, EleColourStone},
    {"effect_particle_cb_colorstone_purple.plist", 20, EleColourStone},
    {"effect_particle_cb_colorstone_red.plist", 20, EleColourStone},
    {"effect_particle_cb_colorstone_yellow.plist", 20, EleColourStone},
    {"effect_particle_paopao.plist", 10, EleEgg},
    {"effect_particle_ice.plist", 50, EleIceCake},
    {"cc_par_line01_starupdown01.plist", 50},
    {"effect_particle_locked.plist", 10, EleVine},
    {"effect_particle_chocolates.plist", 50, EleChocolate, EleChocMachine},
    {"effect_particle_walnut.plist", 50, EleWalnut},
    {"effect_particle_whitechoc.plist", 50, EleWhiteChoc},
    {"effect_particle_lollipop.plist", 50},
    {"cc_par_boom9_star02.plist", 50},
    {"cc_par_teshu_star01.plist", 30},
    {"effect_particle_cb_magicstone3.plist", 10, EleMagicStone},
    {"effect_particle_cb_magicstone2.plist", 10, EleMagicStone},
    {"par_brivane_icebox.plist", 100},
    {"effect_particle_cb_magicbox_2.plist", 5, EleMagicBox},
    {"effect_particle_cb_magicbox_1.plist", 5, EleMagicBox},
    {"effect_particle_cb_magicbox_bomb.plist", 25, EleMagicBox},
    {"effect_particle_cb_pumpkinlantern1.plist", 20, EleHardStone},
    {"effect_particle_cb_pumpkinlantern2.plist", 20, EleHardStone},
    {"effect_particle_tangguodai1.plist", 5, EleRocketShell},
    {"effect_particle_tangguodai2.plist", 5, EleRocketShell},
    {"effect_particle_bonusText_sorbelbrivane_star_1.plist", 1},
    {"effect_particle_bonusText_sorbelbrivane_star.plist", 1},
    {"effect_particle_bonusText_sorbelbrivane_glow.plist", 1},
    {"effect_particle_ui_penshe_lihua.plist", 1},
    {"effect_particle_ui_penshe_zuo.plist", 1},
    {"effect_particle_ui_penshe_you.plist", 1},
};
// Catches a row too few or too many, but not two rows in the wrong order.
static_assert(std::size(kParticles) == ObjectCache_ConfettiRight);

// Skeletons that may first appear in the middle of a level.
struct LateSkeleton {
    const char* json;
    const char* atlas;
    MyElement element = kAlways;
};

constexpr LateSkeleton kSkeletons[] = {
    {"spine_tx_weirao.json", "spine_tx_weirao_#0.atlas"},
    {"spine_tx_toufang.json", "spine_tx_toufang_#0.atlas"},
    {"spine_level_start_p_cross.json", "level_start_p_cross_#0.atlas"},
    {"spine_ui_jili.json", "spine_ui_jililihe_#0.atlas"}, // the HUD's gift drops out of a match
    {"spine_cb_quanxiao.json", "spine_cb_quanxiao_#0.atlas"},
    {"spine_cb_cornsorbel.json", "spine_cb_cornsorbel#0.atlas", EleJellyCake},
    {"bug1.json", "bug1_#0.atlas", EleFly},
    {"bug2.json", "bug2_#0.atlas", EleFly},
};

bool levelHas(MyElement element) {
    return element == kAlways || Play_ElementTypeList.contains(element);
}

// Having no parent is what marks an object as free, so a caller has to add the one it got before
// it asks again, or it may get the same one twice. The pool holds a reference, which keeps an
// object alive after it leaves its parent.
template <class T, class Make>
T* takeFree(std::vector<Ptr<T>>& pool, Make makeNew) {
    const auto found = std::ranges::find_if(pool, [](const Ptr<T>& object) { return !object->parent(); });
    return (found != pool.end() ? *found : pool.emplace_back(makeNew())).get();
}

PiecesSprite* plainPiece() {
    return PiecesSprite::create(PiecesRed, EffectNone, 1);
}

std::vector<Ptr<engine::SpriteFrame>> framesOf(const FrameRun& run) {
    const std::string_view format = run.format;
    // Cuts the format off before the number: boom9_%d.png with 1 to 30 gives boom9_1.png to
    // boom9_30.png.
    const std::string stem(format.substr(0, format.find("%d.png")));
    std::vector<Ptr<engine::SpriteFrame>> frames;
    for (int number = run.first; number <= run.last; ++number)
        frames.push_back(engine::Frames::get(stem + std::to_string(number) + ".png"));
    return frames;
}

Sprite* firstFrameOf(const FrameRun& run) {
    // The run must have at least one picture. The blend is set on the sprite, as the cached
    // animation does not carry it.
    auto* sprite = make<Sprite>(ObjectCachePool::getInstance()->getAnimation(run)->frames().front().get());
    sprite->setBlend(run.blend);
    return sprite;
}

} // namespace

ObjectCachePool* ObjectCachePool::getInstance() {
    // Never deleted, only emptied, so a pointer to the pool itself stays good between scenes.
    static auto* pool = new ObjectCachePool;
    return pool;
}

void ObjectCachePool::loadObjectCache() {
    int kind = 0;
    for (const ParticleKind& row : kParticles) {
        // Counts rows that are skipped too, so that the lists keep to the enum's numbers.
        Emitters& emitters = m_particles[++kind];
        if (!levelHas(row.element) && !levelHas(row.orElement)) continue;
        while (std::ssize(emitters) < row.count)
            emitters.push_back(make<Emitter>(row.file));
    }
    while (m_pieces.size() < kPieceSprites)
        m_pieces.push_back(plainPiece());
    while (m_sprites.size() < kPlainSprites)
        m_sprites.push_back(make<Sprite>());

    // Nothing here hands these out; holding one of each keeps its textures loaded, so that its
    // first showing need not wait for them.
    for (const LateSkeleton& row : kSkeletons)
        if (levelHas(row.element)) m_specimens.push_back(make<Skeleton>(row.json, row.atlas));
    m_specimens.push_back(make<Emitter>("home_par03.plist"));
}

// The textures that only these have held leave with the change of scene.
void ObjectCachePool::unloadObjectCache() {
    *this = {};
}

PiecesSprite* ObjectCachePool::getPiecesSpriteObject(int piecesType, int effectType, int level) {
    PiecesSprite* sprite = takeFree(m_pieces, plainPiece);
    sprite->reset();
    sprite->updateDisplay(piecesType, effectType, level);
    return sprite;
}

// A replay ends flights halfway, so nothing that they change can be trusted.
Sprite* ObjectCachePool::getNormalSpriteObject() {
    const Ui sprite = takeFree(m_sprites, [] { return make<Sprite>(); });
    // The picture is not reset, so the caller has to give one.
    return sprite.tagged(0).named("").at(0, 0).scale(1).rotated(0).opacity(255).shown(true);
}

Emitter* ObjectCachePool::getParticleObject(ObjectCacheEnum kind) {
    std::string file;
    Emitters& emitters = getParticleListAndFileName(kind, file);
    const Ui emitter =
        takeFree(emitters, [&] { return file.empty() ? make<Emitter>() : make<Emitter>(file); });
    // A reused emitter may have run out.
    emitter->restart();
    return emitter.scale(1).rotated(0);
}

ObjectCachePool::Emitters& ObjectCachePool::getParticleListAndFileName(int kind, std::string& fileName) {
    // Kinds count from 1 and rows from 0, so kind 1 is particle_red.plist. A kind without a row
    // gets an empty name.
    fileName = kind >= 1 && kind <= std::ssize(kParticles) ? kParticles[kind - 1].file : "";
    return m_particles[kind];
}

FrameAnimation* ObjectCachePool::getAnimation(const FrameRun& run) {
    // The speed is part of the key, so the same pictures at another speed make a second animation;
    // the blend is not, since firstFrameOf sets it on each sprite.
    Ptr<FrameAnimation>& animation = m_animations[{run.format, run.first, run.last, run.secondsEach}];
    if (!animation) animation = make<FrameAnimation>(framesOf(run), run.secondsEach);
    return animation.get();
}

ActionInterval* animateFrames(const FrameRun& run) {
    return animate(ObjectCachePool::getInstance()->getAnimation(run));
}

Sprite* passingFrames(const FrameRun& run) {
    Sprite* sprite = firstFrameOf(run);
    // Removes itself after one run: 30 pictures at 0.025 s last 0.75 s.
    play(sprite, {animateFrames(run), removeSelf()});
    return sprite;
}

Sprite* loopingFrames(const FrameRun& run) {
    Sprite* sprite = firstFrameOf(run);
    // Runs until it is stopped or its node goes, so the caller has to take the sprite away.
    sprite->run(forever(animateFrames(run)));
    return sprite;
}
