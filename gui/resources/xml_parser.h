#pragma once

#include "gui/library.h"

namespace gui {

/// Reads the library's XML with the packages' reader. Imagesets, fonts and the image scale never reach the
/// library's handlers: they are made here, our way.
class XMLIOParser : public CEGUI::XMLParser {
public:
    XMLIOParser();

    void parseXML(CEGUI::XMLHandler& handler, const CEGUI::RawDataContainer& data, const String& schema) override;
    void parseXMLFile(CEGUI::XMLHandler& handler, const String& file, const String& schema,
                      const String& resourceGroup) override;
    void parseXMLString(CEGUI::XMLHandler& handler, const String& text, const String& schema) override;

protected:
    bool initialiseImpl() override { return true; }
    void cleanupImpl() override {}
};

} // namespace gui
