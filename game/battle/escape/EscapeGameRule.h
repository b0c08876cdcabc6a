// An escape: no waves, only a way through streets full of sleeping dead, and an exit where our
// people wait. The zones of the scene tell when the squad comes near (TriggerCheck), the exit when
// its leader has arrived (EndCheck).
//   EscapeGameRule.cpp       the way, the zones
//   EscapeGameRule_Show.cpp  the camera's flight to the exit, the run out
#pragma once
#include "game/battle/MonsterManage.h"
#include "game/foundation/tables/ReadStageStaticData.h"

class EscapeMonstersGroup;
class EscapeRide;
class LeapingZone;

class EscapeGameRule : public MonsterManage {
 public:
  // set in the scene
  Ref<SceneObject> m_FXJump;      // where somebody leaps out of a house
  Ref<SceneObject> m_FXEndPoint;  // the sign over the exit
  Ref<SceneObject> m_TargetTip;   // which way to run, at the start
  FIELDS(m_FXJump, m_FXEndPoint, m_TargetTip)

  void Init(int stageId) override;
  void AddNormalMonster() override;
  void AddEliteMonster() override;
  void AddBOSSMonster() override;
  void Update() override;

  // What the zones ask for. Those who sit and those who stroll sleep until the squad is close.
  void CreateIdleMonster(EscapeMonstersGroup& zone) override { Fill(zone, false); }
  void CreateWalkMonster(EscapeMonstersGroup& zone) override { Fill(zone, true); }
  void CreateJumpMonster(EscapeMonstersGroup& zone) override;
  void ActiveMonster(EscapeMonstersGroup& zone) override;

  // Shows the exit: there, so many seconds to look, and back. 0: until `m_MoveMiddleEndFlag`.
  void MoveCamera(std::function<void()> moveMiddle, std::function<void()> moveEnd, float waitTime);
  void ShowTheWay();
  void Success(const std::vector<SceneObject*>& way) override;  // the squad runs out along it
  bool IsDecided() const override { return hasEscaped_; }

  bool m_MoveMiddleEndFlag = false;  // the exit is open
  vec3 m_StartPoint{0}, m_EndPoint{0};
  std::vector<Ref<Soldier>> m_EndSoldierList;  // our people at the exit

 private:
  using Zones = List<int>;
  void MendBadExit();
  void FindTheWay();
  void LayOutPickups();
  void CountZones(const char* root, const Zones& zones, const List<DataStruct::StageTime>& counts,
                  const char* tooFew);
  void CloseStreets();
  void Fill(EscapeMonstersGroup& group, bool strolls);
  Routine Leap(Ref<LeapingZone> zone);
  void BreakOut(vec3 from, vec3 to);

  Routine MoveCameraC(float waitTime);
  Routine Glide(Ref<SceneObject> eye, vec3 to);
  void CrowdTheExit();
  Routine SuccessC(std::vector<vec3> way);
  Routine WatchTheRide();
  SceneObject* SomebodyAtTheExit() const;
  void LureAll();
  void ChaseOurPeople() const;

  DataStruct::StageStaticStruct _stage_data;
  Ref<SceneObject> m_End, ways_out_;  // the exit; where our people stand
  Ref<EscapeRide> ride_;              // behind the exit
  float m_StartTime = 0;
  bool hasEscaped_ = false;
  std::function<void()> moveMiddle_, moveEnd_;
};
