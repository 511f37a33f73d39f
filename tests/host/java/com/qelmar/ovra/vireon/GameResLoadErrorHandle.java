package com.qelmar.ovra.vireon;

import standin.Calls;

public final class GameResLoadErrorHandle {
    public static void showMessageBox() { Calls.note("showMessageBox"); }
}
