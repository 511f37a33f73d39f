/*
 * Puts links to game objects into the line being written and shows what a tapped link stands for.
 * A tap first looks for a payload kept from an earlier answer; if there is none, the tap is
 * remembered in `m_request` and the server is asked. The answer must go through `AddObjTips`
 * before `ShowChatItemTips`, which looks the payload up again and shows it at the remembered
 * place. One request is remembered at a time, so a tap on another unknown object replaces it, and
 * a late answer to the older one is stored but not shown.
 */
#include "game/social/chat/chat_links.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/item.h"
#include "game/role/items/role_item.h"
#include "game/social/chat/windows/chat_window.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "protocol/msg.h"
#include "ui/tips/tips.h"

#include <algorithm>

using namespace kestal::gsp;
using msg::ShowInfo;

namespace {

constexpr int kMostLinksInLine = 5;
constexpr int kTooManyLinksText = 1528, kFinishedLinkMark = 1529, kInnerLinkPrefix = 1531, kLinkOpening = 1532;
constexpr float kTipsLeftOfFinger = 77;

gui::RichEditbox* chatInput()
{
    const CChatOutputDialog* window = CChatOutputDialog::GetSingleton();
    return window ? &window->GetInputBox() : nullptr;
}

/// `twins` links of that name are in the line already.
std::wstring linkText(std::wstring name, bool bracket, int twins)
{
    // A name that holds the mark is a finished link already and gets neither brackets nor a
    // number. The mark is tested for being empty because `find` of an empty string succeeds at 0,
    // which would let every name through unchanged.
    if (const std::wstring mark = StringText(kFinishedLinkMark); !mark.empty() && name.find(mark) != name.npos)
        return name;
    if (bracket)
        name = L"[" + name + L"]";
    else if (name.find(L'[') != name.npos)
        name.insert(1, StringText(kInnerLinkPrefix));
    else
        name = StringText(kLinkOpening) + name + L"]";
    // The number goes before the closing bracket to keep equal names apart: with one "[Sword]" in
    // the line, the next becomes "[Sword1]".
    return twins > 0 ? name.insert(name.size() - 1, std::to_wstring(twins)) : name;
}

/// Antiques are asked for, and so answered, as items.
int asAsked(int showType)
{
    return showType == ShowInfo::SHOW_ANTIQUE ? ShowInfo::SHOW_ITEM : showType;
}

} // namespace

// The payload is left out, so an entry with an empty payload can serve as a search key, and newer
// tips replace older ones of the same object.
bool ObjTip::operator==(const ObjTip& other) const
{
    return roleId == other.roleId && showType == other.showType && key == other.key && shopId == other.shopId &&
           counterId == other.counterId;
}

// A focused window that is no rich edit box, or is read-only, gives null here and not the chat's
// input; `GetTipsLinkTargetBox` adds that fallback.
gui::RichEditbox* ChatLinks::GetEmotionTargetBox()
{
    gui::Window* focused = gui::isRunning() ? gui::system().getKeyboardTargetWindow() : nullptr;
    if (!focused)
        return chatInput();
    auto* box = dynamic_cast<gui::RichEditbox*>(focused);
    return box && !box->isReadOnly() ? box : nullptr;
}

gui::RichEditbox* ChatLinks::GetTipsLinkTargetBox()
{
    gui::RichEditbox* box = GetEmotionTargetBox();
    return box ? box : chatInput();
}

void ChatLinks::AddObjectTipsLinkToCurInputBox(const std::wstring& name, int64_t roleId, int showType, int key,
                                               int baseId, int64_t shopId, int counterId, bool bracket, int bind,
                                               int64_t loseEffTime, const gui::Colour& colour)
{
    gui::RichEditbox* box = GetTipsLinkTargetBox();
    if (!box)
        return;
    if (box->GetTipsLinkCount() >= kMostLinksInLine)
        return ShowText(kTooManyLinksText);
    const std::wstring text = linkText(name, bracket, box->GetTipsNameIndex(gui::fromWide(name)));
    box->InsertTipsLinkInCarat(gui::fromWide(text), {},
                               {roleId, showType, key, baseId, shopId, counterId, bind, loseEffTime}, colour);
    box->activate();
}

