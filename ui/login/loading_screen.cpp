/*
 * Draws the loading screen in layers: a picture, a strip from the left edge to the progress
 * reached, a glow at the strip's end and a centred tip below. Each draw calls Init, which loads
 * pictures and tip once and keeps them until UnLoad releases them. While the application is in the
 * background, nothing is loaded or released.
 */
#include "ui/login/loading_screen.h"

#include "app/frame/application.h"
#include "app/frame/cover_screen.h"
#include "base/random.h"
#include "config/login.h"
#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "engine/text/ifont_manager.h"

using namespace kestal::gsp::login;

namespace {

constexpr wchar_t kFolder[] = L"/image/loading/";
constexpr int kTipFont = 0;
constexpr Lorivane::QZCOLOR kWhite;

/// How far down the screen the bar lies; the other measures are in pixels from that line.
constexpr float kBarLine = 0.9f;
constexpr float kStripTop = -5, kStripBottom = 4;
constexpr float kGlowTop = -55, kGlowBottom = 40, kGlowWidth = 137;
constexpr float kTipTop = 10;

Lorivane::Renderer& renderer()
{
    return *Lorivane::GetEngine()->GetRenderer();
}

Lorivane::PictureHandle load(const std::wstring& file)
{
    // No file name gives the handle 0, the same value that the members hold while nothing is
    // loaded.
    return file.empty() ? 0 : renderer().LoadPicture(kFolder + file);
}

} // namespace

void CLoginImageAndBar::Init()
{
    if (m_initialised || IsInBackground())
        return;
    // Set ahead of the loading, so that a picture that can't be loaded isn't requested again with
    // every draw.
    m_initialised = true;
    const Lorivane::XDisplayMode screen = renderer().GetDisplayMode();
    m_screen = Lorivane::FPOINT(screen.width, screen.height);

    loadPicture();
    m_strip = load(L"ProgressBarLights.tga");
    m_glow = load(L"ProgressBarLightHover.tga");
    const int layoutRow = GetDisPlayMode() == 1 ? 2 : 1;
    m_glowOffset = GetCLoginBarPosTableInstance().getRecorder(layoutRow).highlightwidth / 2;
    writeTip();
}

void CLoginImageAndBar::loadPicture()
{
    const int count = GetCLoginImagesTableInstance().getSize();
    if (count == 0)
        return;
    const int chosen = base::randomBelow(count) + 1;
    // Avoids showing the same picture twice running, as m_pictureId outlives UnLoad. Records count
    // from 1: of 5 pictures, a repeated 3 becomes 4 and a repeated 5 becomes 5 % 5 + 1 = 1. A
    // single picture does repeat.
    m_pictureId = chosen == m_pictureId ? chosen % count + 1 : chosen;

    const CLoginImages& picture = GetCLoginImagesTableInstance().getRecorder(m_pictureId);
    m_picture = load(picture.imagefilename);
    // A record without a usable size takes the screen's own proportions, which also avoids a
    // division by zero.
    const bool hasShape = picture.width > 0 && picture.height > 0;
    const float aspect = hasShape ? static_cast<float>(picture.width) / picture.height : m_screen.x / m_screen.y;
    m_pictureArea = app::coverScreen(m_screen.x, m_screen.y, aspect);
}

void CLoginImageAndBar::writeTip()
{
    const auto& tips = GetCLoginTipsTableInstance();
    // The first record's maxnum tells how many tips to draw from, so the chosen number lies
    // between 1 and maxnum.
    const std::wstring& tip = tips.getRecorder(base::randomBelow(tips.getRecorder(1).maxnum) + 1).tip;
    Lorivane::IFontManager* fonts = renderer().GetFontManager();
    if (!fonts || tip.empty())
        return;
    // The first loading screen comes before the game's start, which sets the font up.
    if (fonts->GetFontTypeHeight(kTipFont) == 0)
        CGameApplication::InitFont();
    m_tip = fonts->NewText(tip, kTipFont, kWhite, kWhite, 0, false);
}

void CLoginImageAndBar::draw(float progress)
{
    // Limits before the conversion to int: 130 becomes 100, 42.7 becomes 42, and negative values
    // and NaN become 0.
    m_progress = static_cast<int>(progress > 0 ? std::min(progress, 100.0f) : 0);
    draw();
}

void CLoginImageAndBar::draw()
{
    Init();
    // Still unset if Init was put off in the background; then there is nothing to draw yet.
    if (!m_initialised)
        return;
    const float line = kBarLine * m_screen.y;
    // On a screen 1280 wide, a progress of 25 puts the end of the strip at 320.
    const float reached = m_screen.x * m_progress / 100;
    const float glowLeft = reached - m_glowOffset;
    renderer().DrawPicture(m_picture, m_pictureArea);
    renderer().DrawPicture(m_strip, {0, line + kStripTop, reached, line + kStripBottom});
    renderer().DrawPicture(m_glow, {glowLeft, line + kGlowTop, glowLeft + kGlowWidth, line + kGlowBottom});

    Lorivane::IFontManager* fonts = renderer().GetFontManager();
    // There may be no block, for instance when the tip was empty. Rounding down starts the text on
    // a whole pixel.
    if (const Lorivane::ITextBlock* tip = fonts ? fonts->GetTextBlock(m_tip) : nullptr)
        fonts->DrawText(m_tip, std::floor((m_screen.x - tip->GetTextWidth()) / 2), std::floor(line + kTipTop));
}

void CLoginImageAndBar::UnLoad()
{
    // The background test must come first: it leaves m_initialised set, so that a later call still
    // releases everything.
    if (IsInBackground() || !std::exchange(m_initialised, false))
        return;
    for (Lorivane::PictureHandle* picture : {&m_picture, &m_strip, &m_glow})
        renderer().FreePicture(std::exchange(*picture, 0));
    if (Lorivane::IFontManager* fonts = renderer().GetFontManager())
        fonts->ReleaseTextBlock(std::exchange(m_tip, 0));
}
