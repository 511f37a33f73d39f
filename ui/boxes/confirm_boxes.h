#pragma once

#include "ui/boxes/box.h"
#include "ui/boxes/box_types.h"

#include <memory>
#include <vector>

/// A question about the player's own action. Both of its buttons have it as their user data.
struct stConfirmBoxInfo : ui::Box {
    eConfirmType type = eConfirmNormal;
};

namespace ui {

/// The open confirm boxes. One stays until a handler removes it; handlers may open and close boxes freely.
class ConfirmBoxes {
public:
    /// Null when the type's rule refuses it, or its layout is faulty. Empty captions are "OK" and "Cancel".
    stConfirmBoxInfo* AddConfirmBox(eConfirmType type, const std::wstring& text, BoxHandler ok,
                                    BoxHandler cancel = HandleDefaultCancelEvent, int64_t id = 0, int64_t id2 = 0,
                                    const script::Value& userData = {}, const std::wstring& okCaption = {},
                                    const std::wstring& cancelCaption = {});
    /// For some types this closes the open boxes to make room.
    bool CanOpenNewConfirmBox(eConfirmType type, int64_t id = 0, void* = nullptr);
    bool HaveConfirmBox(eConfirmType type) const;

    void CloseConfirmBox(eConfirmType type, bool fireCallback);
    void CloseAllConfirmBox();
    // A box that has gone already is ignored.
    /// Tells its cancel handler.
    void DeleteConfirmBox(const stConfirmBoxInfo* box);
    /// Silently.
    void RemoveConfirmBox(const stConfirmBoxInfo* box);

    /// Removes the box whose button was clicked.
    static bool HandleDefaultCancelEvent(const gui::EventArgs& args);
    static std::wstring GetConfirmTitleByType(eConfirmType type);

private:
    void close(const std::function<bool(const stConfirmBoxInfo&)>& matches, bool fireCallback);

    std::vector<std::unique_ptr<stConfirmBoxInfo>> m_boxes;
};

} // namespace ui
