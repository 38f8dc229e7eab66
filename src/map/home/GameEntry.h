#pragma once

// What the start button and the consent popup share.

void logInDevice();    // the reply isn't waited for
bool isNewPlayer();    // has not won the first level
void goToFirstLevel(); // without a look at the map
