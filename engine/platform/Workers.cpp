#include "engine/platform/Workers.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace workers {
namespace {

int Cores() { return std::max(1, int(std::thread::hardware_concurrency())); }

class Pool {
 public:
  void Begin(std::function<void()> work) {
    const std::lock_guard lock(mutex_);
    if (threads_.empty())
      for (int i = 0; i < std::max(1, Cores() / 2); i++)
        threads_.emplace_back([this](std::stop_token stop) { Work(stop); });
    waiting_.push_back(std::move(work));
    changed_.notify_one();
  }
  void Stop() {
    for (std::jthread& thread : threads_) thread.request_stop();
    threads_.clear();  // waits for what has begun
    waiting_.clear();
  }

 private:
  void Work(std::stop_token stop) {
    std::unique_lock lock(mutex_);
    while (changed_.wait(lock, stop, [&] { return !waiting_.empty(); }) && !stop.stop_requested()) {
      const std::function<void()> work = std::move(waiting_.front());
      waiting_.pop_front();
      lock.unlock();
      work();
      lock.lock();
    }
  }

  std::mutex mutex_;
  std::condition_variable_any changed_;
  std::deque<std::function<void()>> waiting_;
  std::vector<std::jthread> threads_;
};

Pool& ThePool() {
  static auto* pool = new Pool;  // outlives every static that its work may still use
  return *pool;
}

}  // namespace

void Share(int count, const std::function<void(int)>& work) {
  std::atomic<int> next = 0;
  const auto help = [&] {
    for (int i; (i = next++) < count;) work(i);
  };
  std::vector<std::jthread> helpers;
  for (int i = 1; i < std::min(count, Cores()); i++) helpers.emplace_back(help);
  help();
}

void Begin(std::function<void()> work) { ThePool().Begin(std::move(work)); }
void Stop() { ThePool().Stop(); }

}  // namespace workers
