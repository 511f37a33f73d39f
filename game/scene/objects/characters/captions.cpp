// A character's title and name, and the badge beside the name.

#include "config/title.h"
#include "game/scene/objects/characters/character.h"

using namespace Lorivane;

namespace {

enum TitleType { kWrittenTitle = 1, kPictureTitle = 2 };

constexpr uint32_t kTitleShadow = 0xFF002B4D;
constexpr int kCaptionHeight = 24;
// Stands in when the sprite reports a head offset of 0.
constexpr int kUsualHeadHeight = 110;
constexpr int kTitleAboveMarks = 32;
// The camp's number is added to it, so camp 1 gets effect 10490 and camp 2 gets 10491.
constexpr int kFirstAwakeEffect = 10489;
constexpr int kRedCamp = 1;
constexpr int kBlueCamp = 2;

} // namespace

const kestal::gsp::title::CTitleConfig& CCharacter::GetTitleConfig() const
{
    return kestal::gsp::title::GetCTitleConfigTableInstance().getRecorder(m_data.TitleID);
}

std::wstring CCharacter::GetTitleForClassCharacter() const
{
    // A text given with the title takes precedence over the one in the table.
    return m_data.strTitle.empty() ? GetTitleConfig().titlename : m_data.strTitle;
}

void CCharacter::SetTitle(int titleId, const std::wstring& text)
{
    const bool changes = titleId != m_data.TitleID || text != m_data.strTitle;
    m_data.TitleID = titleId;
    m_data.strTitle = text;
    // A repeated call with the same title skips the rebuilding, unless the label is out of step
    // with the id: 0 and above should have one, negative ids none.
    if (changes || static_cast<bool>(m_title.label) != (titleId >= 0)) {
        UpdataTitleTexture();
        // An effect left attached would merely be moved by `UpdateTitleEffect`, and the old
        // title's effect would stay.
        detachEffect(m_title.effect);

        const auto& row = GetTitleConfig();
        const int type = titleId > 0 ? row.titletype : 0;
        // Both are cleared first, as a title has colours or a picture but not both, and one with
        // id 0 has neither.
        m_title.colours.reset();
        m_title.picture = {};
        if (type == kWrittenTitle)
            m_title.colours = {GetABGRColorByStringNew(row.fontcolor), kTitleShadow};
        else if (type == kPictureTitle)
            m_title.picture = CharacterPicture::named(L"/image/title/" + row.imagefilename);
    }
    UpdateTitleEffect();
}

void CCharacter::UpdatNameTexture(bool release)
{
    CSceneObject::UpdatNameTexture(release);
    // A title that has no label at the moment isn't given one here.
    if (release && m_title.label)
        UpdataTitleTexture();
}

void CCharacter::ReleaseNameTexture()
{
    CSceneObject::ReleaseNameTexture();
    ReleaseTitleTexture();
}

void CCharacter::ReloadNameTexture()
{
    CSceneObject::ReloadNameTexture();
    ReloadTitleTexture();
}

/// How much higher than usual a title sits: above the marks, or else by that much for a rider.
int CCharacter::titleLift(int onHorseback) const
{
    if (const int rows = GetHeadEffectNum(); rows > 0)
        return kMarkHeight * rows + kTitleAboveMarks;
    return GetSprite()->IsRiding() ? onHorseback : 0;
}

void CCharacter::UpdateTitleEffect()
{
    // `titleLift` asks the sprite whether it is riding, so without a sprite there is no offset to
    // work out.
    if (!GetSprite())
        return;
    // Up is negative. On a horse 40 high and without marks, the effect moves up by 20.
    const CPOINT offset{0, -titleLift(60 - GetSprite()->GetHorseHeight())};
    if (m_title.effect)
        moveEffect(m_title.effect, offset);
    else
        m_title.effect = attachEffect(GetTitleConfig().xapname, kOverHead, offset);
}

void CCharacter::UpdateAwakeEffect()
{
    // Only the lowest bit counts, and a character without a camp gets no effect whatever the bit
    // says.
    const bool isAwake = (m_data.awakestate & 1) != 0 && GetCamp() != 0;
    m_awake = isAwake ? EngineEffect(kFirstAwakeEffect + static_cast<unsigned>(GetCamp())) : EngineEffect();
    chooseBadge();
}

void CCharacter::chooseBadge()
{
    // Being a game master outranks the camp.
    if (m_isGameMaster)
        m_badge = CharacterPicture::named(L"/image/title/GM.tga");
    else if (GetCamp() == kRedCamp)
        m_badge = CharacterPicture::named(L"/image/role/campred.tga");
    else if (GetCamp() == kBlueCamp)
        m_badge = CharacterPicture::named(L"/image/role/campblue.tga");
    else
        m_badge = {};
}

void CCharacter::Draw(int now)
{
    if (!IsVisiable() || !GetSprite())
        return;
    const CPOINT feet = GetScreenPosition();
    // Captions start below the feet. A written title takes the first line and pushes the name down
    // by 24, while a picture goes over the head and leaves the name where it is.
    CPOINT line = feet + CPOINT(0, kNameDistance);

    if (m_title.colours && m_title.label) {
        m_title.label.drawCentred(line, *m_title.colours);
        line.y += kCaptionHeight;
    } else if (const CharacterPicture& picture = m_title.picture) {
        const int head = GetSprite()->GetBubbleItemOffset();
        // Measured from the feet to the picture's lower edge. With no head offset and no marks, on
        // a horse 50 high, that is 110 + 50 + 40 = 200.
        const int height = (head != 0 ? head : kUsualHeadHeight) + titleLift(GetSprite()->GetHorseHeight() + 40);
        picture.draw(feet - CPOINT(picture.size().x / 2, height + picture.size().y));
    }
    drawName(line);
    m_popups.OnUpdate(now, feet);
}

void CCharacter::drawName(CPOINT topCentre)
{
    if (!m_name)
        return;
    // A game master's badge is centred together with the name; a camp's hangs beside it.
    const CPOINT name = topCentre + CPOINT((m_isGameMaster ? m_badge.size().x / 2 : 0) - m_name.size().x / 2, 0);
    m_name.draw(name, nameColours());
    if (!m_badge)
        return;

    // The badge ends where the name begins and is centred on its height. For a game master with a
    // name 80 wide and a badge 30 wide, the name starts at -25 and the badge at -55, so the pair
    // reaches from -55 to 55.
    const CPOINT badge = name + CPOINT(-m_badge.size().x, (m_name.size().y - m_badge.size().y) / 2);
    // The effect takes the place of a camp's badge, but still needs the badge's size to find its
    // middle.
    if (m_awake && !m_isGameMaster) {
        m_awake.place(badge + CPOINT(m_badge.size().x / 2, m_badge.size().y / 2));
        m_awake.draw();
    } else {
        m_badge.draw(badge);
    }
}
