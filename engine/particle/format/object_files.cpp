/*
 * Reads and writes the binary files beside particle descriptions: paths, picture fragments,
 * emitter parameters and groups. Each marshal writes a single, fixed layout, while the unmarshal
 * of paths and fragments also follows older versions and skips or leaves out what those lack.
 * Lists are stored as a count followed by their elements, and the order of the stream operations
 * is the file format, so both directions have to change together.
 */
#include "engine/particle/format/object_files.h"

namespace Lorivane {
namespace {

constexpr size_t kNumberSize = 4;
constexpr int32_t kVertexFileVersion = 4;
constexpr int32_t kOnlyVersion = 1;

template <class Element>
int32_t countOf(const Element& list)
{
    return static_cast<int32_t>(list.size());
}

XOStream& operator<<(XOStream& out, const LINE& line)
{
    return out << line.start << line.end;
}

const XIStream& operator>>(const XIStream& in, LINE& line)
{
    return in >> line.start >> line.end;
}

// For elements that are as large in the file as in memory.

template <class Element>
void writeList(XOStream& out, const std::vector<Element>& list)
{
    out << countOf(list);
    for (const Element& element : list)
        out << element;
}

// Adds to what the list already holds; a caller that wants only the file's elements has to clear
// it first. The size given to popCount is what one element takes in the file.
template <class Element>
void appendList(const XIStream& in, std::vector<Element>& list)
{
    for (size_t left = in.popCount(sizeof(Element)); left > 0; --left)
        in >> list.emplace_back();
}

} // namespace

void CPslPathObject::marshal(XOStream& out) const
{
    // Always the newest layout, so it must not claim to be an older one.
    out << std::max(version, 3) << isFullPath << isStraight;
    // A file holds just one of the two lists, and this flag tells the reader which.
    if (isFullPath)
        return writeList(out, points);
    out << countOf(keyPoints);
    for (const PATHPOINT& key : keyPoints)
        out << key.position << key.second << key.incoming << key.outgoing << key.value;
}

void CPslPathObject::unmarshal(const XIStream& in)
{
    in >> version >> isFullPath;
    isStraight = version > 1 ? in.pop<int32_t>() : 0;
    // appendList would add to old points, and resize would keep old key points along with their
    // `value`, which files before version 3 don't set.
    points.clear();
    keyPoints.clear();
    if (isFullPath)
        return appendList(in, points);
    // Four points are the least a key point takes; from version 3 on another number follows them.
    keyPoints.resize(in.popCount(4 * sizeof(POINT)));
    for (PATHPOINT& key : keyPoints) {
        in >> key.position >> key.second >> key.incoming >> key.outgoing;
        if (version >= 3)
            in >> key.value;
    }
}

void PSVertexsObject::marshal(XOStream& out) const
{
    out << kVertexFileVersion << shapeType << values[0] << values[1] << values[2] << countOf(shapes);
    for (const SHAPE& shape : shapes) {
        out << countOf(shape.outline) << shape.anchor.x << shape.anchor.y;
        for (const Vertex& vertex : shape.outline)
            out << vertex.x << vertex.y;
    }
}

void PSVertexsObject::unmarshal(const XIStream& in)
{
    // The version is not kept, since writing uses the newest layout anyway. Fields that an older
    // file lacks keep what they held before.
    const auto version = in.pop<int32_t>();
    if (version >= 2)
        in >> shapeType >> values[0] >> values[1];
    if (version >= 4)
        in >> values[2];

    // Up to version 2 another eight bytes stand before each point, the anchor included, and are
    // skipped.
    const auto read = [&in, version](Vertex& vertex) {
        if (version <= 2)
            in.take(sizeof(Vertex));
        in >> vertex.x >> vertex.y;
    };
    shapes.assign(in.popCount(kNumberSize + sizeof(Vertex)), {});
    for (SHAPE& shape : shapes) {
        // The outline's count comes before the anchor in the file and its points after it, so
        // these three steps can't be reordered.
        shape.outline.resize(in.popCount(sizeof(Vertex)));
        read(shape.anchor);
        std::ranges::for_each(shape.outline, read);
    }
}

void CPsParamObject::marshal(XOStream& out) const
{
    out << kOnlyVersion << m_fEmitterSpinAngle << m_fLineLength << m_fRctWidth << m_fRctHeight;
    writeList(out, m_rctBlindAreas);
    writeList(out, m_blockLines);
    writeList(out, m_reflectLines);
}

// The four numbers are replaced, but the lists grow with each reading.
void CPsParamObject::unmarshal(const XIStream& in)
{
    in.take(kNumberSize); // the version
    in >> m_fEmitterSpinAngle >> m_fLineLength >> m_fRctWidth >> m_fRctHeight;
    appendList(in, m_rctBlindAreas);
    appendList(in, m_blockLines);
    appendList(in, m_reflectLines);
}

void pslgroupobject::marshal(XOStream& out) const
{
    out << kOnlyVersion << countOf(groups);
    for (const PSLGROUP& group : groups) {
        // The length counts bytes, not characters: "ab" is written as 8, without a closing zero.
        out << static_cast<int32_t>(group.name.size() * kNumberSize);
        for (const wchar_t c : group.name)
            out << static_cast<int32_t>(c);
        out << group.first << group.second;
    }
}

void pslgroupobject::unmarshal(const XIStream& in)
{
    in.take(kNumberSize); // the version
    for (size_t left = in.popCount(3 * kNumberSize); left > 0; --left) {
        PSLGROUP& group = groups.emplace_back();
        // The whole name is taken from the stream at once, so the two numbers after it are found
        // even when a zero ends the name early. Fewer than four bytes left over at its end are
        // ignored.
        for (base::ByteView name = in.take(in.pop_byte_32()); name.size() >= kNumberSize;
             name = name.subspan(kNumberSize)) {
            const auto c = base::loadLE<int32_t>(name.data());
            if (c == 0)
                break;
            group.name += static_cast<wchar_t>(c);
        }
        in >> group.first >> group.second;
    }
}

} // namespace Lorivane
