#pragma once

#include <cmath>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// A length of time in steps of 100 nanoseconds.
struct TimeSpan {
    static constexpr std::int64_t TicksPerMillisecond = 10'000, TicksPerSecond = 10'000'000,
                                  TicksPerMinute = 60 * TicksPerSecond, TicksPerHour = 60 * TicksPerMinute,
                                  TicksPerDay = 24 * TicksPerHour;
    std::int64_t ticks = 0;

    static TimeSpan FromSeconds(double value) { return {std::llround(value * TicksPerSecond)}; }
    static TimeSpan FromMinutes(double value) { return FromSeconds(value * 60); }
    static TimeSpan FromHours(double value) { return FromSeconds(value * 3600); }
    static TimeSpan FromDays(double value) { return FromSeconds(value * 86400); }
    double TotalSeconds() const { return static_cast<double>(ticks) / TicksPerSecond; }
    double TotalMinutes() const { return static_cast<double>(ticks) / TicksPerMinute; }
    double TotalHours() const { return static_cast<double>(ticks) / TicksPerHour; }
    double TotalDays() const { return static_cast<double>(ticks) / TicksPerDay; }
    // The parts of the length: 1 day, 2 hours, 3 minutes ...
    int Days() const { return static_cast<int>(ticks / TicksPerDay); }
    int Hours() const { return static_cast<int>(ticks / TicksPerHour % 24); }
    int Minutes() const { return static_cast<int>(ticks / TicksPerMinute % 60); }
    int Seconds() const { return static_cast<int>(ticks / TicksPerSecond % 60); }

    auto operator<=>(const TimeSpan&) const = default;
    TimeSpan operator+(TimeSpan other) const { return {ticks + other.ticks}; }
    TimeSpan operator-(TimeSpan other) const { return {ticks - other.ticks}; }
    TimeSpan operator-() const { return {-ticks}; }
};

enum class DateTimeKind { Unspecified, Utc, Local };

// A moment of the calendar, counted from the start of the year 1, and whose clock it was read from. Comparing looks at
// the clock's hands only, whatever the kind.
class DateTime {
public:
    constexpr DateTime() = default;
    constexpr explicit DateTime(std::int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified)
        : ticks(ticks), kind(kind) {}
    // Throws ArgumentOutOfRangeError for a date that doesn't exist.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0,
        DateTimeKind kind = DateTimeKind::Unspecified);
    static constexpr DateTime Minimum() { return DateTime(0); }
    static constexpr DateTime Maximum() { return DateTime(3155378975999999999); }

    // The device's clock; tests may set another.
    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocal(); }
    static DateTime Today() { return Now().Date(); }
    static void SetClock(std::function<DateTime()> utcClock);

    std::int64_t Ticks() const { return ticks; }
    DateTimeKind Kind() const { return kind; }
    int Year() const { return GetParts().year; }
    int Month() const { return GetParts().month; }
    int Day() const { return GetParts().day; }
    int Hour() const { return static_cast<int>(ticks / TimeSpan::TicksPerHour % 24); }
    int Minute() const { return static_cast<int>(ticks / TimeSpan::TicksPerMinute % 60); }
    int Second() const { return static_cast<int>(ticks / TimeSpan::TicksPerSecond % 60); }
    DateTime Date() const { return DateTime(ticks - ticks % TimeSpan::TicksPerDay, kind); }

    // Moments beyond the calendar's ends stay at them.
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    TimeSpan operator-(DateTime other) const { return {ticks - other.ticks}; }
    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    // How long ago this was, by the device's clock. A moment that lies ahead was noted while the clock was wrong: it
    // was for ever ago, so that nobody waits for it.
    TimeSpan Age() const;
    bool operator==(const DateTime& other) const { return ticks == other.ticks; }
    auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }

    // An unspecified moment counts as local when going to universal time, and as universal when going to local.
    DateTime ToUniversal() const;
    DateTime ToLocal() const;

    // 64 bits that keep the moment and its kind; a local one is kept as universal time.
    std::int64_t ToBinary() const;
    static DateTime FromBinary(std::int64_t binary);
    std::int64_t ToUnixMilliseconds() const;
    static DateTime FromUnixMilliseconds(std::int64_t milliseconds);
    // Whole seconds in 32 bits, which last until 2106 when the sign counts as one of them.
    std::int32_t ToUnixSeconds() const { return static_cast<std::int32_t>(ToUnixMilliseconds() / 1000); }
    static DateTime FromUnixSeconds(std::int32_t seconds) {
        return FromUnixMilliseconds(static_cast<std::uint32_t>(seconds) * std::int64_t(1000));
    }

    // "2026-12-24T10:30:00.5Z": as many digits of a second as there are, then Z, an offset or nothing.
    std::string ToText() const;
    static std::optional<DateTime> FromText(std::string_view text);
    // "12/24/2026 10:30:00".
    std::string ToGeneralText() const;

private:
    struct Parts {
        int year, month, day;
    };
    Parts GetParts() const;
    std::int64_t ticks = 0;
    DateTimeKind kind = DateTimeKind::Unspecified;
};

}
