#pragma once

enum eBattelStartAniType : int {
    eBattleStartAniType_FourConer,
    eBattelStartAniType_HorHalf,
    eBattelStartAniType_ZoomIn,
    eBattelStartAniType_BaiYeChuang, ///< blinds
    eBattelStartAniType_Sector
};

/// A snapshot of the world that gives way to what is drawn beneath it.
class BattleTransition {
public:
    /// The snapshot is kept for `duration` milliseconds. With `flash`, an effect plays after the first second.
    BattleTransition(int duration, bool flash) : m_duration(duration), m_hasFlash(flash) {}
    BattleTransition(const BattleTransition&) = delete;
    ~BattleTransition() { SetWorldBufferPicHandle(0); }

    /// Takes the snapshot now, and cuts off a transition that still runs. An unknown type draws nothing.
    void BeginStartBattleAni(eBattelStartAniType type = eBattleStartAniType_FourConer);
    /// Does nothing in the background, where no picture can be freed.
    void EndStartBattleAni();
    void UpdataStartBattleAni(int delta);
    void DrawStartBattleAni() const { DrawStartBattleAniType(m_type); }
    void DrawStartBattleAniType(eBattelStartAniType type) const;
    /// Of any picture, at a progress from 0 to 1; only while the transition runs.
    void drawCutOut(eBattelStartAniType type, int picture, float progress) const;
    bool IsStartBattleAniRunning() const { return m_running; }
    /// Takes over a render target in place of the snapshot.
    void SetWorldBufferPicHandle(int picture);

private:
    int m_duration;
    bool m_hasFlash;

    bool m_running = false;
    bool m_flashed = false;
    int m_elapsed = 0;
    eBattelStartAniType m_type = eBattleStartAniType_FourConer;
    int m_picture = 0;
};
