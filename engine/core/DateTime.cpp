/*
 * Keeps calendar moments as counts of 100 nanoseconds and turns them into dates, text, Unix time
 * and a 64-bit form, and back. The calendar arithmetic is left to std::chrono and the zone's
 * offset to localtime_r, looked up for the moment in question. Sums and zone changes pass through
 * Held, which stops them at the calendar's ends. The one piece of shared state is the replaceable
 * clock, guarded by its own mutex.
 */
#include "engine/core/DateTime.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <limits>
#include <mutex>

#include "engine/core/Errors.h"

namespace Engine {

namespace {

constexpr std::int64_t UnixEpoch = 621355968000000000;
// Must agree with UnixEpoch: 719162 days of 864,000,000,000 ticks are 621355968000000000.
constexpr std::int64_t DaysToUnixEpoch = 719162;

std::mutex clockLock;
std::function<DateTime()> clockOfTests;

// How far local clocks are ahead of universal time at that moment.
std::int64_t LocalOffset(std::int64_t utcTicks) {
    std::time_t seconds = (utcTicks - UnixEpoch) / TimeSpan::TicksPerSecond;
    std::tm parts{};
    // Without an answer from the system the offset is 0, so local time then equals universal time.
    if (!localtime_r(&seconds, &parts)) return 0;
    return parts.tm_gmtoff * TimeSpan::TicksPerSecond;
}

std::int64_t Held(std::int64_t ticks) { return std::clamp<std::int64_t>(ticks, 0, DateTime::Maximum().Ticks()); }

// Reads a fixed number of digits.
bool TakeDigits(std::string_view& text, int count, int& value) {
    if (text.size() < static_cast<std::size_t>(count)) return false;
    value = 0;
    for (int i = 0; i < count; i++) {
        if (text[i] < '0' || text[i] > '9') return false;
        value = value * 10 + (text[i] - '0');
    }
    text.remove_prefix(count);
    return true;
}

bool Take(std::string_view& text, char c) {
    if (text.empty() || text.front() != c) return false;
    text.remove_prefix(1);
    return true;
}

// Digits alone don't make a date: "2026-02-30" reads well and fails only here, as an empty result
// instead of an error.
std::optional<DateTime> MakeChecked(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind) {
    try {
        return DateTime(year, month, day, hour, minute, second, 0, kind);
    } catch (const ArgumentOutOfRangeError&) {
        return std::nullopt;
    }
}

}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond, DateTimeKind kind)
    : kind(kind) {
    namespace c = std::chrono;
    c::year_month_day date{c::year(year), c::month(month), c::day(day)};
    // Checked before the conversion to days, which needs a real date. date.ok() knows the length
    // of months and leap years, so 29 February 2023 is refused; a 60th second is refused as well.
    if (year < 1 || year > 9999 || !date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 ||
        second > 59 || millisecond < 0 || millisecond > 999)
        throw ArgumentOutOfRangeError("Year, Month, and Day parameters describe an un-representable DateTime.", "");
    // Chrono counts from 1970, ticks from the year 1: for 1970-01-01 the sum is 0 + 719162.
    std::int64_t days = c::sys_days(date).time_since_epoch().count() + DaysToUnixEpoch;
    ticks = days * TimeSpan::TicksPerDay + hour * TimeSpan::TicksPerHour + minute * TimeSpan::TicksPerMinute +
        second * TimeSpan::TicksPerSecond + millisecond * TimeSpan::TicksPerMillisecond;
}

DateTime::Parts DateTime::GetParts() const {
    namespace c = std::chrono;
    c::year_month_day date{c::sys_days(c::days(ticks / TimeSpan::TicksPerDay - DaysToUnixEpoch))};
    return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day()))};
}

DateTime DateTime::UtcNow() {
    {
        std::lock_guard guard(clockLock);
        // Runs under clockLock, which can't be taken twice, so a test's clock must not call
        // UtcNow, Now or SetClock itself. An empty function brings back the system's clock.
        if (clockOfTests) return clockOfTests();
    }
    auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return DateTime(
        UnixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(sinceEpoch).count() / 100, DateTimeKind::Utc);
}

