/*
 * Holds pieces of data by name, passes on their changes and saves or loads them in one walk. The
 * pool stores plain pointers and asks each piece on release whether to delete it.
 */
#include "storage/DataPool.h"

#include "core/Singleton.h"

namespace Common {

void S_DataHeader::Modify() {
    const auto subscribers = m_subscribers; // they may leave meanwhile
    // A subscriber that is removed during the round is still called in it; one that is added waits
    // for the next.
    for (const Subscriber subscriber : subscribers)
        subscriber(name, this);
}

S_DataHeader* CDataPoolBase::FindDataByName(const std::string& name) const {
    const auto data = m_data.find(name);
    return data == m_data.end() ? nullptr : data->second;
}

bool CDataPoolBase::SubscribeDataModify(S_DataHeader* data, Subscriber subscriber) {
    data->m_subscribers.push_back(subscriber);
    return true;
}

bool CDataPoolBase::DesubscribeDataModify(S_DataHeader* data, Subscriber subscriber) {
    // Removes every entry of this subscriber, even if it was added twice and so called twice.
    std::erase(data->m_subscribers, subscriber);
    return true;
}

bool CDataPoolBase::SubscribeDataModify(const std::string& name, Subscriber subscriber) {
    S_DataHeader* data = FindDataByName(name);
    return data && SubscribeDataModify(data, subscriber);
}

bool CDataPoolBase::DesubscribeDataModify(const std::string& name, Subscriber subscriber) {
    S_DataHeader* data = FindDataByName(name);
    return data && DesubscribeDataModify(data, subscriber);
}

bool CDataPoolBase::AddData(S_DataHeader* data, Subscriber subscriber) {
    // With a taken name the new piece is neither stored nor deleted, and its subscriber isn't
    // added: it stays with the caller.
    if (!m_data.emplace(data->GetName(), data).second) return false;
    if (subscriber) SubscribeDataModify(data, subscriber);
    return true;
}

void CDataPoolBase::ReleaseData() {
    for (const auto& [name, data] : m_data)
        if (data && data->IsOwnedByPool()) delete data;
    m_data.clear();
}

DataPool* DataPool::GetInstance() {
    return Singleton<DataPool>::getInstance();
}

bool DataPool::walk(bool (S_DataHeader::*step)()) {
    for (const auto& [name, data] : m_data) {
        if (!data) return false;
        // A failed piece is reset and the walk goes on, so true doesn't mean that all succeeded.
        if (!(data->*step)()) data->ResetToDefault();
    }
    return true;
}

} // namespace Common
