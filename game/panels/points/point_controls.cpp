/*
 * Shows how many points are left to spread and what each attribute has and would gain, and passes
 * button presses to the given reactions. It keeps no points itself: whoever changes them has to
 * call show again with the result.
 */
#include "game/panels/points/point_controls.h"

#include "ui/kit/quick_taps.h"

namespace {

auto changing(const PointControls::Reactions& reactions, bool add)
{
    // Holds a copy of the function, since the buttons outlive the constructor's argument. The
    // button's index in its row is taken as the type.
    return [change = reactions.change, add](int type) { change(static_cast<PendingPoints::Type>(type), add); };
}

} // namespace

PointControls::PointControls(const std::string& root, const gui::String& layout, const Reactions& reactions)
    : m_free(this, root + "/free"), m_values(this, root + "/value", 0),
      m_more(this, root + "/more", 0, CEGUI::PushButton::EventClicked, changing(reactions, true)),
      m_less(this, root + "/less", 0, CEGUI::PushButton::EventClicked, changing(reactions, false)),
      m_confirm(this, root + "/confirm", reactions.confirm)
{
    // Made before bindWindows, so that this button is bound together with the others.
    if (reactions.recommend)
        m_recommend.emplace(this, root + "/recommend", reactions.recommend);
    bindWindows(layout);
    for (const auto* row : {&m_more, &m_less})
        for (const auto& button : *row)
            ui::takeQuickTaps(*button);
}

void PointControls::show(const Attributes* attributes, const PendingPoints& points, bool areSent)
{
    m_showsSent = areSent;
    const int free = attributes ? valueOr(*attributes, AttrType::POINT) : 0;
    const int64_t left = int64_t{free} - points.sum();
    ui::setText(*m_free, std::to_string(left));
    for (int index = 0; index < m_values.size(); ++index) {
        const auto type = static_cast<PendingPoints::Type>(index);
        std::string text = attributes ? std::to_string(valueOr(*attributes, points.attributeOf(type))) : "";
        if (points[type] > 0)
            text += "[colour='FF00FF00']+" + std::to_string(points[type]);
        ui::setText(*m_values[index], text);
        m_more[index]->setEnabled(left > 0 && !areSent);
        m_less[index]->setEnabled(points[type] > 0 && !areSent);
    }
    m_confirm->setEnabled(points.sum() > 0 && !areSent);
    // Looks at the free points, not at what is left: with 5 free and 5 pending the buttons that
    // add are off, but this one stays on.
    if (m_recommend)
        (*m_recommend)->setEnabled(free > 0 && !areSent);
}
