// The language of cut-scene scripts.

#include "game/scene/movie/commands.h"

#include "game/scene/movie/script_line.h"
#include "game/scene/movie/stage.h"
#include "game/scene/movie/steps.h"

#include <algorithm>

namespace movie {
namespace {

using Step = std::unique_ptr<CMovieSecion>;

/// A line's parameters, and the stage that its step will act on.
struct Cue {
    // Parameters are found by their name in the line, so their order in the script doesn't matter.
    int number(const wchar_t* name) const { return line.GetIntByVarName(name); }
    std::wstring text(const wchar_t* name) const { return line.GetStringByVarName(name); }
    Lorivane::CPOINT cell() const { return line.GetPosByVarName(L"pos"); }
    std::wstring actor() const { return text(L"varname"); }

    /// A step that is one call.
    Step calls(auto operation, auto... arguments) const
    {
        // The arguments are moved into the bound call, so the step doesn't need the line any more
        // when it runs. The stage is kept as a bare pointer and must outlive the step.
        return std::make_unique<CActionSection>(std::bind_front(operation, &stage, std::move(arguments)...));
    }

    // Both are references: a cue serves only while its step is being made and must not be kept.
    const ScriptLine& line;
    Stage& stage;
};

template <class Kind>
Step plain(const Cue&)
{
    return std::make_unique<Kind>();
}

// For keywords that are known but do nothing. They still need their rows in the table: without
// one, another keyword further on in the same line would be taken for the command.
Step ignored(const Cue&)
{
    return nullptr;
}

// The place goes beside the data, not in it. An id of 0 is stMovieSceneNpcData::kPlayer and
// describes the player's double.
Step createActor(const Cue& cue)
{
    return cue.calls(&Stage::CreateNpc, cue.actor(), cue.cell(),
                     stMovieSceneNpcData{.id = cue.number(L"id"),
                                         .name = cue.text(L"npcname"),
                                         .title = cue.number(L"title"),
                                         .shape = cue.number(L"model"),
                                         .flag = 1,
                                         .direction = cue.number(L"dir")});
}

Step jump(const Cue& cue)
{
    // The default point counts as no target, and the line then yields no step.
    if (cue.cell() == Lorivane::CPOINT())
        return nullptr;
    return cue.calls(&Stage::NpcJump, cue.actor(), cue.number(L"type"), cue.cell());
}

// The text is cut into pages here, while the script is read, so the step starts with all of them
// at hand.
Step speak(const Cue& cue)
{
    return std::make_unique<CNpcSpeakWndSection>(cue.number(L"head"), cue.text(L"name"), pagesOf(cue.text(L"text")));
}

/// Acts while the script is read, so that the first picture is the right one.
Step setCamera(const Cue& cue)
{
    cue.stage.SetCamara(cue.cell());
    return nullptr;
}

Step playSound(const Cue& cue)
{
    // A sound needs a positive id as well as a file, since StopSound names it by that id and also
    // takes only positive ones.
    if (cue.number(L"id") <= 0 || cue.text(L"res").empty())
        return nullptr;
    return cue.calls(&Stage::PlaySound, cue.text(L"res"), cue.number(L"repeat"), cue.number(L"id"));
}

Step stopSound(const Cue& cue)
{
    return cue.number(L"id") > 0 ? cue.calls(&Stage::StopSound, cue.number(L"id")) : nullptr;
}

struct Command {
    const wchar_t* keyword;
    // A plain function pointer, so the lambdas in the table can't capture anything; what they need
    // comes in the cue. One that makes a derived step has to name Step as its return type to fit.
    Step (*make)(const Cue&);
};

// clang-format off
constexpr Command kCommands[] = {
    {L"Start",     plain<CStartSetion>},
    {L"End",       plain<CEndSetion>},
    {L"Return",    plain<CReTurnSection>},
    {L"Wait",      [](const Cue& c) -> Step { return std::make_unique<CMovieSecion>(c.number(L"time")); }},
    {L"Setmap",    [](const Cue& c) { return c.calls(&Stage::SetMap, c.number(L"id"), c.cell()); }},
    {L"SetCam",    setCamera},
    {L"MoveCam",   [](const Cue& c) -> Step { return std::make_unique<CMoveCamSection>(c.cell(), c.number(L"time")); }},
    {L"CreateNpc", createActor},
    {L"DeleteNPC", [](const Cue& c) { return c.calls(&Stage::DeleteNpc, c.actor()); }},
    {L"MoveNPC",   [](const Cue& c) { return c.calls(&Stage::MoveNpc, c.actor(), c.cell(), c.number(L"time")); }},
    {L"Jump",      jump},
    {L"PlayAct",   [](const Cue& c) { return c.calls(&Stage::NpcPlayAction, c.actor(), c.number(L"id"), c.number(L"dir")); }},
    {L"SetDir",    [](const Cue& c) { return c.calls(&Stage::SetNpcDir, c.actor(), c.number(L"dir")); }},
    {L"Say",       [](const Cue& c) { return c.calls(&Stage::NpcSayPop, c.actor(), c.text(L"text")); }},
    {L"Speak",     speak},
    {L"SetSE",     [](const Cue& c) { return c.calls(&Stage::SetSceneEffct, c.text(L"name"), c.cell(), c.number(L"repeat")); }},
    {L"PlaySound", playSound},
    {L"StopSound", stopSound},
    {L"PlayCG",    ignored},
    {L"Rotate",    ignored},
    {L"Shake",     ignored},
    {L"ZoomIn",    ignored},
    {L"ZoomOut",   ignored},
};
// clang-format on

} // namespace

// Finds the command by its place, not by the order of the table. In a line that begins with Say
// and has the word Jump in its text, Say stands at the lower index and wins.
std::unique_ptr<CMovieSecion> ParserSection(const ScriptLine& line, Stage& stage)
{
    const auto placeOf = [&](const Command& command) { return line.text().find(command.keyword); };
    // A keyword that is absent has the place npos, the largest value, so it loses to any that is
    // present. On a tie the earlier row wins, which matters only if one keyword begins with
    // another: the longer one would then have to stand first.
    const Command& first = *std::ranges::min_element(kCommands, {}, placeOf);
    // If even the smallest place is npos, the line holds no keyword at all.
    return placeOf(first) != std::wstring::npos ? first.make({line, stage}) : nullptr;
}

} // namespace movie
