/*
 * Reads key tables from XML: each child element gives a frame and one number for each component of
 * the value. Insert sorts by frame, so the elements may come in any order, and reading adds to the
 * keys already there.
 */
#include "engine/effect/key_table.h"

#include "engine/base/bounded.h"
#include "xmlio/node.h"

namespace Lorivane {
namespace {

using XMLIO::CINode;

constexpr double kLargestNumber = 1e9;

float number(const CINode& key, std::wstring_view attribute)
{
    return static_cast<float>(NormalizeParam(-kLargestNumber, key.GetFloatAttribute(attribute), kLargestNumber));
}

// The attribute names fill Value's braces in order, so x="3" y="4" at frame 10 becomes the key 10
// with {3, 4}. The elements' own names are not looked at.
template <class Value, class... Names>
void readKeys(CKeyTable<Value>& table, const CINode& element, Names... attributes)
{
    for (const CINode key : element.children())
        if (key.isElement())
            table.Insert(number(key, L"frame"), Value{number(key, attributes)...});
}

} // namespace

void CPosKeyTable::operator<<(const CINode& element)
{
    readKeys(*this, element, L"x", L"y");
}

void CRotationKeyTable::operator<<(const CINode& element)
{
    readKeys(*this, element, L"z");
}

void CAlphaKeyTable::operator<<(const CINode& element)
{
    readKeys(*this, element, L"a");
}

void CColorKeyTable::operator<<(const CINode& element)
{
    // "b" goes where a QZCOLOR has red, because that byte is blue on the screen.
    readKeys(*this, element, L"b", L"g", L"r", L"a");
}

void CDivideKeyTable::operator<<(const CINode& element)
{
    readKeys(*this, element, L"d");
}

} // namespace Lorivane
