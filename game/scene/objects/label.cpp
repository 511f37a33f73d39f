/*
 * Makes, measures and draws single lines of text through the engine's font manager. A Label keeps
 * just the id and size of its text block and looks the block up by id for each use, so a missing
 * engine, renderer or font manager leads to nothing being drawn or released.
 */
#include "game/scene/objects/label.h"

#include "config/rules/text_fields.h"
#include "engine/core/iengine.h"
#include "engine/render/renderer.h"
#include "engine/text/ifont_manager.h"
#include "game/scene/objects/surroundings.h"

using namespace Lorivane;

namespace {

constexpr int kWorldFont = 0;

IFontManager* worldFonts()
{
    Renderer* renderer = GetEnginePtr() ? GetEnginePtr()->GetRenderer() : nullptr;
    return renderer ? renderer->GetFontManager() : nullptr;
}

ITextBlock* textBlock(int id)
{
    IFontManager* fonts = id ? worldFonts() : nullptr;
    return fonts ? fonts->GetTextBlock(id) : nullptr;
}

} // namespace

// The text has red before blue, but fromBytes gets them the other way round: "255,10,20,30"
// becomes fromBytes(255, 30, 20, 10).
uint32_t GetABGRColorByStringNew(const std::wstring& text)
{
    const std::vector<int> parts = rules::numbersIn(text, L",");
    return parts.size() == 4 ? QZCOLOR::fromBytes(parts[0], parts[3], parts[2], parts[1]) : QZCOLOR();
}

void Label::set(const std::wstring& text)
{
    release();
    if (IFontManager* fonts = worldFonts(); fonts && !text.empty())
        adopt(fonts->NewText(text, kWorldFont, {}, {}, 0, false));
}

// Adopting the block it already holds releases nothing and just measures it again. With another id
// that has no block, the label ends up empty.
void Label::adopt(int block)
{
    if (block != m_block)
        release();
    if (const ITextBlock* text = textBlock(block)) {
        m_block = block;
        m_size = {text->GetTextWidth(), text->GetTextHeight()};
    }
}

void Label::release()
{
    if (textBlock(m_block))
        worldFonts()->ReleaseTextBlock(m_block);
    m_block = 0;
    m_size = {};
}

void Label::draw(FPOINT topLeft, LabelColours colours) const
{
    // `topLeft` counts from the corner of the view. A label that only touches an edge from outside
    // is skipped too.
    const CRECT view = surroundings::viewport();
    if (topLeft.x >= view.Width() || topLeft.x + m_size.x <= 0 || topLeft.y >= view.Height() ||
        topLeft.y + m_size.y <= 0)
        return;
    if (ITextBlock* text = textBlock(m_block)) {
        text->SetFontColor(colours.text);
        text->SetShadowColor(colours.shadow);
        text->Render(GetEnginePtr()->GetRenderer(), topLeft.x, topLeft.y);
    }
}

void Label::drawCentred(FPOINT topCentre, LabelColours colours) const
{
    draw({topCentre.x - m_size.x / 2, topCentre.y}, colours);
}
