#include "gui/resources/element_rules.h"

#include "gui/system/errors.h"
#include "gui/text/strings.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace gui {
namespace {

constexpr std::string_view kNumber = "Number";
constexpr double kLargestNumber = 1e9;

/// Calls `use` with one word after the other until it answers true.
template <class Use>
bool findWord(std::string_view words, Use use)
{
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
    text.remove_prefix(std::min(text.find_first_not_of(" +"), text.size()));
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && std::abs(number) <= kLargestNumber;
}

/// "type!=Edge"
struct AttributeRule {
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
        const bool hasAttributes = hasSoundAttributes(element, *rule);
        return hasAttributes && hasSoundChildren(element, *rule);
    }

private:
    bool hasSoundAttributes(XmlElement& element, const ElementRule& rule) const
    {
        for (size_t index = 0; index < element.attributes.getCount(); ++index) {
            const std::string name = toUtf8(element.attributes.getName(index));
            if (!findWord(rule.attributes, [&](std::string_view word) { return AttributeRule(word).name == name; }))
                logFault(rule, "has no attribute '" + name + "'.");
        }
        return !findWord(rule.attributes, [&](std::string_view word) {
            const AttributeRule attribute(word);
            const std::string name(attribute.name);
            const std::string value = toUtf8(element.attribute(name));
            if (value.empty()) {
                if (attribute.isNeeded)
                    logFault(rule, "needs the attribute '" + name + "'.");
                else if (!attribute.group.empty())
                    element.attributes.remove(name); // for its default
                return attribute.isNeeded;
            }
            const bool isSound = attribute.group.empty() || isValue(value, attribute.group);
            if (!isSound)
                logFault(rule, "cannot have the " + name + " '" + value + "'.");
            return !isSound;
        });
    }

    bool isValue(std::string_view value, std::string_view group) const
    {
        return group == kNumber ? isNumber(value) : hasWord(wordsOf(group), value);
    }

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
            if (!child.name.empty()) {
                const std::string name = toUtf8(child.name);
                if (!mayHold(rule, name)) {
                    logFault(rule, "cannot hold <" + name + ">.");
                    continue;
                }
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

bool removeFaults(XmlElement& element, const DocumentRules& rules)
{
    return Check(rules).isSound(element);
}

} // namespace gui
