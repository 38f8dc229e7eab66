/*
 * Checks the readers of property lists, JSON and numbers on good, odd and broken text. Good text
 * must give its exact values, odd values give the caller's default, and broken text gives null and
 * a log line with the name passed to the parser. The log is cleared before each broken text, so a
 * line found afterwards belongs to that text. Very deep nesting appears for both formats, because
 * a reader that calls itself for each level could run out of stack.
 */
#include <gtest/gtest.h>

#include "base/json.h"
#include "base/log.h"
#include "base/misfits.h"
#include "base/text_bytes.h"
#include "base/value.h"

using namespace engine;

namespace {

TEST(PropertyList, givesTheValuesOfEveryElement) {
    const Value root = parsePlist(R"(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0"><dict>
  <key>frames</key><dict>
    <key>a&amp;b#1.png</key><dict>
      <key>frame</key><string>{{2,4},{60,70}}</string>
      <key>rotated</key><true/>
      <key>width</key><integer>-12</integer>
    </dict>
  </dict>
  <key>speed</key><real>1.5</real>
  <key>count</key><string>7</string>
  <key>list</key><array><integer>1</integer><false/><dict/></array>
</dict></plist>)",
                                  "test");
    // The file writes the key with &amp;, and the lookup uses the decoded character.
    const Value& frame = root["frames"]["a&b#1.png"];
    EXPECT_EQ(frame["frame"].toText(), "{{2,4},{60,70}}");
    EXPECT_TRUE(frame["rotated"].toBool());
    EXPECT_EQ(frame["width"].toInt(), -12);
    EXPECT_EQ(root["speed"].toDouble(), 1.5);
    EXPECT_EQ(root["speed"].toText(), "1.5");
    EXPECT_EQ(root["count"].toInt(), 7);
    ASSERT_EQ(root["list"].list().size(), 3u);
    // The default is true, so only a value that was really read as false passes.
    EXPECT_FALSE(root["list"].list()[1].toBool(true));
    // A missing key gives a null value that can be asked again, so a chain of lookups needs no
    // checks in between.
    EXPECT_TRUE(root["missing"]["deeper"].isNull());
    // A list is no number, so the default comes back.
    EXPECT_EQ(root["list"].toInt(3), 3);
    EXPECT_TRUE(root["speed"].map().empty());
}

TEST(PropertyList, aBrokenFileGivesNullAndNamesItself) {
    std::string deep = "<plist>";
    for (int i = 0; i < 100000; ++i)
        deep += "<array>";
    // The fourth text is well formed but holds no value, and that counts as broken as well.
    const std::string texts[] = {"", "no xml", "<plist><dict><key>a</key>", "<plist></plist>", deep};
    for (const std::string& text : texts) {
        clearLog();
        EXPECT_TRUE(parsePlist(text, "sheet.plist").isNull()) << text.substr(0, 40);
        EXPECT_TRUE(logHas("sheet.plist")) << text.substr(0, 40);
    }
}

TEST(Json, writesWhatItReadAtAnyDepth) {
    // Reading and writing both have to cope with 300000 open lists, which one call per level might
    // not survive.
    constexpr size_t kDepth = 300'000;
    const std::string text =
        std::string(kDepth, '[') + R"({"a":[1,{},"b"],"c":null})" + std::string(kDepth, ']');
    json::Document document;
    ASSERT_TRUE(json::parse(text, document, "deep"));
    // Compared outside the macro's own equality check, so a failure does not print two texts of
    // 600000 characters.
    EXPECT_TRUE(json::write(document) == text);
}

