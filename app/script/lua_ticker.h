#pragma once

#include "app/script/calls.h"

#include <utility>

/// The one script function that is called in every frame of play.
class CLuaTickerRegister {
public:
    /// Takes over the handler reference; 0 means none.
    void RegisterTickerHandler(int handler) { ReleaseScriptHandler(std::exchange(m_tickerHandler, handler)); }

    void LuaTick(int delta) const
    {
        if (m_tickerHandler != 0)
            CallScriptHandler(m_tickerHandler, delta);
    }

private:
    int m_tickerHandler = 0;
};