void DateTime::SetClock(std::function<DateTime()> utcClock) {
    std::lock_guard guard(clockLock);
    clockOfTests = std::move(utcClock);
}

DateTime DateTime::operator+(TimeSpan span) const {
    std::int64_t sum;
    // An overflowing sum has no usable value, so the sign of the span decides at which end of the
    // calendar to stop.
    if (__builtin_add_overflow(ticks, span.ticks, &sum)) sum = span.ticks > 0 ? Maximum().ticks : 0;
    return DateTime(Held(sum), kind);
}

TimeSpan DateTime::Age() const {
    // Subtracting ignores the kind, so the present has to be read from the same clock as this
    // moment; an unspecified one is measured against local time.
    TimeSpan age = (kind == DateTimeKind::Utc ? UtcNow() : Now()) - *this;
    return age < TimeSpan{} ? TimeSpan{std::numeric_limits<std::int64_t>::max()} : age;
}

DateTime DateTime::ToUniversal() const {
    if (kind == DateTimeKind::Utc) return *this;
    // The offset belongs to the universal moment that is looked for; a second look settles the hours around a change.
    std::int64_t offset = LocalOffset(ticks - LocalOffset(ticks));
    return DateTime(Held(ticks - offset), DateTimeKind::Utc);
}

DateTime DateTime::ToLocal() const {
    return kind == DateTimeKind::Local ? *this : DateTime(Held(ticks + LocalOffset(ticks)), DateTimeKind::Local);
}

// The two highest bits hold the kind: bit 63 for local, bit 62 for universal, neither for
// unspecified. The largest tick count is below 2^62, so it never reaches them.
std::int64_t DateTime::ToBinary() const {
    constexpr std::int64_t mask = 0x3FFFFFFFFFFFFFFF;
    if (kind == DateTimeKind::Utc) return ticks | std::int64_t(1) << 62;
    if (kind != DateTimeKind::Local) return ticks;
    // Not held at 0 on purpose of the round trip: local tick 0 at +1 hour becomes -36,000,000,000,
    // which the mask stores as 2^62 less that amount. FromBinary recognises such values within a
    // day of the top and takes 2^62 off again.
    std::int64_t universal = ticks - LocalOffset(ticks - LocalOffset(ticks));
    return static_cast<std::int64_t>((static_cast<std::uint64_t>(universal) & mask) | std::uint64_t(1) << 63);
}

DateTime DateTime::FromBinary(std::int64_t binary) {
    std::int64_t value = binary & 0x3FFFFFFFFFFFFFFF;
    if (binary < 0) {
        // Near the calendar's start the universal time may lie before it.
        if (value > 0x3FFFFFFFFFFFFFFF - TimeSpan::TicksPerDay) value -= 0x4000000000000000;
        return DateTime(Held(value + LocalOffset(value)), DateTimeKind::Local);
    }
    if (value > Maximum().ticks)
        throw ArgumentError("The binary data must result in a DateTime with ticks between DateTime.MinValue.Ticks and "
                            "DateTime.MaxValue.Ticks.",
            "dateData");
    return DateTime(value, binary >> 62 & 1 ? DateTimeKind::Utc : DateTimeKind::Unspecified);
}

std::int64_t DateTime::ToUnixMilliseconds() const {
    // The division drops the rest towards zero, so a moment before 1970 moves up to the next whole
    // millisecond.
    return (ToUniversal().ticks - UnixEpoch) / TimeSpan::TicksPerMillisecond;
}
DateTime DateTime::FromUnixMilliseconds(std::int64_t milliseconds) {
    return DateTime(UnixEpoch, DateTimeKind::Utc) + TimeSpan{milliseconds * TimeSpan::TicksPerMillisecond};
}

