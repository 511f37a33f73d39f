#include "pfs/update/version_info.h"

#include "pfs/file.h"
#include "pfs/memory_file.h"
#include "pfs/native/file_io.h"
#include "pfs/native_file.h"
#include "pfs/out_log.h"
#include "pfs/string_helper.h"
#include "pfs/update/patch_catalogue.h"
#include "xmlio/file_reader.h"
#include "xmlio/writer.h"

namespace PFSX {
namespace {

using namespace PFS;

bool failLogged(std::string_view line)
{
    logToSystem(line);
    return false;
}

template <class File>
bool readDownloaded(const std::wstring& folder, CVersionInfo& info, std::string_view emptyFolderLine)
{
    if (folder.empty()) {
        setLastError(EC_EMPTY_PATH);
        return failLogged(emptyFolderLine);
    }
    File file;
    if (!file.Open(folder + std::wstring(kVersionMetaFileName)))
        return failLogged("download file open failed");
    return info.LoadFrom(file) || failLogged("download file LoadFrom failed");
}

} // namespace

bool Version2String(unsigned version, std::wstring& text)
{
    using std::to_wstring;
    text = to_wstring(version >> 24) + L'.' + to_wstring(version >> 16 & 0xFF) + L'.' + to_wstring(version & 0xFFFF);
    return true;
}

bool String2Version(std::wstring_view text, unsigned& version)
{
    std::vector<int> pieces;
    GetIntVectorFromStr(pieces, text, L'.');
    pieces.resize(3);
    version = pieces[0] << 24 | (pieces[1] & 0xFF) << 16 | pieces[2];
    return std::ranges::count(text, L'.') == 2;
}

bool CVersionInfo::ReadNode(const XMLIO::CINode& root)
{
    version = root.GetUIntAttribute(L"version");
    if (version == 0)
        return false;
    lastVersion = root.GetUIntAttribute(L"lastversion");
    hash = root.attribute(L"hash");
    releaseDate = root.GetIntAttribute(L"release-date");
    size = root.GetFloatAttribute(L"size");
    updateSize = root.GetFloatAttribute(L"updatesize");
    luv = root.GetUIntAttribute(L"luv");
    valid = root.attribute(L"valid") != L"false" && root.attribute(L"valid") != L"0";

    for (const XMLIO::CINode child : root.children()) {
        if (child.name() == L"server")
            AddUpdateInfo({child.GetIntAttribute(L"type"), child.GetAttribute(L"url"), child.GetAttribute(L"network")});
        else if (child.name() == L"serverversion")
            verUpdateServers.push_back(child.GetAttribute(L"url"));
        else if (child.name() == L"updatelog")
            updateLog = child.subText();
    }
    return true;
}

bool CVersionInfo::LoadFrom(CBaseFile& file)
{
    XMLIO::CFileReader reader;
    if (const int code = reader.OpenFile(file)) {
        setLastError(ErrorCodeXML2PFS(code));
        return failLogged("download file LoadFrom EC_SUCCESS failed");
    }
    return ReadNode(reader.GetRootNode()) || failLogged("download file LoadFrom ReadNode failed");
}

bool CVersionInfo::WriteNode(XMLIO::SLIM_XML::CSlimXmlWriter& writer, int serverType) const
{
    std::wstring versionText;
    Version2String(version, versionText);

    XMLIO::SLIM_XML::CSlimXmlNode root, element;
    writer.ConstructRootNode(L"data", root);
    root.SetAttribute(L"version", std::to_wstring(version));
    root.SetAttribute(L"versionstring", versionText);
    root.SetAttribute(L"lastversion", std::to_wstring(lastVersion));
    root.SetAttribute(L"hash", hash);
    root.SetAttribute(L"release-date", std::to_wstring(releaseDate));
    root.SetAttribute(L"size", CStringHelper::Double2String(size));
    root.SetAttribute(L"updatesize", CStringHelper::Double2String(updateSize));
    if (luv != 0)
        root.SetAttribute(L"luv", std::to_wstring(luv));
    if (!valid)
        root.SetAttribute(L"valid", L"false");

    for (const auto& [type, server] : updateServers) {
        if (serverType != kAllServers && type != serverType)
            continue;
        root.CreateSubElement(L"server", element);
        element.SetAttribute(L"type", std::to_wstring(serverType == kAllServers ? type : 0));
        element.SetAttribute(L"url", server.url);
        if (!server.network.empty())
            element.SetAttribute(L"network", server.network);
    }
    for (const std::wstring& url : verUpdateServers) {
        root.CreateSubElement(L"serverversion", element);
        element.SetAttribute(L"url", url);
    }
    return true;
}

bool CVersionInfo::WriteTo(CDataBlock& block, int serverType) const
{
    XMLIO::SLIM_XML::CSlimXmlWriter writer;
    WriteNode(writer, serverType);
    return report(ErrorCodeXML2PFS(writer.SaveTo(block)));
}

bool CVersionInfo::SaveTo(CBaseFile& file, int serverType) const
{
    // The files in the field start with two byte-order marks: this one and the document's own.
    CDataBlock document;
    return WriteTo(document, serverType) && writeAll(file, base::bytesOf("\xFF\xFE")) &&
           writeAll(file, document.bytes());
}

void CVersionInfo::Close()
{
    *this = {.valid = false, .verUpdateServers = std::move(verUpdateServers)};
}

const VersionUpdateInfo* CVersionInfo::GetUpdateInfoByType(int type) const
{
    if (updateServers.empty())
        return nullptr;
    const auto found = updateServers.find(static_cast<unsigned>(type) % updateServers.size());
    return &(found == updateServers.end() ? updateServers.begin() : found)->second;
}

std::wstring CVersionInfo::GetVerUpdateServer(int index) const
{
    return verUpdateServers.empty() ? L"" : verUpdateServers[static_cast<unsigned>(index) % verUpdateServers.size()];
}

bool WriteVersionMetaFile(std::wstring_view nativePath, const CVersionInfo& info, int serverType)
{
    const auto fill = [&](CBaseFile& file) { return codeOf(info.SaveTo(file, serverType)); };
    return report(CFileIO::replaceFile(std::wstring(nativePath), fill));
}

bool ReadVersionMetaFile(std::wstring_view path, CVersionInfo& info)
{
    CFile file;
    return path.empty() ? report(EC_EMPTY_PATH) : file.Open(path) && info.LoadFrom(file);
}

bool GetFileVersion(const std::wstring& folder, CVersionInfo& info)
{
    return readDownloaded<CSyncFile>(folder, info, "download GetFileVersion dir empty");
}

bool GetNativeFileVersion(const std::wstring& nativeFolder, CVersionInfo& info)
{
    return readDownloaded<CNativeFile>(nativeFolder, info, "download GetNativeFileVersion dir empty");
}

bool GetLocalVersion(const std::wstring& folder, CVersionInfo& info)
{
    return folder.empty() ? report(EC_EMPTY_PATH)
                          : ReadVersionMetaFile(folder + std::wstring(kVersionMetaFileName), info);
}

} // namespace PFSX
