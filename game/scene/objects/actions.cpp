/*
 * Translates an action number into the animation names used by the different families of sprites.
 * The number is the row's index, so the rows must stand in the order of `enumActionType`: a row
 * left out or swapped would still compile, but would shift the names of the actions after it or
 * leave the last ones empty. A new action needs its row at the same place as its enumerator. Rows
 * with five names leave `riding` at its empty default; just Stand, StandRandom, Run and Runaway
 * fill it.
 */
#include "game/scene/objects/actions.h"

namespace {

// clang-format off
const ActionNames kActionNames[eActionMax] = {
//   plain            component    creature      player        preview     riding
    {L"",             L"",         L"",          L"",          L""},                     // Null
    {L"stand1",       L"stand1",   L"stand1",    L"stand1",    L"stand1", L"hstand"},    // Stand
    {L"stand2",       L"stand2",   L"stand2",    L"stand2",    L"stand2", L"hstand"},    // StandRandom
    {L"stand3",       L"stand3",   L"stand3",    L"stand3",    L"stand3"},               // BattleStand
    {L"",             L"",         L"",          L"",          L""},                     // Walk
    {L"run",          L"run",      L"run",       L"run",       L"run", L"hrun"},         // Run
    {L"fightrun",     L"fightrun", L"fightrun",  L"fightrun",  L"fightrun"},             // BattleRun
    {L"attacked",     L"attacked", L"attacked",  L"attacked",  L"attacked"},             // OnHit1
    {L"attack1",      L"attack1",  L"attack1",   L"attack1",   L"attack1"},              // Attack
    {L"magic1",       L"magic1",   L"magic1",    L"magic1",    L"magic1"},               // Magic1
    {L"run",          L"run",      L"run",       L"run",       L"run", L"hrun"},         // Runaway
    {L"defend",       L"defend",   L"defend",    L"defend",    L"defend"},               // Defence
    {L"stand3",       L"stand3",   L"stand3",    L"stand3",    L"stand3"},               // Dodge
    {L"death",        L"death",    L"death",     L"death",     L"death"},                // Dying
    {L"death2",       L"death2",   L"death2",    L"death2",    L"death2"},               // Death
    {L"stand1",       L"stand1",   L"stand1",    L"stand1",    L"stand1"},               // Roll
    {L"criticalatk1", L"attack1",  L"attack1",   L"attack1",   L"criticalatk1"},         // AttackSpecial1
    {L"run1",         L"run1",     L"run1",      L"run1",      L"run1"},                 // RunSpecial
    {L"stand2",       L"stand2",   L"stand2",    L"stand2",    L"stand2"},               // KneelDown
    {L"stand3",       L"stand3",   L"stand3",    L"stand3",    L"stand3"},               // Kneel
    {L"magic2",       L"stand1",   L"magic1",    L"magic1",    L"magic2"},               // Magic2
    {L"magic3",       L"stand1",   L"magic1",    L"magic1",    L"magic3"},               // Magic3
    {L"criticalatk2", L"attack1",  L"attack1",   L"attack1",   L"criticalatk2"},         // AttackSpecial2
    {L"exmagic",      L"stand1",   L"stand1",    L"exmagic",   L"exmagic"},              // MagicEx
    {L"attacked2",    L"attacked", L"attacked2", L"attacked2", L"attacked2"},            // OnHit2
    {L"attacked3",    L"attacked", L"attacked3", L"attacked3", L"attacked3"},            // OnHit3
    {L"jump1",        L"stand1",   L"stand1",    L"jump1",     L"jump1"},                // Jump
    {L"exjump",       L"stand1",   L"stand1",    L"exjump",    L"exjump"},               // JumpSecond
    {L"fightdush",    L"stand1",   L"stand3",    L"fightdush", L"fightdush"},            // BattleRush
    {L"fightjump",    L"stand1",   L"stand3",    L"fightjump", L"fightjump"},            // BattleJump
    {L"attack2",      L"stand1",   L"",          L"",          L""},                     // ArrowFly
    {L"stand3",       L"stand3",   L"stand3",    L"standby",   L""},                     // BattleStandEnter
    {L"stand3",       L"stand3",   L"stand3",    L"standby1",  L""},                     // BattleStandReady
    {L"anger",        L"stand1",   L"stand1",    L"anger",     L"anger"},                // Anger
    {L"cry",          L"stand1",   L"stand1",    L"cry",       L"cry"},                  // Cry
    {L"dance",        L"stand1",   L"stand1",    L"dance",     L"dance"},                // Dance
    {L"happy",        L"stand1",   L"stand1",    L"happy",     L"happy"},                // Happy
    {L"hello",        L"stand1",   L"stand1",    L"hello",     L"hello"},                // Hello
    {L"rest",         L"stand1",   L"stand1",    L"rest",      L"rest"},                 // RestDown
    {L"surprise",     L"stand1",   L"stand1",    L"surprise",  L"surprise"},             // Surprise
    {L"thank",        L"stand1",   L"stand1",    L"thank",     L"thank"},                // Thank
    {L"rest1",        L"stand1",   L"stand1",    L"rest1",     L"rest1"},                // Rest
    {L"stand1",       L"stand1",   L"stand1",    L"stand1",    L"stand1"},               // BoatStand1
    {L"run1",         L"run1",     L"run1",      L"run1",      L"run1"},                 // BoatRun1
    {L"run2",         L"run2",     L"run2",      L"run2",      L"run2"},                 // BoatRun2
    {L"stand2",       L"stand2",   L"stand2",    L"stand2",    L"stand2"},               // BoatStand2
};
// clang-format on

} // namespace

// Where a family has no animation of its own, the table itself names a substitute, so callers need
// no fallback for that. Magic2, number 20, is "magic2" for plain sprites, "magic1" for creatures
// and players, and "stand1" for components. The reference points into a table that lasts as long
// as the program and may be kept. The table's strings are built during static initialisation, so
// initialisers of globals in other source files must not call this.
const ActionNames& namesOf(enumActionType action)
{
    // Both ends are excluded, and whatever lies outside falls back to row 0, whose names are all
    // empty: -1 and 46 give that row, while 45, the last action, gives "stand2". An empty name is
    // no proof of a bad number, though. Walk is a valid action with an empty row, and ArrowFly has
    // names only for plain sprites and components.
    return kActionNames[action > eActionNull && action < eActionMax ? action : eActionNull];
}
