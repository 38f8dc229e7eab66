#include "base/java.h"
#include "core/JavaSide.h"
#include "gamedata/Texts.h"
#include "tests/storage/save_test.h"

namespace {

TEST_F(SaveTest, choosesTheLanguage) {
    const struct {
        const char* device;
        int chosen, language;
    } cases[] = {{"DE", 0, Texts::DE}, {"ZH-HANS", 0, Texts::ZH_CN}, {"ZH", 0, Texts::TW},
                 {"JA", 0, Texts::JP}, {"de", 0, Texts::EN},         {"", 0, Texts::EN},
                 {"DE", 5, Texts::FR}, {"DE", 11, Texts::EN}};
    for (const auto& [device, chosen, language] : cases) {
        engine::JavaTable::set(AppActivity, "getLanguage", "()Ljava/lang/String;",
                               [device](const auto&) { return std::string(device); });
        engine::Settings::setInt("SelectLanguageKey", chosen);
        CDataGame::loadMultiLanguageConfig();
        EXPECT_EQ(Texts::CurLanguage, language) << device << chosen;
        EXPECT_FALSE(DataMultiLanguage["common.purchase.success"].text.empty());
    }
}

} // namespace
