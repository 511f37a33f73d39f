#pragma once

#include "engine/base/matrix.h"
#include "engine/world/map/format/object_files.h"
#include "engine/world/map/map_item.h"

namespace Lorivane {

/// A value that goes back and forth in its range.
struct Swinging : SwingRange {
    float advance(float seconds);

    float value = 0;
};

/// One picture of a plant.
struct LkoTreeNode {
    /// `pivot` is on the map for the main picture, and else from the main picture's pivot.
    LkoTreeNode(const PLANTPICINFO& info, FPOINT pivot, std::vector<PictureBlock> blocks);

    /// Moves on, and answers the picture's own motion about its pivot.
    QZMATRIX3 move(float seconds);

    std::vector<PictureBlock> blocks;
    FPOINT pivot;
    FPOINT centre; ///< The point of the picture that lies on the pivot.
    FPOINT size;
    int mode;
    int attachMode;
    bool shearsAlongX;
    bool glows;
    Swinging swing, shear, slideX, slideY;
    // When in the game's day a glowing picture is switched.
    int brightOn = 0;
    int brightOff = 0;

    QZMATRIX3 placement; ///< Of the pivot.
    QZMATRIX3 motion;    ///< From around the pivot to the screen.
    QZMATRIX3 drawn;     ///< From the picture to the screen.
};

/// A plant: a main picture, and others that hang on it and sway.
class LkoTree final : public MapItem {
public:
    /// The first node is the main one.
    LkoTree(EngineBase* engine, std::vector<LkoTreeNode> nodes, QZCOLOR color);

    /// Plants are drawn only with this setting.
    static bool areShown(EngineBase& engine);
    /// Whether a corner of the transformed rectangle lies in the view.
    static bool CheckNeedDraw(const FRECT& rect, const QZMATRIX3& matrix, const FRECT& view);

    void Update(int milliseconds, CPOINT viewCorner, float scale);
    /// Places the pictures without any motion.
    void SimpleUpdate(CPOINT viewCorner, float scale);
    void RandomBrightTime();

    void animate(int milliseconds) override;
    using MapItem::Render;
    bool Render(Canvas* canvas, bool mid) override;

    const std::vector<LkoTreeNode>& nodes() const { return m_nodes; }

private:
    std::vector<LkoTreeNode> m_nodes;
    QZCOLOR m_color;
};

} // namespace Lorivane
