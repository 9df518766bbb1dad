#pragma once

#include <string>

#include "animation/Animator.h"
#include "objects/Template.h"
#include "units/UnitPart.h"

namespace Ostra {

// The model of a unit. The unit moves once a fixed step; the model is interpolated between the steps, and its walking
// animation keeps pace with its speed.
class UnitBody : public SmoothPart {
public:
  Ref<Object> model;
  Ref<Animator> animator;  // of the model; none: it is stiff
  float stride = 0.75f;    // cells a second, at which the legs keep up with the ground by themselves

  // Takes its model from the pool of that name, if there is one; else makes it.
  void wear(const std::shared_ptr<Template>& look, const std::string& pool = {});
  void takeOff();                           // back there, for the next one. What was made stays
  static Ref<Object> seenOf(Object& unit);  // its model, or itself: what shall be seen on it hangs there
  void showRank(int32_t level);             // of a soldier: his armour
  // Defenders are red in battle, everybody else blue: tunics, and the banners of heroes, who raise them then.
  static void showSide(const Object& model, bool isFoe);

  vec2 aside{0};  // cells that the model stands beside its unit's place, from the next step on: others need the room
  vec2 place() const { return {to_.position.x, to_.position.z}; }  // of the unit, among those of its scene
  vec2 lastStep() const { return place() - vec2(from_.position.x, from_.position.z); }

  void onUpdate() override;
  void StartAI(bool isStart) override;
  void show(float sinceStep) override;

private:
  struct Stance {
    vec3 position{0};
    float angle = 0;
    vec2 aside{0};
    friend bool operator==(const Stance&, const Stance&) = default;
  };
  Stance now() const;
  void moveLegs(float speed);

  Stance from_, to_;
  bool isMoving_ = false, isWalking_ = false;
};

}  // namespace Ostra
