/*
 * Converts between UTC and local time and writes both as text, with one clock that can be stopped
 * behind all of it. The current time comes from UtcNow, and the local forms add the offset that
 * ZoneAt finds for that moment. The way back asks the C library's calendar, unless the clock was
 * stopped with a zone of its own. Stored moments go through DateText and ParseMoment, which must
 * stay the inverse of each other to the second.
 */
#include "engine/platform/WallClock.h"

#include <fmt/format.h>

#include <charconv>
#include <ctime>

using namespace std::chrono;

namespace {
struct Stopped {
  UtcTime now;
  std::optional<minutes> zone;  // none: the machine's
};
std::optional<Stopped> stopped;

milliseconds ZoneAt(int64_t utcSeconds) {
  if (stopped && stopped->zone) return *stopped->zone;
  const std::time_t time = utcSeconds;
  std::tm parts{};
  localtime_r(&time, &parts);
  // tm_gmtoff counts seconds east of UTC, summer time included.
  return seconds(parts.tm_gmtoff);
}
}  // namespace

UtcTime UtcNow() { return stopped ? stopped->now : floor<milliseconds>(system_clock::now()); }
DateTime LocalNow() { return ToLocal(UtcMilliseconds()); }
int64_t UtcMilliseconds() { return UtcNow().time_since_epoch().count(); }
// Rounds down, also before 1970: -1 ms belongs to second -1, not 0.
int64_t UtcSeconds() { return floor<seconds>(milliseconds(UtcMilliseconds())).count(); }

DateTime Midnight(DateTime time) { return floor<days>(time); }

DateTime ToLocal(int64_t utc) {
  return DateTime(milliseconds(utc) + ZoneAt(floor<seconds>(milliseconds(utc)).count()));
}

int64_t ToUtcMilliseconds(DateTime time) {
  if (stopped && stopped->zone) return (time.time_since_epoch() - *stopped->zone).count();
  // The calendar knows when summer time begins; let it find the zone of that very day.
  const auto day = DayOf(time);
  const hh_mm_ss clock(time - Midnight(time));
  std::tm parts{};
  // std::tm counts years from 1900 and months from 0, so March 2026 is 126 and 2.
  parts.tm_year = static_cast<int>(day.year()) - 1900;
  parts.tm_mon = static_cast<int>(static_cast<unsigned>(day.month())) - 1;
  parts.tm_mday = static_cast<int>(static_cast<unsigned>(day.day()));
  parts.tm_hour = static_cast<int>(clock.hours().count());
  parts.tm_min = static_cast<int>(clock.minutes().count());
  parts.tm_sec = static_cast<int>(clock.seconds().count());
  // Negative leaves it to mktime whether summer time holds; 0 would read a summer date as winter
  // time.
  parts.tm_isdst = -1;
  // std::tm has no milliseconds, so they are added after the conversion.
  return static_cast<int64_t>(std::mktime(&parts)) * 1000 + clock.subseconds().count();
}

UtcTime EndOfToday() {
  // The day is added in local time, before the conversion, so the result is midnight even if the
  // day has 23 or 25 hours.
  return UtcTime(milliseconds(ToUtcMilliseconds(Midnight(LocalNow()) + days(1))));
}

year_month_day DayOf(DateTime time) { return year_month_day(floor<days>(time)); }

int DayOfMonth(DateTime time) { return static_cast<int>(static_cast<unsigned>(DayOf(time).day())); }

int DayNumber(DateTime time) {
  return static_cast<int>(floor<days>(time).time_since_epoch().count());
}

// Nothing is checked, what is too large carries over: hour 24 is the next midnight, 30 February
// 2026 is 2 March. ParseDate refuses both.
DateTime DateOf(int year, int month, int day, int hour, int minute, int second) {
  const auto date = std::chrono::year(year) / month / day;
  return local_days(date) + hours(hour) + minutes(minute) + seconds(second);
}

std::string DateText(DateTime time) {
  const auto day = DayOf(time);
  const hh_mm_ss clock(floor<seconds>(time - Midnight(time)));
  return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", static_cast<int>(day.year()),
                     static_cast<unsigned>(day.month()), static_cast<unsigned>(day.day()),
                     clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

std::optional<DateTime> ParseDate(std::string_view text) {
  constexpr std::string_view form = "0000-00-00 00:00:00";
  if (text.size() != form.size()) return std::nullopt;
  // A '0' in the form stands for any digit, the other characters must match exactly. After this
  // the numbers below cannot fail to parse.
  for (size_t i = 0; i < form.size(); ++i)
    if (form[i] == '0' ? text[i] < '0' || text[i] > '9' : text[i] != form[i]) return std::nullopt;
  const auto number = [&](size_t at, size_t length) {
    int value = 0;
    std::from_chars(&text[at], &text[at] + length, value);
    return value;
  };
  const auto day = year(number(0, 4)) / number(5, 2) / number(8, 2);
  const int hour = number(11, 2), minute = number(14, 2), second = number(17, 2);
  if (!day.ok() || hour > 23 || minute > 59 || second > 59) return std::nullopt;
  return local_days(day) + hours(hour) + minutes(minute) + seconds(second);
}

std::string DateText(UtcTime moment) {
  const std::string text = DateText(ToLocal(moment.time_since_epoch().count()));
  // An hour that comes twice has one local text for two moments, and mktime picks one of them. The
  // text is used if it leads back to this moment; otherwise the UTC form with 'Z' is. Milliseconds
  // are left out of the comparison because the text has none.
  if (ParseMoment(text) == floor<seconds>(moment)) return text;
  return DateText(DateTime(moment.time_since_epoch())) + 'Z';
}

std::optional<UtcTime> ParseMoment(std::string_view text) {
  const bool isUtc = text.ends_with('Z');
  const auto date = ParseDate(isUtc ? text.substr(0, text.size() - 1) : text);
  if (!date) return std::nullopt;
  return UtcTime(isUtc ? date->time_since_epoch() : milliseconds(ToUtcMilliseconds(*date)));
}

void BringBack(std::string& date, UtcTime latest) {
  // A text that cannot be read counts as `latest`, which is not later, and so stays as it is.
  if (ParseMoment(date).value_or(latest) > latest) date = DateText(latest);
}

void StopClock(DateTime local, int zoneMinutes) {
  // Local time minus the zone is UTC: 09:05 with 60 minutes is 08:05.
  stopped = {UtcTime(local.time_since_epoch() - minutes(zoneMinutes)), minutes(zoneMinutes)};
}
void StopClock(UtcTime now) { stopped = {now, std::nullopt}; }
void MoveClock(milliseconds by) {
  if (stopped) stopped->now += by;
}
void ReleaseClock() { stopped.reset(); }
