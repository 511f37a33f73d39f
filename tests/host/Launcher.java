import java.io.File;
import java.net.URL;
import java.net.URLClassLoader;

/** Loads the application as Android does: by a loader of its own, so that native threads do not see its classes. */
public final class Launcher {
    public static Class<?> loadPhone(String folder) throws Exception {
        return new URLClassLoader(new URL[] {new File(folder).toURI().toURL()}).loadClass("standin.Phone");
    }
}
