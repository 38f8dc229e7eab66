#pragma once

#include <string>
#include <vector>

#include "base/files.h"
#include "storage/BuildKeys.h"
#include "storage/DataSave.h"

// Opens a save that has the tables that Java's reports reach and nothing else.
inline void openSave() {
    constexpr char kPath[] = "data/sorbelmatch_save.sqlite";
    engine::Files::makeFolders(engine::Files::writablePath() + "data");
    engine::Files::write(engine::Files::writablePath() + kPath, "");
    {
        Common::MySQLite file(kPath, SavePassPhrase);
        file.openDB();
        file.execSQL("CREATE TABLE statisticsrecord(id INTEGER PRIMARY KEY AUTOINCREMENT, message TEXT, "
                     "userid TEXT, resetuserid INTEGER);"
                     "CREATE TABLE recordgameusetime(id TEXT, usetime INTEGER, recordtime TEXT);"
                     "CREATE TABLE iaprecord(orderid TEXT, identifier TEXT, receipt TEXT, extradata TEXT);"
                     "CREATE TABLE subscribedata(id, transactionid, tokenid, accountstate);"
                     "CREATE TABLE facebookinfo(facebookid, name, age, gender, email, picture);"
                     "CREATE TABLE countwithtype(type, times);"
                     "CREATE TABLE exchangecode(code TEXT, productid TEXT);");
    }
    CDataSave::getInstance()->openDB();
}

// All rows of a query, the columns joined by "|".
inline std::vector<std::string> rows(const std::string& sql) {
    std::vector<std::string> result;
    CDataSave::getInstance()->getSqliteDataSave()->execSQL(sql, {}, [&](const Common::Row& row) {
        std::string line = row.text(0);
        for (int i = 1; i < row.count(); ++i)
            line += "|" + row.text(i);
        result.push_back(line);
    });
    return result;
}
