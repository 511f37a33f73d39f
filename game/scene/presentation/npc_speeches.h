#pragma once

#include <optional>
#include <string>
#include <vector>

namespace game {

/// What NPCs say by the clock, looked at on every full minute. A part of `CGameScene`.
class NpcSpeeches {
public:
    /// Times are the server's, in seconds.
    struct NpcAutoPopoInf {
        int npcBaseId = 0;
        int64_t begin = 0;
        int64_t end = 0;
        int64_t lastShown = 0;
        std::wstring text;
        int intervalMinutes = 0;
    };

    void InitNpcAutoPopo();
    void LoadNpcAutoPopInf();
    void StartNpcAutoPopoTimer();
    void CheckNpcAutoPopo();
    /// "2014-3-7 9-05-00" in local time; 0 for anything else.
    static int64_t GetTimeByString(std::wstring_view text);

protected:
    void runSpeeches(int delta);

private:
    std::vector<NpcAutoPopoInf> m_speeches;
    std::optional<int> m_untilCheck;
};

} // namespace game
