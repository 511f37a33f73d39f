/*
 * Keeps a world object's name, bubbles, visibility and cursor in step with its sprite. Each frame
 * Run sets how solid the sprite looks on masked ground and moves the bubbles, while Draw writes
 * the name under the object and resets the line counter. Hiding is a set of reason bits, and a
 * change to one is passed on at once to both the sprite and the bubbles. Speech goes through the
 * AddTalk that picks a height, which hands over to the one that places the bubble.
 */
#include "game/scene/objects/scene_object.h"

#include "app/services/operate_state.h"
#include "game/role/role.h"
#include "game/scene/objects/looks.h"
#include "game/scene/objects/surroundings.h"
#include "ui/tips/markup.h"

#include <cwchar>

using namespace Lorivane;

CSceneObject::~CSceneObject()
{
    endLife();
    DeleteSpriteModel();
}

bool CSceneObject::isMainCharacter() const
{
    return m_type == eSceneCharacter && isMainRole(m_id);
}

bool CSceneObject::IsMale() const
{
    return looks::isMale(m_modelId);
}

bool CSceneObject::IsFemale() const
{
    return looks::isFemale(m_modelId);
}

bool CSceneObject::IsKid() const
{
    return looks::isKid(m_modelId);
}

void CSceneObject::Run(int, int)
{
    if (!isInBattleLayer())
        shineThroughMask();
    runBubbles();
}

void CSceneObject::shineThroughMask()
{
    // An alpha of 5 or less counts as faded out and is left alone, or this step would bring the
    // object back. Above that the alpha is overwritten on each run, so a value such as 200 set
    // elsewhere becomes 150 or 255.
    constexpr uint8_t kFadedOut = 5, kMasked = 150, kOpaque = 255;

    const bool masked = GetSprite() && surroundings::isMasked(GetLogicLocation());
    const bool shows = GetAlpha() > kFadedOut;
    if (shows)
        SetAlpha(masked ? kMasked : kOpaque);
    if (IEffect* shadow = m_shadow.get())
        shows && !masked ? shadow->Play() : shadow->Stop();
}

void CSceneObject::runBubbles()
{
    if (m_bubbles.empty())
        return;
    // Following comes first: it shifts the resting heights too, so that rising works with this
    // frame's positions.
    m_bubbles.follow(GetScreenPosition());
    m_bubbles.rise();
}

void CSceneObject::Draw(int)
{
    constexpr int kNpcNameDrop = 7;

    if (IsVisiable() && m_name) {
        // For an NPC with two lines already written this is 10 + 15 * 2 + 7 = 47 pixels below its
        // location.
        const int below = kNameDistance + kLineHeight * m_nameLine + (m_type == eSceneNpc ? kNpcNameDrop : 0);
        m_name.drawCentred(m_nameOffset + (GetScreenPosition() + CPOINT(0, below)), nameColours());
    }
    // Reset even when no name was drawn, or the next frame would start too low.
    m_nameLine = 0;
}

const LabelColours& CSceneObject::nameColours() const
{
    return surroundings::isTouched(*this) ? m_hoverColours : m_nameColours;
}

void CSceneObject::setHidden(HiddenBy reason, bool hidden)
{
    // Story, the third reason, gives bit 4. The eight reasons fill the uint8_t, so a ninth needs a
    // wider field.
    const int bit = 1 << static_cast<int>(reason);
    m_hiddenBy = hidden ? m_hiddenBy | bit : m_hiddenBy & ~bit;
    if (ISprite* sprite = GetSprite())
        sprite->SetVisible(IsVisiable());
    m_bubbles.setVisible(showsBubbles());
}

bool CSceneObject::showsBubbles() const
{
    return IsVisiable() && (isInBattleLayer() || surroundings::isSceneShown());
}

bool CSceneObject::OnSetCursor()
{
    CGameOperateState& state = *GetGameOperateState();
    const eGameCursorType before = state.GetGameCursorType();
    // Visiting wins over picking up. A cursor other than the normal or the talking one is left as
    // it is.
    if (before == eCursorNormal && CanBeVisited())
        state.ChangeGameCursorType(eCursorTalk);
    else if (before == eCursorNormal && CanPickedUp())
        state.ChangeGameCursorType(eCursorPickup);
    else if (before == eCursorTalk && !CanBeVisited())
        state.ChangeGameCursorType(eCursorNormal);
    return state.GetGameCursorType() != before;
}

void CSceneObject::SetNameTextureHandle(int handle)
{
    if (handle != 0)
        m_name.adopt(handle);
}

void CSceneObject::UpdatNameTexture(bool release)
{
    if (release || !m_name)
        m_name.set(GetName());
}

void CSceneObject::AddTalk(const std::wstring& markup, bool filter)
{
    const ISprite* sprite = GetSprite();
    const int offset = sprite ? sprite->GetBubbleItemOffset() : 0;
    // A rider with an offset of 90 talks at 130 and a walker with the same offset at 100; the
    // fixed heights serve only a walker without an offset or an object without a sprite.
    int height = m_type == eSceneBattler ? 125 : 100;
    if (sprite && sprite->IsRiding())
        height = offset + 40;
    else if (offset != 0)
        height = offset + 10;

    const bool speaksGameText = m_type == eSceneNpc || m_type == eSceneMovie;
    AddTalk(markup, static_cast<float>(GetScreenPosition().y - height), filter && !speaksGameText);
    // The overload above only adds, so the older bubbles get their new resting places here.
    m_bubbles.restack();
}

void CSceneObject::AddTalk(const std::wstring& markup, float y, bool filter)
{
    const CPOINT place = GetScreenPosition();
    // Catches up with the speaker before the new bubble exists; otherwise the next follow would
    // shift it by a movement that its position already contains.
    m_bubbles.follow(place);
    m_bubbles.add(markup, {static_cast<float>(place.x), y}, filter, showsBubbles());
}

void CSceneObject::AddClientTalk(const std::wstring& text, uint32_t colour, bool)
{
    // Eight hex digits for 32 bits, and the terminator.
    wchar_t digits[9];
    std::swprintf(digits, std::size(digits), L"%x", colour);
    AddTalk(ui::plainMarkup(text, digits), true);
}
