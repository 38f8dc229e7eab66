package com.sorbelmatch.app;

import java.io.PrintStream;
import java.nio.charset.StandardCharsets;
import org.IapAmazon;
import org.IapAries;
import org.IapGooglePlay;
import org.IapShareIt;
import org.MyFirebase;

/** Loads the game as the app does, calls each of its entries from a thread of its own, lets the game call
 * back, and prints what both sides saw. */
public final class Main {
    private static final String TEXT = "é你😀";
    private static final PrintStream out = new PrintStream(System.out, true, StandardCharsets.UTF_8);

    private static void enter(String name, Runnable entry) throws InterruptedException {
        out.println(name);
        Thread thread = new Thread(entry);
        thread.start();
        thread.join();
        for (int i = 0; i < 2; ++i) {
            Driver.frame();
            for (String line : Driver.told())
                out.println("    " + (i == 0 ? "" : "a frame later: ") + line);
        }
        Seen.take();
    }

    private static void enterAll() throws InterruptedException {
        enter("broadcastNotification", () -> AppActivity.broadcastNotification(TEXT));
        enter("GetOpenUUID", () -> {
            String identity = AppActivity.GetOpenUUID();
            out.println("    32 letters: " + identity.matches("[A-Z]{32}"));
            out.println("    the same again: " + identity.equals(AppActivity.GetOpenUUID()));
        });
        enter("OpenQuitButtonExitGame", AppActivity::OpenQuitButtonExitGame);
        enter("PurchaseSuccessTaVik", () -> AppActivity.PurchaseSuccessTaVik("order", "product" + TEXT));
        enter("PurchaseFailedTaVik", () -> AppActivity.PurchaseFailedTaVik("a", "b", "c"));
        enter("ExchangeSuccessTaVik", () -> AppActivity.ExchangeSuccessTaVik("code", "product"));
        enter("ExchangeFailedTaVik", () -> AppActivity.ExchangeFailedTaVik("code", "message"));
        enter("onPaySucess", AppActivity::onPaySucess);
        enter("onPayFailed", AppActivity::onPayFailed);
        enter("musicOn", AppActivity::musicOn);
        enter("musicOff", AppActivity::musicOff);
        enter("provideItem", () -> AppActivity.provideItem(null));

        enter("PurchaseSuccess", () -> IapGooglePlay.PurchaseSuccess("product", "order", "receipt"));
        enter("PurchaseFailed", () -> IapGooglePlay.PurchaseFailed("product", 1, "message"));
        enter("RestoreSuccess", () -> IapGooglePlay.RestoreSuccess("product", "order", "receipt"));
        enter("RestoreFaild", IapGooglePlay::RestoreFaild);
        enter("UpdateToken", () -> IapGooglePlay.UpdateToken("product", "token"));
        enter("HoldonRecover", IapGooglePlay::HoldonRecover);
        enter("RequestProductSuccess", IapGooglePlay::RequestProductSuccess);

        enter("PurchaseSuccessShareIt", () -> IapShareIt.PurchaseSuccessShareIt("order", "product"));
        enter("PurchaseFailedShareIt", () -> IapShareIt.PurchaseFailedShareIt("a", "b", "c"));

        enter("NativeReturnUserIdAmazon", () -> IapAmazon.NativeReturnUserIdAmazon("user", 3));
        enter("NativePurchaseSuccessAmazon",
              () -> IapAmazon.NativePurchaseSuccessAmazon("order", "product", "user", "receipt", 1));
        enter("NativePurchaseFailedAmazon", () -> IapAmazon.NativePurchaseFailedAmazon("a", "b"));
        enter("NativeRestoreSuccessAmazon",
              () -> IapAmazon.NativeRestoreSuccessAmazon("order", "product", "user", "receipt", 0));
        enter("NativeRestoreFaildAmazon", IapAmazon::NativeRestoreFaildAmazon);

        enter("CallbackCurrency", () -> IapAries.CallbackCurrency("aries", "EUR"));
        enter("PurchaseSuccessAries", () -> IapAries.PurchaseSuccessAries("order", "product"));
        enter("PurchaseFailedAries", () -> IapAries.PurchaseFailedAries("a", "b", "c"));

        enter("SetDeeplinkData", () -> MyDeepLink.SetDeeplinkData("code", "channel"));
        enter("FirebaseRemoteConfigCallback", () -> MyFirebase.FirebaseRemoteConfigCallback("spend", "true"));

        enter("LoginSuccess", () -> EasyPluginFacebook.LoginSuccess("user"));
        enter("LoginFailed", () -> EasyPluginFacebook.LoginFailed("message"));
        enter("LoginDidCancel", EasyPluginFacebook::LoginDidCancel);
        enter("GetSelfDetailInfo", () -> EasyPluginFacebook.GetSelfDetailInfo("{\"id\":\"1\",\"name\":\"" + TEXT + "\"}"));
        enter("GetFriendsList", () -> EasyPluginFacebook.GetFriendsList("{\"data\":[{\"id\":\"2\"}]}"));
        enter("ShareDidSuccess", EasyPluginFacebook::ShareDidSuccess);
        enter("ShareDidFailed", () -> EasyPluginFacebook.ShareDidFailed("message"));
        enter("ShareDidCancel", EasyPluginFacebook::ShareDidCancel);

        enter("RecordDemandPartnerData", () -> MyAdMediation.RecordDemandPartnerData("unit", "data"));
        enter("RecordAdIncomeInterstitial", () -> MyAdMediation.RecordAdIncomeInterstitial(0.5));
        enter("RecordAdIncomeRewardVideo", () -> MyAdMediation.RecordAdIncomeRewardVideo(0.25));
        enter("RewardVideoonRewarded", MyAdMediation::RewardVideoonRewarded);
        enter("RewardVideoPlayStart", MyAdMediation::RewardVideoPlayStart);
        enter("RewardVideoClose", MyAdMediation::RewardVideoClose);
        enter("InterstitialDidDismissScreen", MyAdMediation::InterstitialDidDismissScreen);
    }

    public static void main(String[] arguments) throws InterruptedException {
        System.load(arguments[0]);
        System.load(arguments[1]);
        Driver.start(arguments[2]);
        enterAll();
        out.println("Answers of the Java side");
        for (String line : Driver.callOut())
            out.println("    " + line);
        out.println("Calls to the Java side");
        for (String line : Seen.take())
            out.println("    " + line);
    }
}
