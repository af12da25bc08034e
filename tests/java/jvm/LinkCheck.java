import java.io.IOException;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.util.Arrays;
import java.util.Map;
import java.util.Set;
import java.util.TreeSet;

/** Loads the library and calls every exported native once: a virtual machine links a native at its first call. */
public class LinkCheck {
    private static final Map<Class<?>, Object> SAMPLES =
            Map.of(boolean.class, false, int.class, 0, long.class, 0L, float.class, 0f, double.class, 0.0,
                    String.class, "text", byte[].class, new byte[1]);
    private static final Class<?>[] DECLARING = {
        org.utils.lib.NativeUtils.class,
        common.CallNative.class,
        com.facebook.appevents.a.AdJniHelper.class,
        com.facebook.appevents.a.adapter.MAX.AdAdapterMax.class,
        com.facebook.appevents.b.AdSourceUtils.class,
    };

    private static Set<String> exportedNatives(String library) throws IOException {
        Process names = new ProcessBuilder("nm", "--dynamic", "--defined-only", "--just-symbols", library).start();
        return new TreeSet<>(names.inputReader().lines().filter(name -> name.startsWith("Java_")).toList());
    }

    private static String symbolOf(Method method) {
        String name = method.getDeclaringClass().getName() + "." + method.getName();
        return "Java_" + name.replace("_", "_1").replace('.', '_');
    }

    public static void main(String[] arguments) throws IllegalAccessException, IOException {
        Set<String> uncalled = exportedNatives(arguments[0]);
        System.load(arguments[0]);
        int failures = 0;
        for (Class<?> declaring : DECLARING) {
            for (Method method : declaring.getDeclaredMethods()) {
                if (!uncalled.remove(symbolOf(method))) {
                    System.err.println("Not exported: " + symbolOf(method));
                    failures++;
                }
                try {
                    method.invoke(null, Arrays.stream(method.getParameterTypes()).map(SAMPLES::get).toArray());
                } catch (InvocationTargetException failure) {
                    System.err.println(failure.getCause());
                    failures++;
                }
            }
        }
        uncalled.forEach(name -> System.err.println("No class declares " + name));
        System.exit(failures == 0 && uncalled.isEmpty() ? 0 : 1);
    }
}
