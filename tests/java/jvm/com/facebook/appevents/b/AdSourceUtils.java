package com.facebook.appevents.b;

public class AdSourceUtils {
    public static native void receiveGoogleReferrerApi(String referrer);
    public static native void receiveGoogleReferrerBroadcast(String referrer);
    public static native void receiveFacebookApi(String deeplink);
    public static native void receiveFacebookContentProvider(String campaignId, String subChannel);
    public static native void receiveAdjustAdSource(String network, String campaign, String creative, double value);
    public static native void nativeCallS2S();
    public static native void nativeSendLog();
}
