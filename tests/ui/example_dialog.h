#pragma once

#include "gui/widgets/editbox.h"
#include "ui/framework/dialog.h"

namespace test {

/// A dialog of eight windows whose reactions a test chooses.
class ExampleDialog : public CSingletonDialog<ExampleDialog> {
public:
    /// How the next one is made.
    struct Kind {
        const char* layout = "Example.layout";
        int flags = DEFAULT_FLAGS;
        int lifeTimeMs = 0;
        bool hideOnly = false;
    };
    static Kind kind;
    /// What a choice does besides being noted.
    static inline std::function<void(ExampleDialog&)> onChoice;
    static inline std::vector<int> choices;
    static inline int objects = 0;

    ExampleDialog() : CSingletonDialog(kind.layout, kind.flags)
    {
        m_lifeTimeMs = kind.lifeTimeMs;
        m_hideOnly = kind.hideOnly;
        ++objects;
    }
    ~ExampleDialog() override { --objects; }

    void OnCreate() override { text->setText("Ready"); }
    void CheckDisTimerCallBack() override { choices.push_back(-1); }

    void choose(int index)
    {
        choices.push_back(index);
        if (onChoice)
            onChoice(*this);
        text->setText("Chosen"); // whatever has become of the dialog meanwhile
    }

    Child<> text{this, "Example/text"};
    Child<gui::Editbox> name{this, "Example/name"};
    Child<gui::Editbox> code{this, "Example/code"};
    Child<CEGUI::ToggleButton> agree{this, "Example/agree"};
    Children<CEGUI::PushButton, 2> buttons{this, "Example/choice", 1, CEGUI::PushButton::EventClicked,
                                           &ExampleDialog::choose};
    Button close{this, "Example/close", &ExampleDialog::OnClose};
};

inline ExampleDialog::Kind ExampleDialog::kind;

} // namespace test
