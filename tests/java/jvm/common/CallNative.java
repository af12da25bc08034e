package common;

public class CallNative {
    public static native boolean nativeIsGorvanHasDeviceId();
    public static native void nativeGorvanRequestInterstitialAdMapCallback(String text);
    public static native void nativeGorvanInterstitialAdCallback(String text);
    public static native boolean nativeIsHasGorvanInterstitialAd(String text);
    public static native void nativeSendMessage2Cpp(String name, String payload);
    public static native void nativeRemoteConfigFetchComplete();
    public static native void nativeDialogCallBack(int value);
    public static native void nativeSaveSnapshotResult(boolean success, String message, long savedTime, boolean onConflict,
            byte[] data, String description, long progress, long lastModified, long playedTime);
    public static native void nativeLoadSnapshotResult(boolean success, String message, String name, String detail,
            long progress, long savedTime, byte[] data);
    public static native void nativeGameServiceLoginStatus(boolean success, String message);
}
