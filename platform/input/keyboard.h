#pragma once

#include <string>
#include <string_view>

namespace plat {

/// Receives what is typed. Texts are UTF-8.
class TextInput {
public:
    /// Stops being the keyboard's receiver, without being asked or told.
    virtual ~TextInput();

    virtual bool attachWithIME();
    virtual bool detachWithIME();
    virtual bool canAttachWithIME() { return false; }
    virtual void didAttachWithIME() {}
    virtual bool canDetachWithIME() { return false; }
    virtual void didDetachWithIME() {}

    /// The whole input line, on every change; Enter comes as a lone "\n".
    virtual void insertText(const char* /*text*/, int /*length*/) {}
    /// Sent in place of an empty line, once for each character that was left.
    virtual void deleteBackward() {}
    /// What the input line holds when the keyboard opens.
    virtual const char* getContentText() { return ""; }

    virtual void keyboardWillShow() {}
    virtual void keyboardDidShow() {}
    virtual void keyboardWillHide() {}
    virtual void keyboardDidHide() {}
};

/// The soft keyboard with its input line, and the one receiver attached to it. GL thread only.
class Keyboard {
public:
    // For the game.

    /// False when `input` can't attach, or the present receiver can't detach.
    bool attach(TextInput* input);
    /// False when `input` isn't the receiver, or can't detach.
    bool detach(TextInput* input);
    void open(bool open);
    bool is_open() const { return m_open; }

    // For the host. Without a receiver these do nothing.

    /// For a host that has an input line of its own.
    void set_line(std::string_view line);
    /// For a host that has only keys: they edit the end of the line.
    void type(std::string_view text);
    void backspace();
    void enter();

private:
    friend class TextInput;

    TextInput* m_receiver = nullptr;
    std::string m_line;
    bool m_open = false;
};

Keyboard& keyboard();

} // namespace plat
