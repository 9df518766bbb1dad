#include "widgets/RecruitReveals.h"

#include "canvas/Canvas.h"
#include "tables/FragmentTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "widgets/IconItem.h"

namespace Ostra {

// --- One card.

void EffectRecruitCard::onStart() {
  if (Aim()) aim->setEnabled(false);
}

IconItem& EffectRecruitCard::icon() {
  if (!iconItem_) iconItem_ = object().componentBelow<IconItem>(Search::All);
  return *iconItem_;
}

void EffectRecruitCard::Init(const heroTableItem& hero) {
  icon().Init(std::string(hero.ListID), 0, {.isShowLineupOrLuck = true});
}
void EffectRecruitCard::Init(const FragmentTableItem& fragment, int32_t num, bool isShowFragment) {
  icon().Init(std::string(fragment.TargetID), num, {.isShowFragment = isShowFragment, .isShowLineupOrLuck = true});
}

void EffectRecruitCard::ResetAim() {
  isAimDone_ = false;
  if (!Aim()) return;
  const HashedAnimatorName present = aim->state().id;
  aim->rebind();
  aim->setEnabled(true);
  aim->play(present);
}

void EffectRecruitCard::Finish() {
  onFinish();
  icon().transform().setLocalScale(vec3(1));
  isAimDone_ = true;
}

Routine EffectRecruitCard::AimDone() {
  co_await until([card = Ref<EffectRecruitCard>(this)] { return !card || card->isAimDone_; });
}

// --- Ten cards.

void EffectRecruitTen::onStart() {
  cardEffects_ = object().componentsBelow<EffectRecruitCard>(Search::Active);
  canvas_ = object().componentBelow<Canvas>(Search::Active);
}

EffectRecruitCard* EffectRecruitTen::card(int32_t index) const {
  return index >= 0 && std::cmp_less(index, cardEffects_.size()) ? cardEffects_[static_cast<size_t>(index)].get()
                                                                 : nullptr;
}

Routine EffectRecruitTen::reveal(Ref<EffectRecruitCard> card, int32_t quality) {
  const globalsTableItem* const shown = ExcelData::GetglobalsTableItem("TRAIN_HERO_LARGE10_SHOWCARD_QUALITY");
  card->ResetAim();
  if (shown && static_cast<float>(quality) > shown->NumberValue)
    EventHelper::Do(card->OnFinish);
  else
    co_await card->AimDone();
}

Routine EffectRecruitTen::ShowCard(int32_t index, const heroTableItem* hero) {
  EffectRecruitCard* const at = card(index);
  if (!at) co_return co_await nextFrame();
  at->Init(*hero);
  co_await reveal(at, hero->Quality);
}
Routine EffectRecruitTen::ShowCard(int32_t index, const FragmentTableItem* fragment, int32_t num, bool isShowFragment) {
  EffectRecruitCard* const at = card(index);
  if (!at) co_return co_await nextFrame();
  at->Init(*fragment, num, isShowFragment);
  co_await reveal(at, fragment->Quality);
}

void EffectRecruitTen::ShowCardFast(int32_t index, const heroTableItem& hero) {
  EffectRecruitCard* const at = card(index);
  if (!at) return;
  at->Init(hero);
  at->ResetAim();
}
void EffectRecruitTen::ShowCardFast(
    int32_t index, const FragmentTableItem& fragment, int32_t num, bool isShowFragment) {
  EffectRecruitCard* const at = card(index);
  if (!at) return;
  at->Init(fragment, num, isShowFragment);
  at->ResetAim();
}

void EffectRecruitTen::showCard(int32_t index, const heroTableItem& hero, Callback<> onOpen) {
  start(callWhenShown(ShowCard(index, &hero), std::move(onOpen)));
}
void EffectRecruitTen::showCard(
    int32_t index, const FragmentTableItem& fragment, int32_t num, bool isShowFragment, Callback<> onOpen) {
  start(callWhenShown(ShowCard(index, &fragment, num, isShowFragment), std::move(onOpen)));
}
Routine EffectRecruitTen::callWhenShown(Routine shown, Callback<> onOpen) {
  co_await std::move(shown);
  EventHelper::Do(onOpen);
}

void EffectRecruitTen::ShowAllCardFast() {
  // Skips the animation, so that all cards are visible at once. Any time above 1 is after the end of the animation.
  constexpr float kEnd = 4.35f;
  StartAnimator->setActive(false);
  AllCard->play(AllCard->state().id, kEnd);
}

void EffectRecruitTen::Finish() {
  if (canvas_) canvas_->sortingOrder -= 3;
  onFinish();
}

const MemberTable<EffectRecruitCard, EffectControlBase> kEffectRecruitCard =
    Members<&EffectRecruitCard::Finish, &EffectRecruitCard::ResetAim, &EffectRecruitCard::IsAimDone>{};

const MemberTable<EffectRecruitTen, EffectControlBase> EffectRecruitTen::kMembers = {
    Members<&EffectRecruitTen::StartAnimator, &EffectRecruitTen::AllCard,
        taking<int32_t, const heroTableItem&>(&EffectRecruitTen::ShowCardFast),
        taking<int32_t, const FragmentTableItem&, int32_t, bool>(&EffectRecruitTen::ShowCardFast),
        &EffectRecruitTen::ShowAllCardFast, &EffectRecruitTen::Finish>{},
    {"ShowCard",
        +[](EffectRecruitTen& cards, int32_t index, const heroTableItem& hero) { cards.showCard(index, hero, {}); }},
    {"ShowCard", +[](EffectRecruitTen& cards, int32_t index, const FragmentTableItem& fragment, int32_t num,
                      bool isShowFragment) { cards.showCard(index, fragment, num, isShowFragment, {}); }},
    {"ShowCard", taking<int32_t, const heroTableItem&, Callback<>>(&EffectRecruitTen::showCard)},
    {"ShowCard", taking<int32_t, const FragmentTableItem&, int32_t, bool, Callback<>>(&EffectRecruitTen::showCard)},
};

}  // namespace Ostra
