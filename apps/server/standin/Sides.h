#pragma once

namespace standin {

class Server;

void addSides(Server& server); // all of these

void addAccounts(Server& server);
void addProgress(Server& server);

// The events, by family; each stands in events/.

// Season pass, coins and collections

// Minor events, races and savings

// Events whose state the game keeps in plain records

} // namespace standin
