/*
 * Turns flat C functions into calls of the host's static Java methods, and carries the host's
 * later reports back to registered callbacks. A question is answered at once with the host's
 * return value, or with a zero value if there is none. A login or guest registration only stores
 * its callback; the outcome arrives through the platform... functions at the end, on any thread,
 * and is queued for the GL thread. The callbacks share one context, which is set separately from
 * them.
 */
#include "app/bridge/channel_platform.h"

#include "app/bridge/logged_call.h"

#include <utility>

namespace {

using namespace app;

// One slot for each kind of answer, so a new request replaces the callback of the one before;
// Login and ChangeAccount share `onLogin`. Threads that report a result only take a slot's
// address. Its value is read when the queued answer runs.
struct Callbacks {
    void* context = nullptr;
    ChannelResultCallback onLogin = nullptr;
    ChannelResultCallback onGuestRegistered = nullptr;
    ChannelLogoutCallback onLogout = nullptr;
};
// Initialised at compile time, so it is ready before any dynamic initialiser or host thread can
// reach it.
constinit Callbacks callbacks;

std::string fullName(const char* name)
{
    return std::string("ChannelPlatformInterface_") + name;
}

// `name` is for the log and `method` for the host. The C++ types spell the Java signature:
// ask<bool> with an int argument looks for "(I)Z", and a const char* counts as a String. Without a
// `Result` the method is void, and the empty value returned can be ignored.
template <class Result = std::monostate, class... Arguments>
Result ask(const char* name, const char* method, const Arguments&... arguments)
{
    return loggedCall<Result>(fullName(name), java::kAccountPlatform, method, arguments...).value_or(Result{});
}

void copyText(const std::string& text, char* buffer)
{
    // std::string::copy writes no terminator but returns the number of bytes copied, which is
    // where the zero goes. A text of 2000 bytes is cut to 1023, with the zero at index 1023; an
    // empty text puts it at index 0. The buffer must have room for kChannelPlatformTextSize bytes.
    buffer[text.copy(buffer, kChannelPlatformTextSize - 1)] = '\0';
}

// The log line says only whether the host answered, so a session id can go this way.
void askText(const char* name, const char* method, char* buffer)
{
    copyText(ask<std::string>(name, method), buffer);
}

/// As `askText`, for a text that may stand in the log.
void askPublicText(const char* name, const char* method, char* buffer)
{
    // Calls the host directly, because loggedCall would keep the text out of the log.
    const auto text = callHost<std::string>(java::kAccountPlatform, method);
    logBridge(fullName(name) + (text ? ": " + *text : " couldn't be found."));
    copyText(text.value_or(""), buffer);
}

/// The answer only ever runs in a later frame, so the callback is in place in time.
void request(const char* name, const char* method, ChannelResultCallback& slot, ChannelResultCallback callback)
{
    // A request that the host can't take leaves the earlier callback in its slot.
    if (loggedCall(fullName(name), java::kAccountPlatform, method))
        slot = callback;
}

// The Java name also serves for the log, so logoutPlatform is written as
// "ChannelPlatformInterface_logoutPlatform Called".
void notify(const char* method)
{
    logBridge(fullName(method) + (callHost(java::kAccountPlatform, method) ? " Called" : " couldn't be found."));
}

void postResult(const ChannelResultCallback& slot, int result)
{
    // The reference is to the slot inside the global `callbacks`, which outlives the queue. A
    // callback replaced or forgotten before the answer runs therefore takes effect, where a copy
    // would call the old one. The result is copied, since the caller's is gone by then.
    postHostAnswer([&slot, result] {
        if (slot)
            slot(callbacks.context, result);
    });
}

} // namespace

bool ChannelPlatformInterface_IsLogined()
{
    return ask<bool>("IsLogined", "isLogined");
}

bool ChannelPlatformInterface_IsGuest()
{
    return ask<bool>("IsGuest", "isGuest");
}

void ChannelPlatformInterface_Login(ChannelResultCallback onLogin)
{
    request("Login", "login", callbacks.onLogin, onLogin);
}

void ChannelPlatformInterface_GetSessionId(char* buffer)
{
    askText("GetSessionId", "getSessionId", buffer);
}

void ChannelPlatformInterface_GuestRegister(ChannelResultCallback onRegistered)
{
    request("GuestRegister", "guestRegister", callbacks.onGuestRegistered, onRegistered);
}

void ChannelPlatformInterface_GetUserName(char* buffer)
{
    askPublicText("GetUserName", "getUserName", buffer);
}

void ChannelPlatformInterface_GetUserID(char* buffer)
{
    askPublicText("GetUserID", "getUserID", buffer);
}

void ChannelPlatformInterface_ChangeAccount(ChannelResultCallback onLogin)
{
    request("ChangeAccount", "changeAccount", callbacks.onLogin, onLogin);
}

void ChannelPlatformInterface_GetPlatformID(char* buffer)
{
    askText("GetPlatformID", "getPlatformID", buffer);
}

void ChannelPlatformInterface_SetOnLogout(ChannelLogoutCallback onLogout)
{
    // Nothing is asked of the host here. A null callback makes later logout reports do nothing.
    callbacks.onLogout = onLogout;
}

void ChannelPlatformInterface_SetCallbackSelf(void* context)
{
    callbacks.context = context;
}

