#pragma once

#include <memory>

class CMovieSecion;

namespace movie {

class ScriptLine;
class Stage;

/// The step that a line stands for; null when it has no command, or one that takes no step. The command is the
/// keyword that stands first in the line.
std::unique_ptr<CMovieSecion> ParserSection(const ScriptLine& line, Stage& stage);

} // namespace movie
