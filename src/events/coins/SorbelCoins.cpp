/*
 * Takes coins from the save, counting a negative amount as 0, then posts the change and reports to
 * the statistics with the balance that is left.
 */
#include "events/coins/SorbelCoins.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "platform/StatisticManager.h"
#include "storage/DataSave.h"

void spendSorbelCoins(int coins, const char* use) {
    coins = std::max(0, coins);
    const int left = CDataSave::getInstance()->decreaseFixedIdGoods("SorbelCoin", coins, false);
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateSorbelCoinNum);
    StatisticManager::getInstance()->statisticSorbelCoinUse(use, coins, left);
}
