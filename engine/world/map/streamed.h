#pragma once

#include <utility>

namespace Lorivane {

/// A picture or an effect of a map, which is in memory only while somebody holds it.
class Streamed {
public:
    void hold() { ++m_holders; }
    void release()
    {
        if (--m_holders == 0 && std::exchange(m_asked, false))
            unload();
    }

    /// While it is held. What failed is not tried again until it has been let go.
    void assure(bool async)
    {
        if (!std::exchange(m_asked, true) || (!async && isLoading()))
            load(async);
    }

    /// Whether a load of the map has to wait for it.
    virtual bool isLoading() const { return false; }

protected:
    ~Streamed() = default;

private:
    virtual void load(bool async) = 0;
    virtual void unload() = 0;

    int m_holders = 0;
    bool m_asked = false;
};

} // namespace Lorivane
