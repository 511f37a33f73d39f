#pragma once

#include "gui/window/extended.h"

namespace gui {

/// A window whose text may be set every frame, as a countdown's is: the text that it has already costs no redraw.
template <class Base>
class Captioned : public Extended<Base> {
public:
    using Extended<Base>::Extended;

protected:
    void onTextChanged(WindowEventArgs& e) override
    {
        if (m_toldText == this->getText())
            return;
        m_toldText = this->getText();
        Base::onTextChanged(e);
    }

private:
    String m_toldText;
};

} // namespace gui
