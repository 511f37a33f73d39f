package com.qelmar.ovra.vireon;

import standin.Calls;

public final class StatisticUtil {
    public static void flurryEvent(String name, boolean timed) { Calls.note("flurryEvent", name, timed); }

    public static void flurryEvent(String name, String key, String value, boolean timed) {
        Calls.note("flurryEvent", name, key, value, timed);
    }
}
