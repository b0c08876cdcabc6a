/*
 * Gathers facts about the machine into one DeviceFacts, which the first call of Device() fills and
 * later calls share. The identifier comes from the settings, or is made and stored there, so the
 * settings must be ready before that first call. LanguageOfMachine goes straight to the
 * environment and needs none of this. Afterwards LookForNetwork renews only the reachability, and
 * InstallationId mixes the stored identifier with marks of the folder and the system.
 */
#include "engine/platform/Device.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <openssl/rand.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <string_view>
#include <thread>

#include "engine/platform/Ciphers.h"
#include "engine/platform/Files.h"
#include "engine/platform/Settings.h"

namespace {
void ReadProcessor(DeviceFacts& facts) {
  // The library may answer 0 when it can't tell the number.
  facts.processorCount = std::max(1u, std::thread::hardware_concurrency());
  std::ifstream file("/proc/cpuinfo");
  for (std::string line; std::getline(file, line);) {
    const size_t colon = line.find(": ");
    if (colon == line.npos) continue;
    const std::string value = line.substr(colon + 2);
    if (line.starts_with("model name") && facts.processorType.empty()) facts.processorType = value;
    // There can be a line for each core, and the highest speed counts. atoi stops at the point:
    // "2893.202" gives 2893.
    if (line.starts_with("cpu MHz"))
      facts.processorMHz = std::max(facts.processorMHz, std::atoi(value.c_str()));
  }
  // Stays 0 where the file is missing, so the speed found above remains; 3600000 gives 3600.
  int kiloHertz = 0;  // the best it can do, where the system tells
  std::ifstream("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq") >> kiloHertz;
  facts.processorMHz = std::max(facts.processorMHz, kiloHertz / 1000);
}

int32_t LanguageOf(std::string_view locale) {
  const std::string_view tongue = locale.substr(0, 2);
  if (tongue == "zh") {
    const bool traditional =
        locale.starts_with("zh_TW") || locale.starts_with("zh_HK") || locale.starts_with("zh_MO");
    return traditional ? ChineseTraditional : ChineseSimplified;
  }
  const struct {
    std::string_view tongue;
    Language language;
  } known[] = {{"fr", French}, {"de", German},     {"it", Italian}, {"ja", Japanese},
               {"ko", Korean}, {"pt", Portuguese}, {"ru", Russian}, {"es", Spanish}};
  for (const auto& each : known)
    if (tongue == each.tongue) return each.language;
  return English;
}

std::string Locale() {
  // LC_ALL overrules the other two, as in the C library. A variable that is set but empty is
  // passed over.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(name); value && *value) return value;
  return "";
}

void ReadLocale(DeviceFacts& facts) {
  const std::string locale = Locale();
  facts.language = LanguageOf(locale);
  // "pt_BR.UTF-8" gives "BR"; "C" and "de" name no country and get "US".
  facts.country = locale.size() >= 5 && locale[2] == '_' ? locale.substr(3, 2) : "US";
}

std::string OwnId() {
  std::string id = Settings::Text("DeviceId");
  if (!id.empty()) return id;
  std::string chance(16, '\0');
  RAND_bytes(reinterpret_cast<unsigned char*>(chance.data()), static_cast<int>(chance.size()));
  id = ToHex(chance);
  Settings::Set("DeviceId", id);
  return id;
}

Reachability FindNetwork() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return Reachability::None;
  Reachability found = Reachability::None;
  for (const ifaddrs* each = all; each; each = each->ifa_next) {
    const bool carries =
        each->ifa_addr && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK) &&
        (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
    if (!carries) continue;
    // Mobile modems are named so.
    const bool carrier = std::string_view(each->ifa_name).starts_with("ww");
    // A local network outranks a modem in whatever order they come: wwan0 then eth0 goes from
    // Carrier to Local, eth0 then wwan0 stays Local.
    if (found != Reachability::Local) found = carrier ? Reachability::Carrier : Reachability::Local;
  }
  freeifaddrs(all);
  return found;
}
}  // namespace

int32_t LanguageOfMachine() { return LanguageOf(Locale()); }

DeviceFacts& Device() {
  static DeviceFacts facts = [] {
    DeviceFacts read;
    ReadProcessor(read);
    ReadLocale(read);
    // Dividing before multiplying keeps the product small: 4194304 pages of 4096 bytes become
    // 4096, then 16777216, then 16384 MB.
    read.memoryMB =
        static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGE_SIZE) / 1024);
    read.uniqueId = OwnId();
    if (const char* user = std::getenv("USER")) read.userName = user;
    read.reachability = FindNetwork();
    return read;
  }();
  return facts;
}

// No copy takes over when its original was made. Where the file system does not know that, and for
// whole disks that were copied, the system's own number of the machine has to do.
std::string InstallationId() {
  // Zeroed, so that after a failed call the time reads 0 and the other parts still make the
  // number.
  struct statx folder = {};
  statx(AT_FDCWD, PrivateFolder().c_str(), 0, STATX_BTIME, &folder);
  const std::string tells =
      fmt::format("{} {} {} {}", Device().uniqueId, folder.stx_btime.tv_sec,
                  folder.stx_btime.tv_nsec, ReadFile("/etc/machine-id").value_or(""));
  return fmt::format("{}-{}", Device().uniqueId, Fingerprint(tells.data(), tells.size()));
}

void LookForNetwork() { Device().reachability = FindNetwork(); }
