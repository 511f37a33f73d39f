/*
 * Moves and draws plants made of several pictures. Once a frame, animate gives each node a
 * placement for its pivot, a motion that adds its own sway, and a drawn matrix that leads from the
 * picture to the screen; Render then uses only the last. The first node is the root, and the
 * others are attached to it, so it has to be updated before them. The node list must not be empty.
 */
#include "engine/world/map/plants.h"

#include "base/random.h"
#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "engine/world/map/map_picture.h"

namespace Lorivane {
namespace {

QZMATRIX3 placedAt(FPOINT point, float scale)
{
    // Points are row vectors, so the shift stands in the third row and the left factor of a
    // product works first.
    return {scale, 0, 0, 0, scale, 0, point.x, point.y, 1};
}

void setMotion(LkoTreeNode& node, const QZMATRIX3& motion)
{
    node.motion = motion;
    // The picture is first moved by minus its centre, so that this point lands on the pivot and
    // the motion turns about it.
    motion.Translation(&node.drawn, -node.centre.x, -node.centre.y);
}

// Needs the parent's matrices of the same step. StaysInPlace ignores the parent's sway,
// FollowsPivot takes over only the shifted position, and TurnsWithParent inherits the whole
// motion, which already contains the scale.
void attach(LkoTreeNode& node, const LkoTreeNode& parent, float scale)
{
    switch (node.attachMode) {
    case PLANTPICINFO::StaysInPlace: node.placement = placedAt(parent.placement.transform(node.pivot), scale); break;
    case PLANTPICINFO::FollowsPivot: node.placement = placedAt(parent.motion.transform(node.pivot), scale); break;
    case PLANTPICINFO::TurnsWithParent: parent.motion.Translation(&node.placement, node.pivot.x, node.pivot.y); break;
    }
}

} // namespace

// The part of a step beyond the range is dropped, and the sign of the speed is set, not flipped,
// so a value at the edge can't get stuck there. In a range of -5 to 5 with speed 10, 4.8 becomes 5
// after 0.1 s, and 4 after another 0.1 s.
float Swinging::advance(float seconds)
{
    value += speed * seconds;
    if (value > high) {
        value = high;
        speed = -std::abs(speed);
    } else if (value < low) {
        value = low;
        speed = std::abs(speed);
    }
    return value;
}

// `info.centre` counts from the middle of the picture: (3, -4) in a picture of 100 by 60 gives the
// point (53, 26). The shear range is built from one bound and lies evenly around 0.
LkoTreeNode::LkoTreeNode(const PLANTPICINFO& info, FPOINT pivot, std::vector<PictureBlock> blocks)
    : blocks(std::move(blocks)), pivot(pivot), centre(FPOINT(info.centre) + CPOINT(info.width / 2, info.height / 2)),
      size(CPOINT(info.width, info.height)), mode(info.mode), attachMode(info.attachMode),
      shearsAlongX(info.shearAxis == 0),
      glows(info.flags & PLANTPICINFO::kGlowsAtNight), swing{info.swing}, shear{{-float(info.shearBound),
                                                                                 float(info.shearBound),
                                                                                 float(info.shearSpeed)}},
      slideX{info.slideX}, slideY{info.slideY}
{
}

QZMATRIX3 LkoTreeNode::move(float seconds)
{
    constexpr float kRadiansPerDegree = 0.01745f;

    if (mode == PLANTPICINFO::Swing) {
        const float angle = swing.advance(seconds) * kRadiansPerDegree;
        return {std::cos(angle), std::sin(angle), 0, -std::sin(angle), std::cos(angle), 0, 0, 0, 1};
    }
    if (mode == PLANTPICINFO::Shear) {
        // The shear value is the shift across the whole picture, hence the division by its other
        // side. A value of 10 at a height of 200 gives 0.05, which moves a point 100 below the
        // pivot by 5.
        QZMATRIX3 sheared = QZMATRIX3::identity();
        (shearsAlongX ? sheared._21 : sheared._12) = shear.advance(seconds) / (shearsAlongX ? size.y : size.x);
        return sheared;
    }
    // A mode that is neither Swing nor Shear ends up here and slides.
    return QZMATRIX3::translation(slideX.advance(seconds), slideY.advance(seconds));
}

LkoTree::LkoTree(EngineBase* engine, std::vector<LkoTreeNode> nodes, QZCOLOR color)
    : MapItem(engine, Kind::Plant), m_nodes(std::move(nodes)), m_color(color)
{
    RandomBrightTime();
    // Sets the matrices before the first `animate`; with corner 0 and scale 1 they lead to map
    // coordinates.
    Update(0, {}, 1);
}

bool LkoTree::areShown(EngineBase& engine)
{
    return engine.GetConfigManager()->IsRenderNightEffectWithRenderTarget();
}

void LkoTree::Update(int milliseconds, CPOINT viewCorner, float scale)
{
    for (LkoTreeNode& node : m_nodes) {
        if (&node == &m_nodes.front())
            node.placement = placedAt((node.pivot - viewCorner) * scale, scale);
        else
            attach(node, m_nodes.front(), scale);
        // The node's own motion is the left factor, so it acts around the pivot before the
        // placement carries it to the screen.
        setMotion(node, node.move(milliseconds * 0.001f) * node.placement);
    }
}

// The swings are not advanced here, so a plant goes on from its old pose when `Update` takes over
// again.
void LkoTree::SimpleUpdate(CPOINT viewCorner, float scale)
{
    const FPOINT root = (m_nodes.front().pivot - viewCorner) * scale;
    for (LkoTreeNode& node : m_nodes)
        setMotion(node, placedAt(&node == &m_nodes.front() ? root : root + node.pivot, scale));
}

void LkoTree::RandomBrightTime()
{
    // Each glowing node draws its own times, so they don't all switch at once: on from 6,745,000
    // and off from 745,000, each up to 10,000 later.
    constexpr int kEarliestOn = 6'745'000, kEarliestOff = 745'000, kSpread = 10'000;

    for (LkoTreeNode& node : m_nodes) {
        if (node.glows) {
            node.brightOn = kEarliestOn + base::randomBelow(kSpread);
            node.brightOff = kEarliestOff + base::randomBelow(kSpread);
        }
    }
}

void LkoTree::animate(int milliseconds)
{
    EngineBase& engine = *GetEngineBase();
    const CRECT view = engine.GetViewport();
    if (engine.GetConfigManager()->IsEnableLinkedObjs())
        Update(milliseconds, {view.left, view.top}, engine.GetWorldScale());
    else
        SimpleUpdate({view.left, view.top}, engine.GetWorldScale());
}

bool LkoTree::CheckNeedDraw(const FRECT& rect, const QZMATRIX3& matrix, const FRECT& view)
{
    const FPOINT corners[] = {
        {rect.left, rect.top}, {rect.left, rect.bottom}, {rect.right, rect.bottom}, {rect.right, rect.top}};
    return std::ranges::any_of(corners, [&](FPOINT corner) { return view.PtInRect(matrix.transform(corner)); });
}

bool LkoTree::Render(Canvas*, bool mid)
{
    EngineBase& engine = *GetEngineBase();
    if (!areShown(engine))
        return true;
    // This is the view in screen coordinates, from (0, 0) to its scaled size, because `drawn`
    // leads to the screen too.
    const FRECT screen = toScreen(engine, engine.GetViewport());
    const QZCOLOR color = colorInPass(m_color, mid);
    for (const LkoTreeNode& node : m_nodes) {
        for (const PictureBlock& block : node.blocks) {
            const FRECT rect = block.rect;
            if (CheckNeedDraw(rect, node.drawn, screen))
                engine.GetRenderer()->LazyDrawPicture({.handle = block.picture->handle(),
                                                       .pRect = &rect,
                                                       .pMatrix = &node.drawn,
                                                       .pColor = &color,
                                                       .colorCount = 1});
        }
    }
    return true;
}

} // namespace Lorivane
