#pragma once

// What CDataSave counts for good (addFixedTypeCountTimes). The numbers stand in the save.
enum SaveCounter : int {
    Counter_Purchases = 1,
    Counter_GoldContinues = 2,
    Counter_GoldItems = 3,
    Counter_RewardVideos = 4,
    Counter_Shares = 5,
};
