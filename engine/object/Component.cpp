#include "engine/object/Component.h"

#include "engine/object/World.h"
#include "engine/platform/Log.h"

void Component::Enable(bool on) {
  if (enabled_ == on || IsGone()) return;
  enabled_ = on;
  if (!object || !created_ || !object->IsVisible()) return;
  on ? World::ShowComponent(*this) : World::HideComponent(*this);
}

std::string Component::Where() const { return object->Path() + " (" + class_->name + ")"; }

bool Component::MayStartRoutine() const {
  MustLive();
  if (object->IsVisible()) return true;
  Debug(Where(), "starts no routine while it is hidden");
  return false;
}

RoutineHandle Component::StartRoutine(Routine routine) {
  if (!MayStartRoutine()) return {};
  return Scheduler::Start(*this, {}, std::move(routine));
}

void RunOperation(Component& self, Routine routine) { self.StartRoutine(std::move(routine)); }
