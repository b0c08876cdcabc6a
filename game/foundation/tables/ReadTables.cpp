#include "game/foundation/tables/ReadTables.h"

#include <stdexcept>

#include "engine/content/Blueprint.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"

void ReadTables() {
  const LogRecorder log;
  SceneObject* tables = World::Instantiate(LoadTemplate("Prefab/Tables"));
  tables->name = "Tables";  // the start scene brings no second one
  tables->Keep();
  for (const LogLine& line : log.Lines())
    if (line.level == LogLevel::Error)
      throw std::runtime_error(
          fmt::format("{}/{}:\n{}\n\nBox Squad does not start without this table. Your saved game "
                      "is unchanged.",
                      ContentFolder(), line.source, line.text));
}
