#include "storage/Transaction.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>

#include "base/settings.h"
#include "core/messages/MessageCenter.h"
#include "storage/MySQLite.h"

namespace {

thread_local Transaction* t_outermost = nullptr;
std::atomic<bool> s_settingsBehind = false; // their file lacks what the table `settled` holds

// The keys have their new values. Those have to be on the disk before the table lets go of them.
void forgetSettled(Common::MySQLite& database) {
    s_settingsBehind = !engine::Settings::flush();
    if (!s_settingsBehind) database.execSQL("DELETE FROM settled");
}

} // namespace

Transaction::Setting::Setting(Kind kind, std::string text)
    : m_kind(kind)
    , m_text(std::move(text)) {}
Transaction::Setting::Setting(bool value)
    : Setting(Bool, value ? "1" : "0") {}
Transaction::Setting::Setting(int value)
    : Setting(Int, std::to_string(value)) {}
Transaction::Setting::Setting(double value)
    : m_kind(Double) {
    char text[32];
    std::snprintf(text, sizeof text, "%.17g", value);
    m_text = text;
}
Transaction::Setting::Setting(std::string value)
    : Setting(Text, std::move(value)) {}

void Transaction::Setting::apply(const std::string& key) const {
    using engine::Settings;
    switch (m_kind) {
    case Removed:
        return Settings::remove(key);
    case Bool:
        return Settings::setBool(key, m_text == "1");
    case Int:
        return Settings::setInt(key, std::atoi(m_text.c_str()));
    case Double:
        return Settings::setDouble(key, std::strtod(m_text.c_str(), nullptr));
    case Text:
        return Settings::setText(key, m_text);
    }
}

Transaction::Transaction(Common::MySQLite* database, Outlives outlives)
    : m_database(database)
    , m_outermost(t_outermost ? *t_outermost : *this)
    , m_waitsForDisk(outlives == Outlives::PowerFailure) {
    if (&m_outermost != this) return;
    t_outermost = this;
    dk::MessageCenter::getInstance()->hold();
    if (!m_database) return;
    m_database->lock().lock();
    if (m_waitsForDisk) m_database->execSQL("PRAGMA synchronous = FULL");
    m_database->takeError();
    m_failed = !m_database->beginTransaction();
}

Transaction::~Transaction() {
    if (m_done) return;
    m_outermost.m_failed = true;
    if (&m_outermost == this) finish();
}

bool Transaction::commit() {
    m_done = true;
    if (&m_outermost == this) return finish();
    if (m_database && m_database->takeError() != 0) m_outermost.m_failed = true;
    return m_database && !m_outermost.m_failed;
}

bool Transaction::finish() {
    const bool written = m_database && write();
    t_outermost = nullptr;
    if (written || !m_database) {
        for (const auto& [key, value] : m_settled)
            value.apply(key);
    }
    if (m_database) {
        if (written && !m_settled.empty()) s_settingsBehind = true;
        if (written && s_settingsBehind && m_waitsForDisk) forgetSettled(*m_database);
        m_database->execSQL("PRAGMA synchronous = NORMAL");
        m_database->lock().unlock();
    }
    const bool undone = m_database && !written;
    if (undone) std::reverse(m_ifUndone.begin(), m_ifUndone.end()); // the oldest contents come last
    for (const auto& call : undone ? m_ifUndone : m_afterCommit)
        call();
    dk::MessageCenter::getInstance()->release(!undone);
    if (undone) m_database->tellUndone();
    return written;
}

bool Transaction::write() {
    if (!m_settled.empty() && !m_failed) {
        m_database->execSQL(
            "CREATE TABLE IF NOT EXISTS settled(key TEXT PRIMARY KEY, kind INTEGER, value TEXT)");
        for (const auto& [key, value] : m_settled) {
            m_database->execSQL("REPLACE INTO settled(key, kind, value) VALUES(?, ?, ?)",
                                {key, int(value.m_kind), value.m_text});
        }
    }
    if (!m_failed && m_database->takeError() == 0 && m_database->commitTransaction()) return true;
    m_database->rollbackTransaction();
    return false;
}

void Transaction::afterCommit(std::function<void()> then) {
    if (t_outermost)
        t_outermost->m_afterCommit.push_back(std::move(then));
    else
        then();
}

void Transaction::ifUndone(std::function<void()> restore) {
    if (t_outermost) t_outermost->m_ifUndone.push_back(std::move(restore));
}

void Transaction::settle(const std::string& key, const Setting& value) {
    if (t_outermost)
        t_outermost->m_settled.emplace_back(key, value);
    else
        value.apply(key);
}

void Transaction::settlePending(Common::MySQLite& database) {
    s_settingsBehind = false;
    if (!database.tableIsExist("settled")) return;
    bool found = false;
    const bool whole =
        database.execSQL("SELECT key, kind, value FROM settled", {}, [&found](const Common::Row& row) {
            Setting(Setting::Kind(row.num(1)), row.text(2)).apply(row.text(0));
            found = true;
        });
    if (found && whole) forgetSettled(database);
}
