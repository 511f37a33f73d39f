/*
 * Keeps the role's general data: identity, formations, yuanbao and questions that follow from its
 * level or HP. Setters store first and then fire an event or call a script, so whoever is told
 * reads the new state. Yuanbao also ties in with purchases: spend sends the request, and a new
 * count of either kind ends the wait for the answer.
 */
#include "game/role/data/role_data.h"

#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "config/role.h"
#include "config/rules/looks.h"
#include "game/role/skills/skill_manager.h"

using namespace kestal::gsp;

namespace {

constexpr int kFormations = 10;
constexpr int kLastLevelOfEquipmentOffers = 40;

std::string jsonString(std::string_view text)
{
    constexpr char kDigits[] = "0123456789abcdef";
    std::string quoted = "\"";
    for (const char letter : text) {
        if (letter == '"' || letter == '\\')
            quoted += {'\\', letter};
        else if (static_cast<unsigned char>(letter) < ' ')
            quoted += {'\\', 'u', '0', '0', kDigits[letter >> 4], kDigits[letter & 0xF]};
        else
            quoted += letter;
    }
    return quoted + '"';
}

} // namespace

void CMainRoleDataManager::UpdateMainCharacterData(const stMainCharacterData& data)
{
    // The whole role is replaced, and its school's skills are set up before listeners hear of it.
    m_role = data;
    GetRoleSkillManager()->InitRoleSkillAndAcupoint(m_role.school);
    EventMainCharacterDataChange.Bingo();
}

int CMainRoleDataManager::GetMainCharacterCreateShape() const
{
    return rules::roleShapeOf(m_role.shape);
}

int CMainRoleDataManager::GetSchoolMasterID() const
{
    return role::GetSchoolMasterSkillInfoTableInstance().getRecorder(m_role.school).masterid;
}

int CMainRoleDataManager::GetWuJueLingTeamSummonIDByLevel() const
{
    // Every ten levels move the id on by one, within bounds: below level 40 it is 102001, at 45 it
    // is 102002, and from 60 on 102004.
    return 101998 + std::clamp(GetMainCharacterLevel() / 10, 3, 6);
}

bool CMainRoleDataManager::IsHpEightyPercentFull() const
{
    // Widened to 64 bits so that multiplying by 8 can't overflow. The threshold is rounded down:
    // of 1004 HP, 803 are enough.
    return m_role.GetValue(AttrType::HP) >= int64_t{m_role.GetValue(AttrType::MAX_HP)} * 8 / 10;
}

bool CMainRoleDataManager::IsNeedEscapeConfirm() const
{
    const CGameConfigManager* settings = GetGameConfigManager();
    return settings && settings->GetConfigValue(L"taopao") == 1;
}

bool CMainRoleDataManager::IsNeedCheckEquipReplace() const
{
    return GetMainCharacterLevel() <= kLastLevelOfEquipmentOffers;
}

void CMainRoleDataManager::SetMainCharacterLearnFormation(const std::map<int, FormBean>& learned)
{
    for (int formation = 1; formation <= kFormations; ++formation) {
        // A formation that isn't in the map is written with default values, so nothing from an
        // earlier call survives.
        const FormBean bean = valueOr(learned, formation, FormBean());
        m_formations[formation] = {bean.activetimes, bean.level};
    }
    CallScriptFunction("FormationManager.InitFormation");
}

stFormationInfo CMainRoleDataManager::getFormation(int formation) const
{
    return valueOr(m_formations, formation);
}

void CMainRoleDataManager::SetYuanBaoNumber(int count)
{
    m_yuanbao = count;
    // The wait ends before the event, so listeners already find the purchase answered.
    purchase.answered();
    EventYuanBaoNumberChange.Bingo();
}

void CMainRoleDataManager::SetBindYuanBaoNuber(int count)
{
    m_boundYuanbao = count;
    purchase.answered();
    EventBindYuanBaoNumberChange.Bingo();
}

void CMainRoleDataManager::spend(int price, app::Awaited& answer, const aio::Protocol& request) const
{
    // The request goes out whether or not the role can pay; the price only decides if the wait
    // ends at once.
    if (answer.send(request) && !hasYuanBao(price))
        answer.answered();
}

std::string CMainRoleDataManager::makeSimpleJson(std::span<const std::pair<std::string, std::string>> members)
{
    std::string json;
    // Members keep the given order and every value is written as a string: a name "a" with the
    // value "1" gives {"a":"1"}. No members give {}.
    for (const auto& [name, value] : members)
        json += (json.empty() ? "" : ",") + jsonString(name) + ':' + jsonString(value);
    return '{' + json + '}';
}
