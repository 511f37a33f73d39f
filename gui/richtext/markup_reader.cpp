/*
 * Turns markup, a small XML dialect, into rich text components. readWith() wraps the string in a
 * root element and parses it; Reader then walks the tree, picks a handler by element name, and the
 * handler takes its values through Attributes and adds components. A Reader made with a box feeds
 * that box and knows the whole table of elements; one made with a font collects into `row` and
 * knows only the first few. An unusable value throws BadValue, which ends the walk but keeps what
 * was added before. Masking comes last, over the texts the walk has gathered.
 */
#include "gui/richtext/markup_reader.h"

#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "xmlio/file_reader.h"

#include <algorithm>
#include <cerrno>
#include <cwchar>
#include <utility>

namespace gui {
namespace {

using Name = std::wstring_view;

// The element readWith() puts around the markup; it makes no component and no log line.
constexpr Name kRoot = L"content";

/// Ends the reading. It is no exception of the library, since those log a backtrace each.
struct BadValue {
    // A view, so it must refer to a literal or to something else that outlives the throw.
    Name attribute;
};

/// The attributes of one element.
class Attributes {
public:
    explicit Attributes(XMLIO::CINode element) : m_element(element) {}

    std::wstring_view text(Name name) const { return m_element.attribute(name); }
    String string(Name name) const { return fromWide(text(name)); }

    template <class Integer = int>
    Integer number(Name name, Integer fallback = 0) const
    {
        // A missing attribute gives the fallback; a present but empty one is a bad value.
        if (!m_element.findAttribute(name))
            return fallback;
        const std::wstring digits(text(name));
        wchar_t* end = nullptr;
        // wcstoll sets errno on overflow but never clears it.
        errno = 0;
        const long long value = std::wcstoll(digits.c_str(), &end, 10);
        // Text that doesn't begin with a number, or a number beyond the type, is refused:
        // 3000000000 passes as int64_t but not as int. What follows the digits is ignored, so
        // "12px" is 12.
        if (end == digits.c_str() || errno == ERANGE || !std::in_range<Integer>(value))
            throw BadValue{name};
        return static_cast<Integer>(value);
    }

    /// That of "c".
    ColourRect colour(const ColourRect& fallback) const
    {
        return m_element.findAttribute(L"c") ? CEGUI::PropertyHelper<Colour>::fromString(string(L"c")) : fallback;
    }

    /// Those of "TextColor", else that of "c", else white.
    ColourRect colours() const
    {
        if (m_element.findAttribute(L"TextColor"))
            return CEGUI::PropertyHelper<ColourRect>::fromString(string(L"TextColor"));
        return colour(Colour(1, 1, 1));
    }

    const CEGUI::Font* font(const CEGUI::Font* fallback) const
    {
        if (text(L"f").empty())
            return fallback;
        const auto& fonts = CEGUI::FontManager::getSingleton();
        return fonts.isDefined(string(L"f")) ? &fonts.get(string(L"f")) : throw BadValue{L"f"};
    }

    const CEGUI::Image* image(Name imageset, Name name) const
    {
        // Without both names there is no image, and the component gets null. An unknown imageset
        // is a bad value.
        if (text(imageset).empty() || text(name).empty())
            return nullptr;
        const Imageset* found = system().imagesets().find(string(imageset));
        return found ? found->findImage(string(name)) : throw BadValue{imageset};
    }

private:
    XMLIO::CINode m_element;
};

class Reader {
public:
    explicit Reader(RichEditbox& box) : m_box(&box), m_font(box.getFont()) {}
    /// Reads into `row`.
    explicit Reader(const CEGUI::Font* font) : m_font(font) {}

    std::vector<ComponentPtr> row;

