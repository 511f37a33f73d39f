/*
 * Keeps the titles the role owns and the one it wears, and carries a change of title to the
 * character in the scene and to the listeners. What is worn is only an id in m_role; its name is
 * looked up among the owned titles when asked for.
 */
#include "config/title.h"
#include "game/role/data/role_data.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/scene.h"

#include <ranges>

using namespace kestal::gsp;

void CMainRoleDataManager::AddTitle(int id, const std::wstring& name, int64_t validTime)
{
    title::TitleInfo title;
    title.titleid = id;
    title.name = name;
    title.validtime = validTime;
    // An id that is already there keeps its old entry, with the old name and time.
    m_titles.try_emplace(id, title);
}

void CMainRoleDataManager::UpdateCurTitle(int64_t roleId, int titleId, const std::wstring& name)
{
    // First: the main character reads its title here.
    const bool changesOwn = IsPlayerSelf(roleId) && (titleId >= 0 || m_role.TitleID >= 0);
    if (changesOwn)
        m_role.TitleID = titleId;
    // A negative id takes the title off. The bearer may be missing from the scene, and one without
    // a title isn't told again that it has none.
    if (CCharacter* bearer = sceneCharacter(roleId); bearer && (titleId >= 0 || bearer->GetTitleID() >= 0))
        bearer->SetTitle(titleId, name);
    // Going from -1 to -1 is no change, so the listeners hear nothing; another role's title
    // doesn't concern them either.
    if (!changesOwn)
        return;
    EventMainCharacterDataChange.Bingo();
    FireRoleDataChangeNotify();
}

std::wstring CMainRoleDataManager::GetCurTilte() const
{
    const auto worn = m_titles.find(m_role.TitleID);
    if (m_role.TitleID == -1 || worn == m_titles.end())
        return {};
    const std::wstring& name = worn->second.name;
    // A title that came without a name of its own takes the one from the config table.
    return name.empty() ? title::GetCTitleConfigTableInstance().getRecorder(worn->first).titlename : name;
}

std::vector<int> CMainRoleDataManager::GetAllTitleID() const
{
    const auto ids = std::views::keys(m_titles);
    return {ids.begin(), ids.end()};
}

void CMainRoleDataManager::SetAllTitleInfoToData(std::vector<int>& ids, std::vector<std::wstring>& names,
                                                 std::vector<int64_t>& validTimes) const
{
    // The three lists run in the map's order, so the same index means the same title in each.
    ids = GetAllTitleID();
    names.clear();
    validTimes.clear();
    for (const auto& [id, title] : m_titles) {
        names.push_back(title.name);
        validTimes.push_back(title.validtime);
    }
}

void CMainRoleDataManager::FireRoleDataChangeNotify()
{
    kestal::notifySet<CRoleDataChangeNotify>().FireNotify(&CRoleDataChangeNotify::OnRoleDataChangeNotify, m_role);
}
