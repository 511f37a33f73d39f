#pragma once

#include "engine/render/render_types.h"

namespace Lorivane {

class IApp;

struct EngineParameter {
    const wchar_t* appName = L"";
    const wchar_t* windowName = L"";
    XDisplayMode displayMode{1024, 768, 32, 0};
    /// Resources are read on the worker thread.
    bool asyncRead = true;
    unsigned rendererFlags = 0;
    QZMULTISAMPLE_TYPE multiSampleType = QZMULTISAMPLE_NONE;
    /// How many times `IApp::OnInit` is called.
    int appInitSteps = 0;

    /// Not owned; it must outlive the frames.
    IApp* app = nullptr;
};

} // namespace Lorivane
