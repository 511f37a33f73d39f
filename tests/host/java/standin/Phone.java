package standin;

import com.qelmar.ovra.updateengine.UpdateEngineActivity;
import com.qelmar.ovra.vireon.GameApp;
import com.qelmar.ovra.vireon.JniProxy;
import com.qelmar.ovra.voice.IFlyTekManager;
import com.qelmar.ovra.voice.TalkRayManager;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;
import org.qerro2dx.lib.Qerro2dxRenderer;

/** What the test does to the application. Each step takes a text and answers one. */
public final class Phone {
    private static final ExecutorService glThread = Executors.newSingleThreadExecutor(work -> new Thread(work, "GLThread"));
    private static final Qerro2dxRenderer renderer = new Qerro2dxRenderer();

    /** The test's own: runs the native work that it has put aside. */
    private static native void runTestWork();

    private static String onGlThread(Runnable work) throws Exception {
        glThread.submit(work).get();
        return "";
    }

    public static String load(String library) {
        System.load(library);
        return "";
    }

    public static String useStorage(String folder) {
        UpdateEngineActivity.storage = folder;
        GameApp.setUpBreakpad(folder + "/new/dumps");
        return "";
    }

    public static String useServer(String address) {
        JniProxy.serverAddress = address;
        return "";
    }

    public static String workOnGlThread(String unused) throws Exception {
        return onGlThread(Phone::runTestWork);
    }

    public static String surfaceCreated(String unused) throws Exception {
        return onGlThread(() -> renderer.nativeInit(960, 640));
    }

    public static String frame(String unused) throws Exception {
        return glThread.submit(renderer::nativeRender).get() ? "running" : "stopped";
    }

    /** Without an end. */
    public static String drawOn(String unused) {
        glThread.execute(() -> {
            while (renderer.nativeRender()) {
            }
        });
        return "";
    }

    public static String pauseAndResume(String unused) throws Exception {
        return onGlThread(() -> {
            renderer.nativeOnPause();
            renderer.nativeRender();
            renderer.nativeOnResume();
        });
    }

    /** At "x, y". */
    public static String tap(String point) throws Exception {
        float x = Float.parseFloat(point.split(",")[0]), y = Float.parseFloat(point.split(",")[1]);
        return onGlThread(() -> {
            renderer.nativeTouchBegin(x, y);
            renderer.nativeTouchEnd(x, y);
        });
    }

    public static String touchAndType(String line) throws Exception {
        return onGlThread(() -> {
            renderer.nativeTouchBegin(1, 1);
            renderer.nativeTouchMove(2, 2);
            renderer.nativeTouchEnd(2, 2);
            renderer.nativeTouchBegin(1, 1);
            renderer.nativeTouchCancel(1, 1);
            renderer.nativeSetText(line);
            renderer.nativeEnter();
        });
    }

    // These come on the test's thread, as they would on the application's main thread.

    public static String logOut(String unused) {
        JniProxy.nativeOnLogout();
        return "";
    }

    public static String recognize(String speech) {
        IFlyTekManager.onRecognize("file", speech, 0);
        return "";
    }

    public static String reportVoice(String file) {
        TalkRayManager.onStartRecord(file, 1);
        TalkRayManager.onStopRecord(2);
        TalkRayManager.onDownloadAudio("address", file, 3);
        TalkRayManager.onUploadAudio(file, "address", 4);
        TalkRayManager.onConvertAudio(file, 5);
        TalkRayManager.onPlayAudioFinished(file, 6);
        JniProxy.nativeOnGuestRegistered(0);
        return "";
    }

    /** The virtual machine learns of a null by a fault, which a crash handler must leave to it. */
    public static String useNulls(String nothing) {
        int caught = 0;
        for (int i = 0; i < 100_000; ++i) {
            try {
                (i % 1000 == 999 ? null : nothing).length();
            } catch (NullPointerException expected) {
                ++caught;
            }
        }
        return String.valueOf(caught);
    }

    public static String calls(String unused) {
        return Calls.all();
    }

    public static String lastCallerState(String unused) {
        return Calls.lastCaller.getState().toString();
    }

    /** For the scripts. */
    public static void report(String text) {
        Calls.note("report", text);
    }
}
