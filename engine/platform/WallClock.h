// Date and time of day, local and in UTC. Tests stop the clock and set it.
#pragma once
#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Local time: for days and hours of the day. It jumps when summer time begins or ends.
using DateTime = std::chrono::local_time<std::chrono::milliseconds>;
// For whatever lasts a while: the difference of two is the time that has passed.
using UtcTime = std::chrono::sys_time<std::chrono::milliseconds>;

DateTime LocalNow();
UtcTime UtcNow();
int64_t UtcMilliseconds();  // since 1970
int64_t UtcSeconds();

DateTime Midnight(DateTime time);  // at which its day began
DateTime ToLocal(int64_t utcMilliseconds);
int64_t ToUtcMilliseconds(DateTime time);
UtcTime EndOfToday();  // the next local midnight
std::chrono::year_month_day DayOf(DateTime time);
int DayOfMonth(DateTime time);  // from 1
int DayNumber(DateTime time);   // local days since 1970
DateTime DateOf(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

// The one form in which dates are stored: "2026-03-01 09:05:00".
std::string DateText(DateTime time);
std::optional<DateTime> ParseDate(std::string_view text);  // none: not that form, or no such day

// When a wait ends is stored in the same form, in local time. In autumn one hour comes twice: its
// second time is written in UTC, "2026-10-25 01:30:00Z".
std::string DateText(UtcTime moment);
std::optional<UtcTime> ParseMoment(std::string_view text);
// Sets a stored moment to `latest` if it is later: the clock was wrong then, and has been set back.
void BringBack(std::string& date, UtcTime latest);

// From here on the clock stands still, in a zone that is so many minutes ahead of UTC.
void StopClock(DateTime local, int zoneMinutes = 0);
void StopClock(UtcTime now);  // in the machine's own zone
void MoveClock(std::chrono::milliseconds by);
void ReleaseClock();  // the machine's own time again
