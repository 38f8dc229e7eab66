#include "app/PopupTable.h"

// A row names the function that POPUP_MAKER has defined beside the popup's class.
#define POPUP(Name)                                                                                          \
    extern PopupLayerBase* makePopupLayer##Name();                                                           \
    rows.push_back({PopupLayerEnum_##Name, makePopupLayer##Name, "PopupLayer" #Name})

static std::vector<PopupRow> allRows() {
    std::vector<PopupRow> rows;
    // clang-format off
    POPUP(DeleteAccountTip);
    POPUP(DeleteAccountConfirm);
    POPUP(ActivityCenter);
    POPUP(ExitGame);
    POPUP(Shop);
    POPUP(ShopMaterial);
    POPUP(ShopProps);
    POPUP(SelectContinue);
    POPUP(SelectContinueAd);
    POPUP(ItemShop);
    POPUP(Mission);
    POPUP(IapGetEnergy);
    POPUP(Share);
    POPUP(CheckIn);
    POPUP(EnergyPost);
    POPUP(EnergyShop);
    POPUP(LimitTimeIap);
    POPUP(AdsGift);
    POPUP(DescribeDailyStage);
    POPUP(License);
    POPUP(LicenseNew);
    POPUP(AppTrackingTransparency);
    POPUP(SocialLogin);
    POPUP(TurnTable);
    POPUP(TurnTableMoment);
    POPUP(SettingStage);
    POPUP(SettingPlayerInfo);
    POPUP(Language);
    POPUP(Feedback);
    POPUP(DeepLinkAward);
    POPUP(FanPagePost);
    POPUP(BlackFriday);
    POPUP(ActCLDescribe);
    POPUP(ActCLConfirmQuit);
    POPUP(ActCLAttendingAward);
    POPUP(ActCLRank);
    POPUP(ActCLRankAward);
    POPUP(ActRedeemWithCL);
    POPUP(ActFestivalDiscount);
    POPUP(ActEight);
    POPUP(ActEasterSale);
    POPUP(MapSelect);
    POPUP(Rate);
    POPUP(Exchange);
    POPUP(LogoutConfirm);
    POPUP(LoginPost);
    POPUP(IapRemoveAD);
    POPUP(CompleteLevelTips);
    POPUP(Vip);
    POPUP(VipAccountChange);
    POPUP(WorldRank);
    POPUP(Restore);
    POPUP(DiscountHallowen);
    POPUP(ActSorbelTreat);
    POPUP(ActSTConfirmQuit);
    POPUP(VersionUpdate);
    POPUP(ForceUpdate);
    POPUP(VideoGetAward);
    POPUP(NoobGift);
    POPUP(ActNinePost);
    POPUP(ActPiggyBank);
    POPUP(ActCollectPiece);
    POPUP(ActMomentAgreement);
    POPUP(ActMoment);
    POPUP(ActMomentSpecification);
    POPUP(ActMomentGoods);
    POPUP(ActMomentBuy);
    POPUP(ActMomentBuySuccess);
    POPUP(ActMomentBuyFail);
    POPUP(ActFlippedGifts);
    POPUP(ActLuckyBalloon);
    POPUP(ActOfflineStep);
    POPUP(ActPreventLoss);
    POPUP(ActUnlimiteGreet);
    POPUP(ActUnlimiteStar);
    POPUP(ActPromotion);
    POPUP(ActDailyTasks);
    POPUP(AntiAddictionRegist);
    POPUP(AntiAddictionAfterLogin);
    POPUP(AntiAddictionTimeOut);
    POPUP(AntiAddictionBeforePurchase);
    POPUP(ActRankGift);
    POPUP(ActCookingPost);
    POPUP(ActCookingMain);
    POPUP(ActCookingHelp);
    POPUP(ActJigsawPost);
    POPUP(ActJigsawMain);
    POPUP(ActJigsawHelp);
    POPUP(ActJigsawFail);
    POPUP(ActChaseMain);
    POPUP(ActChaseHelp);
    POPUP(ActEndlessTreasure);
    POPUP(ActSorbelPassMain);
    POPUP(ActSorbelPassPost);
    POPUP(ActSorbelPassHelp);
    POPUP(ActSorbelPassPurchase);
    POPUP(ActSorbelPassPurchaseSuccess);
    POPUP(ActSorbelPassPurchaseClaim);
    POPUP(ActSorbelPassAllItems);
    POPUP(ActSorbelPassFinishBox);
    POPUP(ActSorbelCupMain);
    POPUP(ActSorbelCupPost);

    // clang-format on
    return rows;
}

std::span<const PopupRow> popupTable() {
    static const std::vector<PopupRow> rows = allRows();
    return rows;
}
