// Kills the process in the middle of saving.
#pragma once
#include <fcntl.h>
#include <signal.h>
#include <sys/inotify.h>
#include <unistd.h>

#include <climits>

#include "engine/platform/Files.h"

// Counts the files that are created or renamed in the private folder, and kills the process at the
// one with the given number.
class Fuse {
 public:
  static inline volatile sig_atomic_t writings = 0;

  static void Light(int lastWriting) {
    last_ = lastWriting;
    files_ = inotify_init1(0);
    inotify_add_watch(files_, PrivateFolder().c_str(), IN_CREATE | IN_MOVED_TO);
    signal(SIGIO, Burn);
    fcntl(files_, F_SETOWN, getpid());
    fcntl(files_, F_SETFL, O_ASYNC | O_NONBLOCK);
  }

 private:
  static inline int files_ = -1, last_ = 0;

  static void Burn(int) {
    char event[sizeof(inotify_event) + NAME_MAX + 1];
    if (read(files_, event, sizeof event) > 0) writings = writings + 1;
    if (writings >= last_) raise(SIGKILL);
  }
};
