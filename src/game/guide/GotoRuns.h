#pragma once

#include "core/EventHelper.h"
#include "guide/GotoItem.h"

namespace Ostra {

class HeroData;

// Leads the player to one thing, once the right scene is there. Each way has one of its own.
class IGotoRun : public Bindable {
public:
  virtual ~IGotoRun() = default;
  virtual void SetData(std::shared_ptr<GotoItemBase> item, Callback<> onFinished, Callback<> onError) = 0;
  virtual void Start() = 0;
  virtual void Dispose() = 0;  // it hears nothing any more
};

std::shared_ptr<IGotoRun> makeGotoRun(GotoType kind);  // none for no kind

std::shared_ptr<HeroData> heroOf(const GotoItem_SpecialRules& item);  // whom it leads to, if anybody

// A kind of them says in `start` what it does. It ends by `finished` or `onError`, and touches nothing of its own then.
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
      Log::exception("Leading the player somewhere", fault);
      fail();
    }
  }
  void Dispose() override {
    opened = {};
    onFinished = onError = {};
    gotoItem = nullptr;
  }

protected:
  virtual void start() = 0;
  void finished() { EventHelper::Do(onFinished); }
  void fail() { EventHelper::Do(onError); }

  std::shared_ptr<T> gotoItem;
  Callback<> onFinished, onError;
  Subscription opened;  // to the screens that it waits for
};

}  // namespace Ostra
