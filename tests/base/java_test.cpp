/*
 * Checks the table that answers Java calls in tests, and the conversion between UTF-8 and UTF-16.
 * A call finds its answer by class, method and signature together, and yields nothing when one of
 * them differs or the answer has another type than the caller asked for.
 */
#include <gmock/gmock.h>

#include "base/java.h"
#include "base/utf.h"

using namespace engine;

namespace {

TEST(JavaStandIn, AnswersAndRecords) {
    JavaTable::clear();
    JavaTable::set("app/Facts", "count", "(Ljava/lang/String;I)I",
                   [](const auto& arguments) { return std::get<int>(arguments[1]) + 1; });
    EXPECT_EQ(callJava<int>("app/Facts", "count", "(Ljava/lang/String;I)I", {"text", 4}), 5);
    EXPECT_EQ(callJava<int>("app/Facts", "count", "()I"), std::nullopt); // another signature
    EXPECT_EQ(callJava<bool>("app/Facts", "count", "(Ljava/lang/String;I)I", {"text", 4}), std::nullopt);
    EXPECT_FALSE(callJavaVoid("app/Facts", "missing", "()V"));

    const auto calls = JavaTable::calls();
    // Calls without a usable answer are recorded as well, so one success and three failures make
    // four.
    ASSERT_EQ(calls.size(), 4u);
    EXPECT_EQ(std::get<std::string>(calls[0].arguments[0]), "text");
    EXPECT_EQ(calls[3].method, "missing");
}

TEST(Utf16, GoesThereAndBack) {
    const std::string text = "é 你好 😀 \n";
    EXPECT_EQ(toUtf16(text), u"é 你好 😀 \n");
    EXPECT_EQ(toUtf8(toUtf16(text)), text);
    // A lone half of a pair, a cut character, an overlong one, a surrogate in UTF-8.
    EXPECT_EQ(toUtf8(std::u16string{u'a', 0xd83d, u'b'}), "a\uFFFDb");
    // Broken input gives one U+FFFD for each byte, not for each sequence: two bytes here, three
    // for the surrogate.
    EXPECT_EQ(toUtf16("a\xf0\x9f"), u"a\uFFFD\uFFFD");
    EXPECT_EQ(toUtf16("\xc0\x80"), u"\uFFFD\uFFFD");
    EXPECT_EQ(toUtf16("\xed\xa0\x80"), u"\uFFFD\uFFFD\uFFFD");
}

} // namespace
