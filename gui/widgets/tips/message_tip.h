#pragma once

#include "gui/window/extended.h"

namespace gui {

class RichEditbox;

enum class TipType { Message = 1, SystemBoard = 2 };

/// A floating message, whose text is rich-text mark-up. It fades in, rises, and destroys itself when its time is up
/// or, unless it is the system board, when it is touched. Its look has a rich box as the child "__auto_richeditbox__".
class MessageTip : public Extended<CEGUI::Window> {
public:
    static const String WidgetTypeName;
    static const String EventNamespace;
    /// A second before the end.
    static constexpr char EventStartFade[] = "StartFade";

    using Extended::Extended;

    RichEditbox* getRichEditbox() const;
    TipType GetTipsType() const { return m_kind; }
    /// Before the text, which wraps at the width that this sets.
    void SetTipsType(TipType kind);
    void SetTextFont(const String& name);
    /// Starts a new life, without a text.
    void InitSysMsgParamter();
    Sizef getTextSize() const;
    void sizeSelf();

    /// The share of its parent's height at which the tip stops rising.
    float riseLimit = kRiseLimit;
    float lifeSeconds = kLifeSeconds;

    void initialiseComponents() override;

protected:
    void updateSelf(float elapsed) override;
    void onTextChanged(WindowEventArgs& e) override;
    void onMouseClicked(MouseEventArgs& e) override;

private:
    static constexpr float kRiseLimit = 0.5f;
    static constexpr float kLifeSeconds = 2;

    void rise();
    void dismiss();
    void end();

    TipType m_kind = TipType::Message;
    String m_fontName = "simhei-12";
    String m_shownText;
    float m_risen = 0;
    float m_elapsed = 0;
    bool m_isFading = false;
};

} // namespace gui
