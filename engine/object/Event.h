// Something others want to hear of. Handlers are members of components or plain calls with an
// owner; they drop out when their component is destroyed, and may be added and removed during the
// call.
//
//   button->clicked.Add(this, &BeginPanel::Fight);      // with or without the event's arguments
//   button->clicked.Remove(this, &BeginPanel::Fight);   // harmless when it is not there
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/object/Callback.h"
#include "engine/object/Component.h"
#include "engine/object/World.h"

template <class... A>
class Event {
 public:
  Event() = default;
  Event(const Event&) {}  // a copy of an object starts without handlers
  Event& operator=(const Event&) { return *this; }

  template <class C, class R, class... P>
  void Add(C* owner, R (C::*operation)(P...)) {
    Push(owner, OperationKey(operation), {owner, operation});
  }
  void Add(Component* owner, std::function<void(A...)> call) {
    Push(owner, {}, {owner, std::move(call)});
  }

  template <class C, class R, class... P>
  void Remove(C* owner, R (C::*operation)(P...)) {
    for (auto& handler : handlers_)
      if (handler->owner == owner && handler->key == OperationKey(operation)) {
        handler->removed = true;
        std::erase(handlers_, std::shared_ptr<Handler>(handler));
        return;
      }
  }
  void RemoveAll() {
    for (auto& handler : handlers_) handler->removed = true;
    handlers_.clear();
  }
  size_t Count() const { return handlers_.size(); }

  void operator()(A... arguments) {
    ForgetTheDead();
    const auto called = handlers_;  // a handler may change the list, or destroy its owner
    for (const auto& handler : called) {
      Component* owner = handler->owner.get();
      if (owner && !handler->removed)
        World::Guard(*owner, "a handler", [&] { handler->call(arguments...); });
    }
  }

 private:
  struct Handler {
    Ref<Component> owner;
    OperationKey key;
    Callback<A...> call;
    bool removed = false;
  };
  void ForgetTheDead() {
    std::erase_if(handlers_, [](const auto& handler) { return !handler->owner; });
  }
  void Push(Component* owner, OperationKey key, Callback<A...> call) {
    ForgetTheDead();  // also of an event that never happens
    handlers_.push_back(std::make_shared<Handler>(Handler{owner, key, std::move(call)}));
  }
  std::vector<std::shared_ptr<Handler>> handlers_;
};
