-- The save of a new installation. The packer keys it with the build's pass phrase; from then on the
-- file on the player's device changes only through the steps of datasave_upgrade.json.
-- Columns of databaseinfo, countwithtype, commondata, christmasrecord, iaprecord and mission are read
-- by position.

CREATE TABLE databaseinfo(version INTEGER);
INSERT INTO databaseinfo VALUES(10);

-- What belongs to the device
CREATE TABLE countwithtype(type INTEGER PRIMARY KEY, times INTEGER);
CREATE TABLE commondata(id INTEGER PRIMARY KEY, viptransactionid TEXT);
INSERT INTO commondata VALUES(1, '');
CREATE TABLE christmasrecord(level INTEGER, score INTEGER, star INTEGER, award INTEGER);
CREATE TABLE iaprecord(orderid TEXT, identifier TEXT, receipt TEXT, extradata TEXT);
CREATE TABLE facebookinfo(facebookid TEXT, name TEXT, age INTEGER, gender TEXT, email TEXT, picture TEXT);
CREATE TABLE exchangecode(code TEXT, productid TEXT);
CREATE TABLE subscribedata(id INTEGER, transactionid TEXT, tokenid TEXT, accountstate INTEGER);
CREATE TABLE recordgameusetime(id TEXT, usetime INTEGER, recordtime TEXT);
CREATE TABLE statisticsrecord(
    id INTEGER PRIMARY KEY AUTOINCREMENT, message TEXT, userid TEXT, resetuserid INTEGER DEFAULT 0);
CREATE TABLE statisticsrecord_intranet(
    id INTEGER PRIMARY KEY AUTOINCREMENT, message TEXT, userid TEXT, resetuserid INTEGER DEFAULT 0);

-- What belongs to a player. "0" is the one who has never logged in.
CREATE TABLE player(
    playerid TEXT, social_type TEXT DEFAULT '', social_id TEXT DEFAULT '0', name TEXT DEFAULT 'empty',
    pet_name TEXT DEFAULT '', head_url TEXT DEFAULT '', change_name_flag INTEGER DEFAULT 0,
    energy INTEGER DEFAULT 0, gold INTEGER DEFAULT 0, sorbel_coin INTEGER DEFAULT 0,
    getenergystart INTEGER DEFAULT 0, lastcheckintime INTEGER DEFAULT 0, checkindays INTEGER DEFAULT 0,
    checkintype INTEGER DEFAULT 1, unlimitenergystart INTEGER DEFAULT 0, unlimitenergyend INTEGER DEFAULT 0,
    unlimitenergy INTEGER DEFAULT 0, hadusegold INTEGER DEFAULT 0, hadrecharge INTEGER DEFAULT 0,
    limitbuy INTEGER DEFAULT 0, limitbuyend INTEGER DEFAULT 0, goldsync INTEGER DEFAULT 0,
    createtime INTEGER DEFAULT 0, goods TEXT DEFAULT '', unlimit_goods TEXT DEFAULT '',
    ab_test TEXT DEFAULT '', puzzle_avatar TEXT DEFAULT '', purchase_sum REAL DEFAULT 0);
INSERT INTO player(playerid, goods) VALUES('0', 'Energy=5+Gold=300');

CREATE TABLE stage(playerid TEXT, level INTEGER, score INTEGER, star INTEGER, losingstreak INTEGER);
CREATE INDEX stage_level ON stage(playerid, level);
INSERT INTO stage VALUES('0', 1, 0, 0, 0);

CREATE TABLE dailystage(
    playerid TEXT, day INTEGER, level INTEGER, leveldataid INTEGER, awardcontent TEXT, complete INTEGER,
    star INTEGER, award INTEGER);
CREATE TABLE mission(playerid TEXT, missionid INTEGER, progress TEXT, skiptimes INTEGER);
CREATE TABLE goodschangerecord(playerid TEXT, timeid INTEGER, record TEXT);
CREATE TABLE goodspackage(playerid TEXT, type INTEGER, number INTEGER);
CREATE TABLE activityinfo(
    userid TEXT, actid INTEGER, period INTEGER, count INTEGER, attendingaward INTEGER, rankaward INTEGER);

-- Progress in events
CREATE TABLE activity_sorbelcup(playerid TEXT, cycling INTEGER, cup INTEGER, entry_award INTEGER);
CREATE TABLE activity_sorbeltreat(playerid TEXT, cycling INTEGER, stage INTEGER, in_level INTEGER);
CREATE TABLE activity_nine_info(playerid TEXT, cycling INTEGER, level_progress TEXT, had_show_story TEXT);
CREATE TABLE activity_twentyfour_info(
    playerid TEXT, stage_level INTEGER, stage_trophy INTEGER, stage_star INTEGER);
CREATE TABLE activity_cooking(
    playerid TEXT, cycling INTEGER, cur_level INTEGER, cur_score INTEGER, order_timeid TEXT,
    collected_chess TEXT, order_finish TEXT);
CREATE TABLE activity_chase(
    playerid TEXT, cycling INTEGER, player_data TEXT, caught INTEGER DEFAULT 0);
CREATE TABLE activity_fourteen_info(
    playerid TEXT, cycling INTEGER, task_id_1 INTEGER, task_id_2 INTEGER, task_id_3 INTEGER,
    task_id_5 INTEGER);
CREATE TABLE activity_jigsaw(playerid TEXT, cycling INTEGER, star INTEGER);
CREATE TABLE activity_eleven_info(playerid TEXT, cycling INTEGER, collect_count INTEGER);
CREATE TABLE activity_ten_info(
    playerid TEXT, pig_Level INTEGER, saved_gold INTEGER, gift_index INTEGER, ad_index INTEGER);
CREATE TABLE activity_twentyseven_info(
    playerid TEXT, day_time_id INTEGER, week_time_id INTEGER, tasks_completed_info TEXT);
CREATE TABLE activity_sorbelpass(
    playerid TEXT, cycling INTEGER, level INTEGER, score INTEGER, gold INTEGER, claim_free_flag TEXT,
    claim_gold_flag TEXT);
CREATE TABLE activity_eighteen_info(
    playerid TEXT, cycling INTEGER, joined INTEGER, grade INTEGER, progress INTEGER);
