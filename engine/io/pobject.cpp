#include "engine/io/pobject.h"

#include "base/paths.h"
#include "base/utf8.h"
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
    if (!file)
        return false;
    std::rewind(file);
    XOStream content;
    uint8_t chunk[8192];
    while (const size_t count = std::fread(chunk, 1, sizeof chunk, file))
        content.push_byte(chunk, count);
    return !std::ferror(file) && LoadFromMem(content);
}

bool PObject::LoadFromNativePath(const std::wstring& name)
{
    const std::string path = CFileUtil::MakePath(CFileUtil::GetCacheDir(), base::toUtf8(name));
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
    return Load(file.get());
}

bool PObject::SaveToMem(XBuffer& out) const
{
    try {
        XOStream stream;
        marshal(stream);
        out = stream;
        return true;
    } catch (const XMarshal::Exception&) {
        return false;
    }
}

bool PObject::Save(std::FILE* file) const
{
    XBuffer content;
    return file && SaveToMem(content) && !content.empty() &&
           std::fwrite(content.constbegin(), content.size(), 1, file) == 1;
}

} // namespace Lorivane
