#pragma once

#include <vector>

#include "ui/effects/EffectHelper.h"

namespace Ostra {

class Canvas;
class IconItem;
struct FragmentTableItem;
struct heroTableItem;

// A card that turns over: a hero, or fragments of one.
class EffectRecruitCard : public EffectControlBase {
public:
  void Init(const heroTableItem& hero);
  void Init(const FragmentTableItem& fragment, int32_t num, bool isShowFragment);
  void ResetAim();  // turns it over anew
  void Finish();    // told by the animation
  bool IsAimDone() const { return isAimDone_; }
  Routine AimDone();

  void onStart() override;

private:
  IconItem& icon();

  bool isAimDone_ = false;
  Ref<IconItem> iconItem_;
};

// Ten of them. The caller runs ShowCard for one after the other.
class EffectRecruitTen : public EffectControlBase {
public:
  Ref<Object> StartAnimator;
  Ref<Animator> AllCard;

  // Ends when the card lies open; at once for a hero who gets a show of his own.
  Routine ShowCard(int32_t index, const heroTableItem* hero);
  Routine ShowCard(int32_t index, const FragmentTableItem* fragment, int32_t num, bool isShowFragment);
  void ShowCardFast(int32_t index, const heroTableItem& hero);
  void ShowCardFast(int32_t index, const FragmentTableItem& fragment, int32_t num, bool isShowFragment);
  void ShowAllCardFast();
  void Finish();

  void onStart() override;

private:
  EffectRecruitCard* card(int32_t index) const;
  // For scripts, which are called when the card lies open.
  void showCard(int32_t index, const heroTableItem& hero, Callback<> onOpen);
  void showCard(int32_t index, const FragmentTableItem& fragment, int32_t num, bool isShowFragment, Callback<> onOpen);
  static Routine thenCall(Routine shown, Callback<> onOpen);
  static const Described<EffectRecruitTen, EffectControlBase> kMembers;

  static Routine reveal(Ref<EffectRecruitCard> card, int32_t quality);

  std::vector<Ref<EffectRecruitCard>> cardEffects_;
  Ref<Canvas> canvas_;
};

}  // namespace Ostra
