#include "engine/effect/composite_effect.h"

#include "engine/base/bounded.h"
#include "engine/effect/effect_document.h"

namespace Lorivane {
namespace {

int faultOf(EffectClip::LoadResult result)
{
    switch (result) {
    case EffectClip::NO_EFFECT: return GEffect::CLIP_EFFECT_MISSING;
    case EffectClip::ATTRIBUTES_REFUSED: return GEffect::CLIP_ATTRIBUTES_REFUSED;
    case EffectClip::NO_RES_FILE: return GEffect::CLIP_WITHOUT_FILE;
    default: return 0;
    }
}

} // namespace

int GEffect::LoadEffect(const std::wstring& name)
{
    DeleteAllClip();
    const std::wstring stem = L"/effect/" + name;
    const EffectDocument timeline(*GetEngineBase(), stem + L".efct.lmx");
    if (!timeline.root())
        return timeline.wasRead() ? FILE_DAMAGED : FILE_UNREADABLE;

    m_name = name;
    const int faults = LoadEffect(timeline.root(), 0);
    if (m_hasAudio)
        LoadEffectClips(EffectDocument(*GetEngineBase(), stem + L".audio.xml").root(), 0);
    return faults;
}

int GEffect::LoadEffect(const XMLIO::CINode& root, int flags)
{
    const auto number = [&root](std::wstring_view attribute) { return toInt(root.GetIntAttribute(attribute)); };
    m_totalFrames = number(L"total_frames");
    SetDivideLayer(number(L"divide_layer"));
    m_relBox = {number(L"bbox_left"), number(L"bbox_top"), number(L"bbox_right"), number(L"bbox_bottom")};
    m_bindType = static_cast<QZEFFECT_BIND_TYPE>(number(L"bindType"));
    loadFrameRate(root);
    m_hasAudio = root.GetIntAttribute(L"hasaudio", 1) != 0;
    m_playState = QZEPS_NOT_LOADED;
    return LoadEffectClips(root, flags);
}

int GEffect::LoadEffectClips(const XMLIO::CINode& parent, int flags)
{
    int faults = 0;
    for (const XMLIO::CINode element : parent.children()) {
        if (!element.isElement())
            continue;
        EffectClip clip;
        const int fault = faultOf(clip.Load(element, GetEngineBase(), flags));
        faults |= fault;
        if (fault || !clip.GetEffect())
            continue;
        clip.GetEffect()->SetSoundType(GetSoundType());
        clip.GetEffect()->SetSoundPriority(GetSoundPriority());
        m_clips.push_back(std::move(clip));
    }
    std::ranges::stable_sort(m_clips, {}, &EffectClip::GetLayer);
    return faults;
}

int GEffect::LoadAttribute(const XMLIO::CINode& clip)
{
    loadFrameRate(clip);
    loadPlayAttributes(clip);
    return 0;
}

void GEffect::loadFrameRate(const XMLIO::CINode& element)
{
    constexpr double fastest = 1e6;
    if (const double rate = element.GetFloatAttribute(L"fps"); rate > 0)
        m_frameRate = static_cast<float>(std::min(rate, fastest));
}

void GEffect::DeleteAllClip()
{
    m_awaited.clear();
    m_clips.clear();
}

bool GEffect::ResetAllClip()
{
    for (EffectClip& clip : m_clips)
        clip.Restart();
    return true;
}

bool GEffect::SetDivideLayer(int layer)
{
    if (layer < 0 || layer > EffectClip::LayerCount)
        return false;
    m_divideLayer = layer;
    return true;
}

Readiness GEffect::AssureResource(bool async)
{
    if (m_playState != QZEPS_NOT_LOADED)
        return RESOURCE_READY;
    m_awaited.clear();
    m_anyClipLoaded = !async;
    Readiness worst = RESOURCE_READY;
    for (EffectClip& clip : m_clips) {
        Effect& effect = *clip.GetEffect();
        const Readiness readiness = effect.AssureResource(async);
        m_anyClipLoaded |= readiness == RESOURCE_READY;
        if (readiness == RESOURCE_LOADING) {
            m_awaited.push_back(&effect);
            effect.AddNotify(this);
        }
        worst = std::max(worst, readiness);
    }
    if (worst == RESOURCE_READY)
        becomeReady();
    return worst;
}

void GEffect::OnAsyncLoaded(IEffect* effect, bool ok)
{
    if (!std::erase(m_awaited, effect))
        return;
    m_anyClipLoaded |= ok;
    if (!m_awaited.empty())
        return;
    if (m_anyClipLoaded)
        becomeReady();
    NotifyAsyncLoadResult(m_anyClipLoaded);
}

void GEffect::Release()
{
    if (m_playState != QZEPS_STOPPED)
        return;
    passOn(&Effect::Release);
    m_playState = QZEPS_NOT_LOADED;
}

void GEffect::HoldRes()
{
    passOn(&Effect::HoldRes);
}

void GEffect::RemoveAudio()
{
    passOn(&Effect::RemoveAudio);
}

bool GEffect::Stop()
{
    if (!Effect::Stop())
        return false;
    passOn(&Effect::Stop);
    return ResetAllClip();
}

int GEffect::GetPlayOnceTime() const
{
    return toInt(m_totalFrames * 1000.0f / m_frameRate);
}

int GEffect::Update(unsigned delta)
{
    if (m_playState != QZEPS_PLAYING)
        return 1;
    delta = advance(delta);
    float frame = m_elapsed / 1000.0f * m_frameRate;
    if (frame > m_totalFrames) {
        if (const AfterPass next = endPass(); next != AfterPass::GoesOn)
            return next != AfterPass::Stopped;
        m_elapsed = 0;
        frame = 0;
        ResetAllClip();
    }
    const ClipParent parent = {origin(), GetScale(), GetRotationRadian(), GetVertexColor().ToQZVECTOR4(),
                               GetDirection()};
    for (EffectClip& clip : m_clips)
        clip.Update(frame, delta, parent);
    return 1;
}

bool GEffect::Render(Canvas* canvas)
{
    return renderLayers(canvas, 0, EffectClip::LayerCount);
}

bool GEffect::RenderBack(Canvas* canvas)
{
    return renderLayers(canvas, 0, m_divideLayer);
}

bool GEffect::RenderFront(Canvas* canvas)
{
    return renderLayers(canvas, m_divideLayer, EffectClip::LayerCount);
}

bool GEffect::renderLayers(Canvas* canvas, int first, int end)
{
    if (!isUnderWay())
        return false;
    for (EffectClip& clip : m_clips)
        if (clip.GetLayer() >= first && clip.GetLayer() < end)
            clip.Render(canvas);
    return true;
}

void GEffect::SetSoundType(uint8_t type)
{
    passOn(&Effect::SetSoundType, type);
    Effect::SetSoundType(type);
}

void GEffect::SetSoundPriority(int16_t priority)
{
    passOn(&Effect::SetSoundPriority, priority);
    Effect::SetSoundPriority(priority);
}

void GEffect::SetScreenCrood(bool onScreen)
{
    passOn(&Effect::SetScreenCrood, onScreen);
}

bool GEffect::IsScreenCrood() const
{
    return !m_clips.empty() && m_clips.front().GetEffect()->IsScreenCrood();
}

void GEffect::SetScaleType(QZEFFECT_SCALE_TYPE type)
{
    passOn(&Effect::SetScaleType, type);
}

QZEFFECT_SCALE_TYPE GEffect::GetScaleType() const
{
    return m_clips.empty() ? QZEST_NOSCALE : m_clips.front().GetEffect()->GetScaleType();
}

} // namespace Lorivane
