#include "standin/Sides.h"

namespace standin {

void addSides(Server& server) {
    addAccounts(server);
    addProgress(server);

    // Season pass, coins and collections

    // Minor events, races and savings

    // Events whose state the game keeps in plain records
}

} // namespace standin
