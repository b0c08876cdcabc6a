#include "engine/platform/Machine.h"

#include <SDL.h>
#include <curl/curl.h>
#include <malloc.h>
#include <unistd.h>

#include <cstdio>
#include <memory>

#include "engine/platform/Log.h"

namespace {
bool acts = false;
}

MachineRequests& Requests() {
  static MachineRequests requests;
  return requests;
}

MemoryUse MemoryOfProgram() {
  const struct mallinfo2 heap = mallinfo2();
  return {heap.arena + heap.hblkhd, heap.uordblks + heap.hblkhd, heap.fordblks};
}

void ActOnRequests(bool really) { acts = really; }

void QuitProgram() { Requests().quit = true; }
void RestartProgram() { Requests().quit = Requests().restart = true; }

void LeaveProgram(char** arguments) {
  std::fflush(nullptr);
  alarm(0);  // it would end the new program too
  if (Requests().restart) execv("/proc/self/exe", arguments);
  _exit(0);
}

bool IsWebAddress(std::string_view address) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
  if (curl_url_set(url.get(), CURLUPART_URL, std::string(address).c_str(),
                   CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK)
    return false;
  char* scheme = nullptr;
  if (curl_url_get(url.get(), CURLUPART_SCHEME, &scheme, 0) != CURLUE_OK) return false;
  const std::string_view found = scheme;
  const bool web = found == "http" || found == "https";
  curl_free(scheme);
  return web;
}

bool OpenWebAddress(std::string_view address) {
  if (!IsWebAddress(address)) {
    Warn("Machine", "not a web address, not opened: '{}'", address.substr(0, address.find('?')));
    return false;
  }
  Requests().addresses.emplace_back(address);
  // Handed to the browser as one argument; no shell reads it.
  if (acts && SDL_OpenURL(Requests().addresses.back().c_str()) != 0)
    Warn("Machine", "no browser: {}", SDL_GetError());
  return true;
}

void CopyToClipboard(std::string_view text) {
  Requests().clipboard = text;
  if (acts) SDL_SetClipboardText(Requests().clipboard.c_str());
}
