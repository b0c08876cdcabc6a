// The clock and calendar on the player's wall. Tests stop it and set it.
#pragma once
#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Local time, without zone: the difference of two is plain time, `later - earlier >= 24h` works.
using DateTime = std::chrono::local_time<std::chrono::milliseconds>;

DateTime LocalNow();
int64_t UtcMilliseconds();  // since 1970
int64_t UtcSeconds();

DateTime Midnight(DateTime time);  // at which its day began
DateTime ToLocal(int64_t utcMilliseconds);
int64_t ToUtcMilliseconds(DateTime time);
std::chrono::year_month_day DayOf(DateTime time);
int DayOfMonth(DateTime time);  // from 1
int DayNumber(DateTime time);   // whole days since 1970 on the same wall
DateTime DateOf(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

// The one form in which dates are stored: "2026-03-01 09:05:00".
std::string DateText(DateTime time);
std::optional<DateTime> ParseDate(std::string_view text);  // none: not that form, or no such day
// A stored date that lies even further ahead comes from a clock that has been set back since.
void BringBack(std::string& date, DateTime latest);

// From here on the clock stands still, in a zone that is so many minutes ahead of UTC.
void StopClock(DateTime local, int zoneMinutes = 0);
void MoveClock(std::chrono::milliseconds by);
void ReleaseClock();  // the machine's own time again
