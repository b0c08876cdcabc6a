// What the publisher's game service tells: announcements and limited offers, with the goods in
// them.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Describe.h"

struct ItemIdAndType {
  std::optional<std::string> goodId, goodType;  // the game's own id and kind of the good
  FIELDS(goodId, goodType)
};

struct GameItem {
  std::optional<std::string> itemid, itemname;
  std::optional<std::string> iteminfo;  // the text of an ItemIdAndType
  int32_t num = 0;
  ItemIdAndType itemIdAndType;  // read from iteminfo when the reply arrives
  FIELDS(itemid, itemname, iteminfo, num, itemIdAndType)
};

struct Anoncement {
  std::optional<std::string> anoncementid, title, anoncementinfo;
  List<GameItem> gameitems;
  FIELDS(anoncementid, title, anoncementinfo, gameitems)
};

struct AnoncementRps {
  List<Anoncement> listAnoncement;
  FIELDS(listAnoncement)
};

struct KestromActivity {
  std::optional<std::string> activityid;
  int64_t starttime = 0, endtime = 0;         // Unix seconds
  std::optional<std::string> priceid, price;  // in the store; decimal text
  std::optional<std::string> originalprice = "10";
  std::optional<std::string> title, activityinfo;
  List<GameItem> gameitems;
  std::optional<std::string> extradata = "0", dicountType = "0", DicountType_value = "0";
  std::optional<std::string> TriggerType = "0", TriggerType_value1 = "0", TriggerType_value2 = "0";
  FIELDS(activityid, starttime, endtime, priceid, price, originalprice, title, activityinfo,
         gameitems, extradata, dicountType, DicountType_value, TriggerType, TriggerType_value1,
         TriggerType_value2)
};

struct KestromActivitiesRes {
  List<KestromActivity> listKestromActivity;
  FIELDS(listKestromActivity)
};

struct UserGraph {  // who logs in
  std::string nickName, userID;
  int32_t platform = 1;
  std::string imageUrl;
};
