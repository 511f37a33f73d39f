/*
 * Routes server messages about the player's role into the role data manager, and hands one
 * platform's account details on to the channel bridge. handleRoleMessages does the registering;
 * messages that need a filter, a conversion or more than one setter have a function of their own,
 * the others a lambda.
 */
#include "app/bridge/channel_platform.h"
#include "base/utf8.h"
#include "game/handling.h"
#include "game/role/data/role_data.h"
#include "game/role/registration.h"
#include "protocol/attr.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "protocol/yuanbao.h"

using namespace kestal::gsp;

namespace {

using Role = CMainRoleDataManager;

void takeBattlerAttributes(Role& role, const battle::SSendRoleInitAttrs& sent)
{
    Attributes attributes;
    // Experience and level never enter the temporary attributes; experience has its own message,
    // SRefreshUserExp. The map starts empty, so it holds nothing from an earlier message.
    for (const auto& [attribute, value] : sent.attrs)
        if (attribute != AttrType::EXP && attribute != AttrType::NEXP && attribute != AttrType::LEVEL)
            attributes[attribute] = truncated(value);
    role.SetMainBattlerTempAttribute(std::move(attributes));
}

void takeYuanbao(Role& role, const yuanbao::SReqYuanbaoNum& counts)
{
    role.SetYuanBaoNumber(counts.yuanbaonum);
    role.SetBindYuanBaoNuber(counts.bindyuanbaonum);
}

void passToPlatform(Role&, const SQihoo360ExtraInfo& info)
{
    const std::pair<std::string, std::string> members[] = {{"userId", base::toUtf8(info.userid)},
                                                           {"accessToken", base::toUtf8(info.accesstoken)},
                                                           {"callbackURL", base::toUtf8(info.callbackurl)}};
    // The JSON text is a temporary that ends with this statement, so the pointer is good only
    // during the call.
    ChannelPlatformInterface_SetValues(Role::makeSimpleJson(members).c_str());
}

} // namespace

void game::handleRoleMessages()
{
    ProtocolHandlers::instance().on<attr::SRefreshRoleData>(
        [](const attr::SRefreshRoleData& changed) { Role::NewInstance()->RefreshAttributes(changed.datas); });
    onMessages([](Role& role, const SRefreshHp& changed) { role.RefreshHp(changed.hp); },
               [](Role& role, const SRefreshUserExp& changed) { role.UpdateMainCharacterExp(changed.exp); },
               takeBattlerAttributes, takeYuanbao, passToPlatform);
}
