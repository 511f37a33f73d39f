#pragma once

#include <string>

class ScriptEngine;

namespace app {

/// Lets `require` find modules in the engine's search paths: "Ui.Dialog" is the file "ui/dialog.lua".
void addPackageLoader(ScriptEngine& engine);

/// The text of a script file in one of the engine's search paths; empty when there is none.
std::string readScript(const ScriptEngine& engine, const std::string& fileName);

} // namespace app
