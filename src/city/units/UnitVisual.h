#pragma once

#include <string>

#include "animation/Animator.h"
#include "objects/Template.h"
#include "units/UnitPart.h"

namespace Ostra {

// The model of a unit. The unit moves in steps, and the model moves smoothly between them.
class UnitVisual : public InterpolatedUnitPart {
public:
  Ref<Object> model;
  Ref<Animator> animator;  // null: there is no model, or it has no animations
  float stride = 0.75f;    // speed at which the walking animation matches the ground, in cells per second

  // Takes the model from the pool `pool`. If there is no pool with this name, creates the model from the template
  // `look`.
  void attachModel(const std::shared_ptr<Template>& look, const std::string& pool = {});
  void releaseModel();  // returns the model to its pool; a model that was created from the template stays
  // Returns the model; if there is none, returns the unit itself. Effects are attached to the returned object.
  static Ref<Object> modelOf(Object& unit);
  void showRank(int32_t level);  // shows the armour for this level of a soldier
  // Shows the cloth of a unit, such as its tunic or banner, in the colour of its side: red for foes, else blue.
  static void showSide(const Object& model, bool isFoe);

  // Offset of the model from the position of the unit, in cells. It keeps models in a crowd from overlapping.
  vec2 aside{0};
  vec2 place() const { return {to_.position.x, to_.position.z}; }  // position of the unit, relative to its parent
  // Movement of the unit in the last step; 0 if the unit was moved by more than a cell.
  vec2 lastStep() const { return place() - vec2(from_.position.x, from_.position.z); }

  void onUpdate() override;
  void StartAI(bool isStart) override;
  void show(float sinceStep) override;

private:
  struct PositionAtFixedStep {
    vec3 position{0};
    float angle = 0;
    vec2 aside{0};
    friend bool operator==(const PositionAtFixedStep&, const PositionAtFixedStep&) = default;
  };
  PositionAtFixedStep now() const;
  void moveLegs(float speed);

  PositionAtFixedStep from_, to_;
  bool isMoving_ = false, isWalking_ = false;
};

}  // namespace Ostra
