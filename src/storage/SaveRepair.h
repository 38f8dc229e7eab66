#pragma once

namespace Common {
class MySQLite;
}

// The look at the save's file before anything is loaded from it.
enum class SaveHealth {
    Sound,
    Unavailable, // the device doesn't deliver it now; the file may be in order
    Damaged,     // it will never be read again
};

// A damaged table that the game can do without is replaced on the way, by one with the rows that can still be
// read. The old one stays in the file under another name.
SaveHealth examineSave(Common::MySQLite& save);
