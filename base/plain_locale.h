#pragma once

#include <clocale>

namespace base {

/// While it lives, this thread prints and scans numbers with a decimal point, whatever locale the host has set.
class PlainLocale {
public:
    PlainLocale() : m_previous(uselocale(plain())) {}
    ~PlainLocale() { uselocale(m_previous); }
    PlainLocale(const PlainLocale&) = delete;
    PlainLocale& operator=(const PlainLocale&) = delete;

private:
    static locale_t plain()
    {
        static const locale_t locale = newlocale(LC_ALL_MASK, "C", nullptr);
        return locale;
    }

    locale_t m_previous;
};

} // namespace base
