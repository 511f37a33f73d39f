#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_info.h"

#include <functional>

namespace PFSX {

/// Reads `input` from its position and writes `output` at its position; answers 0 or an error code.
/// `secondInput` is null unless a patch is applied.
using Translation = std::function<int(PFS::CBaseFile& input, PFS::CBaseFile* secondInput, PFS::CBaseFile& output)>;

/// The encoders and decoders by translator id. It is empty until someone fills it, which happens before it is read.
class CTranslateManager {
public:
    static CTranslateManager& GetInstance();

    /// Registers the built-in translators.
    void _Initialize();
    void _UnInitialize() { *this = {}; }

    /// An id keeps its first translator.
    void RegisterEncoder(PFS::TSID id, Translation encoder) { m_encoders.emplace(id, std::move(encoder)); }
    void RegisterDecoder(PFS::TSID id, Translation decoder) { m_decoders.emplace(id, std::move(decoder)); }
    /// Empty when none is registered.
    Translation GetEncoder(PFS::TSID id) const { return m_encoders.contains(id) ? m_encoders.at(id) : nullptr; }
    Translation GetDecoder(PFS::TSID id) const { return m_decoders.contains(id) ? m_decoders.at(id) : nullptr; }

private:
    std::map<PFS::TSID, Translation> m_encoders;
    std::map<PFS::TSID, Translation> m_decoders;
};

struct BuiltInTranslator {
    using Function = int(PFS::CBaseFile&, PFS::CBaseFile*, PFS::CBaseFile&);

    PFS::TSID id;
    Function* encode;
    Function* decode;
};

std::span<const BuiltInTranslator> builtInTranslators();

} // namespace PFSX
