package com.sorbelmatch.app;

public final class MyAdMediation {
    static native void RecordDemandPartnerData(String adUnit, String partnerData);
    static native void RecordAdIncomeInterstitial(double revenue);
    static native void RecordAdIncomeRewardVideo(double revenue);
    static native void RewardVideoonRewarded();
    static native void RewardVideoPlayStart();
    static native void RewardVideoClose();
    static native void InterstitialDidDismissScreen();
}
