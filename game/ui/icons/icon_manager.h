#pragma once

#include "base/singleton.h"
#include "gui/library.h"

#include <map>

/// Finds the picture of a skill, buff, item or portrait by its number, and loads its imageset when it is first wanted.
/// A path is a picture's name as properties and rich text take it. Exists from the start to the end.
class CIconManager : public CSingleton<CIconManager> {
public:
    /// Empty for a number that no imageset covers.
    static gui::String FindImageSetNameByID(int id);

    /// The default icon when there is no such picture.
    const CEGUI::Image* GetImageByID(int id);
    const CEGUI::Image* GetSkillIconByID(int id) { return GetImageByID(id); }
    const CEGUI::Image* GetItemIconByID(int id) { return GetImageByID(id); }
    const CEGUI::Image* GetBuffIconByID(int id) { return GetImageByID(id); }
    gui::String GetImagePathByID(int id);
    gui::String GetSkillIconPathByID(int id) { return GetImagePathByID(id); }
    gui::String GetItemIconPathByID(int id);
    /// The portrait of a character's or pet's model.
    gui::String GetHeadPathByShape(int shape);
    gui::String GetLittleHeadPathByShape(int shape);

    // Null when there is no such picture.
    const CEGUI::Image* FindImageByID(int id);
    const CEGUI::Image* GetEmotionImageByFrame(int id, int frame);
    gui::String GetEmotionIconPathByFrame(int id, int frame);
    static const CEGUI::Image* GetImageByName(const gui::String& imageset, const gui::String& image);
    static const CEGUI::Image* getDefaultIcon() { return GetImageByName("component", "Wrong"); }
    static const CEGUI::Image* GetTraceIcon() { return GetImageByName("component", "CheckboxMark"); }

    /// False when its file is missing or faulty; it is not looked for again for some seconds.
    bool CreateImageSet(const gui::String& name);
    void AddCardImageSet() { CreateImageSet("Card"); }
    /// The picture whose name is that number, loading the imageset if need be; null when there is none.
    const CEGUI::Image* FindNumberedImage(const gui::String& imageset, int number);

private:
    /// Cells ask in every frame. When each last failed to load.
    std::map<gui::String, int> m_failures;
};

inline CIconManager* GetIconManager()
{
    return CIconManager::m_pInstance;
}
