import java.net.URL;
import java.net.URLClassLoader;
import java.nio.file.Path;
import java.util.Arrays;

/** Starts an app as a phone does: its classes have a loader of their own, of which the system's knows nothing. */
public class Phone {
    public static void main(String[] arguments) {
        try {
            URL[] classes = {Path.of(arguments[0]).toUri().toURL()};
            ClassLoader loader = new URLClassLoader(classes, ClassLoader.getPlatformClassLoader());
            String[] rest = Arrays.copyOfRange(arguments, 1, arguments.length);
            loader.loadClass("HostedGame").getMethod("main", String[].class).invoke(null, (Object) rest);
            System.exit(0);
        } catch (Throwable failure) {
            failure.printStackTrace();
            System.exit(1);
        }
    }
}
