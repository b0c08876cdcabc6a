#include "game/services/StaticHelper.h"

#include "engine/content/Json.h"
#include "engine/platform/Log.h"

namespace {
void ReadGoods(List<GameItem>& items) {
  for (GameItem& item : items) {
    std::string error;
    if (!FromJson(item.iteminfo.value_or(""), item.itemIdAndType, Nulls::Ignored, &error))
      Warn("StaticHelper", "item '{}' names no good: {}", item.itemid.value_or(""), error);
  }
}

// Replies are bare lists: `msg` becomes the member `list` of the record.
template <class Reply>
std::optional<Reply> Read(int code, const std::string& msg, const char* marker,
                          const std::string& list) {
  if (code != 1 || msg.find(marker) == msg.npos) return std::nullopt;
  Reply reply;
  std::string error;
  if (FromJson("{\"" + list + "\":" + msg + "}", reply, Nulls::Ignored, &error)) return reply;
  Error("StaticHelper", "an answer of the game service is no {}: {}", list, error);
  return std::nullopt;
}
}  // namespace

void StaticHelper::DicMonsterAddAssetBytesNotContains(const std::string& name, std::string bytes) {
  if (!DicMonsterAssetData.Contains(name)) DicMonsterAssetData[name] = std::move(bytes);
}

std::optional<std::string> StaticHelper::GetDicMonsterAssetBytesByPrefabName(
    const std::string& name) {
  const std::string* bytes = DicMonsterAssetData.Find(name);
  return bytes ? std::optional(*bytes) : std::nullopt;
}

void StaticHelper::DebugInfoGreen(const std::string& text) {
  Debug("Game", "<color=green>{}</color>", text);
}

std::optional<AnoncementRps> StaticHelper::UnSerialAnoncement(int code, const std::string& msg) {
  auto reply = Read<AnoncementRps>(code, msg, "anoncementid", "listAnoncement");
  if (!reply || reply->listAnoncement.empty()) return std::nullopt;
  for (Anoncement& each : reply->listAnoncement) ReadGoods(each.gameitems);
  DebugInfoGreen("反序列化AnoncementRps完成 anoncementRps.listAnoncement[0].anoncementid:" +
                 reply->listAnoncement[0].anoncementid.value_or(""));
  return reply;
}

std::optional<KestromActivitiesRes> StaticHelper::UnSerialKestromActivities(
    int code, const std::string& msg) {
  auto reply = Read<KestromActivitiesRes>(code, msg, "activityid", "listKestromActivity");
  if (!reply || reply->listKestromActivity.empty()) return std::nullopt;
  for (KestromActivity& each : reply->listKestromActivity) ReadGoods(each.gameitems);
  DebugInfoGreen(
      "反序列化KestromActivitiesRes完成 activitiesRes.listKestromActivity[0].activityid:" +
      reply->listKestromActivity[0].activityid.value_or(""));
  return reply;
}
