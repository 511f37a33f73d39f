#pragma once

class ITickObject {
public:
    virtual ~ITickObject() = default;
    virtual void OnTick(int now, int delta) = 0;
};

/// Fires each time that more than its period has passed. Its owner ticks it.
class ITickTimer : public ITickObject {
public:
    explicit ITickTimer(int periodMs) : m_period(periodMs) {}

    void OnTick(int /*now*/, int delta) override
    {
        if (m_cancelled)
            return;
        m_elapsed += delta;
        if (m_elapsed > m_period) {
            m_elapsed = 0; // first, because OnTimer may delete the timer
            OnTimer();
        }
    }

    virtual void OnTimer() = 0;
    void CancelTimer() { m_cancelled = true; }

private:
    int m_period;
    bool m_cancelled = false;
    int m_elapsed = 0;
};
