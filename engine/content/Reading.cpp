/*
 * Keeps the XML files that were read in one table and builds the messages about mistakes in them.
 * ReadRoot fills the table under its lock and hands out nodes that point into the stored
 * documents, so no entry is ever removed. Reading objects form a stack per thread, from which
 * ComplainOf names the innermost element and the elements of other files that led there. A line
 * number is worked out when a message needs it, by reading the file again.
 */
#include "engine/content/Reading.h"

#include <sys/mman.h>

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/platform/Files.h"
#include "engine/platform/Log.h"

namespace recipe {
namespace {

struct File {
  std::string path;
  pugi::xml_document document;

  std::string Line(ptrdiff_t offset) const {
    const std::string text = ReadFile(path).value_or("");
    // An offset outside the text, such as the -1 of an unknown one, counts as its nearest end.
    const auto end = text.begin() + std::clamp<ptrdiff_t>(offset, 0, std::ssize(text));
    const size_t folder = path.rfind("/content/");
    return fmt::format("{}:{}", folder == path.npos ? path : path.substr(folder + 1),
                       1 + std::count(text.begin(), end, '\n'));
  }
};

struct Files {
  std::mutex lock;
  std::map<std::string, std::unique_ptr<File>> byPath;  // none: it is missing
};
Files& AllFiles() {
  static auto* files = new Files;
  return *files;
}

thread_local std::vector<pugi::xml_node> beingRead;  // the innermost last

// The library takes pages of 32 KB, of which most files fill a few. Fresh from the system only what
// is written counts.
constexpr size_t kPage = 32 << 10, kHead = alignof(std::max_align_t);

void* TakeRoom(size_t size) {
  const bool isPage = size >= kPage;
  // The head holds the mapped length, head included, or 0 for malloc, which tells GiveRoomBack how
  // to free. Its size keeps the alignment.
  size += kHead;
  void* room = isPage
                   ? mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0)
                   : std::malloc(size);
  if (!room || room == MAP_FAILED) return nullptr;
  *static_cast<size_t*>(room) = isPage ? size : 0;
  return static_cast<char*>(room) + kHead;
}

void GiveRoomBack(void* at) {
  void* const room = static_cast<char*>(at) - kHead;
  if (const size_t size = *static_cast<size_t*>(room))
    munmap(room, size);
  else
    std::free(room);
}

// Must run before a document takes memory: GiveRoomBack reads a head that TakeRoom alone writes.
[[maybe_unused]] const bool sparing =
    (pugi::set_memory_management_functions(TakeRoom, GiveRoomBack), true);

std::unique_ptr<File> Open(const std::string& path) {
  const std::optional<std::string> text = ReadFile(path);
  if (!text) return nullptr;
  auto file = std::make_unique<File>();
  file->path = path;
  if (const auto result = file->document.load_string(text->c_str()); !result) {
    // Not through LineOf: ReadRoot holds the lock already, and it can't be taken twice. The
    // emptied document stays in the table, so the error comes once.
    Error(file->Line(result.offset), "this is no XML: {}", result.description());
    file->document.reset();
  }
  return file;
}

std::string LineOf(pugi::xml_node element) {
  const std::lock_guard guard(AllFiles().lock);
  for (const auto& [path, file] : AllFiles().byPath)
    if (file && file->document == element.root()) return file->Line(element.offset_debug());
  return "content";
}

bool IsAmong(std::string_view name, std::string_view names) {
  for (size_t at = 0; at < names.size();) {
    const size_t end = std::min(names.find(' ', at), names.size());
    if (names.substr(at, end - at) == name) return true;
    at = end + 1;
  }
  return false;
}

}  // namespace

pugi::xml_node ReadRoot(const std::string& file) {
  const std::lock_guard guard(AllFiles().lock);
  const auto [place, isNew] = AllFiles().byPath.try_emplace(file);
  // Still under the lock, so that no other thread sees the entry before it is filled. A missing
  // file stays as none and isn't tried again.
  if (isNew) place->second = Open(file);
  return place->second ? place->second->document.document_element() : pugi::xml_node();
}

void ReadFolder(const std::string& folder, const std::function<void(pugi::xml_node)>& read) {
  std::vector<std::string> files;
  std::error_code missing;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing))
    if (entry.path().extension() == ".xml") files.push_back(entry.path());
  if (missing) Error(folder, "there is no such folder");
  // The system lists files in no fixed order; sorting makes the order of the calls repeatable.
  std::sort(files.begin(), files.end());
  for (const std::string& file : files)
    for (pugi::xml_node node : ReadRoot(file).children())
      if (node.type() == pugi::node_element) read(node);
}

Reading::Reading(pugi::xml_node element, Allowed allowed) {
  beingRead.push_back(element);
  if (allowed.attributes)
    for (const pugi::xml_attribute attribute : element.attributes())
      if (!IsAmong(attribute.name(), allowed.attributes))
        Complain("has no attribute '{}': expected one of {}", attribute.name(), allowed.attributes);
  if (allowed.elements)
    for (const pugi::xml_node child : element.children()) {
      if (child.type() != pugi::node_element || IsAmong(child.name(), allowed.elements)) continue;
      // Puts the child on top, so that the message tells its line and name and not the parent's.
      const Reading there(child);
      Complain("does not belong here: expected one of {}", allowed.elements);
    }
}

Reading::~Reading() { beingRead.pop_back(); }

void ComplainOf(const std::string& mistake) {
  if (beingRead.empty()) return Error("content", "{}", mistake);
  std::string users;
  // Where neighbours lie in different files, the outer one used the other: a scene element, a
  // template root and its child give the child's line and one "used at" for the scene element.
  for (size_t i = beingRead.size() - 1; i > 0; i--)
    if (beingRead[i - 1].root() != beingRead[i].root())
      users += ", used at " + LineOf(beingRead[i - 1]);
  Error(LineOf(beingRead.back()), "<{}> {}{}", beingRead.back().name(), mistake, users);
}

}  // namespace recipe
