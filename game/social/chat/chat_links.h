#pragma once

#include "gui/richtext/link_targets.h"
#include "net/marshal/octets.h"

#include <optional>
#include <vector>

namespace gui {
class RichEditbox;
}

/// What the server has told of an object that a link shows.
struct ObjTip {
    bool operator==(const ObjTip& other) const;

    int64_t roleId = 0;
    int showType = 0;
    int key = 0;
    int64_t shopId = 0;
    int counterId = 0;
    GNET::Octets payload;
};

/// Links to items and pets: putting one into the line being written, and showing what a tapped one stands for.
class ChatLinks {
public:
    /// The box being typed in if it takes emotions; the chat's input when there is none. May be null.
    static gui::RichEditbox* GetEmotionTargetBox();
    static gui::RichEditbox* GetTipsLinkTargetBox();
    static void AddObjectTipsLinkToCurInputBox(const std::wstring& name, int64_t roleId, int showType, int key,
                                               int baseId, int64_t shopId, int counterId, bool bracket, int bind,
                                               int64_t loseEffTime, const gui::Colour& colour);

    void HandleTipsLinkClick(const gui::TipsTarget& link);
    void AddObjTips(int64_t roleId, int showType, int key, int64_t shopId, int counterId, const GNET::Octets& payload);
    /// Shows the tips if they are the ones that were asked for.
    void ShowChatItemTips(int64_t roleId, int showType, int key, int64_t shopId, int counterId);
    // Null when nothing is known. Good until the next tips arrive.
    const GNET::Octets* GetTipsOctes(int64_t roleId, int showType, int key, int64_t shopId, int counterId) const;
    const ObjTip* GetChengJiuTips(int64_t roleId, int showType, int key) const;
    void ResetRequestChatItemTipsInf() { m_request.reset(); }

private:
    struct Tap {
        gui::TipsTarget link;
        gui::Vector2f tipsPlace;
    };

    bool isRequested(int64_t roleId, int key) const;
    static void showTips(const Tap& tap, const GNET::Octets& payload);

    std::vector<ObjTip> m_tips;
    std::optional<Tap> m_request;
};
