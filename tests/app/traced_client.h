#pragma once

#include "app/entry.h"
#include "app/frame/hooks.h"
#include "app/frame/managers.h"
#include "tests/client/client_fixture.h"

#include <deque>
#include <utility>

namespace test {

/// The shell alone, with made-up managers that note what is done to them, as in "scene.tick".
class TracedClient : public ClientFixture {
public:
    struct Traced {
        bool exists = false;
        bool active = true;
        bool takesTouches = false;
    };

    TracedClient() : ClientFixture(960, 640, app::registerShell)
    {
        replaceMainScript(
            "LuaErrorDialog = {} AdvanSettingDlg = { GetMaxDisplayPlayerNum = function() return 12 end }");
    }
    /// Early, while the made-up managers are still there.
    ~TracedClient() { app::shutDown(); }

    /// Puts a made-up manager into the slot.
    Traced& trace(app::Manager manager, const std::string& name)
    {
        Traced& traced = m_managers.emplace_back();
        const auto noting = [&](const char* phase) { return noter(name + "." + phase); };
        app::managers()[manager] = {
            .exists = [&] { return traced.exists; },
            .active = [&] { return traced.active; },
            .create = [&, note = noting("create")] { note(), traced.exists = true; },
            .destroy = [&, note = noting("destroy")] { note(), traced.exists = false; },
            .applySettings = noting("applySettings"),
            .tick = noting("tick"),
            .drawUnderUi = noting("drawUnderUi"),
            .draw = noting("draw"),
            .touch = [&, note = noting("touch")](const app::Touch&) { return note(), traced.takesTouches; },
            .releaseTextures = noting("releaseTextures"),
            .reloadTextures = noting("reloadTextures"),
        };
        return traced;
    }

    struct Noter {
        void operator()(const auto&...) const { *notes += (notes->empty() ? "" : " ") + note; }

        std::string* notes;
        std::string note;
    };

    /// A function that takes any arguments and notes its call.
    Noter noter(std::string note) { return {&m_notes, std::move(note)}; }

    /// What is noted while `work` runs, with blanks between.
    std::string during(const std::function<void()>& work)
    {
        m_notes.clear();
        work();
        return m_notes;
    }

private:
    std::deque<Traced> m_managers;
    std::string m_notes;
};

} // namespace test
