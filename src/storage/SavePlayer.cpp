/*
 * Brings the player's row into m_playerInfo and corrects what it holds. loadPlayerData runs the
 * query; the static callback reaches the object through getInstance(), fills it and has the packed
 * texts parsed, while m_playerFound carries back whether a row came. A missing row is created and
 * read again. The corrections come last, since they work on the loaded fields.
 */
#include "storage/DataSave.h"

#include "core/text/Text.h"
#include "core/time/Days.h"
#include "storage/PlayerInfo.h"

namespace {

// loadPlayerDataCallfunc takes these columns by position, from 0 for playerid to 26 for
// purchase_sum. A column added in the middle shifts the numbers after it; goldsync, number 20, is
// selected but not read.
constexpr char kPlayerRow[] =
    "SELECT playerid, social_type, social_id, name, pet_name, head_url, change_name_flag, "
    "energy, gold, getenergystart, lastcheckintime, checkindays, checkintype, "
    "unlimitenergystart, unlimitenergyend, unlimitenergy, hadusegold, hadrecharge, limitbuy, "
    "limitbuyend, goldsync, createtime, goods, unlimit_goods, ab_test, puzzle_avatar, "
    "purchase_sum FROM player WHERE playerid = ?";

} // namespace

void CDataSave::loadPlayerData() {
    const auto read = [this] {
        // Reset for each run: a query that matches no row succeeds too, and the callback that sets
        // the flag isn't called then.
        m_playerFound = false;
        return Common::loadTable(m_sqlite.get(), "player", kPlayerRow, loadPlayerDataCallfunc, {m_playerID});
    };
    // A failed read doesn't prove that the row is missing, so no new one is made.
    if (!read()) return;
    if (!m_playerFound) { // the settings name a player, and the file is a fresh one
        increaseLocalPlayerID(m_playerID, "", SPlayerInfo().social_id);
        if (!read() || !m_playerFound) return;
    }
    correctSocialType();

    m_playerInfo->head_url = unpackAvatar(m_playerInfo->head_url);
    // A creation time of 0 or ahead of the clock becomes the present second, in memory and in the
    // row.
    if (m_playerInfo->createtime == 0 || m_playerInfo->createtime > dk::currentSecond()) {
        m_playerInfo->createtime = dk::currentSecond();
        updatePlayer({{"createtime", m_playerInfo->createtime}});
    }
    checkGameStartDays();
}

int CDataSave::loadPlayerDataCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;

    SPlayerInfo info;
    info.playerid = row.isNull(0) ? "0" : row.text(0);
    info.social_type = row.text(1);
    info.social_id = row.text(2);
    info.name = row.isNull(3) ? "NULL" : row.text(3);
    info.pet_name = row.text(4);
    info.head_url = row.text(5);
    info.change_name_flag = row.num(6);
    // 7 and 8, energy and gold, are part of the goods since version 9.
    info.getenergystart = row.num(9);
    info.lastcheckintime = row.num(10);
    info.checkindays = row.num(11);
    info.checkintype = row.num(12);
    info.unlimitenergystart = row.num(13);
    info.unlimitenergyend = row.num(14);
    info.unlimitenergy = row.num(15);
    info.hadusegold = row.num(16);
    info.hadrecharge = row.num(17);
    info.limitbuy = row.num(18);
    info.limitbuyend = row.num(19);
    info.createtime = row.num(21);
    info.goods = row.text(22);
    info.unlimit_goods = row.text(23);
    info.ab_test = row.text(24);
    info.puzzle_avatar = row.text(25);
    info.purchase_sum = float(row.real(26));

    // The struct is replaced as a whole before the parsing: parseUnlimitGoodsData adds to its map
    // without clearing it, and reads the text just stored.
    CDataSave& save = *getInstance();
    save.m_playerFound = true;
    *save.m_playerInfo = std::move(info);
    save.parseGoodsData();
    save.parseUnlimitGoodsData();
    save.parseAbTestData();
    save.parsePuzzleAvatarData();
    return 0;
}

// Older versions called every social account "Facebook"; the form of the id tells which it was.
void CDataSave::correctSocialType() {
    setChangeSocialType(false);
    if (m_playerInfo->social_type != "Facebook") return;

    const std::string& id = m_playerInfo->social_id;
    // Wechat is tested first, so an id with both marks, such as "o8A.1", becomes Wechat; one with
    // neither stays Facebook.
    if (id.find("o8A") != std::string::npos)
        m_playerInfo->social_type = "Wechat";
    else if (id.find('.') != std::string::npos)
        m_playerInfo->social_type = "Apple";
    else
        return;
    setChangeSocialType(true);
}

// Names of built-in heads and addresses of pictures may stand as they are.
std::string CDataSave::unpackAvatar(const std::string& stored) {
    if (stored.empty() || stored.starts_with("head_icon") || stored.starts_with("http")) return stored;
    return dk::strZipUnCompressBase64(stored);
}
