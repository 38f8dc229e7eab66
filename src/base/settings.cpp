/*
 * Keeps the settings in a map in memory and appends a record of a change to a journal before the
 * setter returns. Getters and setters go through Opened, which takes the store's lock and loads
 * the files when the writable folder is a new one. Loading replays the main file, then the older
 * journal, then the journal, so that later records win. A journal that has grown long is renamed
 * to the older one while a thread writes the whole map to the main file, and the older one goes
 * only when that has succeeded.
 */
#include "base/settings.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <limits>
#include <map>
#include <mutex>
#include <thread>
#include <unistd.h>
#include <zlib.h>

#include "base/files.h"
#include "base/log.h"
#include "base/text_bytes.h"

namespace engine {

namespace {

// In bytes. The append that reaches this size starts foldBeside, so a journal can end up a little
// longer.
constexpr int64_t kLongestJournal = 64 * 1024;

// What a record says about its key.
enum Kind : char { kNumber = 'n', kText = 't', kBytes = 'b', kRemoved = '-', kAllRemoved = '*' };

// The value is held unescaped; for kBytes it is the raw bytes, zeros included.
struct Entry {
    char kind = kText;
    std::string value; // numbers as their shortest text
};

// Keeps raw tabs and line ends out of keys and values, so that in a record a tab only separates
// fields and a line end only closes the line. The backslash is doubled, or a text holding a
// backslash and an n would come back as a line end.
std::string escaped(std::string_view text) {
    std::string safe;
    safe.reserve(text.size());
    for (const char c : text) {
        if (c == '\\')
            safe += "\\\\";
        else if (c == '\n')
            safe += "\\n";
        else if (c == '\t')
            safe += "\\t";
        else if (c == '\0')
            safe += "\\0";
        else
            safe += c;
    }
    return safe;
}

// Undoes escaped(). A character with no meaning of its own after a backslash stands for itself,
// which is also how a doubled backslash becomes one. A lone backslash at the end is kept.
std::string plain(std::string_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\\' || i + 1 == text.size()) {
            bytes += text[i];
            continue;
        }
        const char c = text[++i];
        bytes += c == 'n' ? '\n' : c == 't' ? '\t' : c == '0' ? '\0' : c;
    }
    return bytes;
}

// CRC-32 as exactly eight hex digits, padded with zeros, because applyLine finds the fields by
// fixed columns. The ninth char is for the closing zero.
std::string checksum(std::string_view text) {
    const auto* bytes = reinterpret_cast<const Bytef*>(text.data());
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08lx", crc32(0, bytes, static_cast<uInt>(text.size())));
    return digits;
}

// One line for a journal or the main file: checksum, kind, key, value. The checksum tells a line that
// was cut by a power failure.
std::string record(char kind, std::string_view key, std::string_view value) {
    // The number 5 under the key "volume" gives eight digits, tab, n, tab, volume, tab, 5: the
    // kind stands in column 9 and the key begins in column 11.
    const std::string body = kind + ("\t" + escaped(key)) + "\t" + escaped(value);
    return checksum(body) + "\t" + body + "\n";
}

// All settings, as they stand in the main file and in the journal after it.
class Store {
public:
    std::mutex lock;

    // Runs at each access and returns at once while the folder stays the same. For another folder
    // it ends the work on the old one before it forgets the old entries.
    void openFor(const std::string& folder) {
        if (folder == m_folder) return;
        close();
        m_folder = folder;
        m_entries.clear();
        m_unwritten = m_unread = false;
        bool sound = read(mainPath());
        // The older journal is removed after the main file is written, so finding one means that
        // the last folding didn't get that far.
        const bool foldingWasCut = Files::exists(olderPath());
        // The call to read stands first, since a broken earlier file must not keep the later ones
        // from being read.
        sound = read(olderPath()) && sound;
        sound = read(journalPath()) && sound;
        if (!sound || foldingWasCut) fold();
    }

    // The thread is joined before anything else is given up. Clearing the folder's name makes
    // openFor load the files again for the next named folder.
    void close() {
        finishFolding();
        closeJournal();
        m_folder.clear();
    }

    // The pointer is into the map and holds until the next change, so callers keep the lock while
    // they use it.
    const Entry* find(std::string_view key) const {
        const auto found = m_entries.find(key);
        return found == m_entries.end() ? nullptr : &found->second;
    }

    void change(char kind, std::string_view key, std::string_view value) {
        // The map comes first: append may fold, which writes the map and then removes the journal.
        // A change that was not in the map yet would be lost with it.
        apply(kind, key, value);
        append(record(kind, key, value));
    }

