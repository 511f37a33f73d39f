#pragma once

// What a host calls. Touches, keys, pausing and resuming go straight to plat::app() and plat::keyboard().
// GL thread only.
namespace app {

/// Connects the shell to the engine, the messages and the manager table. Once, before the subsystems above it.
void registerShell();

/// The host has made a GL context current. The first call starts the game, and answers false when its resources
/// cannot be read; a later one brings back what was lost with the context before.
bool initGl(int width, int height);

/// Runs one frame, and survives whatever it throws. False once the game has stopped.
bool runFrame();

/// Stops the game if it still runs, and forgets it with all that was registered. Between frames, while the GL
/// context is current. A host that lets the system end its process need not call it.
void shutDown();

} // namespace app

bool RunGameApplication();
void ReloadAllTextures();

/// True from a repeated GL initialisation until the application goes to the background.
void SetReloadAllTexturesState(bool reloaded);
bool GetReloadAllTexturesState();
