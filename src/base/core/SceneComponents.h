#pragma once

#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// Hides its object at the start, and shows it after so many seconds of the game clock.
class Delay : public Component {
public:
  float delayTime = 1;

  void onStart() override;
  void show() { object().setActive(true); }
};

// Destroys its object after so many seconds.
class DelayDestory : public Component {
public:
  float DelayTime = 1;

  void onStart() override;

private:
  Routine destroyLater();
};

// Shows or hides its object after so many seconds.
class DelayHideObj : public Component {
public:
  float DelayTime = 0;
  bool isShow = false;

  void onStart() override;

private:
  Routine switchLater();
};

// Tells others that its object is being destroyed: it is still whole then.
class GameObjectEventListener : public Component {
public:
  Event<Ref<Object>> OnGameObjectDestroy;

  void onDestroyed() override;
};

// For developers. With the left shift key held, a digit on the keypad sets the time scale (with the point held too, a
// tenth of it), and Escape quits.
class TimeScaleScript : public Component {
public:
  void onFrame() override;
};

}  // namespace Ostra
