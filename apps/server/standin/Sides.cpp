#include "standin/Sides.h"

namespace standin {

void addSides(Server& server) {
    addAccounts(server);
    addProgress(server);
    addStore(server);
    addAds(server);
    addGifts(server);
    addFriends(server);

    // Season pass, coins and collections
    addPass(server);
    addCoins(server);
    addCollections(server);

    // Minor events, races and savings
    addMinorEvents(server);
    addRaces(server);
    addSavings(server);

    // Events whose state the game keeps in plain records
    addCollectedLines(server);
    addSmallEvents(server);
}

} // namespace standin
