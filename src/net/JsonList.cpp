#include "net/JsonList.h"

#include "base/json.h"

std::string jsonList(const std::vector<std::string>& texts) {
    engine::json::Document list(rapidjson::kArrayType);
    for (const std::string& text : texts)
        list.PushBack(rapidjson::StringRef(text.data(), text.size()), list.GetAllocator());
    return engine::json::write(list);
}
