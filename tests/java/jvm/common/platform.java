package common;

/** As much of the app's own class as the cloud save asks. */
public class platform {
    public static volatile String preferences;
    public static volatile byte[] snapshot;

    public static String getUserDefaultFilePath() {
        return preferences;
    }

    public static void tryGameServiceLogin() {
        CallNative.nativeGameServiceLoginStatus(true, "");
    }

    public static void saveSnapshot(String name, String description, long progress, long lastSync, long played, byte[] data) {
        snapshot = data;
    }
}