std::string DateTime::ToText() const {
    char text[64];
    Parts parts = GetParts();
    int length = std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d", parts.year, parts.month, parts.day,
        Hour(), Minute(), Second());
    std::string result(text, length);
    // Seven digits with leading zeros, then the zeros at the end go: 5,000,000 ticks become
    // ".5000000" and then ".5". As the fraction isn't 0, a digit is left behind the point.
    if (int fraction = static_cast<int>(ticks % TimeSpan::TicksPerSecond)) {
        std::snprintf(text, sizeof text, ".%07d", fraction);
        result += text;
        result.erase(result.find_last_not_of('0') + 1);
    }
    if (kind == DateTimeKind::Utc) result += 'Z';
    if (kind == DateTimeKind::Local) {
        std::int64_t minutes = LocalOffset(ToUniversal().ticks) / TimeSpan::TicksPerMinute;
        // The sign is written apart from the hours, or -30 minutes would lose it: "-00:30".
        std::snprintf(text, sizeof text, "%c%02d:%02d", minutes < 0 ? '-' : '+', int(std::abs(minutes) / 60),
            int(std::abs(minutes) % 60));
        result += text;
    }
    return result;
}

// Takes more forms than ToText writes: a date alone, a blank for the T, no seconds, an offset
// without its colon. Anything left over at the end makes the result empty.
std::optional<DateTime> DateTime::FromText(std::string_view text) {
    int year, month, day, hour = 0, minute = 0, second = 0;
    if (!TakeDigits(text, 4, year) || !Take(text, '-') || !TakeDigits(text, 2, month) || !Take(text, '-') ||
        !TakeDigits(text, 2, day))
        return {};
    std::int64_t fraction = 0;
    if (Take(text, 'T') || Take(text, ' ')) {
        if (!TakeDigits(text, 2, hour) || !Take(text, ':') || !TakeDigits(text, 2, minute)) return {};
        if (Take(text, ':') && !TakeDigits(text, 2, second)) return {};
        if (Take(text, '.')) {
            // The first digit is worth 1,000,000 ticks and each further one a tenth of that. From
            // the eighth digit on the unit is 0, so finer digits are read but add nothing.
            std::int64_t unit = TimeSpan::TicksPerSecond / 10;
            int digit;
            if (!TakeDigits(text, 1, digit)) return {};
            do {
                fraction += digit * unit;
                unit /= 10;
            } while (TakeDigits(text, 1, digit));
        }
    }
    DateTimeKind kind = DateTimeKind::Unspecified;
    std::int64_t offset = 0;
    if (Take(text, 'Z')) {
        kind = DateTimeKind::Utc;
    } else if (!text.empty()) {
        bool isNegative = text.front() == '-';
        int hours, minutes;
        if (!Take(text, '-') && !Take(text, '+')) return {};
        if (!TakeDigits(text, 2, hours)) return {};
        Take(text, ':');
        if (!TakeDigits(text, 2, minutes)) return {};
        kind = DateTimeKind::Local;
        offset = (hours * 60 + minutes) * TimeSpan::TicksPerMinute * (isNegative ? -1 : 1);
    }
    if (!text.empty()) return {};
    auto result = MakeChecked(year, month, day, hour, minute, second, kind);
    if (!result) return {};
    result->ticks += fraction;
    // The offset in the text only serves to find the moment; the result shows the device's own
    // zone. "10:30+02:00" is 08:30 universal time and becomes 09:30 on a device at +1 hour.
    if (kind == DateTimeKind::Local) return DateTime(Held(result->ticks - offset), DateTimeKind::Utc).ToLocal();
    return result;
}

// Month first, and neither the fraction nor the kind is kept, so the moment can't be fully
// restored from it.
std::string DateTime::ToGeneralText() const {
    char text[64];
    Parts parts = GetParts();
    std::snprintf(text, sizeof text, "%02d/%02d/%04d %02d:%02d:%02d", parts.month, parts.day, parts.year, Hour(),
        Minute(), Second());
    return text;
}

}
