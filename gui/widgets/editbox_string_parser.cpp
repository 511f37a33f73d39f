/*
 * Copies text piece by piece and leaves out the mark-up tags that the library's string parser has
 * handlers for, plus two more.
 */
#include "gui/widgets/editbox_string_parser.h"

#include "gui/text/markup.h"

namespace gui {

bool EditboxStringParser::parse(const String& input, String& output)
{
    // Emptied before the input is read, so the two must not be the same string.
    output.clear();
    bool foundTag = false;
    size_t done = 0;
    for (size_t open; done < input.size() && (open = input.find('[', done)) != String::npos;) {
        // The first test keeps a bracket at index 0 from looking in front of the text.
        if (open > done && input[open - 1] == '\\') {
            output.append(input, done, open - 1 - done).append(1, '[');
            done = open + 1;
            continue;
        }
        const size_t close = input.find(']', open);
        if (close == String::npos)
            break;
        const bool isKnown = isKnownTag(input.substr(open + 1, close - open - 1));
        // With "a[x=1]b", open is 1 and close is 5: if x is unknown, the six characters "a[x=1]"
        // are copied, otherwise just "a".
        output.append(input, done, (isKnown ? open : close + 1) - done);
        foundTag |= isKnown;
        done = close + 1;
    }
    output.append(input, done, String::npos);
    return foundTag;
}

bool EditboxStringParser::isKnownTag(const String& tag)
{
    if (tag.find('=') == String::npos) {
        complain("unable to make sense of control string '" + tag + "'.  Ignoring!");
        return false;
    }
    // The table is filled at the first tag that needs it.
    if (d_tagHandlers.empty())
        initialiseTagHandlers();
    const String variable = tagVariable(tag);
    if (d_tagHandlers.contains(variable) || variable == "colrect" || variable == "border")
        return true;
    complain("unknown control variable '" + variable + "'.  Ignoring!");
    return false;
}

void EditboxStringParser::complain(const String& message) const
{
    if (!m_isSecret)
        CEGUI::Logger::getSingleton().logEvent("BasicRenderedStringParser::processControlString: " + message);
}

} // namespace gui
