#pragma once

#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace Common {

// Texts by key, in a SQLite file of the writable directory or, without a name, in memory.
class SQLiteLocalData {
public:
    explicit SQLiteLocalData(std::string name)
        : fileName(std::move(name)) {}
    ~SQLiteLocalData() { free(); }
    SQLiteLocalData(const SQLiteLocalData&) = delete;
    SQLiteLocalData& operator=(const SQLiteLocalData&) = delete;

    void init(); // once, until it is freed
    void free();

    void setItem(const std::string& key, const std::string& value);
    std::string getItem(const std::string& key); // "" when there is none
    void removeItem(const std::string& key);
    void createTable(const std::string& sql);

    const std::string fileName;

private:
    bool prepare(const char* sql, sqlite3_stmt*& statement);

    bool m_initialized = false;
    sqlite3* m_database = nullptr;
    sqlite3_stmt *m_select = nullptr, *m_delete = nullptr, *m_replace = nullptr;
};

// Typed values by key.
class StorageInterface {
public:
    virtual int getIntData(std::string key, int defaultValue) = 0;
    virtual void setIntData(std::string key, int value) = 0;
    virtual float getFloatData(std::string key, float defaultValue) = 0;
    virtual void setFloatData(std::string key, float value) = 0;
    virtual std::string getStrData(std::string key) = 0;
    virtual void setStrData(std::string key, std::string value) = 0;
    virtual std::string getData(std::string key) = 0;

protected:
    ~StorageInterface() = default;
};

// The same in a database file. A text that is no number reads as the default.
class DBStorage final : public StorageInterface {
public:
    explicit DBStorage(std::string fileName);

    int getIntData(std::string key, int defaultValue) override;
    void setIntData(std::string key, int value) override;
    float getFloatData(std::string key, float defaultValue) override;
    void setFloatData(std::string key, float value) override;
    std::string getStrData(std::string key) override;
    void setStrData(std::string key, std::string value) override; // an empty key is ignored
    std::string getData(std::string key) override;

private:
    SQLiteLocalData m_data;
};

} // namespace Common
