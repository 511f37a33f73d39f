package com.qelmar.ovra.vireon.tarnel;

import standin.Calls;

public final class FennaDrovWapper {
    public static void roleLogin(String user, String server, String role, int level) {
        Calls.note("roleLogin", user, server, role, level);
    }

    public static void roleLogout(String user, String server, String role, int level, double seconds) {
        Calls.note("roleLogout", user, server, role, level, seconds);
    }
}
