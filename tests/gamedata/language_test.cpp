#include "base/java.h"
#include "platform/JavaSide.h"
#include "tests/storage/save_test.h"
#include "ui/UiUtils.h"

namespace {

TEST_F(SaveTest, choosesTheLanguage) {
    const struct {
        const char* device;
        int chosen, language;
    } cases[] = {{"DE", 0, UiUtils::DE}, {"ZH-HANS", 0, UiUtils::ZH_CN}, {"ZH", 0, UiUtils::TW},
                 {"JA", 0, UiUtils::JP}, {"de", 0, UiUtils::EN},         {"", 0, UiUtils::EN},
                 {"DE", 5, UiUtils::FR}, {"DE", 11, UiUtils::EN}};
    for (const auto& [device, chosen, language] : cases) {
        engine::JavaTable::set(AppActivity, "getLanguage", "()Ljava/lang/String;",
                               [device](const auto&) { return std::string(device); });
        engine::Settings::setInt("SelectLanguageKey", chosen);
        CDataGame::loadMultiLanguageConfig();
        EXPECT_EQ(UiUtils::CurLanguage, language) << device << chosen;
        EXPECT_FALSE(DataMultiLanguage["common.purchase.success"].text.empty());
    }
}

} // namespace
