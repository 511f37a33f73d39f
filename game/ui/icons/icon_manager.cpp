/*
 * Turns an icon number into a picture in two steps: a table of ranges gives the name of the
 * imageset, and the number itself is the picture's name inside it. Imagesets are loaded on the
 * first request, and a failed load is remembered for a while. The Find methods answer null when
 * there is no picture, whereas GetImageByID and what builds on it fall back to the default icon.
 */
#include "game/ui/icons/icon_manager.h"

#include "app/log/logger.h"
#include "config/npc.h"
#include "engine/base/milliseconds.h"
#include "game/social/chat/emotions/emotion_manager.h"
#include "gui/system/system.h"

namespace {

/// The icons from `first` to `last` lie in numbered imagesets of `perSet` each, counted from `origin`.
struct IconRange {
    int first;
    int last;
    const char* prefix;
    int origin;
    int perSet;
};

// The first range that fits is taken; the ranges don't overlap, so their order doesn't matter.
// Numbers in the gaps, such as 10000 to 29999, belong to no imageset.
constexpr IconRange kRanges[] = {
    {1, 899, "skillicon", 1, 16},
    {900, 999, "buffer", 900, 100},
    {1000, 8999, "itemicon", 1000, 16},
    {9000, 9999, "roleandmonster", 9000, 4},
    {30000, 30099, "righttoprole", 30010, 9},
    {30100, 30199, "servent", 30100, 9},
    {30200, 30999, "righttoppet", 30200, 16},
    {31000, 31009, "roledlghead", 31000, 10},
    {32000, 32999, "sellpeticon", 32000, 36},
};

constexpr int kUnknownItemIcon = 1433;
constexpr int kRetryMs = 5000;

gui::String pathOf(const CEGUI::Image* image)
{
    return image ? image->getName() : gui::String();
}

} // namespace

gui::String CIconManager::FindImageSetNameByID(int id)
{
    // Both ends of a range belong to it, and the division rounds down. For 1433 it is (1433 -
    // 1000) / 16 = 27, so "itemicon27"; for 9007 it is 7 / 4 = 1, so "roleandmonster1".
    for (const IconRange& range : kRanges)
        if (id >= range.first && id <= range.last)
            return range.prefix + std::to_string((id - range.origin) / range.perSet);
    return {};
}

const CEGUI::Image* CIconManager::FindImageByID(int id)
{
    const gui::String imageset = FindImageSetNameByID(id);
    return imageset.empty() ? nullptr : FindNumberedImage(imageset, id);
}

const CEGUI::Image* CIconManager::GetImageByID(int id)
{
    // A picture that is missing is logged on each request, except for the number 0.
    if (const CEGUI::Image* image = FindImageByID(id))
        return image;
    if (id != 0) // which a row without an icon has
        app::logError("there is no icon " + std::to_string(id));
    return getDefaultIcon();
}

gui::String CIconManager::GetImagePathByID(int id)
{
    return pathOf(GetImageByID(id));
}

gui::String CIconManager::GetItemIconPathByID(int id)
{
    const gui::String path = GetImagePathByID(id);
    return path.empty() ? GetImagePathByID(kUnknownItemIcon) : path;
}

gui::String CIconManager::GetHeadPathByShape(int shape)
{
    return GetImagePathByID(kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(shape).headID);
}

gui::String CIconManager::GetLittleHeadPathByShape(int shape)
{
    return GetImagePathByID(kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(shape).littleheadID);
}

const CEGUI::Image* CIconManager::GetImageByName(const gui::String& imageset, const gui::String& image)
{
    return gui::system().imagesets().findImage(imageset, image);
}

const CEGUI::Image* CIconManager::GetEmotionImageByFrame(int id, int frame)
{
    // Without an emotion manager the imageset number is 0. The picture's number comes from a
    // static function and needs no manager.
    const int imageset = GetEmotionManager() ? GetEmotionManager()->GetImageSetIndexByIDAndFrame(id, frame) : 0;
    return FindNumberedImage("emotionicon" + std::to_string(imageset), CEmotionManager::GetImageNumber(id, frame));
}

gui::String CIconManager::GetEmotionIconPathByFrame(int id, int frame)
{
    return pathOf(GetEmotionImageByFrame(id, frame));
}

const CEGUI::Image* CIconManager::FindNumberedImage(const gui::String& imageset, int number)
{
    // The imageset must be there before the picture is looked up, so a failed load ends the search
    // with null.
    return CreateImageSet(imageset) ? GetImageByName(imageset, std::to_string(number)) : nullptr;
}

bool CIconManager::CreateImageSet(const gui::String& name)
{
    gui::ImagesetManager& imagesets = gui::system().imagesets();
    // Comes before the look at the failures, so an old entry in m_failures does no harm once the
    // imageset has been loaded.
    if (imagesets.isDefined(name))
        return true;
    const int now = Lorivane::GetMilliSeconds();
    // After a failure at 12000 ms, a request at 14999 is refused without touching the file, as
    // 2999 is below 5000. At 17000 the difference is 5000 and the load is tried again.
    if (const auto failure = m_failures.find(name);
        failure != m_failures.end() && Lorivane::elapsedBetween(failure->second, now) < kRetryMs)
        return false;
    try {
        imagesets.create(name + ".imageset");
        return true;
    } catch (const CEGUI::Exception&) { // the library has logged it
        // Overwrites the time of an earlier failure, so the wait starts anew with each failed try.
        m_failures[name] = now;
        return false;
    }
}
