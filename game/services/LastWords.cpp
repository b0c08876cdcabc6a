#include "game/services/LastWords.h"

#include "engine/platform/Files.h"
#include "engine/platform/Machine.h"
#include "engine/platform/ParseJson.h"
#include "engine/platform/SaveCipher.h"
#include "game/foundation/tables/ReadTextConfig.h"

namespace {
// As he chose it. His folder may belong to another game that is running: it is only read.
int32_t PlayersLanguage() {
  const auto saved = DecipherSave(ReadFile(PlayersFolder() / "PlayerDataManage.json").value_or(""));
  const auto profile = ParseJson(saved.value_or(""));
  const int32_t chosen = profile.is_object() ? profile.value("systemLanguage", 0) : 0;
  return chosen != 0 ? chosen : LanguageOfMachine();
}
}  // namespace

std::string LastWords(const std::exception& failure) {
  const auto* known = dynamic_cast<const CannotPlay*>(&failure);
  const std::string about = known ? known->about : failure.what();
  const auto words = TextIn(PlayersLanguage(), known ? known->key : "HasToEnd");
  if (!words) return failure.what();  // the texts are missing too
  return about.empty() ? *words : *words + "\n\n" + about;
}
