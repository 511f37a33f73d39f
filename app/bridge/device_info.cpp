/*
 * Asks the host for facts about the device and sends them to the game server as pairs of key and
 * value. describeDevice runs the queries in turn and gathers the answers as text; InitDeviceInfo
 * and SendSystemInfo are both built on it. The CPU count and memory size are also remembered on
 * the way, so GetDeviceInfo can usually answer without the host.
 */
#include "app/bridge/device_info.h"

#include "app/bridge/host.h"
#include "app/frame/application.h"
#include "app/log/logger.h"
#include "app/session/net_connection.h"
#include "base/utf8.h"
#include "config/texts.h"
#include "protocol/common.h"

#include <map>

namespace {

// The game text with this id must be exactly "1" before the host is asked for the phone number.
constexpr int kPhoneNumberSwitchText = 3013;

// Zero means not asked yet, or asked without an answer.
int lastCpuCount = 0;
int lastTotalMemSize = 0;

// `Result` is also the Java return type: askDevice<int>("getCpuCount") looks for "()I".
template <class Result>
Result askDevice(const char* method)
{
    return app::callHost<Result>(app::java::kSystemInfo, method).value_or(Result{});
}

/// Runs every query, and answers what the server wants to know by the keys it knows.
std::map<std::string, std::string> describeDevice()
{
    using Device = CDeviceInfo;
    std::map<std::string, std::string> facts = {{"os", "android"}};
    facts["cpuCount"] = std::to_string(Device::GetCpuCount());
    facts["totalMemSize"] = std::to_string(Device::GetTotalMemSize());
    // This answer has no key and is dropped.
    Device::GetFreeMemSize();
    facts["cpuMaxFreq"] = std::to_string(Device::GetMaxCpuFreq());
    facts["cpuName"] = Device::GetCpuName();
    facts["appsrc"] = Device::GetAppSrc();
    facts["osversion"] = Device::GetOSVersion();
    facts["devicetype"] = Device::GetProductModel();
    facts["accesspoint"] = Device::GetCurNetWorkType();
    facts["mac"] = Device::GetMacAddress();
    facts["width"] = Device::GetScreenWidthInfo();
    facts["height"] = Device::GetScreenHeightInfo();
    facts["gprs"] = Device::GetVersionName();
    facts["phonenumber"] = Device::GetPhoneNumber();
    return facts;
}

} // namespace

int CDeviceInfo::GetCpuCount()
{
    return lastCpuCount = askDevice<int>("getCpuCount");
}

int CDeviceInfo::GetTotalMemSize()
{
    return lastTotalMemSize = askDevice<int>("getTotalMemSize");
}

int CDeviceInfo::GetFreeMemSize()
{
    return askDevice<int>("getFreeMemSize");
}

int CDeviceInfo::GetMaxCpuFreq()
{
    return askDevice<int>("getMaxCpuFreq");
}

std::string CDeviceInfo::GetCpuName()
{
    return askDevice<std::string>("getCpuName");
}

std::string CDeviceInfo::GetAppSrc()
{
    return askDevice<std::string>("getAppSrc");
}

std::string CDeviceInfo::GetOSVersion()
{
    return askDevice<std::string>("getOSVersion");
}

std::string CDeviceInfo::GetProductModel()
{
    return askDevice<std::string>("getProductModel");
}

std::string CDeviceInfo::GetCurNetWorkType()
{
    return askDevice<std::string>("getCurNetWorkType");
}

std::string CDeviceInfo::GetScreenWidthInfo()
{
    return askDevice<std::string>("getScreenWidthInfo");
}

std::string CDeviceInfo::GetScreenHeightInfo()
{
    return askDevice<std::string>("getScreenHeightInfo");
}

std::string CDeviceInfo::GetVersionName()
{
    return askDevice<std::string>("getVersionName");
}

std::string CDeviceInfo::GetMacAddress()
{
    std::string address = askDevice<std::string>("getMacAddress");
    // "0a:1b" becomes "0a1b".
    std::erase(address, ':');
    return address;
}

std::string CDeviceInfo::GetPhoneNumber()
{
    return VARQ_UTILS::GETSTRING(kPhoneNumberSwitchText) == L"1" ? askDevice<std::string>("getPhoneNumber") : "";
}

void CDeviceInfo::InitDeviceInfo()
{
    // The map is thrown away; what remains is the remembered CPU count and memory size.
    describeDevice();
}

void CDeviceInfo::GetDeviceInfo(int& frequency, int& count, int& memory)
{
    // One zero is enough to run all the queries again. If the host still can't tell, the zero is
    // passed on and the next call asks once more.
    if (lastCpuCount == 0 || lastTotalMemSize == 0)
        InitDeviceInfo();
    // The fixed number from the header, not the host's answer to getMaxCpuFreq.
    frequency = GetCpuFrequency();
    count = lastCpuCount;
    memory = lastTotalMemSize;
}

void CDeviceInfo::SendSystemInfo()
{
    kestal::gsp::CNotifyDeviceInfo report;
    // The map is sorted, so the report starts with "accesspoint" and ends with "width", whatever
    // the order of the queries.
    for (const auto& [key, value] : describeDevice()) {
        // The values identify the player, and other applications can read the log's folder.
        app::log(ZVOR::Errors, "____system info key:" + key);
        // The reference is good only until the next emplace_back, so the unit is filled at once.
        auto& unit = report.infos.emplace_back();
        unit.key = base::toWide(key);
        unit.value = base::toWide(value);
    }
    // Without a connection the finished report is dropped, though the queries and log lines have
    // run.
    if (ZVOR::CNetConnection* connection = GetNetConnection())
        connection->send(report);
}
