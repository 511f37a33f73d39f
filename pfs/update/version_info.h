#pragma once

#include "pfs/base_file.h"

#include <map>
#include <string>
#include <vector>

namespace XMLIO {
class CINode;
namespace SLIM_XML {
class CSlimXmlWriter;
}
} // namespace XMLIO

namespace PFSX {

constexpr std::wstring_view kVersionMetaFileName = L"/.version.meta";
constexpr std::wstring_view kVersion2MetaFileName = L"/.version2.meta";

/// "1.2.3" is 0x01020003.
bool Version2String(unsigned version, std::wstring& text);
/// True only for three pieces, but `version` takes what there is.
bool String2Version(std::wstring_view text, unsigned& version);

struct VersionUpdateInfo {
    int type = 0;
    std::wstring url;
    std::wstring network;
};

/// The description of one version, with the servers that updates come from.
struct CVersionInfo {
    /// As `serverType`: write every server. Any other value writes only that type's server, as type 0.
    static constexpr int kAllServers = -1;

    /// Adds to the servers already held. False for version 0.
    bool ReadNode(const XMLIO::CINode& root);
    bool LoadFrom(PFS::CBaseFile& file);
    bool WriteNode(XMLIO::SLIM_XML::CSlimXmlWriter& writer, int serverType) const;
    bool WriteTo(PFS::CDataBlock& block, int serverType) const;
    bool SaveTo(PFS::CBaseFile& file, int serverType) const;
    /// Leaves it invalid, and keeps only `verUpdateServers`.
    void Close();

    static int ErrorCodeXML2PFS(int code) { return code == 0 ? PFS::EC_SUCCESS : PFS::EC_XML_FAILED; }

    bool IsValid() const { return valid; }
    const std::map<int, VersionUpdateInfo>& GetUpdateInfoMap() const { return updateServers; }
    std::vector<std::wstring>& GetVerUpdateServerList() { return verUpdateServers; }
    const std::vector<std::wstring>& GetVerUpdateServerList() const { return verUpdateServers; }
    bool operator==(const CVersionInfo& other) const
    {
        return version == other.version && releaseDate == other.releaseDate && hash == other.hash;
    }

    /// False when the type is taken.
    bool AddUpdateInfo(const VersionUpdateInfo& server) { return updateServers.emplace(server.type, server).second; }
    /// The server of type `type` modulo their number, else the one of the lowest type; null when there is none.
    const VersionUpdateInfo* GetUpdateInfoByType(int type) const;
    const VersionUpdateInfo* GetFristUpdateInfo() const { return GetUpdateInfoByType(0); }
    /// The index wraps around; empty when there is none.
    std::wstring GetVerUpdateServer(int index) const;

    unsigned version = 1;
    unsigned lastVersion = 0;
    unsigned luv = 0;
    int releaseDate = 0;
    std::wstring hash;
    std::wstring updateLog; ///< read, never written
    double size = 0;
    double updateSize = 0;
    bool valid = true;
    std::map<int, VersionUpdateInfo> updateServers; ///< by type
    std::vector<std::wstring> verUpdateServers;     ///< where the server's version is asked for
};

inline bool CompareVersion(const CVersionInfo& a, const CVersionInfo& b)
{
    return a == b;
}

bool WriteVersionMetaFile(std::wstring_view nativePath, const CVersionInfo& info, int serverType);
bool ReadVersionMetaFile(std::wstring_view path, CVersionInfo& info);

// These read a folder's ".version.meta". The first two are for downloads, and log what fails.
bool GetFileVersion(const std::wstring& folder, CVersionInfo& info);
bool GetNativeFileVersion(const std::wstring& nativeFolder, CVersionInfo& info);
bool GetLocalVersion(const std::wstring& folder, CVersionInfo& info);

} // namespace PFSX
