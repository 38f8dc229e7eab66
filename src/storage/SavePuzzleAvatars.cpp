/*
 * Keeps the ids of the puzzle avatars as a list without duplicates, stored in the player's row as
 * one text. A change rewrites that text from the list.
 */
#include "storage/DataSave.h"

#include <algorithm>

#include "core/text/Text.h"
#include "storage/PlayerInfo.h"

namespace {

// Answers whether the id was new, which lets addPuzzleAvatarData skip the write for a known one.
bool addOnce(std::vector<std::string>& avatars, const std::string& id) {
    if (std::ranges::find(avatars, id) != avatars.end()) return false;
    avatars.push_back(id);
    return true;
}

// "a" and "b" give "a+b". parsePuzzleAvatarData splits at the plus, so an id must not contain one.
std::string joined(const std::vector<std::string>& avatars) {
    std::string text;
    for (const std::string& id : avatars)
        text += (text.empty() ? "" : "+") + id;
    return text;
}

} // namespace

void CDataSave::parsePuzzleAvatarData() {
    std::vector<std::string> ids;
    dk::split(m_playerInfo->puzzle_avatar, ids, "+");
    m_playerInfo->puzzleAvatars.clear();
    for (const std::string& id : ids)
        addOnce(m_playerInfo->puzzleAvatars, id);
}

void CDataSave::refreshPuzzleAvatarData(const std::vector<std::string>& ids) {
    m_playerInfo->puzzleAvatars.clear();
    for (const std::string& id : ids)
        addOnce(m_playerInfo->puzzleAvatars, id);
    updatePlayer({{"puzzle_avatar", joined(m_playerInfo->puzzleAvatars)}});
}

void CDataSave::addPuzzleAvatarData(const std::string& id) {
    if (addOnce(m_playerInfo->puzzleAvatars, id))
        updatePlayer({{"puzzle_avatar", joined(m_playerInfo->puzzleAvatars)}});
}
