#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace Common {
class MySQLite;
}

// What must reach the save together: a grant with the mark that it was granted, a spend with what was
// bought. Killed at any line, the player has all of it or nothing.
//
//     Transaction whole(save.getSqliteDataSave());
//     ... grant, mark ...
//     return whole.commit();
//
// Scopes nest; only the outermost one writes. App-wide messages wait until it has ended. It holds the
// connection's lock, also against Java threads. A scope that is left without commit(), or a statement that
// fails, undoes everything: in the file, in memory, which the owner of the file reads back, and for the
// screens, whose messages are dropped. References into the player's data don't outlive the outermost commit.
//
// What was committed outlives a power failure too. A single statement outside of a scope doesn't wait for the
// disk: it outlives a kill, but a phone that loses its power can lose the last seconds of them.
class Transaction {
public:
    // Waiting for the disk costs a frame. Who can't spare one at that moment, and has a second scope follow
    // soon, may be content with what outlives a kill.
    enum class Outlives { PowerFailure, Kill };

    // Without a database nothing is written, and commit() answers false.
    explicit Transaction(Common::MySQLite* database, Outlives outlives = Outlives::PowerFailure);
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    ~Transaction();

    // True when everything so far is in the file; for an inner scope, when nothing has failed yet.
    bool commit();

    // Calls `then` once the open scope is in the file, and never when it is undone; outside of a scope at
    // once.
    static void afterCommit(std::function<void()> then);

    // Gives a record that the save doesn't read back its present contents again when the open scope is
    // undone. The record has to outlive the outermost scope.
    template <class Record>
    static void restoreIfUndone(Record& record) {
        ifUndone([&record, before = record] { record = before; });
    }

    // Changes a key of the settings store together with the open scope: the key itself follows after the
    // commit, or at the next start when the process ends in between. Until then it reads as before.
    // Outside of a scope it changes at once.
    class Setting {
    public:
        enum Kind { Removed, Bool, Int, Double, Text };

        Setting() = default; // removes the key
        Setting(bool value);
        Setting(int value);
        Setting(double value);
        Setting(std::string value);
        Setting(const char* value)
            : Setting(std::string(value)) {}

    private:
        friend class Transaction;
        Setting(Kind kind, std::string text);
        void apply(const std::string& key) const;

        Kind m_kind = Removed;
        std::string m_text;
    };
    static void settle(const std::string& key, const Setting& value);

    // Carries out what a killed process left in the table `settled`; once after the save was opened.
    static void settlePending(Common::MySQLite& database);

private:
    static void ifUndone(std::function<void()> restore);
    bool finish();
    bool write();

    Common::MySQLite* m_database;
    Transaction& m_outermost; // the scope that writes
    bool m_waitsForDisk;
    bool m_done = false;
    bool m_failed = false;
    std::vector<std::pair<std::string, Setting>> m_settled;
    std::vector<std::function<void()>> m_afterCommit, m_ifUndone;
};
