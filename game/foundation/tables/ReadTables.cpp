#include "game/foundation/tables/ReadTables.h"

#include "engine/content/Blueprint.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "game/foundation/tables/ReadTextConfig.h"

void ReadTables() {
  const LogRecorder log;
  SceneObject* tables = World::Instantiate(LoadTemplate("Prefab/Tables"));
  tables->name = "Tables";  // the start scene brings no second one
  tables->Keep();
  ReadTextConfig::ReadLanguages();
  for (const LogLine& line : log.Lines())
    if (line.level == LogLevel::Error)
      throw CannotPlay("ContentDamaged",
                       fmt::format("{}/{}: {}", ContentFolder(), line.source, line.text));
}
