/*
 * Fetches a package file through the engine's file manager and parses it as XML.
 */
#include "engine/io/resource_document.h"

#include "engine/core/engine_base.h"
#include "engine/io/file_io_manager.h"

namespace Lorivane {

ResourceDocument::ResourceDocument(EngineBase& engine, const std::wstring& path)
{
    XBuffer file;
    m_wasRead = engine.GetFileIOManager()->GetFileImage(path, file);
    // Text that doesn't parse leaves no root, while wasRead() stays true.
    if (m_wasRead && m_reader.OpenData(file.constbegin(), file.size()) != 0)
        m_reader.CloseFile();
}

} // namespace Lorivane