    /// The XML reader limits the depth.
    void read(XMLIO::CINode element)
    {
        // The order matters: a row may use the first three entries only. Handlers after them use
        // m_box without a check, so one of those moved up front would run with a null box.
        static constexpr std::pair<Name, void (Reader::*)(const Attributes&)> kElements[] = {
            {L"T", &Reader::readText},       {L"I", &Reader::readImage},       {L"G", &Reader::readGoTo},
            {L"B", &Reader::readBreak},      {L"E", &Reader::readEmotion},     {L"BI", &Reader::readButtonImage},
            {L"L", &Reader::readLinkText},   {L"P", &Reader::readTipsLink},    {L"N", &Reader::readNameLink},
            {L"F", &Reader::readFamilyLink}, {L"Http", &Reader::readHttpLink}, {L"VB", &Reader::readVoiceButton},
        };
        constexpr size_t kElementsOfARow = 3;
        const auto allowed = std::span(kElements).first(m_box ? std::size(kElements) : kElementsOfARow);
        const auto known = std::ranges::find(allowed, element.name(), [](const auto& entry) { return entry.first; });
        // An unknown element makes nothing itself, but its children are still read below.
        if (known != allowed.end())
            (this->*known->second)(Attributes(element));
        else if (element.name() != kRoot && !std::exchange(m_hasComplained, true))
            logError("RichEditbox_xmlHandler::elementStart: Unknown element encountered: <" + fromWide(element.name()) +
                     ">");

        // The element's own component has been added by now, so components come in the order of
        // the opening tags.
        for (const XMLIO::CINode child : element.children())
            if (child.isElement())
                read(child);
    }

    /// All texts together, so that a change of colour can't hide a word.
    void CheckShied()
    {
        std::wstring joined;
        for (const auto& text : m_texts)
            joined += text->characters();
        String checked = fromWide(joined);
        if (!system().CheckShied(checked))
            return;
        joined = toWide(checked);
        // Cuts the checked string at the old lengths: texts of 2 and 3 characters take 0 to 2 and
        // 2 to 5. The size test keeps assign() from starting beyond the end, which would throw.
        size_t first = 0;
        for (const auto& text : m_texts) {
            const size_t length = text->characters().size();
            if (first + length <= joined.size())
                text->characters().assign(joined, first, length);
            first += length;
        }
    }

private:
    void add(ComponentPtr component)
    {
        m_box ? m_box->AddRefreshComponent(std::move(component)) : row.push_back(std::move(component));
    }

    template <class Component, class... Arguments>
    Component* append(const Arguments&... arguments)
    {
        const auto component = std::make_shared<Component>(arguments...);
        add(component);
        // The pointer is good only while the box or the row holds the component; callers use it at
        // once.
        return component.get();
    }

    void readText(const Attributes& a)
    {
        auto text = std::make_shared<RichEditboxTextComponent>(a.text(L"t"), a.font(m_font));
        text->setColours(a.colours());
        // The same object goes to m_texts and to the box or row, so CheckShied() can change it
        // after it was added.
        add(m_texts.emplace_back(std::move(text)));
    }

    void readBreak(const Attributes&) { m_box->AppendBreak(); }

    void readEmotion(const Attributes& a)
    {
        append<RichEditboxEmotionComponent>(a.number(L"e"), m_box->GetEmotionScale());
    }

    void readImage(const Attributes& a)
    {
        // Only a row reads the id; in a box it is 0.
        append<RichEditboxImageComponent>(a.image(L"s", L"i"), m_box ? 0 : a.number(L"id"));
    }

    void readButtonImage(const Attributes& a)
    {
        append<RichEditboxButtonImageComponent>(a.image(L"s", L"i"), a.image(L"hs", L"hi"), a.image(L"ps", L"pi"),
                                                a.number(L"type"));
    }

    void readLinkText(const Attributes& a) { append<RichEditboxLinkTextComponent>(a.text(L"t"), a.font(m_font)); }

    void readGoTo(const Attributes& a)
    {
        // The numbers are read before the link is added, so a bad one leaves no half-filled link.
        // Without "goto" the fallback of 1 allows going directly; any value but 1 forbids it.
        const GoToTarget target{.mapId = a.number(L"m"),
                                .x = a.number(L"x"),
                                .y = a.number(L"y"),
                                .npcId = a.number(L"npcid"),
                                .walkMode = a.number(L"j"),
                                .goDirectly = a.number(L"goto", 1) == 1,
                                .npcKey = a.number<int64_t>(L"npckey")};
        auto* link = append<RichEditboxGoToComponent>(a.text(L"t"), a.font(m_font));
        link->target = target;
        link->setColours(a.colour(link->getColours()));
    }

