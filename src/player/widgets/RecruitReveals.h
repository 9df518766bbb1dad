#pragma once

#include <vector>

#include "ui/effects/EffectHelper.h"

namespace Ostra {

class Canvas;
class IconItem;
struct FragmentTableItem;
struct heroTableItem;

// A card that turns over and shows a hero or fragments of a hero.
class EffectRecruitCard : public EffectControlBase {
public:
  void Init(const heroTableItem& hero);
  void Init(const FragmentTableItem& fragment, int32_t num, bool isShowFragment);
  void ResetAim();  // starts the animation again
  void Finish();    // called by the animation at its end
  bool IsAimDone() const { return isAimDone_; }
  Routine AimDone();

  void onStart() override;

private:
  IconItem& icon();

  bool isAimDone_ = false;
  Ref<IconItem> iconItem_;
};

// The ten cards of a recruitment. The caller shows one card after the other.
class EffectRecruitTen : public EffectControlBase {
public:
  Ref<Object> StartAnimator;
  Ref<Animator> AllCard;

  // Ends when the card is open. For a high quality it ends at once, so that the caller can show the hero on a screen of
  // its own.
  Routine ShowCard(int32_t index, const heroTableItem* hero);
  Routine ShowCard(int32_t index, const FragmentTableItem* fragment, int32_t num, bool isShowFragment);
  void ShowCardFast(int32_t index, const heroTableItem& hero);
  void ShowCardFast(int32_t index, const FragmentTableItem& fragment, int32_t num, bool isShowFragment);
  void ShowAllCardFast();
  void Finish();

  void onStart() override;

private:
  EffectRecruitCard* card(int32_t index) const;
  // For scripts. Calls `onOpen` when ShowCard has ended.
  void showCard(int32_t index, const heroTableItem& hero, Callback<> onOpen);
  void showCard(int32_t index, const FragmentTableItem& fragment, int32_t num, bool isShowFragment, Callback<> onOpen);
  static Routine callWhenShown(Routine shown, Callback<> onOpen);
  static const MemberTable<EffectRecruitTen, EffectControlBase> kMembers;

  static Routine reveal(Ref<EffectRecruitCard> card, int32_t quality);

  std::vector<Ref<EffectRecruitCard>> cardEffects_;
  Ref<Canvas> canvas_;
};

}  // namespace Ostra
