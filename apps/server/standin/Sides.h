#pragma once

namespace standin {

class Server;

void addSides(Server& server); // all of these

void addAccounts(Server& server);
void addProgress(Server& server);
void addStore(Server& server);
void addAds(Server& server);
void addGifts(Server& server);
void addFriends(Server& server);

// The events, by family; each stands in events/.

// Season pass, coins and collections
void addPass(Server& server);
void addCoins(Server& server);
void addCollections(Server& server);

// Minor events, races and savings
void addMinorEvents(Server& server);
void addRaces(Server& server);
void addSavings(Server& server);

// Events whose state the game keeps in plain records
void addCollectedLines(Server& server);
void addSmallEvents(Server& server);

} // namespace standin
