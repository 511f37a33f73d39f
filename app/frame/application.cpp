/*
 * Keeps the one game object, made on first request and deleted only by `DestroyGameApplication`,
 * and the one screen adapter, which outlives it.
 */
#include "app/frame/application.h"

#include "app/session/net_connection.h"
#include "engine/core/resolution_adapter.h"

namespace {

CGameApplication* application = nullptr;

} // namespace

CGameApplication::CGameApplication() = default;
CGameApplication::~CGameApplication() = default;

CGameApplication* GetGameApplication()
{
    if (!application)
        application = new CGameApplication;
    return application;
}

void DestroyGameApplication()
{
    delete application;
    application = nullptr;
    // Static members survive the object, so they get their initial values back for the next game.
    CGameApplication::m_bReadXmlFromBinary = true;
    CGameApplication::m_bXmlBeanReady = false;
}

CResolutionAdapter& GetResolutionAdapter()
{
    static CResolutionAdapter adapter;
    return adapter;
}
