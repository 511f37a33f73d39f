#pragma once

#include "platform/input/keyboard.h"

/// The soft keyboard's receiver for the whole GUI; it passes everything on to the GUI's manager. Texts are UTF-8,
/// and a null text is an empty one.
class CCEGUIIMEDelegate : public plat::TextInput {
public:
    /// Also opens the keyboard.
    bool attachWithIME() override;
    /// Also closes it. False when it isn't attached.
    bool detachWithIME() override;
    bool canAttachWithIME() override { return true; }
    bool canDetachWithIME() override { return true; }

    /// A lone line break closes the keyboard.
    void insertText(const char* text, int length) override;
    void deleteBackward() override;
    const char* getContentText() override { return getString(); }

    /// What the keyboard's line starts with.
    void setInputText(const char* text) { m_text = text ? text : ""; }
    /// The same, and the GUI gets the text too, or the placeholder for an empty one.
    void setString(const char* text);
    const char* getString() const { return m_text.c_str(); }
    /// Of the text that `setString` was last given.
    int getCharCount() const { return m_charCount; }

    void setPlaceHolder(const char* text) { m_placeholder = text ? text : ""; }
    const char* getPlaceHolder() const { return m_placeholder.c_str(); }

private:
    std::string m_text;
    std::string m_placeholder;
    int m_charCount = 0;
};