    // Writes the main file on the calling thread and then drops both journals. True also when
    // there was nothing to write.
    bool fold() {
        // The map lacks what could not be read, and writing it would wipe that from the disk.
        if (m_unread) return false;
        // The thread writes the same main file and removes the older journal, so it has to end
        // before either is looked at or written.
        finishFolding();
        const bool journalled = m_journal >= 0 || Files::exists(journalPath()) || Files::exists(olderPath());
        if (!journalled && !m_unwritten) return true;
        if (!Files::write(mainPath(), contents())) return false;
        m_unwritten = false;
        ++counters.rewrites;
        closeJournal();
        // The older journal must go first. Say it sets a key to 1 and the journal sets it to 2: a
        // kill after removing just the journal would leave the 1 to be replayed over the 2 in the
        // main file.
        Files::remove(olderPath());
        Files::remove(journalPath());
        return true;
    }

    std::string mainPath() const { return m_folder + "settings.txt"; }

    Settings::Counters counters;

private:
    std::string journalPath() const { return m_folder + "settings.journal"; }
    std::string olderPath() const { return m_folder + "settings.journal.older"; }

    // Removed keys are simply absent here, so a rewrite also sheds the records of removals and of
    // overwritten values.
    std::string contents() const {
        std::string lines;
        for (const auto& [key, entry] : m_entries)
            lines += record(entry.kind, key, entry.value);
        return lines;
    }

    void closeJournal() {
        if (m_journal >= 0) ::close(m_journal);
        m_journal = -1;
    }

    // Writing waits for the disk, which no frame can afford. So the journal steps aside until another
    // thread has written the main file, and the next set begins a new one.
    void foldBeside() {
        if (m_unread) return;
        finishFolding();
        // An older journal that is still there belongs to a folding that failed. Renaming over it
        // would lose its records, so the main file is written here and now instead.
        if (Files::exists(olderPath()) || !Files::rename(journalPath(), olderPath())) {
            fold();
            return;
        }
        // The open descriptor follows the renamed file. Left open, it would take the next records
        // into the file that the thread is about to remove.
        closeJournal();
        ++counters.rewrites;
        // The thread gets copies of the paths and the text, so it needs neither the lock nor the
        // map.
        m_folding = std::thread([main = mainPath(), older = olderPath(), lines = contents()] {
            if (Files::write(main, lines)) Files::remove(older);
        });
    }

    void finishFolding() {
        if (m_folding.joinable()) m_folding.join();
    }

    // Serves new changes and the replay of files alike, so both lead to the same map. Removing an
    // unknown key does nothing.
    void apply(char kind, std::string_view key, std::string_view value) {
        if (kind == kAllRemoved) {
            m_entries.clear();
        } else if (kind == kRemoved) {
            const auto found = m_entries.find(key);
            if (found != m_entries.end()) m_entries.erase(found);
        } else {
            m_entries.insert_or_assign(std::string(key), Entry{kind, std::string(value)});
        }
    }

    bool applyLine(std::string_view line) {
        // A missing tab gives npos, and npos + 1 wraps to 0, so the next search merely starts
        // over; the column checks below then refuse the line.
        const size_t afterSum = line.find('\t'), afterKind = line.find('\t', afterSum + 1);
        const size_t afterKey = line.find('\t', afterKind + 1);
        if (afterSum != 8 || afterKind != 10 || afterKey == std::string_view::npos) return false;
        if (checksum(line.substr(9)) != line.substr(0, 8)) return false;
        // For the key "volume" afterKey is 17: the key is the 6 characters from column 11, the
        // value all from column 18.
        apply(line[9], plain(line.substr(11, afterKey - 11)), plain(line.substr(afterKey + 1)));
        return true;
    }

    // False when a line was broken; the others count.
    bool read(const std::string& path) {
        const std::string contents = Files::readText(path);
        // Empty text from a file that has a size means that reading failed, unlike a missing or
        // empty file. It blocks rewrites until another load.
        if (contents.empty() && Files::size(path) > 0) m_unread = true;
        // A last line without its line end counts as broken even if its checksum fits, because the
        // next append would run on in the same line.
        bool sound = contents.empty() || contents.back() == '\n';
        for (size_t start = 0; start < contents.size();) {
            const size_t end = std::min(contents.find('\n', start), contents.size());
            if (!applyLine(std::string_view(contents).substr(start, end - start))) sound = false;
            start = end + 1;
        }
        if (!sound) logLine("Settings: left out broken lines of \"%s\"", path.c_str());
        return sound;
    }