    void readTipsLink(const Attributes& a)
    {
        const TipsTarget target{.roleId = a.number<int64_t>(L"roleid"),
                                .type = a.number(L"type"),
                                .key = a.number(L"key"),
                                .baseId = a.number(L"baseid"),
                                .shopId = a.number<int64_t>(L"shopid"),
                                .counterId = a.number(L"counter"),
                                .bind = a.number(L"bind"),
                                .loseEffTime = a.number<int64_t>(L"loseefftime")};
        // Read ahead of the append, as a bad number would otherwise throw with the link already in
        // place.
        const bool isUnderlined = a.number(L"underline") > 0;
        auto* link = append<RichEditboxTipsLinkComponent>(a.text(L"t"), m_font, target);
        link->underline = isUnderlined;
        // Replaces the link's own colour even if the markup names none; the text is then white.
        link->setColours(a.colours());
    }

    void readNameLink(const Attributes& a)
    {
        const int colourType = a.number(L"c");
        m_box->AppendNameLink(a.number<int64_t>(L"roleid"), a.string(L"RoleName"))->SetNameColorType(colourType);
    }

    void readFamilyLink(const Attributes& a)
    {
        const FamilyRecruit family{.id = a.number(L"id"),
                                   .name = a.string(L"name"),
                                   .leaderId = a.number<int64_t>(L"headID"),
                                   .leader = a.string(L"leader"),
                                   .rank = a.number(L"rank"),
                                   .level = a.number(L"level"),
                                   .aim = a.string(L"aim")};
        append<RichEditboxFamilyRecruitLinkComponent>(family, m_font);
    }

    void readHttpLink(const Attributes& a)
    {
        auto* link = append<RichEditboxHttpComponent>(a.text(L"t"), a.string(L"address"), a.font(m_font));
        link->setColours(a.colour(link->getColours()));
    }

    void readVoiceButton(const Attributes& a)
    {
        m_box->AppendVoiceButton(a.string(L"url"), a.number(L"seconds"), a.number(L"channel"),
                                 a.number<int64_t>(L"sendid"));
        String spoken = a.string(L"text");
        // This text never enters m_texts, so it is checked here, whatever masksWords says.
        system().CheckShied(spoken);
        m_box->AppendText(spoken);
    }

    RichEditbox* m_box = nullptr;
    const CEGUI::Font* m_font;
    std::vector<std::shared_ptr<RichEditboxTextComponent>> m_texts;
    bool m_hasComplained = false; ///< once a text, or another player could fill the log
};

bool readWith(Reader& reader, const String& markup)
{
    if (markup.empty())
        return true;
    XMLIO::CFileReader document;
    // Markup may hold several elements side by side, while XML allows one root.
    if (document.OpenString(L"<content>" + toWide(markup) + L" </content>") != 0)
        return false;

    try {
        reader.read(document.GetRootNode());
    } catch (const BadValue& bad) {
        // Still counts as well-formed: the components read so far stay, and the caller gets true.
        logError("Rich text ends at a bad value of the attribute '" + fromWide(bad.attribute) + "'.");
    }
    return true;
}

} // namespace

bool readMarkup(const String& markup, RichEditbox& box, bool masksWords)
{
    Reader reader(box);
    const bool isWellFormed = readWith(reader, markup);
    // A bad value doesn't skip this, as the texts before it have already been added.
    if (masksWords && isWellFormed && !markup.empty())
        reader.CheckShied();
    return isWellFormed;
}

std::vector<ComponentPtr> readMarkupRow(const String& markup, const CEGUI::Font* font)
{
    Reader reader(font);
    // The result is not needed: markup that can't be parsed leaves the row empty.
    readWith(reader, markup);
    return std::move(reader.row);
}

} // namespace gui
