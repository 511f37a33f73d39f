/*
 * Turns objects into bytes and back: the loaders fetch the content from their source and leave the
 * parsing to LoadFromMem(), which turns exceptions into false. Saving goes through SaveToMem() in
 * the same way.
 */
#include "engine/io/pobject.h"

#include "base/paths.h"
#include "base/utf8.h"
#include "engine/io/file_helpers.h"
#include "engine/io/resource_file.h"

namespace Lorivane {

bool PObject::LoadFromMem(const XBuffer& buffer)
{
    try {
        unmarshal(XIStream(buffer));
        return true;
    } catch (const XMarshal::Exception&) {
        return false;
    } catch (const std::bad_alloc&) {
        return false;
    }
}

bool PObject::Load(const std::wstring& path)
{
    const std::optional<XBuffer> content = readResource(path);
    return content && LoadFromMem(*content);
}

bool PObject::Load(PFS::CBaseFile* file)
{
    const std::optional<XBuffer> content = file ? readResource(*file) : std::nullopt;
    return content && LoadFromMem(*content);
}

bool PObject::Load(std::FILE* file)
{
    return file && LoadFromMem(FileBuffer(file));
}

bool PObject::LoadFromNativePath(const std::wstring& name)
{
    const FileBuffer content(CFileUtil::MakePath(CFileUtil::GetCacheDir(), base::toUtf8(name)).c_str());
    // FileBuffer is empty both for a missing file and for an empty one, so either counts as a
    // failure here.
    return !content.empty() && LoadFromMem(content);
}

bool PObject::SaveToMem(XBuffer& out) const
{
    try {
        XOStream stream;
        marshal(stream);
        // Assigned only once marshal() is through, so an exception leaves `out` alone.
        out = stream;
        return true;
    } catch (const XMarshal::Exception&) {
        return false;
    }
}

bool PObject::Save(std::FILE* file) const
{
    XBuffer content;
    // FWrite() refuses a size of 0, so an object without any bytes answers false.
    return file && SaveToMem(content) && FWrite(file, content.constbegin(), content.size());
}

} // namespace Lorivane
