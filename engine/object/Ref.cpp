/*
 * Gives entities their memory from one fixed arena and words the errors for references that lead
 * nowhere. A request is rounded up to 64-byte units and served from the free list of that size,
 * which AddSlots refills from the arena when empty. Deleted slots return to their list with the
 * life count kept, so an old Ref does not match the next tenant.
 */
#include "engine/object/Ref.h"

#include <cstring>
#include <string>
#include <vector>

#include "engine/object/Component.h"

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/asan_interface.h>
#define HIDE(memory, size) __asan_poison_memory_region(memory, size)
#define BARE(memory, size) __asan_unpoison_memory_region(memory, size)
#else
#define HIDE(memory, size) (void)0
#define BARE(memory, size) (void)0
#endif

namespace {

struct alignas(16) Slot {
  uint32_t life;
  uint32_t size;  // in units of 64 bytes, this header included
  Slot* next;     // while free
};
static_assert(sizeof(Slot) == 16);

constexpr size_t kUnit = 64, kBlock = 64 * 1024;
// Starts one unit in, so the life at the arena's start stays 0 and a default Ref, which expects 1
// there, reads as none.
size_t used = kUnit;  // of the arena

std::vector<Slot*>& FreeSlots() {  // by size; never destroyed, as statics may hold Refs to the end
  static auto* free = new std::vector<Slot*>;
  return *free;
}

void AddSlots(uint32_t units) {
  const size_t size = units * kUnit, count = size >= kBlock ? 1 : kBlock / size;
  if (size * count > sizeof entityArena - used) throw std::bad_alloc();
  char* memory = entityArena + used;
  used += size * count;
  // Backwards, so that the lowest address ends up first in the list.
  for (size_t i = count; i-- > 0;) {
    auto* slot = new (memory + i * size) Slot{0, units, FreeSlots()[units]};
    HIDE(slot + 1, size - sizeof(Slot));
    FreeSlots()[units] = slot;
  }
}

std::string lastMissing;

std::string TypeIn(const std::string& function) {  // "... [with T = Thing]"
  const size_t start = function.find("T = ");
  if (start == function.npos) return function;
  return function.substr(start + 4, function.find_first_of(";]", start) - start - 4);
}

}  // namespace

void* Entity::operator new(size_t size) {
  // Room for the header is included: 48 bytes fit one unit, 49 need two.
  const auto units = static_cast<uint32_t>((size + sizeof(Slot) + kUnit - 1) / kUnit);
  if (FreeSlots().size() <= units) FreeSlots().resize(units + 1);
  if (!FreeSlots()[units]) AddSlots(units);
  Slot* slot = FreeSlots()[units];
  FreeSlots()[units] = slot->next;
  slot->next = nullptr;  // while alive the place of its twin, see World.cpp
  // Even becomes the next odd number: 0 turns into 1, and a slot freed at 2 comes back as 3.
  slot->life |= 1;
  BARE(slot + 1, units * kUnit - sizeof(Slot));
  return slot + 1;
}

void Entity::operator delete(void* memory) noexcept {
  if (!memory) return;
  Slot* slot = static_cast<Slot*>(memory) - 1;
  // Ends a life that is still odd; one already ended stays as it is, so no life is counted twice.
  slot->life += slot->life % 2;
  HIDE(memory, slot->size * kUnit - sizeof(Slot));
  slot->next = FreeSlots()[slot->size];
  FreeSlots()[slot->size] = slot;
}

void Entity::ThrowGone() const {
  const auto* object = dynamic_cast<const SceneObject*>(this);
  const auto* component = dynamic_cast<const Component*>(this);
  throw NoneError((object      ? object->Path()
                   : component ? component->Where()
                               : "something") +
                  " is destroyed");
}

void ThrowNone(const char* type) {
  throw NoneError("used a reference to a " + TypeIn(type) + " that is none");
}

void NoteMissing(std::string_view path) { lastMissing = path; }

void ThrowNotFound(const char* type) {
  const std::string name = TypeIn(type);
  throw NoneError(name == "SceneObject" ? "there is no object '" + lastMissing + "'"
                                        : "there is no component " + name);
}