void ChannelPlatformInterface_Purchase(void*, const char* orderNumber, int itemId, const char* itemName, int itemCount,
                                       float price, int serviceId, const char* extra1, const char* extra2,
                                       const char* extra3, const char* extra4)
{
    // Written before the call, so the order is in the log even when the host lacks the method. The
    // four extra texts are left out. None of the texts may be null, since each is made into a
    // std::string.
    logBridge(fullName("Purchase") + " orderNo: " + orderNumber + " itemId: " + std::to_string(itemId) +
              " itemName: " + itemName + " itemNum: " + std::to_string(itemCount) + " price: " + std::to_string(price) +
              " serviceID: " + std::to_string(serviceId));
    ask("Purchase", "purchase", orderNumber, itemId, itemName, itemCount, price, serviceId, extra1, extra2, extra3,
        extra4);
}

void ChannelPlatformInterface_EnterPlatformCenter()
{
    ask("EnterPlatformCenter", "enterPlatformCenter");
}

void ChannelPlatformInterface_EnterPlatformForum()
{
    ask("EnterPlatformForum", "enterPlatformForum");
}

void ChannelPlatformInterface_EnterPlatformFeedback()
{
    ask("EnterPlatformFeedback", "enterPlatformFeedback");
}

bool ChannelPlatformInterface_HasPlatformCenter()
{
    return ask<bool>("HasPlatformCenter", "hasPlatformCenter");
}

bool ChannelPlatformInterface_HasPlatformForum()
{
    return ask<bool>("HasPlatformForum", "hasPlatformForum");
}

bool ChannelPlatformInterface_HasFeedback()
{
    return ask<bool>("HasFeedback", "hasFeedback");
}

void ChannelPlatformInterface_GetPlatformCenterName(char* buffer)
{
    askText("GetPlatformCenterName", "getPlatformCenterName", buffer);
}

void ChannelPlatformInterface_GetPlatformForumName(char* buffer)
{
    askText("GetPlatformForumName", "getPlatformForumName", buffer);
}

void ChannelPlatformInterface_GetPlatformFeedbackName(char* buffer)
{
    askText("GetPlatformFeedbackName", "getPlatformFeedbackName", buffer);
}

void ChannelPlatformInterface_SetValues(const char* text)
{
    ask("SetValues", "setValues", text);
}

void ChannelPlatformInterface_LogoutPlatform()
{
    notify("logoutPlatform");
}

void ChannelPlatformInterface_LoginGameCallback()
{
    notify("loginGameCallback");
}

bool ChannelPlatformInterface_SupportFeature(int feature)
{
    return ask<bool>("SupportFeature", "supportFeature", feature);
}

int ChannelPlatformInterface_GetPlatformName()
{
    return ask<int>("GetPlatformName", "getPlatformName");
}

void ChannelPlatformInterface_GameResLoadError()
{
    // A void method answers with an empty value, so this tells that the call went through, not
    // what the user did with the message.
    const bool shown = callHost(java::kResourceError, "showMessageBox").has_value();
    logBridge(fullName("GameResLoadError") + (shown ? " success \n" : " couldn't be found\n"));
}

const ChannelPlatformInterface* GetChannelPlatformInterface()
{
    // Filled by position, so the entries must follow the order of the struct's fields. Many of
    // them share a type, and the compiler would accept two of those swapped.
    static constexpr ChannelPlatformInterface table = {
        ChannelPlatformInterface_IsLogined,
        ChannelPlatformInterface_IsGuest,
        ChannelPlatformInterface_Login,
        ChannelPlatformInterface_GetSessionId,
        ChannelPlatformInterface_GuestRegister,
        ChannelPlatformInterface_GetUserName,
        ChannelPlatformInterface_GetUserID,
        ChannelPlatformInterface_ChangeAccount,
        ChannelPlatformInterface_GetPlatformID,
        ChannelPlatformInterface_SetOnLogout,
        ChannelPlatformInterface_SetCallbackSelf,
        ChannelPlatformInterface_Purchase,
        ChannelPlatformInterface_EnterPlatformCenter,
        ChannelPlatformInterface_EnterPlatformForum,
        ChannelPlatformInterface_EnterPlatformFeedback,
        ChannelPlatformInterface_HasPlatformCenter,
        ChannelPlatformInterface_HasPlatformForum,
        ChannelPlatformInterface_HasFeedback,
        ChannelPlatformInterface_GetPlatformCenterName,
        ChannelPlatformInterface_GetPlatformForumName,
        ChannelPlatformInterface_GetPlatformFeedbackName,
        ChannelPlatformInterface_SetValues,
        ChannelPlatformInterface_LogoutPlatform,
        ChannelPlatformInterface_LoginGameCallback,
        ChannelPlatformInterface_SupportFeature,
        ChannelPlatformInterface_GetPlatformName,
        ChannelPlatformInterface_GameResLoadError,
    };
    return &table;
}

std::string channelPlatformGetString(void (*textFunction)(char*))
{
    // Zeroed first, so a function that writes nothing gives an empty string.
    char buffer[kChannelPlatformTextSize] = {};
    textFunction(buffer);
    return buffer;
}

void app::platformLoggedIn(int result)
{
    postResult(callbacks.onLogin, result);
}

void app::platformGuestRegistered(int result)
{
    postResult(callbacks.onGuestRegistered, result);
}

void app::platformLoggedOut()
{
    // Captures nothing: both the callback and its context are looked up when the answer runs.
    postHostAnswer([] {
        if (callbacks.onLogout)
            callbacks.onLogout(callbacks.context);
    });
}

void app::forgetPlatformCallbacks()
{
    // Answers still in the queue will run, but they find empty slots and do nothing. The context
    // goes too, so it must be set again along with new callbacks.
    callbacks = {};
}
