import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.util.Arrays;
import java.util.Map;

/** Loads the library and calls every declared native once: a virtual machine links a native at its first call. */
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

    public static void main(String[] arguments) throws IllegalAccessException {
        System.load(arguments[0]);
        int failures = 0;
        for (Class<?> declaring : DECLARING) {
            for (Method method : declaring.getDeclaredMethods()) {
                try {
                    method.invoke(null, Arrays.stream(method.getParameterTypes()).map(SAMPLES::get).toArray());
                } catch (InvocationTargetException failure) {
                    System.err.println(failure.getCause());
                    failures++;
                }
            }
        }
        System.exit(failures == 0 ? 0 : 1);
    }
}
