#pragma once

#include <optional>
#include <vector>

#include "fighters/Arc.h"
#include "fighters/FighterPart.h"

namespace Ostra {
struct JumpRecord;
}

namespace Ostra::GameBattle {

// Walking, jumps and knockback of a fighter. Set a destination once: the fighter then walks by itself in each step.
// Positions are game coordinates.
class Movement : public FighterPart {
public:
  bool isMove = false;     // walks now
  bool isCanMove = true;   // can walk at all
  bool isCanCrash = true;  // can be knocked back
  bool isHitBack = false;  // is being knocked back

  // --- Destinations.
  bool PathFinding();                // walks to the target; returns true if the fighter has a path or waits for one
  void SetTargetPos(vec3 position);  // walks to the position, or to the nearest free place
  void Flee();                       // walks away from the target
  void Xunluo();                     // patrols near home, with pauses
  bool Idle() const { return pause_ > 0; }
  bool IsHaveMovePath() const { return !way_.empty(); }
  bool IsArrivedPos() const { return way_.empty(); }
  void ResetPath() override;  // drops the path and stops

  // --- Movement.
  bool IsBattleMove() const { return isMove; }
  bool Move();  // moves the fighter by one step; returns false if it stands still
  void OnMoveOver();
  float MaxSpeed() const { return std::max(fighter->GetProperty_float("MoveSpeed") / 100, 0.0f); }  // cells per second
  float NowMileage() const { return mileage_; }
  vec2 place() const;
  void PutAt(vec2 place);   // moves the fighter to this place at once, on the ground
  bool StandHere();         // reserves the current place; returns false if it is taken or blocked
  void StandAside();        // if StandHere fails, walks to the nearest free place
  bool IsSameGrid() const;  // returns whether another fighter has reserved the current place
  // `beside`: offset from the fighter in cells. Returns true if its model can stand there: the ground is open and has
  // the same height.
  bool hasRoom(vec2 beside) const;
  void AdjustDirection(vec3 position);  // turns to the position
  void TurnToTarget();

  // --- In the air.
  bool IsInAir() const { return flight_.has_value(); }
  // Knocks the fighter back along `direction`, after `delay` seconds. 0 for distance or height: the default value.
  void HitBack(vec3 direction, float delay, float distance, float height, bool isRecord);

  // --- Replays.
  void RecordMoveToPostion(vec2 position);  // world coordinates
  void RecordMoveOver(vec2 position);
  void SetRecordJump(const JumpRecord& record);

  void onUpdate() override;
  void onDestroyed() override;
  void OnNewTarget(Ref<Fighter>) override { isStale_ = true; }
  void OnDieEnter() override;

private:
  friend class PathFindingAI;
  void halt();
  void findWay();
  void findRoughWay(const Fighter& aim);
  bool needsWay() const;
  void go(vec2 place);
  void goDown(vec2 place);
  void follow(std::vector<vec2> way);
  void beginLeg();
  vec2 heading() const;  // needs a path
  bool waits(float speed);
  void walkAround(float speed);
  bool isWalkable(vec2 from, vec2 to) const;

  struct Flight {
    Arc arc;
    vec2 speed;
    float time = 0;
    std::optional<vec2> to;  // end of a jump; none: knocked back, lands anywhere
  };
  float groundAt(vec2 place) const;
  void jumpTo(vec2 to);
  void startKnockback(vec2 direction, float distance, float height);
  Routine startKnockbackLater(vec2 direction, float delay, float distance, float height);
  bool canFlyTo(vec2 place, float height) const;
  void fly();
  void land();

  std::vector<vec2> way_;    // turns of the path in reverse: the next turn is the last element
  std::optional<vec2> leg_;  // end of the current leg
  bool isRough_ = false;     // the path contains jumps
  bool isPassing_ = false;   // the current leg leads around another fighter
  vec2 swerve_{0};           // direction of the last leg that led around another fighter
  vec2 seen_{0};             // position last reported to UnitPositions
  // Above 0: seconds left to wait for the fighter ahead. Below 0: minus the seconds since the fighter last waited or
  // swerved.
  float yieldTime_ = -1;
  bool isWaiting_ = false, isStale_ = false;
  vec2 aimedAt_{0};     // position of the target when the path was found
  float secondsToNextSearch_ = 0;  // seconds until the next search, after a search that found no path
  float pause_ = 0;     // seconds of rest on a patrol
  std::optional<vec2> home_;
  std::optional<float> look_;  // direction to turn to, in degrees
  float mileage_ = 0;
  std::optional<Flight> flight_;
};

}  // namespace Ostra::GameBattle
