/*
 * Types a password from keys whose meaning lies in two permutations: a key's index looks up an
 * offset, which is added to the first letter or to '0'. A letter or digit press types first, then
 * shuffles its own group and relabels, so the character is the one the player saw.
 */
#include "ui/login/password_keys.h"

#include "base/random.h"

#include <numeric>
#include <span>

namespace ui {
namespace {

void shuffle(std::span<int> numbers)
{
    // Swaps the last of the remaining numbers with a random one among them, possibly itself, so
    // the set stays complete.
    for (int left = static_cast<int>(numbers.size()); left > 1; --left)
        std::swap(numbers[left - 1], numbers[base::randomBelow(left)]);
}

gui::String textOf(int character)
{
    return {1, static_cast<CEGUI::utf32>(character)};
}

} // namespace

PasswordKeys::PasswordKeys(const Child<gui::Editbox>& password) : m_password(password)
{
    std::iota(m_letters.begin(), m_letters.end(), 0);
    std::iota(m_digits.begin(), m_digits.end(), 0);
}

void PasswordKeys::bind(const gui::String& layout)
{
    bindWindows(layout);
    label();
}

void PasswordKeys::onLetter(int key)
{
    type(m_firstLetter + m_letters[key]);
    shuffle(m_letters);
    label();
}

void PasswordKeys::onDigit(int key)
{
    type('0' + m_digits[key]);
    shuffle(m_digits);
    label();
}

void PasswordKeys::onCase()
{
    m_firstLetter = m_firstLetter == 'a' ? 'A' : 'a';
    label();
}

void PasswordKeys::type(int character)
{
    // A full box takes no more characters; the press only moves the caret to the end.
    if (m_password->getText().size() < kLongestPassword)
        m_password->InsertStringInCarat(textOf(character));
    else
        m_password->setCaretIndex(m_password->getText().size());
}

void PasswordKeys::label()
{
    for (int key = 0; key < kLetters; ++key)
        setText(*m_letterKeys[key], textOf(m_firstLetter + m_letters[key]));
    for (int key = 0; key < kDigits; ++key)
        setText(*m_digitKeys[key], textOf('0' + m_digits[key]));
}

} // namespace ui
