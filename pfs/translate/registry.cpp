#include "pfs/translate/registry.h"

#include "pfs/translate/built_in.h"

namespace PFSX {
namespace {

template <class Translator>
std::optional<Translator> copyOf(const std::map<PFS::TSID, Translator>& registered, PFS::TSID id)
{
    const auto found = registered.find(id);
    return found == registered.end() ? std::nullopt : std::optional(found->second);
}

} // namespace

CTranslateManager& CTranslateManager::GetInstance()
{
    static CTranslateManager& registry = *new CTranslateManager; // outlives all threads
    return registry;
}

void CTranslateManager::_Initialize()
{
    X2O::Initialize();
    ZIP::Initialize();
}

std::optional<CEncoder> CTranslateManager::GetEncoder(PFS::TSID id) const
{
    return copyOf(m_encoders, id);
}

std::optional<CDecoder> CTranslateManager::GetDecoder(PFS::TSID id) const
{
    return copyOf(m_decoders, id);
}

} // namespace PFSX
