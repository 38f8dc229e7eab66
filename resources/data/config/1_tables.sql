-- The tables of the configuration. Columns are read by position; only the names "level", "difficult",
-- "type", "day", "chapterid", "sectionid" and "data" stand in statements of the game.

-- Levels. "difficult": 0 ordinary, 1 and more hard. "seed": 0 draws the board anew each time.
CREATE TABLE stageconfig_a(
    level INTEGER PRIMARY KEY, document TEXT, star1 INTEGER, star2 INTEGER, star3 INTEGER,
    difficult INTEGER, seed TEXT);
CREATE TABLE stageconfig_b(
    level INTEGER PRIMARY KEY, document TEXT, star1 INTEGER, star2 INTEGER, star3 INTEGER,
    difficult INTEGER, seed TEXT);
CREATE TABLE stage_config_activitynine(
    level INTEGER PRIMARY KEY, document TEXT, star1 INTEGER, star2 INTEGER, star3 INTEGER);
CREATE TABLE stagechristmas(
    id INTEGER PRIMARY KEY, document TEXT, star1 INTEGER, star2 INTEGER, star3 INTEGER);
CREATE TABLE dailystageconfig(
    id INTEGER PRIMARY KEY, document TEXT, star1 INTEGER, star2 INTEGER, star3 INTEGER, slot INTEGER);
CREATE TABLE dailyawardconfig(id INTEGER PRIMARY KEY, slot INTEGER, award TEXT);
CREATE TABLE stageconfig(chapterid INTEGER, sectionid INTEGER, data TEXT);

-- Prices and awards
CREATE TABLE goodsprice(goodstype INTEGER, number INTEGER, gold INTEGER, discount REAL);
CREATE TABLE energyshopconfig(id INTEGER PRIMARY KEY, gold INTEGER, award TEXT);
CREATE TABLE checkindata(type INTEGER, day INTEGER, award TEXT);
CREATE TABLE rebornconfig(times INTEGER PRIMARY KEY, steps INTEGER, seconds INTEGER, gold INTEGER, bonus TEXT);
CREATE TABLE stageaward(level INTEGER PRIMARY KEY, award TEXT, quality INTEGER);
CREATE TABLE treasureboxaward(id INTEGER PRIMARY KEY, stars INTEGER, award TEXT);
CREATE TABLE christmasaward(key1 INTEGER, key2 INTEGER, award TEXT);
CREATE TABLE missionconfig(
    id INTEGER PRIMARY KEY, targets TEXT, difficulty INTEGER, award TEXT, skipgold TEXT,
    unlocklevel INTEGER, title TEXT);
CREATE TABLE missiondescribe(type INTEGER PRIMARY KEY, textkey TEXT);

-- The first value is unused; hour at which a check-in day begins; number of check-in award sets.
CREATE TABLE commondata(unused INTEGER, resethour INTEGER, maxcheckintype INTEGER);
INSERT INTO commondata VALUES(0, 0, 3);

-- Nine values per project of the ads; the second and the third are the keys. Without a row the game
-- uses its default.
CREATE TABLE adsproject(v1, v2, v3, v4, v5, v6, v7, v8, v9);
