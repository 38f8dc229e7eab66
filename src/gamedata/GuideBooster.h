#pragma once

// Grants the one unit of a booster with which its tutorial lets the player try it. False when it was handed
// out before, or the save refused.
bool claimGuideBooster(int booster);
