#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_info.h"

#include <functional>

namespace PFSX {

/// Reads `input` from its position and writes `output` at its position; answers 0 or an error code.
/// `secondInput` is null unless a patch is applied.
using Translation = int(PFS::CBaseFile& input, PFS::CBaseFile* secondInput, PFS::CBaseFile& output);

struct CEncoder {
    PFS::TSID id;
    std::function<Translation> DoEncode;
};

struct CDecoder {
    PFS::TSID id;
    std::function<Translation> DoDecode;
};

/// The encoders and decoders by translator id. It is empty until someone fills it, which happens before it is read.
class CTranslateManager {
public:
    static CTranslateManager& GetInstance();

    /// Registers the built-in translators.
    void _Initialize();
    void _UnInitialize() { *this = {}; }

    // For a host with plug-ins. This build loads none, so it has nothing to do when one turns up.
    bool _RegisterPlugin(void* /*plugin*/) { return true; }
    void _OnFindPlugin(std::wstring_view /*name*/) {}

    /// An id keeps its first translator.
    void RegisterEncoder(const CEncoder& encoder) { m_encoders.emplace(encoder.id, encoder); }
    void RegisterDecoder(const CDecoder& decoder) { m_decoders.emplace(decoder.id, decoder); }
    /// A copy for one job; nothing when none is registered.
    std::optional<CEncoder> GetEncoder(PFS::TSID id) const;
    std::optional<CDecoder> GetDecoder(PFS::TSID id) const;

private:
    std::map<PFS::TSID, CEncoder> m_encoders;
    std::map<PFS::TSID, CDecoder> m_decoders;
};

} // namespace PFSX
