/*
 * Reads and writes the picture, plant and distortion files that map objects are made from. Reading
 * starts from default values and then follows the version number, so a field that an old file
 * lacks keeps its default. Old forms are converted on the way in. Writing has one form, the
 * newest, so saving an old file upgrades it.
 */
#include "engine/world/map/format/object_files.h"

#include "base/utf8.h"
#include "engine/base/bounded.h"
#include "engine/world/map/format/reading.h"

namespace Lorivane {
namespace {

const std::wstring kMapFolder = L"/map";

/// Old files count a path's bytes.
std::wstring popLegacyPath(const XIStream& in)
{
    // The count is in bytes and a UTF-16 unit has two, hence the halving below.
    const base::ByteView bytes = in.take(in.pop_byte_32());
    return base::fromUtf16LE(bytes.data(), bytes.size() / 2);
}

/// Old plants shear about one end of the picture, which the axis chose.
void convertOldShear(PLANTPICINFO& plant)
{
    // Pivot minus centre stays the same, so the picture's place is kept. With height 100, a set
    // axis, pivot (10, 20) and centre (0, 10), the end is -50, the pivot becomes (10, -40) and the
    // centre (0, -50). The order matters, as the old axis and centre are used before they are
    // replaced.
    const int end = plant.shearAxis ? -(plant.height / 2) : plant.height / 2;
    plant.pivot = plant.pivot + CPOINT(0, end) - plant.centre;
    plant.centre = {0, end};
    plant.shearAxis = 0;
}

void readPlant(const XIStream& in, int version, PLANTPICINFO& plant)
{
    if (version < 9)
        plant.picture = kMapFolder + popLegacyPath(in);
    else
        in >> plant.picture;
    plant.main = popFlag(in);
    // Versions 2 to 4 keep this as a flag here; from 5 it is a number after the shear axis.
    if (version >= 2 && version <= 4)
        plant.attachMode = popFlag(in);
    in >> plant.width >> plant.height;
    if (version > 5)
        in >> plant.flags;
    in >> plant.point1 >> plant.centre >> plant.pivot >> plant.swing.low >> plant.swing.high >> plant.swing.speed;
    in >> plant.mode >> plant.shearAxis;
    if (plant.mode == PLANTPICINFO::Shear && version <= 3)
        convertOldShear(plant);
    if (version > 4)
        in >> plant.attachMode;
    in >> plant.shearBound >> plant.shearSpeed;
    if (version > 7) {
        in >> plant.slideX.low >> plant.slideX.high >> plant.slideY.low >> plant.slideY.high;
        in >> plant.slideX.speed >> plant.slideY.speed;
    }
}

void writePlant(XOStream& out, const PLANTPICINFO& plant)
{
    out << plant.picture << uint8_t{plant.main} << plant.width << plant.height << plant.flags;
    out << plant.point1 << plant.centre << plant.pivot << plant.swing.low << plant.swing.high << plant.swing.speed;
    out << plant.mode << plant.shearAxis << plant.attachMode << plant.shearBound << plant.shearSpeed;
    out << plant.slideX.low << plant.slideX.high << plant.slideY.low << plant.slideY.high;
    out << plant.slideX.speed << plant.slideY.speed;
}

} // namespace

std::wstring PImg::blockPath(const std::wstring& path, size_t block)
{
    // The array's size includes the closing null, so this is 4: "a.img" with block 3 gives "a_3".
    constexpr size_t kExtension = std::size(".img") - 1;
    return path.substr(0, path.size() - std::min(path.size(), kExtension)) + L'_' + std::to_wstring(block);
}

void PImg::unmarshal(const XIStream& in)
{
    ResetImgObject();
    readAll(in >> version >> origin, basePoints);
    readList(in >> blockRows >> blockColumns, blocks);
    in >> reserved >> width >> height;
    // These versions hold a list of rectangles that is stepped over to reach what follows.
    if (version == 4 || version == 5)
        in.take(in.popCount(sizeof(CRECT)) * sizeof(CRECT));
    if (version > 5)
        readList(in, outline);
    if (version > 4)
        in >> textureFormat >> fourCC;
}

void PImg::marshal(XOStream& out) const
{
    writeAll(out << kVersion << origin, basePoints);
    writeList(out << blockRows << blockColumns, blocks);
    writeList(out << reserved << width << height, outline);
    out << textureFormat << fourCC;
}

void PLinkedObject::unmarshal(const XIStream& in)
{
    // The least a plant takes in the oldest layout: 4 bytes for an empty path, 1 for the flag, 8
    // for the size, 24 for three points, 12 for the swing and 16 for mode, axis, bound and speed.
    constexpr size_t kShortestPlant = 65;

    *this = {};
    readAll(in >> version >> origin, basePoints);
    if (version > 2)
        readAll(in, numbers);
    if (version > 6) {
        flag = popFlag(in);
        readAll(in, factors);
    }
    plants.resize(in.popCount(kShortestPlant));
    for (size_t index = 0; index < plants.size(); ++index) {
        readPlant(in, version, plants[index]);
        // The last one marked wins; with none marked, the index stays 0.
        if (plants[index].main)
            mainPlant = index;
    }
}

void PLinkedObject::marshal(XOStream& out) const
{
    writeAll(out << kVersion << origin, basePoints);
    writeAll(out, numbers);
    writeAll(out << uint8_t{flag}, factors);
    writeCount(out, plants.size());
    for (const PLANTPICINFO& plant : plants)
        writePlant(out, plant);
}

void PDistortionObject::unmarshal(const XIStream& in)
{
    *this = {};
    const int version = in.pop<int32_t>();
    if (version < 3)
        mesh.picture = popLegacyPath(in);
    else
        hasSecondPicture = popFlag(in >> mesh.picture >> mesh.secondPicture);
    // Version 3 already has the new strings but still leaves out the folder. An empty path stays
    // empty.
    for (std::wstring* path : {&mesh.picture, &mesh.secondPicture})
        if (version <= 3 && !path->empty())
            path->insert(0, kMapFolder);

    mesh.meshType = static_cast<QZDISTORTIONMESHTYPE>(in.pop<int32_t>());
    in >> mesh.strength;
    if (version > 1) {
        readList(in, mesh.controlPoints);
    } else if (version == 1) {
        // A single amplitude becomes a flat line over the whole length.
        const float amplitude = in.pop<float>();
        mesh.controlPoints = {{0, amplitude}, {1, amplitude}};
    }
    in >> mesh.period;
}

void PDistortionObject::marshal(XOStream& out) const
{
    out << kVersion << mesh.picture << mesh.secondPicture << uint8_t{hasSecondPicture};
    writeList(out << int32_t{mesh.meshType} << mesh.strength, mesh.controlPoints);
    out << mesh.period;
}

} // namespace Lorivane
