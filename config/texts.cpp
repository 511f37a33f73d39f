/*
 * Fetches texts and effect paths by id and puts durations into words. The references returned
 * point into table records, so nothing is copied here; the duration fills a template that is
 * itself such a text.
 */
#include "config/texts.h"

#include "base/numbers.h"
#include "base/string_builder.h"
#include "config/effect_path.h"
#include "config/message.h"

using namespace kestal::gsp;

const std::wstring& VARQ_UTILS::GETSTRING(int id)
{
    return message::GetCStringResTableInstance().getRecorder(id).msg;
}

const std::wstring& VARQ_UTILS::GetTipsMsg(int id)
{
    return message::GetCMessageTipTableInstance().getRecorder(id).msg;
}

const std::wstring& VARQ_UTILS::GetEffectPath(int id)
{
    return EffectPath::GetCEffectPathNoneDramaTableInstance().getRecorder(id).Path;
}

std::wstring StringCover::int64_tToTimeDHMShort(int64_t seconds)
{
    constexpr int kDurationText = 2963;
    constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
    STRB::CStringBuilder<wchar_t> builder;
    // Each unit takes what the larger one leaves: 93784 seconds give 1 day, 2 hours and 3 minutes,
    // and the last 4 seconds are dropped.
    builder.Set(L"parameter1", NumTowstring(seconds / kDay));
    builder.Set(L"parameter2", NumTowstring(seconds % kDay / kHour));
    builder.Set(L"parameter3", NumTowstring(seconds % kHour / kMinute));
    return builder.GetString(VARQ_UTILS::GETSTRING(kDurationText));
}
