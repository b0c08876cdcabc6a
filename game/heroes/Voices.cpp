#include "game/heroes/Voices.h"

#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/RoleType.h"

Voice VoiceOf(DataStruct::RoleType hero) {
  using enum DataStruct::RoleType;
  using enum EffectSoundType;
  static constexpr struct {
    DataStruct::RoleType hero;
    Voice voice;
  } kVoices[] = {{Role_MachineGun, {角色升级1_突击兵, 角色合成_突击兵, 角色死亡_突击兵}},
                 {Role_Medic, {角色升级1_医疗兵, 角色合成_医疗兵, 角色死亡_医疗兵}},
                 {Role_Sniper, {角色升级1_狙击兵, 角色合成_狙击兵, 角色死亡_狙击兵}},
                 {Role_Rocketeer, {角色升级1_火箭兵, 角色合成_火箭兵, 角色死亡_火箭兵}},
                 {Role_Shotgun, {角色升级1_霰弹兵, 角色合成_霰弹兵, 角色死亡_霰弹兵}},
                 {Role_Engineer, {角色升级1_工兵, 角色合成_工兵, 角色死亡_工兵}},
                 {Role_Cook, {角色升级1_厨师, 角色合成_厨师, 角色死亡_厨师}},
                 {Role_Scout, {角色升级1_侦察兵, 角色合成_侦察兵, 角色死亡_侦察兵}},
                 {Role_Hunter, {角色升级1_猎人, 角色合成_猎人, 角色死亡_猎人}},
                 {Role_Signalman, {角色升级1_通讯兵, 角色合成_通讯兵, 角色死亡_通讯兵}},
                 {Role_Ninja, {角色升级1_忍者, 角色合成_忍者, 角色死亡_忍者}},
                 {Role_Doc, {角色升级1_猎人, 角色合成_医疗兵, 角色死亡_狙击兵}},
                 {Role_Magicboy, {角色升级1_工兵, 角色合成_火箭兵, 角色死亡_火箭兵}}};
  for (const auto& row : kVoices)
    if (row.hero == hero) return row.voice;
  return {角色升级1_游戏者, 角色合成_游戏者, 角色死亡_游戏者};
}
