#pragma once

#include <map>
#include <string>
#include <vector>

namespace Common {

// A named piece of data that tells its subscribers when it has changed.
class S_DataHeader {
public:
    using Subscriber = void (*)(const std::string& name, S_DataHeader* data);

    virtual ~S_DataHeader() = default;
    virtual std::string GetName() { return name; }
    virtual bool Save() = 0;
    virtual bool Load() = 0;
    virtual void Modify(); // calls the subscribers, in their order
    virtual bool IsOwnedByPool() = 0;
    virtual void ResetToDefault() = 0; // after saving or loading has failed

protected:
    std::string name = "S_DataHeader";

private:
    friend class CDataPoolBase;
    std::vector<Subscriber> m_subscribers;
};

// The pieces of data by name. What returns a bool answers false for an unknown name.
class CDataPoolBase {
public:
    using Subscriber = S_DataHeader::Subscriber;

    virtual ~CDataPoolBase() { ReleaseData(); }
    virtual bool Save() { return true; }
    virtual bool Load() { return true; }
    virtual bool SubscribeDataModify(const std::string& name, Subscriber subscriber);
    virtual bool DesubscribeDataModify(const std::string& name, Subscriber subscriber);
    virtual bool AddData(S_DataHeader* data, Subscriber subscriber = nullptr); // false when the name is taken
    virtual void ReleaseData(); // deletes those that the pool owns and forgets all
    virtual S_DataHeader* GetData(const std::string& name) { return FindDataByName(name); }

    bool SubscribeDataModify(S_DataHeader* data, Subscriber subscriber);
    bool DesubscribeDataModify(S_DataHeader* data, Subscriber subscriber);
    S_DataHeader* FindDataByName(const std::string& name) const;

protected:
    std::map<std::string, S_DataHeader*> m_data;
};

// The pool of the process.
class DataPool : public CDataPoolBase {
public:
    static DataPool* GetInstance();

    // All pieces in the order of their names; one that fails goes back to its default.
    bool Save() override { return walk(&S_DataHeader::Save); }
    bool Load() override { return walk(&S_DataHeader::Load); }

private:
    bool walk(bool (S_DataHeader::*step)());
};

} // namespace Common
