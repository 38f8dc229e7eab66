#pragma once

#include "core/messages/MessageCenter.h"
#include "tests/storage/save_test.h"

// A player with five energy and 300 gold, and what the screens are told.
class GoodsTest : public SaveTest, public dk::MessageObserver {
protected:
    GoodsTest() { dk::MessageCenter::getInstance()->addObserver(this, ""); }
    ~GoodsTest() override { dk::MessageCenter::getInstance()->removeObserver(this); }

    void handleMessage(std::string name, dk::MessageBase*) override { told += name.substr(10) + " "; }
    std::string takeTold() { return std::exchange(told, ""); } // without "Msg_Update"

    static void have(const std::string& goods) {
        save().updatePlayer({{"goods", goods}});
        save().execSQL("DELETE FROM goodschangerecord");
        save().loadPlayerData();
        save().loadGoodsChangeRecrodData();
    }
    static std::string goods() { return text("SELECT goods FROM player WHERE playerid = '0'"); }
    static std::string pending() { // changes that the server has to learn
        return text("SELECT ifnull(group_concat(record, ' '), '') FROM (SELECT record FROM goodschangerecord "
                    "ORDER BY timeid)");
    }

    std::string told;
};
