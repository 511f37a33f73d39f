#pragma once

#include "pfs/translate/registry.h"

namespace PFSX {

struct BuiltInTranslator {
    PFS::TSID id;
    Translation* encode;
    Translation* decode;
};

/// Built-in translators that belong together, named by the id of the first.
template <PFS::TSID First>
class TranslatorGroup {
public:
    /// Registers the members; an id that is taken stays as it is.
    static int Initialize()
    {
        for (long index = 0; index < GetEncoderCount(); ++index) {
            CTranslateManager::GetInstance().RegisterEncoder(*GetEncoderItem(index));
            CTranslateManager::GetInstance().RegisterDecoder(*GetDecoderItem(index));
        }
        return PFS::EC_SUCCESS;
    }

    static long GetEncoderCount() { return members().size(); }
    static long GetDecoderCount() { return members().size(); }

    // Nothing for an index that the group doesn't have.

    static std::optional<CEncoder> GetEncoderItem(long index)
    {
        return has(index) ? std::optional(CEncoder{members()[index].id, members()[index].encode}) : std::nullopt;
    }

    static std::optional<CDecoder> GetDecoderItem(long index)
    {
        return has(index) ? std::optional(CDecoder{members()[index].id, members()[index].decode}) : std::nullopt;
    }

private:
    static std::span<const BuiltInTranslator> members();
    static bool has(long index) { return index >= 0 && index < std::ssize(members()); }
};

/// Binary XML, which is passed through.
using X2O = TranslatorGroup<PFS::kTsidBinaryXml>;
template <>
std::span<const BuiltInTranslator> X2O::members();

/// Raw deflate under four ids.
using ZIP = TranslatorGroup<PFS::makeTsid("ZIP ")>;
template <>
std::span<const BuiltInTranslator> ZIP::members();

} // namespace PFSX