void ChatLinks::HandleTipsLinkClick(const gui::TipsTarget& link)
{
    if (link.type == ShowInfo::SHOW_TASK) {
        CallScriptFunction("DealTaskLinkText", static_cast<int>(link.roleId), link.key, link.baseId,
                           static_cast<int>(link.shopId));
        return;
    }
    // The place is taken at the tap, since the answer may come when the finger is elsewhere. A tap
    // at x 500 puts the tips at 423.
    const Tap tap{link, gui::system().context().getMouseCursor().getPosition() - gui::Vector2f(kTipsLeftOfFinger, 0)};
    if (const GNET::Octets* payload = GetTipsOctes(link.roleId, link.type, link.key, link.shopId, link.counterId)) {
        if (asAsked(link.type) == ShowInfo::SHOW_ITEM)
            showTips(tap, *payload);
    } else if (!isRequested(link.roleId, link.key)) {
        // A second tap on the object being waited for sends nothing and keeps the first tap's
        // place.
        sendWith(&msg::CRequestMsgItemTips::showinfo,
                 ShowInfo(ShowInfo::SHOW_ITEM, link.roleId, link.shopId, link.counterId, link.key));
        m_request = tap;
    }
}

bool ChatLinks::isRequested(int64_t roleId, int key) const
{
    return m_request && m_request->link.roleId == roleId && m_request->link.key == key;
}

void ChatLinks::AddObjTips(int64_t roleId, int showType, int key, int64_t shopId, int counterId,
                           const GNET::Octets& payload)
{
    ObjTip tip{roleId, asAsked(showType), key, shopId, counterId, payload};
    // Old entries go before the new one is added, so a search finds at most one. Achievements are
    // matched without shop and counter, as `GetChengJiuTips` looks for them.
    std::erase_if(m_tips, [&](const ObjTip& old) {
        const bool isSameAchievement =
            showType == ShowInfo::SHOW_CHENGJIU && old.showType == showType && old.roleId == roleId && old.key == key;
        return isSameAchievement || old == tip;
    });
    m_tips.push_back(std::move(tip));
}

const GNET::Octets* ChatLinks::GetTipsOctes(int64_t roleId, int showType, int key, int64_t shopId, int counterId) const
{
    const auto tip = std::ranges::find(m_tips, ObjTip{roleId, asAsked(showType), key, shopId, counterId, {}});
    return tip == m_tips.end() ? nullptr : &tip->payload;
}

const ObjTip* ChatLinks::GetChengJiuTips(int64_t roleId, int showType, int key) const
{
    const auto tip = std::ranges::find_if(m_tips, [&](const ObjTip& one) {
        return one.showType == ShowInfo::SHOW_CHENGJIU && one.roleId == roleId && one.key == key;
    });
    return showType != ShowInfo::SHOW_CHENGJIU || tip == m_tips.end() ? nullptr : &*tip;
}

void ChatLinks::ShowChatItemTips(int64_t roleId, int showType, int key, int64_t shopId, int counterId)
{
    if (!isRequested(roleId, key))
        return;
    // The request ends here even if nothing can be shown, so the same answer coming twice opens
    // the tips once.
    const Tap tap = *std::exchange(m_request, std::nullopt);
    const GNET::Octets* payload = GetTipsOctes(roleId, showType, key, shopId, counterId);
    if (const CChatOutputDialog* window = CChatOutputDialog::GetSingleton(); payload && window && window->IsVisible())
        showTips(tap, *payload);
}

void ChatLinks::showTips(const Tap& tap, const GNET::Octets& payload)
{
    const auto& [link, place] = tap;
    GNET::OctetsStream tips(payload);
    // Equipment goes to a script as the raw stream. Anything else is rebuilt as a temporary item
    // from the link's own fields, and the payload only adds to its tips.
    if (firstTypeOf(item::GetCItemAttrTableInstance().getRecorder(link.baseId).itemtypeid) == eItemTypeEquip) {
        const base::Life loan; // a script that keeps the stream gets an error when it uses it
        ScriptObject lent(&tips, "GNET::OctetsStream");
        lent.identity.life = loan.token();
        CallScriptFunction("ShowJewleryTips", lent, link.baseId, place.d_x, place.d_y);
        return;
    }

    Item record;
    record.id = link.baseId;
    record.key = link.key;
    record.number = 1;
    record.flags = link.bind;
    record.loseeffecttime = link.loseEffTime;
    const auto shown = std::make_shared<CRoleItem>();
    if (!shown->SetItemData(0, record))
        return;
    if (payload.size() > 0)
        shown->GetObject()->MakeTips(tips);
    shown->GetObject()->SetNeedRequireData(false);
    CToolTipsDlg::GetSingletonDialog()->SetTipsItem(shown.get(), place.d_x, place.d_y, true);
}
