#pragma once

// Whether the level being played takes energy when it is lost. It takes none when its start was free.
bool levelCostsEnergy();
