/*
 * Draws a skill's icon, background and texts in a box of fixed size, on top of what IconBox
 * stores. Unlike the other boxes, it logs a picture that can't be found and carries on.
 */
#include "gui/widgets/cells/skill_box.h"

namespace gui {
namespace {

constexpr float kSide = 96;
constexpr CEGUI::argb_t kTextColour = 0xFF488298;

} // namespace

SkillBox::SkillBox(const String& type, const String& name)
    : IconBox(type, name, std::vector<TextUnit>(3, {{}, BottomLeft, kOpaqueBlack}))
{
    fixSize(kSide);
}

const CEGUI::Image* SkillBox::imageNamed(const String& imageset, const String& image) const
{
    // The null goes back to the setters of IconBox, which then keep the picture they have.
    const CEGUI::Image* found = findImage(imageset, image);
    if (!found)
        logError("set:" + imageset + "image:" + image + "not found");
    return found;
}

void SkillBox::Clear()
{
    setUserData(nullptr);
    SetImage(nullptr);
    SetTextUnitText("", BottomRight);
    SetTextUnitText("", TopLeft);
    setTooltipText("");
    SetSourceBox("");
    m_skillId = 0;
    m_dueDate = 0;
}

void SkillBox::draw(const Painter& painter) const
{
    const Rectf iconArea = painter.area("SkillBoxRenderingArea");
    const Rectf whole = painter.area("SkillBoxEmptyRenderingArea");
    // In this mode the background picture shows behind the icon too; drawIconOnBackground would
    // show it only in a box without an icon.
    if (isBackGroundEnable() && m_background && m_backgroundDynamic) {
        painter.stretched(m_background, whole, painter.faded(kOpaqueWhite), &whole);
        drawIcon(painter, iconArea, getEffectiveAlpha());
    } else {
        drawIconOnBackground(painter, iconArea, whole, getEffectiveAlpha());
    }
    if (m_selected)
        painter.imagery("MouseOnBackGround");
    // Every text gets the same colour here, whatever SetTextUnitColor has stored.
    for (const TextUnit& unit : m_units)
        drawUnit(painter, unit, whole, painter.faded(kTextColour));
}

} // namespace gui
