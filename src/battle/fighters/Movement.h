#pragma once

#include <optional>
#include <vector>

#include "fighters/FighterPart.h"
#include "fighters/JumpArc.h"

namespace Ostra {
struct JumpRecord;
}

namespace Ostra::GameBattle {

// Walking, jumps and knockback of a fighter. Set a destination once: the fighter then walks by itself in each step.
// A vec2 contains game coordinates, a vec3 world coordinates.
class Movement : public FighterPart {
public:
  bool isMove = false;     // is walking now
  bool isCanMove = true;   // false: the fighter can never walk
  bool isCanCrash = true;  // can be knocked back
  bool isHitBack = false;  // is being knocked back

  // --- Destinations.
  bool PathFinding();                // walks to the target; returns true if the fighter has a path or waits for one
  void SetTargetPos(vec3 position);  // walks to the position, or to the nearest free place
  void Flee();                       // walks in the direction away from the target
  void Xunluo();                     // patrols near its home; all units but villagers make pauses
  bool Idle() const { return pause_ > 0; }
  bool IsHaveMovePath() const { return !path_.empty(); }
  bool IsArrivedPos() const { return path_.empty(); }
  void ResetPath() override;  // removes the path and stops; does nothing in a replay

  // --- Movement.
  bool IsBattleMove() const { return isMove; }
  // Moves the fighter by one step. Returns false if it has no path or can't walk now. Returns true while it waits for
  // another fighter.
  bool Move();
  void OnMoveOver();
  float MaxSpeed() const { return std::max(fighter->GetProperty_float("MoveSpeed") / 100, 0.0f); }  // cells per second
  float NowMileage() const { return mileage_; }
  vec2 place() const;
  void PutAt(vec2 place);  // moves the fighter to this place at once, on the ground
  // Reserves the current position. Returns false if it is reserved by another fighter or blocked.
  bool StandHere();
  void StandAside();        // reserves the current position; if that fails, walks to the nearest free place
  bool IsSameGrid() const;  // returns whether another fighter has reserved the current position
  // Returns whether the ground beside the fighter has no obstacle and about the same height. `beside`: offset from the
  // fighter, in cells.
  bool hasRoom(vec2 beside) const;
  void AdjustDirection(vec3 position);  // turns to the position
  void TurnToTarget();

  // --- In the air.
  bool IsInAir() const { return flight_.has_value(); }
  std::optional<vec2> endOfJump() const { return flight_ ? flight_->to : std::nullopt; }
  // Knocks the fighter back along `direction`, after `delay` seconds. If distance or height is 0, uses the default
  // value. Does nothing if the fighter is in the air, or if `isCanCrash` is false.
  void HitBack(vec3 direction, float delay, float distance, float height, bool isRecord);

  // --- Replays. These functions get recorded positions, which are world coordinates.
  void RecordMoveToPostion(vec2 position);
  void RecordMoveOver(vec2 position);
  void SetRecordJump(const JumpRecord& record);

  void onUpdate() override;
  void onDestroyed() override;
  void OnNewTarget(Ref<Fighter>) override { isPathOutdated_ = true; }
  void OnDieEnter() override;

private:
  friend class PathFindingAI;
  void halt();
  void findPath();
  void findPathOverObstacles(const Fighter& aim);
  bool needsNewPath() const;
  void walkTo(vec2 place);
  void walkDownTo(vec2 place);
  void setPath(std::vector<vec2> way);
  void beginLeg();
  vec2 heading() const;  // direction to the next turning point of the path; call it only while there is a path
  bool mustWait(float speed);
  void walkAround(float speed);
  bool isWalkable(vec2 from, vec2 to) const;

  struct Flight {
    JumpArc arc;
    vec2 speed;
    float time = 0;
    std::optional<vec2> to;  // end of a jump; none: the fighter was knocked back and can land anywhere
  };
  float groundAt(vec2 place) const;
  void jumpTo(vec2 to);
  void startKnockback(vec2 direction, float distance, float height);
  Routine startKnockbackLater(vec2 direction, float delay, float distance, float height);
  bool canFlyTo(vec2 place, float height) const;
  void fly();
  void land();

  std::vector<vec2> path_;      // turning points of the path, in reverse order: the next one is the last element
  std::optional<vec2> legEnd_;  // the turning point to which the fighter is walking; none: it doesn't walk
  bool hasJumps_ = false;       // the path may contain jumps
  bool isPassing_ = false;      // the fighter is walking to a turning point that leads around another fighter
  vec2 swerve_{0};              // direction in which the fighter last walked around another fighter
  vec2 reportedPosition_{0};    // position in the last call of UnitPositions::update
  // Above 0: seconds for which the fighter waits for another fighter. Below 0: seconds since the fighter last waited
  // for another fighter or walked around it.
  float yieldTime_ = -1;
  // `isWaiting_`: PathFindingAI hasn't answered yet. `isPathOutdated_`: the path must be searched again.
  bool isWaiting_ = false, isPathOutdated_ = false;
  vec2 targetPosition_{0};  // position of the target when the path was found
  // Seconds for which the fighter doesn't search for a path, for example after a search that found none.
  float secondsToNextSearch_ = 0;
  float pause_ = 0;  // seconds until a patrol continues
  std::optional<vec2> home_;
  std::optional<float> targetAngle_;  // direction to which the fighter is turning, in degrees
  float mileage_ = 0;
  std::optional<Flight> flight_;
};

}  // namespace Ostra::GameBattle
