/*
 * Gives the social tests a common base on top of OnMap: ids of the sample server's travellers,
 * names of chat windows, and helpers that speak, tap and read as a player would. hear() brings in
 * a chat line, placeOf() finds a spot in it to tap, answerBox() settles a question that follows,
 * and takeTips() collects what the client told the player.
 */
#pragma once

#include "game/social/chat/chat_manager.h"
#include "game/social/chat/windows/chat_window.h"
#include "gui/widgets/tips/message_tip.h"
#include "samples/server/game/social/social.h"
#include "tests/game/scene/on_map.h"
#include "ui/boxes/box.h"
#include "ui/tips/tips.h"

#include "base/utf8.h"

namespace test {

class InCompany : public OnMap {
protected:
    using OnMap::OnMap;

    static constexpr int64_t kWillow = 9001, kOx = 9002, kRain = 9003;
    static constexpr char kLines[] = "ChatOutput/ChatOutputBox", kInput[] = "BackImage/InputBox";
    static constexpr char kStrip[] = "chatoutsimple/back/main";

    static gui::RichEditbox& box(const std::string& name) { return dynamic_cast<gui::RichEditbox&>(window(name)); }
    static CChatOutputDialog& chatWindow() { return *CChatOutputDialog::GetSingleton(); }
    // The words go into the attribute unescaped, so they must not contain a double quote.
    static std::wstring said(const std::wstring& words) { return L"<T t=\"" + words + L"\"></T>"; }

    void openChat()
    {
        enterWorld();
        tapOn("chatoutsimple");
    }
    void hear(const sample::ChatLine& line)
    {
        server.send(sample::ChatLine::kType, line.encode().view());
        playFor(1);
    }
    void press(const std::string& chatButton) { tapOn("ChatInputDlgBackGround/" + chatButton); }
    void chooseTab(int number) { tapOn("ChatOutput/ChatOutputBox/Back/title/chanel" + std::to_string(number)); }

    /// The last component of that kind.
    static gui::Vector2f placeOf(const std::string& name, gui::ComponentKind kind)
    {
        // The loop doesn't stop at a match, so a later component replaces an earlier one and the
        // newest line of a chat is the one tapped.
        const gui::RichEditboxComponent* found = nullptr;
        for (const gui::ComponentPtr& component : box(name).document().components())
            if (component->GetType() == kind)
                found = component.get();
        if (!found)
            throw std::runtime_error(name + " has no such component");
        return box(name).GetCpnScreenPos(found) + gui::Vector2f(16, 12);
    }

    /// Of the box that lies on top.
    void answerBox(bool yes)
    {
        const gui::Window& root = *manager().GetRootWindow();
        // Goes from the last child down, and accepts a window just when its button has one of the
        // four known captions, since other windows may have children at the same index.
        for (size_t index = root.getChildCount(); index-- > 0;) {
            const gui::Window* button = ui::layoutChild(*root.getChildAtIdx(index), yes ? 0 : 1);
            const std::string caption = button ? gui::toUtf8(button->getText()) : "";
            if (caption.starts_with(yes ? "OK" : "Cancel") || caption.starts_with(yes ? "Accept" : "Refuse"))
                return tapAt(gui::of(*button).GetScreenPosOfCenter());
        }
        throw std::runtime_error("no box is open");
    }

    /// The floating tips, which are gone afterwards.
    static std::vector<std::string> takeTips()
    {
        // The texts are read before the windows that hold them are destroyed. Tests also call this
        // to drop old tips before an exact comparison.
        const std::vector<std::string> texts = tips();
        for (gui::MessageTip* tip : tipWindows())
            ui::destroyWindow(tip);
        return texts;
    }
    static std::string tip(int id, const std::vector<std::wstring>& parameters = {})
    {
        return base::toUtf8(FillText(TipText(id), parameters));
    }
    static std::string text(int id) { return base::toUtf8(StringText(id)); }
};

} // namespace test
