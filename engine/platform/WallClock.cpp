#include "engine/platform/WallClock.h"

#include <fmt/format.h>

#include <charconv>
#include <ctime>

using namespace std::chrono;

namespace {
struct Stopped {
  DateTime local;
  minutes zone;
};
std::optional<Stopped> stopped;

milliseconds ZoneAt(int64_t utcSeconds) {
  const std::time_t time = utcSeconds;
  std::tm parts{};
  localtime_r(&time, &parts);
  return seconds(parts.tm_gmtoff);
}
}  // namespace

DateTime LocalNow() { return stopped ? stopped->local : ToLocal(UtcMilliseconds()); }

int64_t UtcMilliseconds() {
  if (stopped) return ToUtcMilliseconds(stopped->local);
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int64_t UtcSeconds() { return floor<seconds>(milliseconds(UtcMilliseconds())).count(); }

DateTime Midnight(DateTime time) { return floor<days>(time); }

DateTime ToLocal(int64_t utc) {
  const milliseconds zone =
      stopped ? milliseconds(stopped->zone) : ZoneAt(floor<seconds>(milliseconds(utc)).count());
  return DateTime(milliseconds(utc) + zone);
}

int64_t ToUtcMilliseconds(DateTime time) {
  if (stopped) return (time.time_since_epoch() - stopped->zone).count();
  // The calendar knows when summer time begins; let it find the zone of that very day.
  const auto day = DayOf(time);
  const hh_mm_ss clock(time - Midnight(time));
  std::tm parts{};
  parts.tm_year = static_cast<int>(day.year()) - 1900;
  parts.tm_mon = static_cast<int>(static_cast<unsigned>(day.month())) - 1;
  parts.tm_mday = static_cast<int>(static_cast<unsigned>(day.day()));
  parts.tm_hour = static_cast<int>(clock.hours().count());
  parts.tm_min = static_cast<int>(clock.minutes().count());
  parts.tm_sec = static_cast<int>(clock.seconds().count());
  parts.tm_isdst = -1;
  return static_cast<int64_t>(std::mktime(&parts)) * 1000 + clock.subseconds().count();
}

year_month_day DayOf(DateTime time) { return year_month_day(floor<days>(time)); }

int DayOfMonth(DateTime time) { return static_cast<int>(static_cast<unsigned>(DayOf(time).day())); }

int DayNumber(DateTime time) {
  return static_cast<int>(floor<days>(time).time_since_epoch().count());
}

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

void BringBack(std::string& date, DateTime latest) {
  if (ParseDate(date).value_or(latest) > latest) date = DateText(latest);
}

void StopClock(DateTime local, int zoneMinutes) { stopped = {local, minutes(zoneMinutes)}; }
void MoveClock(milliseconds by) {
  if (stopped) stopped->local += by;
}
void ReleaseClock() { stopped.reset(); }
