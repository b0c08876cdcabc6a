// A call for later, bound to whoever asked for it: once the owner is destroyed it falls silent.
// Events, tweens and the platform's services all take it, so nobody has to look whether `this`
// still lives.
//
//   button->clicked.Add(this, &BeginPanel::Fight);
//   MoveTo(card, place, 0.3f).Then(this, [this] { Open(); });
//   SdkHolder::ClickAd("Daily Gift", {this, &Shop::TakeAnswer});  // with or without the arguments
//
// Only functions that keep nothing may do without an owner.
#pragma once
#include <functional>
#include <type_traits>

#include "engine/object/Ref.h"

class Routine;

template <class... A>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  template <class F>
  requires std::is_convertible_v<F, void (*)(A...)> Callback(F function)
      : call_(static_cast<void (*)(A...)>(function)), isFree_(true) {}
  template <class F>
  Callback(Entity* owner, F call) : owner_(owner) {
    if constexpr (std::is_invocable_v<F&, A...>)
      call_ = std::move(call);
    else
      call_ = [call = std::move(call)](A...) mutable { call(); };
  }
  template <class C, class R, class... P>
  Callback(C* owner, R (C::*operation)(P...)) : owner_(owner) {
    call_ = [owner, operation](A... arguments) {
      const auto call = [&] {
        if constexpr (sizeof...(P) == 0)
          return (owner->*operation)();
        else
          return (owner->*operation)(arguments...);
      };
      if constexpr (std::is_same_v<R, Routine>)
        owner->StartRoutine(call());
      else
        call();
    };
  }

  explicit operator bool() const { return bool(call_); }  // something was asked for
  bool IsHeard() const { return call_ && (isFree_ || owner_); }
  const Entity* Owner() const { return owner_.get(); }
  void operator()(A... arguments) const {
    if (IsHeard()) call_(arguments...);
  }

 private:
  Ref<Entity> owner_;
  std::function<void(A...)> call_;
  bool isFree_ = false;
};