TEST(Json, gettersAnswerTheDefaultForAllThatIsOdd) {
    json::Document document;
    ASSERT_TRUE(
        json::parse(R"({"int": 5, "big": 3000000000, "text": "12", "word": "x1", "real": 2.75, "yes": true,
                                "one": 1, "null": null, "list": [1, "2"], "empty": [], "object": {"a": 1}})",
                    document, "test"));
    EXPECT_EQ(json::getInt(document, "int"), 5);
    EXPECT_EQ(json::getInt(document, "text"), 12);
    // The fraction is cut off and not rounded: 2.75 gives 2.
    EXPECT_EQ(json::getInt(document, "real"), 2);
    EXPECT_EQ(json::getInt64(document, "big"), 3000000000);
    // 3000000000 is above 2147483647, the largest int, so it gives the default here although
    // getInt64() reads it. "x1" only ends in a number, which is not enough.
    for (const char* key : {"big", "word", "null", "list", "object", "missing"})
        EXPECT_EQ(json::getInt(document, key, -7), -7) << key;
    EXPECT_EQ(json::getText(document, "int"), "5");
    EXPECT_EQ(json::getText(document, "real"), "2.75");
    EXPECT_EQ(json::getText(document, "list", "none"), "none");
    EXPECT_TRUE(json::getBool(document, "yes"));
    EXPECT_TRUE(json::getBool(document, "one"));
    EXPECT_TRUE(json::getBool(document, "word", true));
    EXPECT_EQ(json::getDouble(document, "real"), 2.75);

    const json::Value& list = json::member(document, "list");
    EXPECT_EQ(json::size(list), 2u);
    // Text that holds a number counts as one inside a list too.
    EXPECT_EQ(json::toInt(json::element(list, 1)), 2);
    EXPECT_TRUE(json::element(list, 2).IsNull());
    EXPECT_TRUE(json::member(json::member(document, "empty"), "a").IsNull())
        << "an empty object often is a list";
    EXPECT_EQ(json::write(json::member(document, "object")), R"({"a":1})");
}

TEST(Json, misfitsAreToldToEveryReaderAroundThem) {
    json::Document document;
    ASSERT_TRUE(json::parse(R"({"word": "many", "null": null, "empty": "", "none": []})", document, "test"));
    // Notes misfits from here on, for as long as it lives. Missing, null and empty values, and a
    // member asked of an empty list, leave it untouched.
    const json::Misfits outer;
    for (const char* key : {"missing", "null", "empty"})
        json::getInt(document, key);
    json::getInt(json::member(document, "none"), "a");
    EXPECT_FALSE(outer.any()) << "nothing there is nothing garbled";
    {
        const json::Misfits inner;
        // "many" is there but is no number, so it is a misfit, and both living watchers must learn
        // of it.
        json::getInt(document, "word");
        EXPECT_TRUE(inner.any());
    }
    // A fresh watcher starts without the misfits from before, while the outer one keeps them after
    // the inner one is gone.
    EXPECT_FALSE(json::Misfits().any());
    EXPECT_TRUE(outer.any());
}

TEST(Json, brokenTextIsToldAndLeavesNothing) {
    json::Document document;
    const std::string deep(1000000, '[');
    // Nothing at all, an object left open, an object with something after it, and a million lists
    // that never close.
    for (const std::string& text : {std::string(), std::string("{\"a\": 1"), std::string("{} x"), deep}) {
        clearLog();
        EXPECT_FALSE(json::parse(text, document, "answer"));
        // Nothing of the half that could be read may remain, and the same document serves for the
        // next text.
        EXPECT_TRUE(document.IsNull());
        EXPECT_TRUE(logHas("answer"));
    }
    // These three bytes are the UTF-8 byte order mark, which some editors put in front of a text.
    EXPECT_TRUE(json::parse("\xEF\xBB\xBF{}", document, "with a mark in front"));
}

TEST(Texts, numbersReadWholeOrNotAtAll) {
    EXPECT_EQ(wholeNumber("-42"), -42);
    EXPECT_EQ(wholeNumber("+42"), 42);
    // A second sign, a space on either side, a fraction or a value beyond 64 bits spoils the whole
    // text; no leading part is taken.
    for (const char* text : {"", "+", "+-1", "1 ", " 1", "1.5", "99999999999999999999"})
        EXPECT_FALSE(wholeNumber(text)) << text;
    EXPECT_EQ(anyNumber("1.5e2"), 150);
    EXPECT_EQ(numberText(0.1), "0.1");
    EXPECT_EQ(numberText(-3), "-3");
    // é takes two bytes, so a limit of 2 would cut it and only the a remains, while 3 holds both
    // characters.
    EXPECT_EQ(wholeCharacters("aé", 2), 1u);
    EXPECT_EQ(wholeCharacters("aé", 3), 3u);
}

} // namespace
