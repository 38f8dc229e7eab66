/*
 * Turns the XML of a property list into a tree of Values and reads those back with conversions.
 * readPlist fetches the bytes and passes them to parsePlist, which drives expat with a fresh
 * PlistReader. Its handlers gather text, stack up the open containers and put each finished value
 * into the one around it. A reader that meets the wrong type answers with the caller's default or
 * a shared empty object, so lookups can be chained without checks.
 */
#include "base/value.h"

#include <cmath>
#include <limits>
#include <memory>

#include <expat.h>

#include "base/files.h"
#include "base/log.h"
#include "base/text_bytes.h"

namespace engine {

bool Value::toBool(bool otherwise) const {
    if (const bool* flag = std::get_if<bool>(&m_value)) return *flag;
    if (const auto* text = std::get_if<std::string>(&m_value)) {
        if (*text == "true" || *text == "YES") return true;
        if (*text == "false" || *text == "NO") return false;
    }
    return toDouble(otherwise) != 0;
}

int Value::toInt(int otherwise) const {
    const double number = toDouble(otherwise);
    // The cast cuts off the fraction, so anything less than 1 beyond the limits still fits:
    // 2147483647.5 becomes 2147483647. Outside them the cast would be undefined. NaN fails both
    // comparisons and gives `otherwise`.
    const bool fits =
        number > std::numeric_limits<int>::min() - 1.0 && number < std::numeric_limits<int>::max() + 1.0;
    return fits ? static_cast<int>(number) : otherwise;
}

double Value::toDouble(double otherwise) const {
    if (const double* number = std::get_if<double>(&m_value)) return *number;
    if (const bool* flag = std::get_if<bool>(&m_value)) return *flag;
    if (const auto* text = std::get_if<std::string>(&m_value)) return anyNumber(*text).value_or(otherwise);
    return otherwise;
}

std::string Value::toText(std::string_view otherwise) const {
    if (const auto* text = std::get_if<std::string>(&m_value)) return *text;
    if (const double* number = std::get_if<double>(&m_value)) return numberText(*number);
    if (const bool* flag = std::get_if<bool>(&m_value)) return *flag ? "true" : "false";
    return std::string(otherwise);
}

// The empty list is static, so the reference stays valid when this value holds something else.
const Value::List& Value::list() const {
    static const List none;
    const List* entries = std::get_if<List>(&m_value);
    return entries ? *entries : none;
}

const Value::Map& Value::map() const {
    static const Map none;
    const Map* entries = std::get_if<Map>(&m_value);
    return entries ? *entries : none;
}

// On a value that is no dictionary the search runs in the empty map, so value["a"]["b"] is null
// when "a" is missing or a number.
const Value& Value::operator[](std::string_view key) const {
    static const Value nothing;
    const auto found = map().find(key);
    return found == map().end() ? nothing : found->second;
}

namespace {

// Builds the value while expat walks through the text: one level for each open list or dictionary.
class PlistReader {
public:
    // For one text per reader: levels and result are not reset here. After an error the part
    // already built is dropped and the caller gets null.
    Value read(std::string_view text, std::string_view what) {
        const std::unique_ptr<XML_ParserStruct, void (*)(XML_Parser)> parser(XML_ParserCreate("UTF-8"),
                                                                             XML_ParserFree);
        m_parser = parser.get();
        XML_SetUserData(m_parser, this);
        XML_SetElementHandler(m_parser, &opened, &closed);
        XML_SetCharacterDataHandler(m_parser, &characters);
        const bool whole =
            XML_Parse(m_parser, text.data(), static_cast<int>(text.size()), 1) == XML_STATUS_OK;
        // Well-formed XML can still leave the result null, as an empty plist element does; expat
        // then reports no error, hence the wording of its own below.
        if (whole && !m_result.isNull()) return std::move(m_result);
        const XML_Error error = XML_GetErrorCode(m_parser);
        logLine("Property list \"%.*s\": %s", static_cast<int>(what.size()), what.data(),
                error == XML_ERROR_NONE ? "holds no value" : XML_ErrorString(error));
        return {};
    }

private:
    static constexpr size_t kDeepest = 200; // a file that nests deeper is broken

    struct Level {
        bool isMap = false;
        std::string key;
        Value::List list;
        Value::Map map;
    };

    static PlistReader& self(void* data) { return *static_cast<PlistReader*>(data); }

    static void opened(void* data, const XML_Char* name, const XML_Char**) {
        PlistReader& reader = self(data);
        const std::string_view element = name;
        // Drops the white space between elements, and leaves the text of this element alone to be
        // gathered.
        reader.m_text.clear();
        if (element != "dict" && element != "array") return;
        // Makes XML_Parse fail. The level is pushed all the same, because expat may still report
        // the end of an empty element after the stop, and closed() then needs a level to take off.
        if (reader.m_levels.size() == kDeepest) XML_StopParser(reader.m_parser, XML_FALSE);
        reader.m_levels.push_back({.isMap = element == "dict"});
    }

    static void characters(void* data, const XML_Char* text, int length) {
        // Expat may deliver the text of one element in several pieces, for instance around an
        // entity.
        self(data).m_text.append(text, static_cast<size_t>(length));
    }

    static void closed(void* data, const XML_Char* name) {
        PlistReader& reader = self(data);
        const std::string_view element = name;
        if (element == "dict" || element == "array") {
            // Taken off the stack before put(), which then finds the surrounding container on top,
            // or no level at all for the outermost one.
            Level level = std::move(reader.m_levels.back());
            reader.m_levels.pop_back();
            reader.put(level.isMap ? Value(std::move(level.map)) : Value(std::move(level.list)));
        } else if (element == "key") {
            if (!reader.m_levels.empty()) reader.m_levels.back().key = reader.m_text;
        } else if (element == "true" || element == "false") {
            reader.put(element == "true");
        } else if (element == "integer" || element == "real") {
            reader.put(anyNumber(reader.m_text).value_or(0));
        } else if (element != "plist") {
            // Every other element, such as string or date, is kept as its text. The plist element
            // adds nothing, as its content has already been put.
            reader.put(reader.m_text);
        }
    }

    // With no level open the value becomes the result, and a later one there replaces it. In a
    // dictionary it goes under the latest key, so a repeated key keeps its last value.
    void put(Value value) {
        if (m_levels.empty())
            m_result = std::move(value);
        else if (m_levels.back().isMap)
            m_levels.back().map[m_levels.back().key] = std::move(value);
        else
            m_levels.back().list.push_back(std::move(value));
    }

    XML_Parser m_parser = nullptr;
    std::vector<Level> m_levels;
    std::string m_text;
    Value m_result;
};

} // namespace

Value parsePlist(std::string_view text, std::string_view what) {
    return PlistReader().read(text, what);
}

Value readPlist(std::string_view fileName) {
    const auto bytes = Files::readBytes(fileName);
    if (bytes) return parsePlist({reinterpret_cast<const char*>(bytes->data()), bytes->size()}, fileName);
    // The view need not end in a zero byte, so its length goes along with it.
    logOnce(fileName, "Property list \"%.*s\" is missing", static_cast<int>(fileName.size()),
            fileName.data());
    return {};
}

} // namespace engine
