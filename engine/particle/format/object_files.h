#pragma once

#include "engine/io/pobject.h"
#include "engine/particle/particle_geometry.h"

// The binary files that go with particle descriptions. Every number takes four bytes, and each file starts with its
// version. What is marked as unused is only carried from reading to writing.

namespace Lorivane {

/// A key point of a path, with the handles of the curves on both sides.
struct PATHPOINT {
    POINT position;
    POINT second; ///< Unused.
    POINT incoming;
    POINT outgoing;
    int32_t value = 0; ///< Unused.
};

/// A path: either all of its points, or key points.
struct CPslPathObject : PObject {
    void marshal(XOStream& out) const override;
    void unmarshal(const XIStream& in) override;

    int32_t version = 3;
    int32_t isFullPath = 0;
    int32_t isStraight = 0; ///< The key points are the path; there are no curves between them.
    std::vector<POINT> points;
    std::vector<PATHPOINT> keyPoints;
};

using Vertex = FPOINT;

/// A fragment of a picture, in fractions of the picture's width and height.
struct SHAPE {
    std::vector<Vertex> outline;
    Vertex anchor; ///< It is placed by, and turns about, this point.
};

enum PSLSHAPETYPE : int32_t {
    PSLSHAPETYPE_VORONOI = 1,
    PSLSHAPETYPE_RECTANGLE,
    PSLSHAPETYPE_TRIANGLE,
    PSLSHAPETYPE_2PIC
};

/// How a picture breaks.
struct PSVertexsObject : PObject {
    void marshal(XOStream& out) const override;
    void unmarshal(const XIStream& in) override;

    std::vector<SHAPE> shapes;
    int32_t shapeType = PSLSHAPETYPE_VORONOI; ///< Unused.
    int32_t values[3] = {};                   ///< Unused.
};

/// A part of a PSModifyParam. Reading appends to the lists.
struct CPsParamObject : PObject {
    void marshal(XOStream& out) const override;
    void unmarshal(const XIStream& in) override;

    float m_fEmitterSpinAngle = 0;
    float m_fLineLength = -1;
    float m_fRctWidth = -1;
    float m_fRctHeight = -1;
    std::vector<CRECT> m_rctBlindAreas;
    std::vector<LINE> m_blockLines;
    std::vector<LINE> m_reflectLines;
};

struct PSLGROUP {
    std::wstring name;
    int32_t first = 0;  ///< Unused.
    int32_t second = 0; ///< Unused.
};

/// Reading appends to the list.
struct pslgroupobject : PObject {
    void marshal(XOStream& out) const override;
    void unmarshal(const XIStream& in) override;

    std::vector<PSLGROUP> groups;
};

} // namespace Lorivane
