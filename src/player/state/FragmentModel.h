#pragma once

#include <cstdint>
#include <string>

#include "rules/Purse.h"

namespace Ostra {

struct EquipmentTableItem;
struct FragmentTableItem;
struct heroTableItem;
struct ItemTableItem;
struct UserArmorTableItem;

enum class FragmentType : int32_t { None, Hero, Soldier, Equipment, Item, Armor };
enum class FragmentModelState : int32_t {
  FullFragments,             // there are enough fragments
  CanUseCommonFragments,     // there are enough fragments together with universal ones
  CommonFragmentsNotEnough,  // more universal fragments are needed
  NotCanCompose
};

// The player's fragments of one thing, such as a hero or a piece of equipment. With enough fragments, the player can
// make it.
class FragmentModel {
public:
  explicit FragmentModel(std::string listID, int32_t amount = 0) : listID_(std::move(listID)), amount_(amount) {}
  virtual ~FragmentModel() = default;

  const std::string& ListID() const { return listID_; }
  int32_t Amount() const { return amount_; }
  void ChangeNum(int32_t change) { amount_ = rules::changed(amount_, change); }
  const FragmentTableItem* FragmentTable() const;
  FragmentModelState FragmentState() const { return getFragmentState(); }

  bool IsNewGet() const;  // whether the fragments have the "new" badge
  void IsNewGet(bool isNew);

  // Key for the "new" badges in NewStatusData, such as "HeroFragmentItem".
  virtual const char* NewStatusType() const = 0;

protected:
  virtual FragmentModelState getFragmentState() const;  // whether there are enough fragments

private:
  std::string listID_;
  int32_t amount_;
};

// Fragments of a hero. Universal fragments can replace some of them.
class HeroFragmentModel : public FragmentModel {
public:
  explicit HeroFragmentModel(std::string listID, int32_t amount = 0);
  const char* NewStatusType() const override;
  const heroTableItem* TargetHeroInfoTable = nullptr;  // null for universal fragments

protected:
  FragmentModelState getFragmentState() const override;
};

class EquipmentFragmentModel : public FragmentModel {
public:
  explicit EquipmentFragmentModel(std::string listID, int32_t amount = 0);
  const char* NewStatusType() const override;
  const EquipmentTableItem* TargetEquipmentInfoTable = nullptr;
};

class ArmorFragmentModel : public FragmentModel {
public:
  explicit ArmorFragmentModel(std::string listID, int32_t amount = 0);
  const char* NewStatusType() const override;
  const UserArmorTableItem* TargetUserArmorInfoTable = nullptr;
};

class ItemFragmentModel : public FragmentModel {
public:
  explicit ItemFragmentModel(std::string listID, int32_t amount = 0);
  const char* NewStatusType() const override;
  const ItemTableItem* TargetItemTable = nullptr;
};

}  // namespace Ostra
