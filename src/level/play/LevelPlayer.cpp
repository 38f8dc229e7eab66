#include "level/play/LevelPlayer.h"

#include "base/random.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/PiecesOperateControl.h"
#include "level/play/SwapChooser.h"

LevelPlayer::LevelPlayer(Skill skill)
    : m_skill(skill) {
    MsgDispatch::getInstance()->registMsgReceive(this);
}

LevelPlayer::~LevelPlayer() {
    MsgDispatch::getInstance()->removeMsgReceive(this);
}

bool LevelPlayer::start(const std::string& document, uint64_t seed) {
    GameDirector* director = GameDirector::getInstance();
    m_over = false;
    m_error.clear();
    director->setChessBoardSeed(seed, false);
    if (m_skill != Skill::Good) engine::Random::seed(static_cast<uint32_t>(seed));
    if (!director->loadLevelData(document, {})) {
        m_error = director->getLoadError();
        return false;
    }
    director->gameStart();
    run();
    return m_error.empty();
}

bool LevelPlayer::swap(const CoordinateInt& from, const CoordinateInt& to) {
    const int moves = GameDirector::getInstance()->getMoveStep();
    GameDirector::getInstance()->trySwapPieces(from.column, from.row, to.column, to.row);
    run();
    return GameDirector::getInstance()->getMoveStep() > moves;
}

bool LevelPlayer::tap(const CoordinateInt& cell) {
    if (!GameDirector::getInstance()->tryClickEffectPiecesMatch(cell.column, cell.row)) return false;
    run();
    return true;
}

bool LevelPlayer::continueWith(int moves) {
    GameDirector* director = GameDirector::getInstance();
    if (!m_over || m_result.win || !director->checkHaveRebornCondition()) return false;
    director->increaseStepToContinue(moves);
    m_over = false;
    return true;
}

bool LevelPlayer::playTurn() {
    if (m_over || !m_error.empty()) return false;
    const MatchDataPool& pool = *GameDirector::getInstance()->getMatchDataPool();
    if (pool.getMissionLimitType() == MissionLimitTime) wait(ThinkingTime);
    if (m_over) return false;
    const MatchSwap* next = m_skill == Skill::Good   ? chooseSwap(pool)
                            : m_skill == Skill::Fair ? noticeSwap(pool)
                                                     : seeSwap();
    if (!(next ? swap(next->firstPieces->getCell(), next->secondPieces->getCell()) : tapAnySpecial()))
        m_error = "no swap is granted in the player's turn";
    return m_error.empty();
}

void LevelPlayer::wait(float seconds) {
    for (float time = 0; time < seconds && !m_over; time += FrameTime)
        GameDirector::getInstance()->matchGameLoop(FrameTime);
    if (!m_over) run();
}

bool LevelPlayer::tapAnySpecial() {
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
            if (tap({column, row})) return true;
    return false;
}

bool LevelPlayer::playToEnd() {
    while (playTurn()) {
    }
    return m_over;
}

void LevelPlayer::run() {
    for (int frame = 0; frame < MaxFramesOfRun; ++frame) {
        GameDirector::getInstance()->matchGameLoop(FrameTime);
        ++m_frames;
        GameDirector* director = GameDirector::getInstance(); // another one when the scene was left
        if (director->getGameMatchState() == GameState::Idle) return;
        if (director->getGameMatchState() == GameState::PlayerTurn &&
            director->getPiecesOperateControl()->handleComplete())
            return signBoard();
    }
    m_error = "the board never comes to rest";
}

void LevelPlayer::receiveMsg(int id, MsgBase* msg) {
    if (id != MsgTypeGameOver) return;
    m_result = *static_cast<MsgGameOver*>(msg);
    m_over = true;
    sign(static_cast<uint64_t>(m_result.score) * 4 + static_cast<uint64_t>(m_result.stars));
}

void LevelPlayer::sign(uint64_t value) {
    for (int byte = 0; byte < 8; ++byte)
        m_signature = (m_signature ^ (value >> (8 * byte) & 0xff)) * 1099511628211u;
}

void LevelPlayer::signBoard() {
    const MatchDataPool& pool = *GameDirector::getInstance()->getMatchDataPool();
    sign(static_cast<uint64_t>(pool.getCurrentScore()));
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row) {
            const Pieces* piece = pool.getPiecesWithPos(column, row);
            uint64_t cell = piece ? 1 + static_cast<uint64_t>(piece->getPiecesType()) * 8 +
                                        static_cast<uint64_t>(piece->getPiecesEffectType())
                                  : 0;
            for (const ItemBase* item : pool.getItems(column, row)->getWholeItems())
                cell = cell * 64 + static_cast<uint64_t>(item->getItemType()) +
                       static_cast<uint64_t>(item->getItemLevel());
            sign(cell);
        }
}
