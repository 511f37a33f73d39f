#pragma once

#include "gui/widgets/editbox.h"
#include "ui/framework/child.h"

namespace ui {

/// An on-screen keyboard for a password. Its keys change places after every press, so that an onlooker learns
/// nothing from where the finger goes.
class PasswordKeys : public WindowOwner {
public:
    static constexpr size_t kLongestPassword = 16;

    explicit PasswordKeys(const Child<gui::Editbox>& password);

    /// Finds the keys in the layout that was just loaded, and labels them.
    void bind(const gui::String& layout);

private:
    static constexpr int kLetters = 26;
    static constexpr int kDigits = 10;

    void onLetter(int key);
    void onDigit(int key);
    void onCase();
    void type(int character);
    void label();

    const Child<gui::Editbox>& m_password;
    char m_firstLetter = 'a';
    /// Which letter or digit each key stands for now.
    std::array<int, kLetters> m_letters;
    std::array<int, kDigits> m_digits;

    Children<CEGUI::PushButton, kLetters> m_letterKeys{this, "loginBack/softkeybroad/letter", 0,
                                                       CEGUI::PushButton::EventClicked, &PasswordKeys::onLetter};
    Children<CEGUI::PushButton, kDigits> m_digitKeys{this, "loginBack/softkeybroad/digit", 0,
                                                     CEGUI::PushButton::EventClicked, &PasswordKeys::onDigit};
    Button m_underscore{this, "loginBack/softkeybroad/underscore", [this] { type('_'); }};
    Button m_case{this, "loginBack/softkeybroad/case", &PasswordKeys::onCase};
};

} // namespace ui
