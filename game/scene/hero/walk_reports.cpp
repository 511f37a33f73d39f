/*
 * Sends the server a walk in pieces. begin() stores the route back to front and announces the
 * first stretch; reachNode() takes off the next node and, at the end of a stretch, announces the
 * one after it. Reached nodes gather in m_reached until tick() or stop() sends them and empties
 * the list.
 */
#include "game/scene/hero/walk_reports.h"

#include "app/session/send.h"
#include "game/scene/game_scene.h"
#include "game/scene/map/positions.h"
#include "protocol/move.h"

namespace game {
namespace {

constexpr float kStretchLength = 500;

template <class Report>
void sendWithNodes(Report& report, std::vector<Lorivane::CPOINT>& nodes)
{
    std::ranges::transform(nodes, std::back_inserter(report.path), posOf);
    report.sceneid = GetScene()->GetSceneID();
    Send(report);
    nodes.clear();
}

} // namespace

// `route` must not be empty, as its first node is read and taken off at the end. Nodes reached on
// an earlier walk stay in m_reached for the next report.
void WalkReports::begin(const astar::Path& route, CPOINT start, bool reported)
{
    m_ahead.clear();
    for (auto node = route.rbegin(); node != route.rend(); ++node)
        m_ahead.emplace_back(std::lround(node->x), std::lround(node->y));
    if (reported) {
        announceStretch(start, start);
        m_reached.push_back(m_ahead.back());
    }
    m_ahead.pop_back();
}

void WalkReports::announceStretch(CPOINT from, CPOINT position)
{
    float length = 0;
    m_stretchEnd = from;
    // The node that carries the length past 500 still belongs to the stretch: with nodes 300, 600
    // and 900 units along the way, it ends at 600.
    for (auto node = m_ahead.rbegin(); node != m_ahead.rend() && length <= kStretchLength; ++node)
        length += Lorivane::distance(std::exchange(m_stretchEnd, *node), *node);

    kestal::gsp::move::CRoleMove stretch;
    stretch.srcpos = posOf(position);
    stretch.destpos = posOf(m_stretchEnd);
    stretch.sceneid = GetScene()->GetSceneID();
    Send(stretch);
}

void WalkReports::reachNode(CPOINT position, bool reported)
{
    if (m_ahead.empty())
        return;
    const CPOINT node = m_ahead.back();
    m_ahead.pop_back();
    if (!reported)
        return;
    if (node == m_stretchEnd && hasNodesAhead())
        announceStretch(node, position);
    m_reached.push_back(node);
}

void WalkReports::stop(CPOINT position, bool reported)
{
    // At the end of a route no node is ahead and nothing is sent; tick() then delivers the last
    // nodes.
    if (hasNodesAhead() && reported) {
        kestal::gsp::move::CRoleStop report;
        report.pos = posOf(position);
        sendWithNodes(report, m_reached);
    }
    dropRoute();
}

void WalkReports::tick(int delta, CPOINT position, bool moving, bool reported)
{
    if ((m_untilCheck -= delta) > 0)
        return;
    m_untilCheck = kCheckMs;
    // A standing player reports once more if nodes are left over, then falls silent.
    if (reported && (moving || !m_reached.empty())) {
        kestal::gsp::move::CCheckMove report;
        report.curpos = posOf(position);
        sendWithNodes(report, m_reached);
    }
}

void WalkReports::reset()
{
    dropRoute();
    m_reached.clear();
}

} // namespace game
