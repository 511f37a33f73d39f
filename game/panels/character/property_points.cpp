/*
 * Lets the player spread free points over the role's attributes, shows what they would add and
 * sends them to the server. The controls report through the callbacks set in findPointControls; a
 * change goes into m_points and the page is redrawn through UpdateData. On confirmation the points
 * move from m_points to slot 0 of the main role's spentPoints. As long as pointsUnderWay finds
 * them there, they are the ones shown and counted, and further changes and confirmations do
 * nothing but, at most, redraw.
 */
#include "config/rules/attributes.h"
#include "game/panels/character/property_page.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "gui/system/system.h"
#include "protocol/common.h"

namespace {

constexpr char kPoints[] = "CharacterPropertyDlg/Points";

} // namespace

void CCharacterPropertyDlg::findPointControls()
{
    // A layout without this window leaves m_pointControls empty, so it has to be tested before
    // each use.
    if (gui::findWindow(kPoints))
        m_pointControls.emplace(
            kPoints, GetLayoutFileName(),
            PointControls::Reactions{.change = [this](PendingPoints::Type type, bool add) { ChangePoints(type, add); },
                                     .confirm = [this] { ConfirmPoints(); }});
}

const PendingPoints* CCharacterPropertyDlg::pointsUnderWay() const
{
    return GetMainRoleDataManager()->spentPoints[0].underWay(mainRoleAttribute(AttrType::POINT));
}

const PendingPoints& CCharacterPropertyDlg::shownPoints() const
{
    const PendingPoints* sent = pointsUnderWay();
    return sent ? *sent : m_points;
}

void CCharacterPropertyDlg::showPoints()
{
    // They have been spent elsewhere.
    if (m_points.sum() > mainRoleAttribute(AttrType::POINT))
        m_points = {};
    if (m_pointControls)
        m_pointControls->show(&mainRole().attributes, shownPoints(), pointsUnderWay());
}

void CCharacterPropertyDlg::followPoints()
{
    // Controls that still show sent points when none are under way are out of date; redrawing
    // brings them back to m_points.
    if (m_pointControls && m_pointControls->showsSent() && !pointsUnderWay())
        UpdateData();
}

void CCharacterPropertyDlg::ChangePoints(PendingPoints::Type type, bool add)
{
    if (pointsUnderWay())
        return;
    if (add)
        m_points.add(type, PendingPoints::Step::one, mainRoleAttribute(AttrType::POINT));
    else
        m_points.remove(type, PendingPoints::Step::one);
    UpdateData();
}

void CCharacterPropertyDlg::ConfirmPoints()
{
    if (pointsUnderWay() || m_points.sum() == 0)
        return UpdateData();
    using enum PendingPoints::Type;
    kestal::gsp::CAddPointToAttr request;
    request.points1 = m_points[kCons];
    request.points2 = m_points[kIq];
    request.points3 = m_points[kStr];
    request.points4 = m_points[kEndu];
    request.points5 = m_points[kAgi];
    // std::exchange empties m_points as it hands them over, so a second press finds a sum of 0 and
    // sends nothing. The request has to be filled before this.
    GetMainRoleDataManager()->spentPoints[0].send(request, std::exchange(m_points, {}),
                                                  mainRoleAttribute(AttrType::POINT));
    UpdateData();
}

int64_t CCharacterPropertyDlg::gainOf(int attribute) const
{
    // Derives the attribute twice, from the present values and from those with the points added,
    // and returns the difference: 120 now and 135 then give 15.
    const PendingPoints& points = shownPoints();
    if (points.sum() == 0)
        return 0;
    std::array<int, PendingPoints::kTypeCount> now{}, then{};
    for (int index = 0; index < PendingPoints::kTypeCount; ++index) {
        const auto type = static_cast<PendingPoints::Type>(index);
        now[index] = mainRoleAttribute(PendingPoints::attributeOf(type));
        then[index] = boundedSum(now[index], points[type]);
    }
    return int64_t{rules::derivedAttribute(attribute, then)} - rules::derivedAttribute(attribute, now);
}