    void append(const std::string& line) {
        if (m_journal < 0) {
            m_journal = open(journalPath().c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
            // A journal of an earlier run may be continued, so the size is taken from the file.
            m_journalSize = m_journal < 0 ? 0 : lseek(m_journal, 0, SEEK_END);
        }
        ++counters.appends;
        // After a failed open the descriptor is -1 and this write fails too, so both failures are
        // handled in one place.
        if (::write(m_journal, line.data(), line.size()) != static_cast<ssize_t>(line.size())) {
            logOnce(journalPath(), "Settings: cannot write \"%s\": %s", journalPath().c_str(),
                    std::strerror(errno));
            [[maybe_unused]] const int cut = ftruncate(m_journal, m_journalSize); // no half record stays
            // Stays set if the fold below fails, so that a later fold writes the main file even
            // when it finds no journal.
            m_unwritten = true;
            fold();
            return;
        }
        m_journalSize += static_cast<int64_t>(line.size());
        if (m_journalSize >= kLongestJournal) foldBeside();
    }

    std::string m_folder;
    std::map<std::string, Entry, std::less<>> m_entries;
    int m_journal = -1;
    // Where the last whole record ends; a failed write is cut back to here.
    int64_t m_journalSize = 0;
    bool m_unwritten = false; // a change is in no file
    bool m_unread = false;    // a file couldn't be read, so none may be written over in this run
    std::thread m_folding;
};

// Locked, and opened for the writable path of the moment.
class Opened {
public:
    // The lock is held as long as this object lives. In an expression such as Opened()->find(key)
    // that is until the full expression ends, so no pointer from it may be kept.
    Opened() {
        const std::string folder = Files::writablePath();
        m_guard = std::unique_lock(theStore().lock);
        theStore().openFor(folder);
    }
    Store* operator->() const { return &theStore(); }

    static Store& theStore() {
        // Never destroyed, so threads can still use the settings while the process exits, and a
        // folding thread that was not joined doesn't meet its destructor, which would terminate
        // the process.
        static Store& store = *new Store;
        return store;
    }

private:
    std::unique_lock<std::mutex> m_guard;
};

void set(char kind, std::string_view key, std::string_view value) {
    Opened()->change(kind, key, value);
}

// Nothing for a missing key, for bytes and for a text that is no whole number: the text "12" gives
// 12, the text "1.5" gives nothing, while the number 1.5 is read as it is.
std::optional<double> number(std::string_view key) {
    const Opened store;
    const Entry* entry = store->find(key);
    if (!entry || entry->kind == kBytes) return std::nullopt;
    if (entry->kind == kNumber) return anyNumber(entry->value);
    const auto whole = wholeNumber(entry->value);
    return whole ? std::optional<double>(static_cast<double>(*whole)) : std::nullopt;
}

} // namespace

bool Settings::getBool(std::string_view key, bool otherwise) {
    return number(key).value_or(otherwise) != 0;
}

int Settings::getInt(std::string_view key, int otherwise) {
    constexpr double kLowest = std::numeric_limits<int>::min(), kHighest = std::numeric_limits<int>::max();
    const double value = number(key).value_or(otherwise);
    // Converting a double outside the range of int is undefined, hence the clamp: 3e9 gives
    // 2147483647. NaN would pass through the clamp, so it is sorted out first.
    return std::isnan(value) ? otherwise : static_cast<int>(std::clamp(value, kLowest, kHighest));
}

float Settings::getFloat(std::string_view key, float otherwise) {
    return static_cast<float>(number(key).value_or(otherwise));
}

double Settings::getDouble(std::string_view key, double otherwise) {
    return number(key).value_or(otherwise);
}

std::string Settings::getText(std::string_view key, std::string_view otherwise) {
    const Opened store;
    const Entry* entry = store->find(key);
    // Whatever the kind, the stored characters are returned: true that was set by setBool reads as
    // "1".
    return entry ? entry->value : std::string(otherwise);
}

Bytes Settings::getBytes(std::string_view key, const Bytes& otherwise) {
    const Opened store;
    const Entry* entry = store->find(key);
    return entry ? Bytes(entry->value.begin(), entry->value.end()) : otherwise;
}

void Settings::setBool(std::string_view key, bool value) {
    set(kNumber, key, value ? "1" : "0");
}

void Settings::setInt(std::string_view key, int value) {
    set(kNumber, key, std::to_string(value));
}

void Settings::setFloat(std::string_view key, float value) {
    // Widening is exact, so getFloat gets the same float back, though the stored text of 0.1f is
    // the longer 0.10000000149011612.
    setDouble(key, value);
}

void Settings::setDouble(std::string_view key, double value) {
    set(kNumber, key, numberText(value));
}

void Settings::setText(std::string_view key, std::string_view value) {
    set(kText, key, value);
}

void Settings::setBytes(std::string_view key, const Bytes& value) {
    set(kBytes, key, {reinterpret_cast<const char*>(value.data()), value.size()});
}

bool Settings::has(std::string_view key) {
    return Opened()->find(key) != nullptr;
}

void Settings::remove(std::string_view key) {
    // The lock is taken twice in turn, as it can't be taken again while held. An unknown key adds
    // no record to the journal.
    if (has(key)) set(kRemoved, key, "");
}

void Settings::clear() {
    set(kAllRemoved, "", "");
}

bool Settings::flush() {
    return Opened()->fold();
}

std::string Settings::path() {
    return Opened()->mainPath();
}

void Settings::reload() {
    // Opened is not used for this, since it would load the files before they are closed.
    const std::lock_guard guard(Opened::theStore().lock);
    Opened::theStore().close();
}

Settings::Counters Settings::counters() {
    return Opened()->counters;
}

} // namespace engine
