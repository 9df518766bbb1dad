#pragma once

#include "core/EventHelper.h"
#include "guide/GotoItem.h"
#include "world/Log.h"

namespace Ostra {

class HeroData;

// Leads the player to one destination within the loaded scene. Each GotoType has its own derived class.
class IGotoRun : public CallbackReceiver {
public:
  virtual ~IGotoRun() = default;
  virtual void SetData(std::shared_ptr<GotoItemBase> item, Callback<> onFinished, Callback<> onError) = 0;
  virtual void Start() = 0;
  virtual void Dispose() = 0;  // stops the run; afterwards, it calls neither onFinished nor onError
};

std::shared_ptr<IGotoRun> makeGotoRun(GotoType kind);  // null for an unknown type

std::shared_ptr<HeroData> heroOf(const GotoItem_SpecialRules& item);  // the hero to which the item leads; null: none

// The base class of all classes that lead the player to a destination. Each of them must call `finished` or `fail`
// once, in `start` or later. This call clears the members, so don't use them afterwards.
template <class T>
class GotoRunBase : public IGotoRun {
public:
  void SetData(std::shared_ptr<GotoItemBase> item, Callback<> finished, Callback<> error) override {
    gotoItem = std::dynamic_pointer_cast<T>(item);
    onFinished = std::move(finished);
    onError = std::move(error);
  }
  void Start() final {
    try {
      start();
    } catch (const std::exception& fault) {
      Log::exception("Leading the player to a destination", fault);
      fail();
    }
  }
  void Dispose() override {
    opened = {};
    closed = {};
    onFinished = onError = {};
    gotoItem = nullptr;
  }

protected:
  virtual void start() = 0;
  void finished() { EventHelper::Do(onFinished); }
  void fail() { EventHelper::Do(onError); }

  std::shared_ptr<T> gotoItem;
  Callback<> onFinished, onError;
  // These listen for the screen that must open next, and for screens that the player closes before that.
  Subscription opened, closed;
};

}  // namespace Ostra
