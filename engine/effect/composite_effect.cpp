/*
 * Plays a timeline of clips as one effect. Loading fills `m_clips` in layer order,
 * `AssureResource` gathers the resources of the clips' effects, and `Update` then turns the
 * elapsed time into a frame that it hands to each clip. Most settings are passed on to the clips'
 * effects, so they reach only clips that are already loaded. Every clip in the list has an effect,
 * which the other methods rely on without checking.
 */
#include "engine/effect/composite_effect.h"

#include "engine/base/bounded.h"
#include "engine/io/resource_document.h"

namespace Lorivane {
namespace {

constexpr double kFastestRate = 1e6;

// The faults of several clips are joined with a bitwise or, and 0 means that there is none.
int faultOf(EffectClip::LoadResult result)
{
    switch (result) {
    case EffectClip::NoEffect: return GEffect::ClipEffectMissing;
    case EffectClip::AttributesRefused: return GEffect::ClipAttributesRefused;
    case EffectClip::NoResFile: return GEffect::ClipWithoutFile;
    default: return 0;
    }
}

} // namespace

int GEffect::LoadEffect(const std::wstring& name)
{
    // The old clips go first, so a load that fails leaves the effect empty.
    DeleteAllClip();
    const std::wstring stem = L"/effect/" + name;
    const ResourceDocument timeline(*GetEngineBase(), stem + L".efct.lmx");
    if (!timeline.root())
        return timeline.wasRead() ? FileDamaged : FileUnreadable;

    m_name = name;
    const int faults = LoadEffect(timeline.root(), 0);
    // Clips from the audio document join the same list, but their faults don't show in the result.
    if (m_hasAudio)
        LoadEffectClips(ResourceDocument(*GetEngineBase(), stem + L".audio.xml").root(), 0);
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
    // Without the attribute, audio is assumed.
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
        // A clip with a fault is left out and the rest still load; this check is also what keeps
        // clips without an effect out of the list.
        if (fault || !clip.effect())
            continue;
        // The setters reached only the clips of their time, so a new one takes over the stored
        // values.
        clip.effect()->SetSoundType(GetSoundType());
        clip.effect()->SetSoundPriority(GetSoundPriority());
        m_clips.push_back(std::move(clip));
    }
    // Stable, so clips on the same layer are drawn in the order in which they were loaded.
    std::ranges::stable_sort(m_clips, {}, &EffectClip::layer);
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
    // Narrowed first: a tiny rate may become 0.
    if (const auto rate = static_cast<float>(NormalizeParam(0.0, element.GetFloatAttribute(L"fps"), kFastestRate));
        rate > 0)
        m_frameRate = rate;
}

void GEffect::DeleteAllClip()
{
    // These point to effects that the clips own, so they mustn't outlast them.
    m_awaited.clear();
    m_clips.clear();
}

bool GEffect::ResetAllClip()
{
    for (EffectClip& clip : m_clips)
        clip.restart();
    return true;
}

bool GEffect::SetDivideLayer(int layer)
{
    // `kLayerCount` itself is allowed and puts every layer behind the divide.
    if (layer < 0 || layer > EffectClip::kLayerCount)
        return false;
    m_divideLayer = layer;
    return true;
}

Readiness GEffect::AssureResource(bool async)
{
    if (m_playState != QZEPS_NOT_LOADED)
        return Readiness::Ready;
    m_awaited.clear();
    // Only an asynchronous load needs to see a clip succeed; a synchronous one is judged by
    // `worst` alone.
    m_anyClipLoaded = !async;
    Readiness worst = Readiness::Ready;
    for (EffectClip& clip : m_clips) {
        Effect& effect = *clip.effect();
        const Readiness readiness = effect.AssureResource(async);
        m_anyClipLoaded |= readiness == Readiness::Ready;
        if (readiness == Readiness::Loading) {
            m_awaited.push_back(&effect);
            effect.AddNotify(this);
        }
        worst = std::max(worst, readiness);
    }
    // A clip that is known to fail is missed no more than one that fails while it loads.
    if (async && worst == Readiness::Unavailable && (m_anyClipLoaded || !m_awaited.empty()))
        worst = m_awaited.empty() ? Readiness::Ready : Readiness::Loading;
    // If, in the background, one clip is ready, one loading and one unavailable, the answer is
    // `Loading`, and the effect becomes ready once the second has reported, even if that one
    // fails. A synchronous load with an unavailable clip stays `Unavailable`.
    if (worst == Readiness::Ready)
        becomeReady();
    return worst;
}

void GEffect::OnAsyncLoaded(IEffect* effect, bool ok)
{
    // Reports from effects that aren't awaited, such as those of an earlier load, are ignored.
    if (!std::erase(m_awaited, effect))
        return;
    m_anyClipLoaded |= ok;
    if (!m_awaited.empty())
        return;
    // The state changes before the listeners are told, so they find the effect ready.
    if (m_anyClipLoaded)
        becomeReady();
    NotifyAsyncLoadResult(m_anyClipLoaded);
}

void GEffect::Release()
{
    // Only a stopped effect lets go of its resources; back at `QZEPS_NOT_LOADED`, it can go
    // through `AssureResource` again.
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
    // 50 frames at 25 a second make 2000 milliseconds.
    return toInt(m_totalFrames * 1000.0f / m_frameRate);
}

int GEffect::Update(unsigned delta)
{
    if (m_playState != QZEPS_PLAYING)
        return 1;
    delta = advance(delta);
    // 500 milliseconds at 30 frames a second give frame 15.
    float frame = m_elapsed / 1000.0f * m_frameRate;
    // The pass ends only beyond the last frame, so a time that falls exactly on `m_totalFrames` is
    // still played.
    if (frame > m_totalFrames) {
        // The result is 0 only when `endPass` says that the effect has stopped.
        if (const AfterPass next = endPass(); next != AfterPass::GoesOn)
            return next != AfterPass::Stopped;
        // The next pass starts at frame 0 and drops whatever time ran over the end.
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
    return renderLayers(canvas, 0, EffectClip::kLayerCount);
}

bool GEffect::RenderBack(Canvas* canvas)
{
    // The end is exclusive and `RenderFront` starts at the same layer, so the two together draw
    // each layer once: with a divide of 3, layers 0 to 2 are behind and 3 is in front.
    return renderLayers(canvas, 0, m_divideLayer);
}

bool GEffect::RenderFront(Canvas* canvas)
{
    return renderLayers(canvas, m_divideLayer, EffectClip::kLayerCount);
}

bool GEffect::renderLayers(Canvas* canvas, int first, int end)
{
    if (!isUnderWay())
        return false;
    for (EffectClip& clip : m_clips)
        if (clip.layer() >= first && clip.layer() < end)
            clip.Render(canvas);
    return true;
}

void GEffect::SetSoundType(uint8_t type)
{
    passOn(&Effect::SetSoundType, type);
    // Stored here as well, for the clips that `LoadEffectClips` adds later.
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
    // The setter keeps no value of its own, so the first clip answers for all, and without clips
    // the setting is lost.
    return !m_clips.empty() && m_clips.front().effect()->IsScreenCrood();
}

void GEffect::SetScaleType(QZEFFECT_SCALE_TYPE type)
{
    passOn(&Effect::SetScaleType, type);
}

QZEFFECT_SCALE_TYPE GEffect::GetScaleType() const
{
    return m_clips.empty() ? QZEST_NOSCALE : m_clips.front().effect()->GetScaleType();
}

} // namespace Lorivane
