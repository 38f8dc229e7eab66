#pragma once

enum PopupLayerEnum : int;

// What the map asks about the features that have no class of their own: whether their button shows, carries a
// tip, or their popup is due by itself. Each popup calls its `record` when it opens.

// Of a popup that opens by itself once a day, or whose button carries a dot until it was seen today.
namespace Today {
bool isNews(PopupLayerEnum popup);
void recordNews(PopupLayerEnum popup);
} // namespace Today

namespace CheckIn {
bool checkPostLayer(); // today's is still to be had
bool checkVideo();     // that which doubles it is ready
} // namespace CheckIn

namespace DailyChallenge {
bool checkShowIcon();
bool checkIntroduction(); // it has not been shown today
void recordIntroduction();
} // namespace DailyChallenge

namespace DailyWheel {
bool checkTipInfo();   // a spin waits, and so does its video
bool checkPostLayer(); // at most once a day
void recordPostLayer();
} // namespace DailyWheel

namespace FlippedGifts {
bool checkShowIcon();
bool checkPostLayer(); // at most once a day, after a win
void recordPostLayer();
} // namespace FlippedGifts

namespace LimitedOffer {
bool checkPostLayer(); // three levels were lost since it last opened by itself
void recordLoss();
void recordPostLayer(); // when it does
} // namespace LimitedOffer

namespace Promotion {
bool checkTipInfo(); // it runs, and has not been opened today
void recordClick();
} // namespace Promotion

namespace LineContest {
inline constexpr int kAttendanceTarget = 20; // lines that enter the player
} // namespace LineContest

namespace ActivityCenter {
bool checkCoinTaskTip();
bool ckeckShowTip(); // something in it waits for the player
} // namespace ActivityCenter
