/*
 * Answers small requests to the application: sounds, file tasks, fonts, collecting what is unused,
 * the frame rate and the display mode. The calls are passed on to the engine, the platform layer
 * or a hook. The engine itself has to exist, but a missing renderer or file manager is put up
 * with.
 */
#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "base/log.h"
#include "base/paths.h"
#include "base/utf8.h"
#include "engine/core/engine.h"
#include "engine/io/file_io_manager.h"
#include "engine/render/renderer.h"
#include "engine/text/ifont_manager.h"
#include "pfs/file.h"
#include "platform/app.h"
#include "platform/audio.h"

#include <cstdio>

namespace {

using Lorivane::GetEngine;

constexpr int kWorldFontType = 0;
constexpr int kWorldFontSize = 22;

/// The path under which the audio player finds a sound of the game.
std::optional<std::string> findSound(const std::string& name)
{
    using CFileUtil::MakePath;
    // A file exists if PFS can open it. The folders searched here are PFS paths and differ from
    // the paths that the audio player is given.
    const auto exists = [&](const char* folder) { return PFS::CFile().Open(base::toWide(MakePath(folder, name))); };
    // Searched first, so a file here wins over one of the same name in the package.
    if (exists("/ext"))
        return MakePath(CFileUtil::GetRootDir() + "/artres", name);
    if (exists("/pkg/assets/zvor_assets/artres"))
        return MakePath("zvor_assets/artres", name);
    return std::nullopt;
}

Lorivane::IFontManager* worldFonts()
{
    Lorivane::Renderer* renderer = GetEngine()->GetRenderer();
    return renderer ? renderer->GetFontManager() : nullptr;
}

} // namespace

void CGameApplication::PlayEffectSoundUtil(const std::string& name)
{
    if (const auto path = findSound(name))
        plat::audio().play_effect(*path);
}

void CGameApplication::PlayBackGroundMusicUtil(const std::string& name, bool loop)
{
    // If the file isn't found, the player isn't called at all, and music that is already playing
    // is left alone.
    if (const auto path = findSound(name))
        plat::audio().play_music(*path, loop);
}

bool CGameApplication::AddTask(Lorivane::Executor::CallbackTask* task)
{
    Lorivane::FileIOManager* files = GetEngine()->GetFileIOManager();
    // Also false without a file manager; the task has then been handed to nobody and is still the
    // caller's.
    return files && files->AddTask(task);
}

void CGameApplication::OnWorldBackbuffer(int picture)
{
    app::hooks().setWorldBackbuffer(picture);
}

Lorivane::CPOINT CGameApplication::GetCursorPosition()
{
    return {};
}

void CGameApplication::InitFont()
{
    if (Lorivane::IFontManager* fonts = worldFonts())
        fonts->AddFontType(kWorldFontType, L"/ui/fonts/simhei.ttf", kWorldFontSize);
}

void CGameApplication::GCFontTexture()
{
    base::logVerbose("####################GCFontTexture#################");
    // The main character's font textures are released before the fonts are collected and loaded
    // again afterwards, so that none is held across the collection. The GUI's fonts follow once
    // that is done.
    app::managers().perform(app::order::kFontTextures, &app::ManagerSlot::releaseTextures);
    if (Lorivane::IFontManager* fonts = worldFonts())
        fonts->gc();
    app::managers().perform(app::order::kFontTextures, &app::ManagerSlot::reloadTextures);
    app::hooks().updateGuiFonts();
}

void CGameApplication::GCNow(int)
{
    GetEngine()->GCNow();
}

void CGameApplication::setGCCooldown(int milliseconds)
{
    GetEngine()->setGCCooldown(milliseconds);
}

void CGameApplication::SetFps(double fps)
{
    // The platform wants seconds per frame: 30 becomes 1/30. Zero and negative rates are ignored
    // and leave the interval as it was, which also rules out a division by zero.
    if (fps > 0)
        plat::app().set_interval(1.0 / fps);
}

int GetDisPlayMode()
{
    // The game lies on its side, also on a phone that is held upright.
    switch (std::max(plat::app().frame_width(), plat::app().frame_height())) {
    // The longer side decides: a frame of 640 by 1136 gives 2, held either way, and a size that
    // isn't listed gives 0.
    case 1024: return 1;
    case 1136: return 2;
    default: return 0;
    }
}
