/*
 * Checks an XML tree against tables of rules and prunes it in place. An element goes through
 * Check::isSound, which finds its rule by name, tests its attributes and then its children, for
 * which it calls itself. A child that fails is dropped, which may leave its parent with too few,
 * so a fault can climb up the tree. The rules are plain text, taken apart with findWord whenever
 * they are needed.
 */
#include "gui/resources/element_rules.h"

#include "base/from_chars.h"
#include "gui/system/errors.h"
#include "gui/text/strings.h"

#include <algorithm>
#include <cmath>

namespace gui {
namespace {

constexpr std::string_view kNumber = "Number";
constexpr double kLargestNumber = 1e9;

/// Calls `use` with one word after the other until it answers true.
template <class Use>
bool findWord(std::string_view words, Use use)
{
    // For "a b", `use` gets "a", then "b". The last word has no blank after it, so both lengths
    // are capped at what is left.
    while (!words.empty()) {
        const size_t end = std::min(words.find(' '), words.size());
        if (use(words.substr(0, end)))
            return true;
        words.remove_prefix(std::min(end + 1, words.size()));
    }
    return false;
}

bool hasWord(std::string_view words, std::string_view wanted)
{
    return findWord(words, [&](std::string_view word) { return word == wanted; });
}

bool isNumber(std::string_view text)
{
    // Skips leading blanks and plus signs. Without the cap, a text of nothing else would hand npos
    // to remove_prefix.
    text.remove_prefix(std::min(text.find_first_not_of(" +"), text.size()));
    double number = 0;
    const auto [end, error] = base::fromChars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && std::abs(number) <= kLargestNumber;
}

/// "type!=Edge"
struct AttributeRule {
    // "type!=Edge" gives the name "type", needed, with the group "Edge". "width=Number" is
    // optional, and a bare "text" has an empty group, so its value is not checked.
    explicit AttributeRule(std::string_view text)
        : name(text.substr(0, text.find_first_of("!="))), isNeeded(text.find('!') != text.npos),
          group(text.find('=') == text.npos ? "" : text.substr(text.find('=') + 1))
    {
    }

    std::string_view name;
    bool isNeeded;
    std::string_view group;
};

class Check {
public:
    explicit Check(const DocumentRules& rules) : m_rules(rules) {}

    bool isSound(XmlElement& element) const
    {
        const std::string name = toUtf8(element.name);
        const auto rule = std::ranges::find(m_rules.elements, name, &ElementRule::name);
        if (rule == m_rules.elements.end()) {
            logError(fromUtf8("<" + name + "> is unknown."));
            return false;
        }
        // Children are looked at only if the attributes are sound, for otherwise the whole element
        // goes.
        const bool hasAttributes = hasSoundAttributes(element, *rule);
        return hasAttributes && hasSoundChildren(element, *rule);
    }

private:
    bool hasSoundAttributes(XmlElement& element, const ElementRule& rule) const
    {
        // Counts the needed attributes still to be found, one for each "!". With "name!
        // type!=Edge" it starts at 2; name="a" and type="" bring it to 1, and the element fails.
        auto missing = std::ranges::count(rule.attributes, '!');
        bool areSound = true;
        // Backwards, because removing an attribute moves those after it down by one index.
        for (size_t index = element.attributes.getCount(); index-- > 0;) {
            const String& value = element.attributes.getValue(index);
            const std::string name = toUtf8(element.attributes.getName(index));
            const bool isKnown = findWord(rule.attributes, [&](std::string_view word) {
                const AttributeRule attribute(word);
                if (attribute.name != name)
                    return false;
                if (value.empty() && !attribute.isNeeded && !attribute.group.empty()) {
                    element.attributes.remove(name); // for its default
                } else if (!value.empty()) {
                    missing -= attribute.isNeeded;
                    if (!attribute.group.empty() && !checkValue(rule, name, toUtf8(value), attribute.group))
                        areSound = false;
                }
                return true;
            });
            if (!isKnown)
                logFault(rule, "has no attribute '" + name + "'.");
        }
        if (missing > 0)
            logMissing(element, rule);
        return areSound && missing == 0;
    }

    static void logMissing(const XmlElement& element, const ElementRule& rule)
    {
        findWord(rule.attributes, [&](std::string_view word) {
            const AttributeRule attribute(word);
            const std::string name(attribute.name);
            if (attribute.isNeeded && element.attribute(name).empty())
                logFault(rule, "needs the attribute '" + name + "'.");
            return false;
        });
    }

    bool checkValue(const ElementRule& rule, const std::string& name, const std::string& value,
                    std::string_view group) const
    {
        const bool isSound = group == kNumber ? isNumber(value) : hasWord(wordsOf(group), value);
        if (!isSound)
            logFault(rule, "cannot have the " + name + " '" + value + "'.");
        return isSound;
    }

    // A rule may name only groups that are in the table, since the result of the search is used
    // without a test for its end.
    std::string_view wordsOf(std::string_view group) const
    {
        return std::ranges::find(m_rules.groups, group, &WordGroup::name)->words;
    }

    bool mayHold(const ElementRule& rule, std::string_view child) const
    {
        return findWord(rule.children, [&](std::string_view word) {
            return word.starts_with('*') ? hasWord(wordsOf(word.substr(1)), child) : word == child;
        });
    }

    bool hasSoundChildren(XmlElement& element, const ElementRule& rule) const
    {
        size_t count = 0;
        std::vector<XmlElement> kept;
        kept.reserve(element.children.size());
        for (XmlElement& child : element.children) {
            // A child without a name is kept unchecked and doesn't count.
            if (!child.name.empty()) {
                const std::string name = toUtf8(child.name);
                if (!mayHold(rule, name)) {
                    logFault(rule, "cannot hold <" + name + ">.");
                    continue;
                }
                // Only sound children count, so with a limit of 1 a faulty first child leaves room
                // for the second. At the limit, the next permitted child ends the loop, and
                // whatever follows is dropped with it.
                if (count == rule.mostChildren) {
                    logFault(rule, "holds too much.");
                    break;
                }
                if (!isSound(child))
                    continue;
                ++count;
            }
            kept.push_back(std::move(child));
        }
        element.children = std::move(kept);
        if (count < rule.fewestChildren)
            logFault(rule, "lacks something inside.");
        return count >= rule.fewestChildren;
    }

    static void logFault(const ElementRule& rule, const std::string& fault)
    {
        logError(fromUtf8("<" + std::string(rule.name) + "> " + fault));
    }

    const DocumentRules& m_rules;
};

} // namespace

// The outermost element has no list to be dropped from, so the caller must act on false. Its
// contents may have been pruned by then.
bool removeFaults(XmlElement& element, const DocumentRules& rules)
{
    return Check(rules).isSound(element);
}

} // namespace gui
