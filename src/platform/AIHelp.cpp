#include "platform/AIHelp.h"

#include <algorithm>
#include <iterator>

#include "core/JavaSide.h"
#include "events/coins/UserDataActivityMoment.h"
#include "gamedata/EventRecords.h"
#include "gamedata/Texts.h"
#include "net/RequestFacts.h"
#include "storage/DataSave.h"

namespace {

void show(const char* screen) {
    const CDataSave& save = *CDataSave::getInstance();
    const std::string missing = std::string(screen) + " error";
    JavaMethod{MyAiHelper, screen,
               "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;"
               "Ljava/lang/String;Ljava/lang/String;)V",
               missing.c_str()}
        .call({save.getPlayerID(), "", AIHelp::getLanguage(), G_AppVersion,
               Texts::int2String(save.getPlayerSorbelCoin()),
               AIHelp::checkExchageGoods() ? "exchange true" : "",
               save.getPurchaseCount() >= 1 ? "payer" : ""});
}

} // namespace

std::string AIHelp::getLanguage() {
    static constexpr const char* kCodes[] = {"en", "en", "zh_CN", "zh_TW", "es", "fr",
                                             "pt", "it", "de",    "jp",    "th"};
    const int language = Texts::CurLanguage;
    return kCodes[language >= 0 && language < static_cast<int>(std::size(kCodes)) ? language : 0];
}

void AIHelp::updateLanguage() {
    JavaMethod{MyAiHelper, "updateLanguage", "(Ljava/lang/String;)V", "updateLanguage error"}.call(
        {getLanguage()});
}

void AIHelp::showHelp() {
    show("showHelp");
}

void AIHelp::showFeedback() {
    show("showFeedback");
}

void AIHelp::showMoment() {
    show("showMoment");
}

bool AIHelp::checkExchageGoods() {
    const int coins = CDataSave::getInstance()->getPlayerSorbelCoin();
    return std::ranges::any_of(DataActivityMoment.goodsList, [&](const MomentGoodsInfo& good) {
        return good.exchangeNum < good.totalNum && coins >= good.price;
    });
}
