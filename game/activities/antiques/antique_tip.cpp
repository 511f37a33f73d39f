/*
 * Fills the tip from the item's row in the table and the grade, which together give its worth and
 * number of stars, and places it within its parent window.
 */
#include "game/activities/antiques/antique_tip.h"

#include "config/item.h"
#include "config/npc.h"
#include "config/rules/items.h"
#include "game/activities/antiques/map_card.h"
#include "game/ui/item_tips/tips_maker.h"
#include "gui/text/strings.h"

namespace {

constexpr uint32_t kStoryColour = 0xff6ee6ff, kStoryOutline = 0xff000000;

} // namespace

void CCbgantiquetips::SetAntiqueInf(int itemId, int grade)
{
    const auto& item = kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(itemId);
    // Tested before any window is touched, so the tip keeps the antique it showed.
    if (item.id == XMLCONFIG::kNoId)
        return;
    ui::setPlainText(*m_title, item.name);
    m_picture->SetImage(iconOfFind(itemId));
    m_story->Clear();
    m_story->AppendText(gui::fromWide(item.destribe), gui::Colour(kStoryColour), false, gui::Colour(kStoryOutline));
    m_story->Refresh();
    ui::setText(*m_worth, gui::int64_tToString(rules::antiquePrice(item.price, grade)));

    const int star = kestal::gsp::npc::GetCAntiquePriceTableInstance().getRecorder(grade).star;
    m_stars->Clear();
    for (int stars = GetAntiqueStarNum(itemId, grade); stars > 0; --stars)
        m_stars->AppendEmotion(star);
    m_stars->Refresh();
    m_grade->setProperty("Image", "set:MainControl5 image:" + std::to_string(grade));
}

void CCbgantiquetips::SetPositon(float x, float y)
{
    // In a parent 800 wide a tip of 200 has room 600, so x 700 becomes 600. The max comes last: a
    // tip wider than its parent starts at 0.
    const float room = GetWindow()->getParentPixelSize().d_width - GetWindow()->getPixelSize().d_width;
    GetWindow()->setPosition({{0, std::max(0.f, std::min(x, room))}, {0, std::max(0.f, y)}});
}
