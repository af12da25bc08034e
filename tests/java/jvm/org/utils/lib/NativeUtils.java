package org.utils.lib;

public class NativeUtils {
    public static native void onBackKeyPressed();
    public static native void downloadFinished();
    public static native void nativeShowAdPrompt();
    public static native void nativeAdPromptCount(int value);
    public static native void nativeMaxAdPromptNum(int value);
    public static native void nativeSetBtnCloseOffset(int value);
    public static native void nativeSetGameLevelType(int value);
    public static native void nativeSetAdPosGameLaunchFinished(String text);
    public static native void nativeSetHertPowerType(int value);
    public static native void nativeSetUnLockMapAnimType(int value);
    public static native void nativeOnShareSuccess();
    public static native void nativeOnLoginSuccess();
    public static native void nativeOnUserFriendNumCallback();
    public static native void nativeOnUserIconChange();
    public static native void nativeSetAdMobGameLaunchFinished(String text);
    public static native void nativeSetFbGameOverCount(int value);
    public static native void nativeOnLoadingBackAds();
    public static native void nativeSetShootFeedBack(int value);
    public static native void nativeOnVideoFinishCallBack(String text);
}
