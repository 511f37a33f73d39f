#pragma once

#include "gui/resources/xml_document.h"

#include <span>
#include <string_view>

namespace gui {

/// What an element may hold. Lists are words with a blank between them.
struct ElementRule {
    std::string_view name;
    /// A name may be followed by "!" if it must be there and not be empty, and then by the group of its values:
    /// "type!=Edge".
    std::string_view attributes;
    /// "*Colours" stands for all of that group.
    std::string_view children;
    size_t fewestChildren = 0;
    size_t mostChildren = SIZE_MAX;
};

/// The group "Number" needs no words.
struct WordGroup {
    std::string_view name;
    std::string_view words;
};

struct DocumentRules {
    std::span<const ElementRule> elements;
    std::span<const WordGroup> groups;
};

/// Logs and removes whatever inside `element` breaks a rule, and what can't do without it. False when that is the
/// element itself. An attribute that no rule knows is logged, and stays.
bool removeFaults(XmlElement& element, const DocumentRules& rules);

} // namespace gui
