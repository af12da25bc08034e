import java.util.concurrent.CompletableFuture;

/** One thread loads the library, another plays, and a third goes on when the player comes back. */
public class HostedGame {
    /** Answers with the folder of the settings. */
    static native String launch(String assets);
    static native void signInToCloudSave();
    static native void leave();
    static native void comeBack();
    static native boolean winsLevel(int number);

    private static void onNewThread(Runnable task) {
        CompletableFuture.runAsync(task, work -> new Thread(work).start()).join();
    }

    private static void require(boolean condition, String complaint) {
        if (!condition)
            throw new IllegalStateException(complaint);
    }

    public static void main(String[] arguments) {
        System.load(arguments[0]);
        onNewThread(() -> {
            common.platform.preferences = launch(arguments[1]);
            require(winsLevel(1), "The first level is lost");
            signInToCloudSave();
            require(common.platform.snapshot != null, "The cloud gets no snapshot");
            leave();
        });
        onNewThread(() -> {
            comeBack();
            require(winsLevel(2), "The second level is lost");
        });
    }
}
