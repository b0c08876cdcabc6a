// What only builds with the developer switch have.
#include "engine/render/Camera.h"
#include "game/battle/scenery/TrackCamera.h"
#include "game/menus/GM.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "tests/support/Menu.h"

namespace {
using DataStruct::RoleType;

struct Developer : MenuTest {
  void Restart(bool isDeveloper) {
    Build::Set("developer", isDeveloper);
    StartGame();
  }
};

TEST_F(Developer, ThePanelOpensOverTheSettings) {
  Restart(true);
  Player()._play_mode = DataStruct::PlayType::None;  // as after a battle
  OpenMenu();
  Touch({"TopBar/Settings", "SafeOff", "GMHero5", "GMMoney", "GMMap"});
  EXPECT_TRUE(drive::IsShown("SafeOn"));
  EXPECT_TRUE(RolesDataManage::_instance->IsRoleUnLock(RoleType::Role_Shotgun));
  EXPECT_GT(Player().GetGoldNumber(), 1'000'000);
  EXPECT_TRUE(PassedStages().Contains(1112));
  Touch({"GMPanel/Body/Close"});
  EXPECT_TRUE(drive::IsShown("Settings/Body"));

  StartGame();
  EXPECT_TRUE(GM::_instance->m_RoleInvincible());
  EXPECT_FALSE(GM::_instance->m_HideHitEffect());
}

TEST_F(Developer, PlayersCannotReachAnyOfIt) {
  Restart(false);
  OpenMenu();
  Touch({"TopBar/Settings"});
  EXPECT_FALSE(drive::IsShown("GMPanel/Body"));
  EXPECT_FALSE(drive::At("ReadOuts"));
  trial::Enter({.stage = 1003});
  drive::Seconds(2);
  EXPECT_FALSE(drive::At("FilmButton"));
  EXPECT_EQ(TrackCamera::View(), Camera::Main());
}

TEST_F(Developer, TheFilmCameraKeepsItsDistanceToTheSquad) {
  Restart(true);
  trial::Enter({.stage = 1003});
  drive::Seconds(3);
  ASSERT_TRUE(drive::Tap("FilmButton"));
  const Camera* film = TrackCamera::Tracking();
  ASSERT_TRUE(film);
  EXPECT_EQ(TrackCamera::View(), film);
  const vec3 before = film->object->Position();
  drive::Stick(0, 1);
  drive::Seconds(1);
  drive::Stick(0, 0);
  EXPECT_GT(glm::distance(film->object->Position(), before), 2);
  Touch({"FilmButton"});
  EXPECT_EQ(TrackCamera::View(), Camera::Main());
}

}  // namespace
