#include "core/text/Text.h"

#include <algorithm>

#include <gtest/gtest.h>

#include "base/clock.h"
#include "core/kit/RandomEngine.h"
#include "core/text/CommonHelper.h"
#include "core/time/Days.h"
#include "core/time/Time.h"
#include "gamedata/SorbelMatchCommon.h"

using Common::CommonHelper;
using Common::Time;

namespace {

using Texts = std::vector<std::string>;

TEST(TextTest, splitsIntoPieces) {
    const struct {
        const char *text, *sep;
        Texts pieces;
    } cases[] = {
        {"", "+", {}},
        {"a+b", "+", {"a", "b"}},
        {"a+b+", "+", {"a", "b"}},
        {"+a++b", "+", {"", "a", "", "b"}},
        {"a, b", ", ", {"a", "b"}},
        {"a, b, ", ", ", {"a", "b", ""}}, // a long separator never counts as the end already
    };
    for (const auto& [text, sep, pieces] : cases) {
        Texts out;
        dk::split(text, out, sep);
        EXPECT_EQ(out, pieces) << text;
    }
    std::vector<int> numbers{5};
    dk::split("1,,x,-2", numbers, ",");
    EXPECT_EQ(numbers, (std::vector{5, 1, 0, 0, -2}));

    std::string first = "f", rest = "r";
    dk::split("Gold", first, rest, "=");
    EXPECT_EQ(first + rest, "fr");
    dk::split("Gold=1=2", first, rest, "=");
    EXPECT_EQ(first + "|" + rest, "Gold|1=2");
    dk::split("Gold=", first, rest, "=");
    EXPECT_EQ(rest, "");
}

TEST(TextTest, readsAndWritesAwards) {
    dk::AwardList pairs{{"Gold", 10}};
    dk::splitAward("Gold=100+Goods_1=2+Gold=50+odd", pairs, true);
    EXPECT_EQ(pairs, (dk::AwardList{{"Gold", 160}, {"Goods_1", 2}, {"", 0}}));
    dk::splitAward("Gold=1", pairs, false);
    EXPECT_EQ(pairs.size(), 4u);
    EXPECT_EQ(
        dk::mergeAward({{"Gold", 99.9f}, {"Unlimit_Goods_3", 1.5f}, {"EnergyTime", 2}, {"Energy", -1.5f}}),
        "Gold=99+Unlimit_Goods_3=1.500000+EnergyTime=2.000000+Energy=-1");
    EXPECT_EQ(dk::mergeAward({}), "");
}

TEST(TextTest, encodesForAddresses) {
    EXPECT_EQ(dk::url_encode("a b#c%d&e+f/g=h?i:ü"), "a%20b%23c%25d%26e%2Bf%2Fg%3Dh%3Fi:ü");
    EXPECT_EQ(dk::url_custom_encode("ab/c+d=="), "ab(c.d))");
    EXPECT_EQ(dk::url_custom_decode("ab(c.d))"), "ab/c+d==");
    EXPECT_EQ(dk::replace_all_distinct("aaa {0}", "a", "aa"), "aaaaaa {0}");
    EXPECT_EQ(dk::String2Upper("ab1z"), "AB1Z");
    EXPECT_EQ(dk::randStr(-1), "");
    EXPECT_TRUE(CommonHelper::match(dk::randStr(40).c_str(), "^[A-Z]{40}$"));
}

TEST(TextTest, packsAndUnpacks) {
    // As the server's zlib writes it.
    EXPECT_EQ(dk::strZipUnCompressBase64("eJzLSM3JyVcoSy0qzszPAwAj+QU7"), "hello version");
    std::string noise;
    for (int i = 0; i < 300'000; ++i)
        noise += static_cast<char>(1 + i * 7919ll * i / 31 % 255);
    for (const std::string& text : {std::string("x"), std::string(2'000'000, 'a'), noise}) {
        const std::string packed = dk::strZipCompressBase64(text);
        EXPECT_FALSE(packed.empty());
        EXPECT_EQ(dk::strZipUnCompressBase64(packed), text);
        EXPECT_EQ(dk::strZipUnCompressBase64(packed.substr(0, packed.size() / 2)), "");
    }
    EXPECT_EQ(dk::strZipUnCompressBase64("!"), "");
    EXPECT_EQ(dk::strZipUnCompressBase64("bm8gemxpYiBoZXJl"), "");
}

TEST(TextTest, readsAndWritesLists) {
    std::vector<std::pair<int, int>> numbers;
    SorbelMatchCommon::parseConfigData("5=2++7", numbers, "+", "=");
    EXPECT_EQ(numbers, (std::vector<std::pair<int, int>>{{5, 2}, {0, 0}, {0, 0}}));
    std::vector<std::pair<std::string, int>> goods;
    SorbelMatchCommon::parseConfigData("a:1;b:x", goods, ";", ":");
    EXPECT_EQ(goods, (std::vector<std::pair<std::string, int>>{{"a", 1}, {"b", 0}}));
    std::vector<std::pair<std::string, std::string>> texts;
    SorbelMatchCommon::parseConfigData("", texts, "+", "=");
    EXPECT_TRUE(texts.empty());

    numbers = {{1, 3}, {2, 0}};
    EXPECT_EQ(SorbelMatchCommon::wrapConfigData(numbers, "+", "="), "1=3+2=0");
    EXPECT_EQ(SorbelMatchCommon::wrapConfigData(goods, ";", ":"), "a:1;b:0");
}

TEST(TextTest, convertsNumbers) {
    const struct {
        std::string result, expected;
    } cases[] = {
        {CommonHelper::ClipFloatString("3.14159", 2), "3.14"},
        {CommonHelper::ClipFloatString("3", 2), "3.00"},
        {CommonHelper::ClipFloatString("3.7", 0), "3"},
        {CommonHelper::ClipFloatString("abc", 2), ""},
        {CommonHelper::ClipFloatString("1.2.5", 1), "1.2.5"},
        {CommonHelper::ClipIntString("123", 10), "123.000000"},
        {CommonHelper::ClipIntString("123456789", 10), "123456789."},
        {CommonHelper::ClipIntString("12345678901", 10), "12345678901"},
        {CommonHelper::ClipIntString("", 3), ".00"},
        {CommonHelper::Float2String(1.5f), "1.500000"},
        {CommonHelper::String2Hex(std::string("\0\xaf", 2)), "00AF"},
        {CommonHelper::StringReplace("aaa", "aa", "b"), "ba"},
    };
    for (const auto& [result, expected] : cases)
        EXPECT_EQ(result, expected);
    for (const char* text : {"12", "007"})
        EXPECT_TRUE(CommonHelper::String2Bool(text)) << text;
    for (const char* text : {"0", "00", "7-", "-5", "1.5", ""})
        EXPECT_FALSE(CommonHelper::String2Bool(text)) << text;
    EXPECT_EQ(CommonHelper::GenBufferSize(0, 16), 16u);
    EXPECT_EQ(CommonHelper::GenBufferSize(17, 16), 32u);
    EXPECT_TRUE(CommonHelper::MD5StringVerify("ab0F", "AB0f"));
    EXPECT_EQ(CommonHelper::String2WString("abc"), L"abc");
    EXPECT_FALSE(CommonHelper::match("abc", "("));
}

TEST(TimeTest, knowsTheDays) {
    setenv("TZ", "UTC-3", 1);
    engine::Clock::freeze(1'709'856'000'000); // 8 March 2024, 0:00 UTC
    EXPECT_EQ(dk::getDayNowIndex(), 19790);
    EXPECT_EQ(dk::getCurDayLeftSecond(), 86400);
    engine::Clock::shiftWall(-14'400'001); // the evening before, still the 7th in local time
    EXPECT_EQ(dk::getDayNowIndex(), 19789);
    EXPECT_EQ(dk::getCurDayLeftSecond(), 14401);
    EXPECT_EQ(dk::getDateNow(), "2024-3-7");
    EXPECT_EQ(Time::GetCurrentHour(), 22);
    engine::Clock::reset();

    const auto days = [](int year1, int month1, int day1, int year2, int month2, int day2) {
        tm from{}, to{};
        from.tm_year = year1 - 1900, from.tm_mon = month1 - 1, from.tm_mday = day1;
        to.tm_year = year2 - 1900, to.tm_mon = month2 - 1, to.tm_mday = day2;
        Time::GetMsByTime(&from);
        Time::GetMsByTime(&to);
        return dk::daysBetweenTwoDate(&from, &to);
    };
    EXPECT_EQ(days(2023, 12, 31, 2024, 1, 1), 1);
    EXPECT_EQ(days(2024, 3, 1, 2024, 2, 28), -2);
    EXPECT_EQ(days(2000, 1, 1, 2001, 1, 1), 366);
}

TEST(TimeTest, writesCountdowns) {
    const struct {
        int seconds;
        const char *mode, *text;
    } cases[] = {
        {59, "", "00:59"},       {3599, "", "59:59"},   {3600, "", "01:00:00"}, {3601, "", "01:00:01"},
        {90060, "D", "01D:01H"}, {7200, "M", "120:00"}, {59, "H", "00:00:59"},  {360000, "x", "100:00:00"},
    };
    for (const auto& [seconds, mode, text] : cases)
        EXPECT_EQ(Time::NormalizeTimeString(seconds, mode), text);
}

TEST(RandomTest, staysInRange) {
    using Common::RandomEngine;
    EXPECT_EQ(RandomEngine::RandSmallInt(5, 5), 5);
    EXPECT_EQ(RandomEngine::RandSmallFloat(1, 1.00005f), 1);
    for (int i = 0; i < 1000; ++i) {
        const int small = RandomEngine::RandSmallInt(99, 102);
        EXPECT_TRUE(small >= 99 && small < 102);
        EXPECT_LT(RandomEngine::Rand01(), 1);
    }
    RandomEngine random;
    const auto numbers = random.GetRandIntList(1, 3, 200);
    EXPECT_EQ(numbers, random.GetRandIntList(1, 3, 200));
    for (int number : {1, 2, 3})
        EXPECT_NE(std::find(numbers.begin(), numbers.end(), number), numbers.end());
    EXPECT_TRUE(random.GetRandFloatList(3, 3, 9).empty());
    random.SetDistributionType(RandomEngine::Normal);
    double sum = 0;
    for (const double number : random.GetRandFloatList(100, 101, 10000))
        sum += number;
    EXPECT_NEAR(sum / 10000, 100, 10);
}

} // namespace
