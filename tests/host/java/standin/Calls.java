package standin;

import java.util.Arrays;
import java.util.stream.Collectors;

/** What the library has called, one line each. */
public final class Calls {
    private static final StringBuilder lines = new StringBuilder();
    static volatile Thread lastCaller;

    public static synchronized void note(String method, Object... arguments) {
        lastCaller = Thread.currentThread();
        lines.append(Arrays.stream(arguments).map(String::valueOf).collect(Collectors.joining(", ", method + "(", ")\n")));
    }

    static synchronized String all() {
        return lines.toString();
    }
}
