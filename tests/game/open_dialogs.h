#pragma once

#include "every_dialog.h"

#include <set>
#include <string>

namespace test {

/// The classes of all dialogs that can be seen now.
inline std::set<std::string> openDialogs()
{
    std::set<std::string> open;
    forEveryDialog([&]<class Dialog>(const char* name) {
        if constexpr (std::derived_from<Dialog, CDialog>)
            if (const CDialog* dialog = Dialog::GetSingleton(); dialog && dialog->IsVisible())
                open.insert(name);
    });
    return open;
}

} // namespace test
