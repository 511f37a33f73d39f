/*
 * Keeps a sorted column of entries and lays a progress bar, a combobox and a button over the one
 * that a tap opened. Drawing, hit testing and the scroll range all add up the current heights of
 * the same list, so they agree while an entry grows, shrinks or is hidden. A tap switches an
 * entry, records it in m_opened, tells the handlers and then sets the scrollbar anew. The helpers
 * have no place of their own: a drawing pass finds the corner of the open entry and moves or hides
 * them accordingly.
 */
#include "gui/widgets/columns/panelbox.h"

#include "gui/system/system.h"
#include "gui/system/window_types.h"

namespace gui {
namespace {

using Texts = PanelItem::Texts;

// Goes through the virtual operator< of the left entry, so the kind of entry decides the order.
bool comesBefore(const std::shared_ptr<PanelItem>& one, const std::shared_ptr<PanelItem>& other)
{
    return *one < *other;
}

// An empty corner means that the open entry is out of view or that there is none, and hides the
// helper just as an unwanted one. A null helper is skipped.
void showHelperAt(Window* helper, const std::optional<Vector2f>& corner, bool isWanted, const Vector2f& offset)
{
    if (!helper)
        return;
    helper->setVisible(corner && isWanted);
    if (corner && isWanted)
        helper->setPosition(pixels(*corner + offset));
}

} // namespace

void Panelbox::initialiseComponents()
{
    const auto add = [this](const char* name, const char* type, const Sizef& size, const char* flag) {
        // A second call finds the children present and adds none twice. Where the type is missing
        // nothing is made, and the getters give null.
        if (isChild(name) || !canCreateWindow(type))
            return;
        Window* helper = createChild(type, name);
        helper->setAutoWindow(true);
        helper->setFont(getFont()); // it is small
        helper->setSize({{0, size.d_width}, {0, size.d_height}});
        if (flag)
            helper->setProperty(flag, "True");
        helper->hide();
    };
    add(kProgressBar, "TaharezLook/ProgressBar", {140, 15}, "FrameEnable");
    add(kCombobox, "TaharezLook/Combobox", {100, 100}, "ReadOnly");
    add(kButton, "TaharezLook/Button", {60, 22}, nullptr);
    Column::initialiseComponents();
}

void Panelbox::addItem(std::shared_ptr<PanelItem> item)
{
    if (!item)
        return;
    // Needs a list that is already in order. A new entry goes behind its equals: among titles with
    // the ids 3, 5 and 5, another 5 lands at the end.
    m_items.insert(std::ranges::upper_bound(m_items, item, comesBefore), item);
    onListContentsChanged();
}

void Panelbox::addAchievement(const String& name, const String& intro, const String& tips, unsigned id,
                              int64_t finishTime, bool hasProgress, const String& details)
{
    addItem(std::make_shared<PanelChengJiuItem>(Texts{name, intro, tips, details}, hasProgress, 0, finishTime, id));
}

void Panelbox::addTitle(const String& name, const String& intro, const String& details, const String& tips, unsigned id)
{
    addItem(std::make_shared<PanelChengWeiItem>(Texts{name, intro, tips, details}, id));
}

void Panelbox::addAdventure(const String& name, const String& intro, const String& details, const String& tips,
                            unsigned id, int value)
{
    addItem(std::make_shared<PanelQiYuanItem>(Texts{name, intro, tips, details}, value, id));
}

void Panelbox::removeItem(const PanelItem* item)
{
    // m_opened shares ownership, so without this getOpenedItem would go on giving the removed
    // entry.
    if (m_opened.get() == item)
        m_opened = nullptr;
    if (std::erase_if(m_items, [item](const auto& listed) { return listed.get() == item; }))
        onListContentsChanged();
}

void Panelbox::resetList()
{
    // The entry may live on in other hands, so it is closed as well as forgotten.
    if (const auto opened = std::exchange(m_opened, nullptr))
        opened->toggleIsOpen();
    if (!std::exchange(m_items, {}).empty())
        onListContentsChanged();
}

void Panelbox::resortList()
{
    // Needed after a change to what the entries are compared by, such as SetFinishTime, since
    // addItem searches a list that it takes to be sorted. Equal entries keep their order.
    std::ranges::stable_sort(m_items, comesBefore);
    invalidate();
}

PanelItem* Panelbox::findFirstItemWithID(unsigned id) const
{
    const auto found = std::ranges::find(m_items, id, &PanelItem::getID);
    return found == m_items.end() ? nullptr : found->get();
}

std::shared_ptr<PanelItem> Panelbox::getItemAtPoint(const Vector2f& point) const
{
    // Goes down the column until the point lies above the end of an entry. With the top at 100 and
    // two entries of 60, the ends are 160 and 220, so 165 gives the second. A hidden entry adds no
    // height and can't be hit.
    float y = contentTop();
    if (getListRenderArea().isPointInRect(point) && point.d_y >= y)
        for (const auto& item : m_items)
            if (point.d_y < (y += item->getSize().d_height))
                return item;
    return nullptr;
}

float Panelbox::getTotalItemsHeight() const
{
    float total = 0;
    for (const auto& item : m_items)
        total += item->getSize().d_height;
    return total;
}

void Panelbox::setShowVertScrollbar(bool always)
{
    if (std::exchange(m_alwaysShowsBar, always) != always)
        configureScrollbars(true);
}

void Panelbox::configureScrollbars(bool)
{
    Scrollbar* bar = getVertScrollbar();
    if (!bar)
        return;
    const float total = getTotalItemsHeight(), page = getListRenderArea().getHeight(), step = 48;
    const float position = bar->getScrollPosition();
    // With a page of 200, a total of 300 shows the bar in either mode, while a total of 150 shows
    // it only if it is to be there always.
    bar->setVisible(m_alwaysShowsBar || total > page);
    bar->setConfig(&total, &page, &step, nullptr, &position);
}

void Panelbox::drawItemList(const Painter& painter, const Rectf& area)
{
    // Stays empty when the open entry isn't drawn, which hides the helpers below.
    std::optional<Vector2f> openCorner;
    float top = contentTop();
    for (const auto& item : m_items) {
        const Rectf place(area.left(), top, area.right(), top + item->getSize().d_height);
        // Moved on before the entry may be skipped, so one above the visible part still pushes
        // down those that follow.
        top = place.bottom();
        const Rectf clip = place.getIntersection(area);
        if (clip.getHeight() <= 0)
            continue;
        item->draw(painter, place, clip, item == m_hovered);
        if (item == m_opened)
            openCorner = place.getPosition();
    }
    placeHelpers(openCorner);
}

void Panelbox::placeHelpers(std::optional<Vector2f> corner)
{
    // The corner is set only where a listed entry equals m_opened, so m_opened isn't null here.
    // Without a corner, -1 matches none of the cases below.
    const int value = corner ? m_opened->getValue() : -1;
    const bool chooses = m_helper == WithComboboxAndButton;
    showHelperAt(progressBar(), corner, corner && m_helper == WithProgressBar && m_opened->wantsProgressBar(),
                 {112, 45});
    showHelperAt(combobox(), corner, chooses && value == 0, {52, 42});
    // The value picks the helpers: 0 shows the combobox and the button at 312, 1 and 2 show the
    // button alone at 280, and others show neither.
    if (chooses)
        showHelperAt(button(), corner, value >= 0 && value <= 2, {value == 0 ? 312.f : 280.f, 67});
    else
        showHelperAt(button(), corner, m_helper == WithButton, {290, 70});
}

void Panelbox::onMouseMove(MouseEventArgs& e)
{
    setAndRedraw(*this, m_hovered, getItemAtPoint(pointOf(e)));
    Column::onMouseMove(e);
}

void Panelbox::onMouseLeaves(MouseEventArgs& e)
{
    setAndRedraw(*this, m_hovered, nullptr);
    Column::onMouseLeaves(e);
}

void Panelbox::onTap(MouseEventArgs& e)
{
    const auto item = getItemAtPoint(pointOf(e));
    if (!item)
        return;
    system().PlayUISound("button.mp3");
    // With A open, a tap on B closes A here and opens B below. A second tap on B skips this,
    // closes B and leaves m_opened null.
    if (m_opened && m_opened != item)
        m_opened->toggleIsOpen();
    item->toggleIsOpen();
    m_opened = item->getIsOpen() ? item : nullptr;
    tell(EventSelectionChanged, PanelboxEventArgs(this, m_opened.get()));
    // Opening or closing changed the heights, so the bar's range has to follow.
    configureScrollbars(true);
}

} // namespace gui
