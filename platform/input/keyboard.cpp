/*
 * Keeps one input line and passes its changes to the single attached receiver. The host's keys go
 * through type and backspace, which build a new line and hand it to set_line; that sends the whole
 * line, or deletions when it is empty. Receiver callbacks may detach the receiver, so open and the
 * deletion loop test m_receiver again after them.
 */
#include "platform/input/keyboard.h"

#include "platform/app.h"

#include <algorithm>
#include <utility>

namespace plat {
namespace {

bool starts_character(char byte)
{
    return (byte & 0xC0) != 0x80;
}

} // namespace

TextInput::~TextInput()
{
    // Clears the pointer directly, since virtual calls from here would no longer reach the derived
    // class.
    if (keyboard().m_receiver == this)
        keyboard().m_receiver = nullptr;
}

bool TextInput::attachWithIME()
{
    return keyboard().attach(this);
}

bool TextInput::detachWithIME()
{
    return keyboard().detach(this);
}

bool Keyboard::attach(TextInput* input)
{
    if (!input || !input->canAttachWithIME() || (m_receiver && !detach(m_receiver)))
        return false;
    m_receiver = input;
    input->didAttachWithIME();
    return true;
}

bool Keyboard::detach(TextInput* input)
{
    if (!input || input != m_receiver || !input->canDetachWithIME())
        return false;
    // Cleared first, so the callback already finds the keyboard without a receiver.
    m_receiver = nullptr;
    input->didDetachWithIME();
    return true;
}

void Keyboard::open(bool open)
{
    const char* content = open && m_receiver ? m_receiver->getContentText() : nullptr;
    m_line = content ? content : "";
    m_open = open;

    if (m_receiver)
        open ? m_receiver->keyboardWillShow() : m_receiver->keyboardWillHide();
    if (Host* host = app().host())
        host->open_keyboard(open, m_line);
    if (m_receiver)
        open ? m_receiver->keyboardDidShow() : m_receiver->keyboardDidHide();
}

void Keyboard::set_line(std::string_view text)
{
    if (!m_receiver)
        return;
    const std::string line(text); // the receiver may close the keyboard, which empties m_line
    const std::string former = std::exchange(m_line, line);
    if (!line.empty())
        return m_receiver->insertText(line.c_str(), int(line.size()));
    // Counts characters, not bytes: a former line "né" has three bytes but takes two deletions.
    for (auto left = std::ranges::count_if(former, starts_character); left > 0 && m_receiver; --left)
        m_receiver->deleteBackward();
}

void Keyboard::type(std::string_view text)
{
    set_line(m_line + std::string(text));
}

void Keyboard::backspace()
{
    // A reverse iterator's base lies one past its element, so base() - 1 is the lead byte and the
    // whole character goes.
    const auto last = std::find_if(m_line.rbegin(), m_line.rend(), starts_character);
    if (last != m_line.rend())
        set_line({m_line.begin(), last.base() - 1});
}

void Keyboard::enter()
{
    if (m_receiver)
        m_receiver->insertText("\n", 1);
}

Keyboard& keyboard()
{
    static auto& instance = *new Keyboard; // outlives receivers that are statics
    return instance;
}

} // namespace plat
