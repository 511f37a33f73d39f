#pragma once

#include "engine/io/pobject.h"

#include <array>

// The files that a map's objects are made from. Every version is read; the newest is written.

namespace Lorivane {

/// The first and the third are the ends of the line on which the object stands.
using BasePoints = std::array<CPOINT, 4>;

/// A ".img": a large picture, cut into blocks that are files of their own.
class PImg : public PObject {
public:
    static constexpr int kVersion = 6;

    /// The file with the pixels of a block of the picture at `path`.
    static std::wstring blockPath(const std::wstring& path, size_t block);

    void unmarshal(const XIStream& in) override;
    void marshal(XOStream& out) const override;
    void ResetImgObject() { *this = {}; }

    int version = kVersion;
    CPOINT origin;
    BasePoints basePoints;
    int blockRows = 0;
    int blockColumns = 0;
    std::vector<CRECT> blocks; ///< Within the picture, row by row.
    int reserved = 0;
    int width = 0;
    int height = 0;
    std::vector<CPOINT> outline;
    int textureFormat = 4;
    uint32_t fourCC = 0x35545844; // "DXT5"
};

/// A value that goes back and forth. The sign of the speed, which is for a second, is its direction.
struct SwingRange {
    float low = 0;
    float high = 0;
    float speed = 0;
};

/// One picture of a plant, and how it moves.
struct PLANTPICINFO {
    enum Mode : int32_t { Swing, Shear, Slide };
    enum AttachMode : int32_t { StaysInPlace, FollowsPivot, TurnsWithParent };
    static constexpr int kGlowsAtNight = 1;

    std::wstring picture;
    bool main = false;
    int width = 0;
    int height = 0;
    int flags = 0;
    CPOINT point1;
    CPOINT centre;              ///< What lies on the pivot, from the middle of the picture.
    CPOINT pivot;               ///< From the pivot of the main picture.
    SwingRange swing{-1, 1, 1}; ///< Degrees.
    int mode = Swing;           ///< An unknown one slides.
    int shearAxis = 0;          ///< With 0, x moves with y.
    int attachMode = StaysInPlace;
    int shearBound = 5;
    int shearSpeed = 5;
    SwingRange slideX{-2, 2, 2};
    SwingRange slideY{0, 0, 2};
};

/// A plant of several pictures that sway together.
class PLinkedObject : public PObject {
public:
    static constexpr int kVersion = 9;

    void unmarshal(const XIStream& in) override;
    void marshal(XOStream& out) const override;

    int version = kVersion;
    CPOINT origin;
    BasePoints basePoints;
    // Carried for the tools.
    std::array<int32_t, 4> numbers = {};
    bool flag = false;
    std::array<float, 2> factors = {};

    std::vector<PLANTPICINFO> plants;
    size_t mainPlant = 0;
};

/// Which way the corners of the mesh move, and whether the wave runs along its columns or its rows. An unknown type
/// moves sideways by rows, and up and down by columns.
enum QZDISTORTIONMESHTYPE : int32_t { QZDMT_COLUMNS_Y, QZDMT_COLUMNS_XY, QZDMT_ROWS_X, QZDMT_ROWS_XY };

struct DistortionEffectParam {
    QZDISTORTIONMESHTYPE meshType = QZDMT_COLUMNS_Y;
    float strength = 0.2f; ///< Radians of the wave to a cell.
    /// The amplitude in cells, over the picture's length from 0 to 1.
    std::vector<FPOINT> controlPoints = {{0, 1}, {1, 1}};
    float period = 2; ///< Seconds.
    float phase = 0;  ///< Not in the file.
};

/// A picture that is drawn through a waving mesh.
class PDistortionObject : public PObject {
public:
    static constexpr int kVersion = 4;

    struct DISTORTIONMESHOBJ : DistortionEffectParam {
        std::wstring picture;
        std::wstring secondPicture; ///< For the night.
    };

    void unmarshal(const XIStream& in) override;
    void marshal(XOStream& out) const override;

    DISTORTIONMESHOBJ mesh;
    bool hasSecondPicture = false;
};

} // namespace Lorivane
