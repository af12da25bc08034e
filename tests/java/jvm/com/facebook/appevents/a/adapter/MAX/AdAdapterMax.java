package com.facebook.appevents.a.adapter.MAX;

public class AdAdapterMax {
    public static native String getAppLovinPoolAdIds();
}
