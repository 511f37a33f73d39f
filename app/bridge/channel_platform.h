#pragma once

#include <cstddef>
#include <string>

// The host's account and payment platform. GL thread only, except where noted. A method that the host lacks is
// logged and answers false, 0 or an empty text.

using ChannelResultCallback = void (*)(void* context, int result);
using ChannelLogoutCallback = void (*)(void* context);

/// The size of the buffer that every text function fills.
inline constexpr size_t kChannelPlatformTextSize = 1024;

bool ChannelPlatformInterface_IsLogined();
bool ChannelPlatformInterface_IsGuest();
void ChannelPlatformInterface_Login(ChannelResultCallback onLogin);
void ChannelPlatformInterface_GetSessionId(char* buffer);
void ChannelPlatformInterface_GuestRegister(ChannelResultCallback onRegistered);
void ChannelPlatformInterface_GetUserName(char* buffer);
void ChannelPlatformInterface_GetUserID(char* buffer);
void ChannelPlatformInterface_ChangeAccount(ChannelResultCallback onLogin);
void ChannelPlatformInterface_GetPlatformID(char* buffer);
void ChannelPlatformInterface_SetOnLogout(ChannelLogoutCallback onLogout);
/// The context that the callbacks receive: the one set when they run, not when they were asked for.
void ChannelPlatformInterface_SetCallbackSelf(void* context);
void ChannelPlatformInterface_Purchase(void* unused, const char* orderNumber, int itemId, const char* itemName,
                                       int itemCount, float price, int serviceId, const char* extra1,
                                       const char* extra2, const char* extra3, const char* extra4);
void ChannelPlatformInterface_EnterPlatformCenter();
void ChannelPlatformInterface_EnterPlatformForum();
void ChannelPlatformInterface_EnterPlatformFeedback();
bool ChannelPlatformInterface_HasPlatformCenter();
bool ChannelPlatformInterface_HasPlatformForum();
bool ChannelPlatformInterface_HasFeedback();
void ChannelPlatformInterface_GetPlatformCenterName(char* buffer);
void ChannelPlatformInterface_GetPlatformForumName(char* buffer);
void ChannelPlatformInterface_GetPlatformFeedbackName(char* buffer);
void ChannelPlatformInterface_SetValues(const char* text);
void ChannelPlatformInterface_LogoutPlatform();
void ChannelPlatformInterface_LoginGameCallback();
bool ChannelPlatformInterface_SupportFeature(int feature);
int ChannelPlatformInterface_GetPlatformName();
void ChannelPlatformInterface_GameResLoadError();

/// The same functions as a C table. The order is part of the library's interface.
struct ChannelPlatformInterface {
    bool (*IsLogined)();
    bool (*IsGuest)();
    void (*Login)(ChannelResultCallback);
    void (*GetSessionId)(char*);
    void (*GuestRegister)(ChannelResultCallback);
    void (*GetUserName)(char*);
    void (*GetUserID)(char*);
    void (*ChangeAccount)(ChannelResultCallback);
    void (*GetPlatformID)(char*);
    void (*SetOnLogout)(ChannelLogoutCallback);
    void (*SetCallbackSelf)(void*);
    decltype(&ChannelPlatformInterface_Purchase) Purchase;
    void (*EnterPlatformCenter)();
    void (*EnterPlatformForum)();
    void (*EnterPlatformFeedback)();
    bool (*HasPlatformCenter)();
    bool (*HasPlatformForum)();
    bool (*HasFeedback)();
    void (*GetPlatformCenterName)(char*);
    void (*GetPlatformForumName)(char*);
    void (*GetPlatformFeedbackName)(char*);
    void (*SetValues)(const char*);
    void (*LogoutPlatform)();
    void (*LoginGameCallback)();
    bool (*SupportFeature)(int);
    int (*GetPlatformName)();
    void (*GameResLoadError)();
};

extern "C" const ChannelPlatformInterface* GetChannelPlatformInterface();

/// `channelPlatformGetString(ChannelPlatformInterface_GetUserID)`
std::string channelPlatformGetString(void (*textFunction)(char*));

namespace app {

// What the platform reports. Any thread: the callbacks run in the GL thread's next frame.
void platformLoggedIn(int result);
void platformGuestRegistered(int result);
void platformLoggedOut();

void forgetPlatformCallbacks();

} // namespace app
