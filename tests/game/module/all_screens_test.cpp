#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "boot/ScreenViewer.h"
#include "buildings/CityScreenParams.h"
#include "buildings/MapRawData.h"
#include "heroes/HeroData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierModel.h"
#include "hotscript/ScreenParams.h"
#include "net/messages/ServerRecords.h"
#include "state/EquipmentModel.h"
#include "tables/ExcelData.h"
#include "ui/Screens.h"

namespace Ostra {
namespace {

using namespace HotScript::UI::Param;

// Whoever adds a screen to content/GameAssets/GameUI/ has it opened here. What it can't do without stands in the table
// below, as the game hands it in; the others are opened with nothing, or with a made-up record.
class AllScreens : public PlayerTest {
protected:
  AllScreens() {  // whose gate is being repaired
    const int64_t end = (wallTime + std::chrono::hours(1)).time_since_epoch() / std::chrono::milliseconds(1);
    local().player("ann", writeJson(JsonObject{{"instances",
                              JsonArray{{{"codename", "Gate"}, {"pos", {{"x", 2}, {"y", 22}}}, {"endTime", end}}}}}));
  }

  static std::shared_ptr<HeroData> hero() { return GameData::PlayerHeroData::Instance().GetAllValues()[0]; }
  static std::shared_ptr<BuildingData> standing(const std::string& codeName) {
    return PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(codeName);
  }
  static std::shared_ptr<BuildingData> hall() { return standing("TownHall"); }
  static std::shared_ptr<EquipmentModel> sword() {
    return EquipmentModel::FromTable(ExcelData::GetEquipmentDataKeys()[0], 1, 0);
  }
  template <class Param>
  static void show(const std::string& id, Param param) {
    screens().Show(id, std::make_shared<Param>(std::move(param)));
  }

  using Open = void (*)(const std::string& id);
  inline static const std::map<std::string, Open> kWith = {
      {"Dialog_BuildingBattle", [](auto& id) { screens().Show(id, standing("Gate")->ListID); }},
      {"Dialog_BuildingInfoUI", [](auto& id) { screens().Show(id, hall()); }},
      {"Dialog_BuildingTransform", [](auto& id) { screens().Show(id, hall()); }},
      {"Dialog_BuildingUpgrade", [](auto& id) { screens().Show(id, hall()); }},
      {"Dialog_GateRepair", [](auto& id) { show(id, Dialog_GateRepairParam{.BuildData = standing("Gate")}); }},
      {"Dialog_EquipmentInfoUI", [](auto& id) { screens().Show(id, 1, sword()); }},
      {"Dialog_EquipmentListUI", [](auto& id) { screens().Show(id, hero()->GUID, 0); }},
      {"Dialog_EquipmentSpeciality", [](auto& id) { screens().Show(id, sword()); }},
      {"Dialog_HeroAdvance", [](auto& id) { screens().Show(id, hero()->GUID); }},
      {"Dialog_HeroGrowth", [](auto& id) { screens().Show(id, hero()->GUID); }},
      {"Dialog_HeroLevelupInfo", [](auto& id) { screens().Show(id, hero()->GUID); }},
      {"Dialog_HeroPotential", [](auto& id) { screens().Show(id, hero()->GUID); }},
      {"Dialog_HeroDetailInfoUI", [](auto& id) { show(id, Dialog_HeroDetailInfoUIParam{.HeroData = hero()}); }},
      {"Dialog_HeroFateInfo",
          [](auto& id) {
            show(id, Dialog_HeroDetailInfoUIParam{.HeroData = hero(), .LineType = BattleLineupType::Attack});
          }},
      {"Dialog_ItemParticulars", [](auto& id) { screens().ShowParticulars(ShowItemType::Token, "Tok_1", -1); }},
      {"Dialog_MessageUse",
          [](auto& id) {
            show(id, Dialog_MessageUseParam{.tipsLanguage = "UI_MessageUse_Info", .tokListId = "Pnt_AP"});
          }},
      {"Dialog_Notice",
          [](auto& id) { show(id, Dialog_NoticeParam{.Json = R"([{"title": "一", "contents": "二"}])"}); }},
      {"Dialog_SoldierInfoUI", [](auto& id) { screens().Show(id, 1, std::make_shared<SoldierModel>("Uni_daodun1")); }},
      {"Dialog_UserArmorList", [](auto& id) { screens().Show(id, "1"); }},
      {"Panel_HallRisen", [](auto& id) { screens().Show(id, 2); }},
      {"Panel_HeroComes", [](auto& id) { screens().Show(id, hero()); }},
      {"Panel_SpecialShop", [](auto& id) { show(id, Panel_NormalShopParam{}); }},
  };
  // Parts of screens, and screens that only a script or an answer opens, with what it has at hand.
  inline static const std::set<std::string> kNotAlone = {"ItemBox", "ListItemBox", "PlayerHeadItem",
      "Panel_PlayerMainView", "Panel_Spotlight", "Panel_Conversation", "Panel_Prelude", "Panel_GetItem",
      "Dialog_BoxAward", "Dialog_EquipResonanceActive", "Dialog_MajiaHeroLevelupInfo", "Dialog_MasteryUpgrade",
      "Dialog_NewHeroes", "Dialog_PlayerMilitaryExploits", "Dialog_PrivacyAgreement", "Dialog_Return",
      "Dialog_ShenqiInfo"};
};

TEST_F(AllScreens, OpenAndClose) {
  enterCity();
  std::set<std::string> all;
  for (const auto& file : std::filesystem::directory_iterator("content/GameAssets/GameUI")) {
    const std::string name = file.path().filename().string();
    all.insert(name.substr(0, name.find('.')));
  }
  for (const std::string& id : all) {
    if (kNotAlone.contains(id)) continue;
    SCOPED_TRACE(id);
    const bool isOpen = screens().IsShow(id);
    if (!isOpen) {
      const auto with = kWith.find(id);
      with == kWith.end() ? viewScreen(id, {}) : with->second(id);
      for (int i = 0; i < 100 && !screens().IsShow(id); ++i) step();
    }
    step(10);
    EXPECT_TRUE(screens().IsShow(id));
    if (!isOpen) screens().Close(id);
    step(10);
    EXPECT_EQ(screens().IsShow(id), isOpen);
    for (const std::string& fault : log.faults()) ADD_FAILURE() << fault;
    while (log.take("")) {
    }
  }
}

// Whatever is missing is said, and no empty window stays.
TEST_F(AllScreens, CloseWithoutWhatTheyShow) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  for (const auto& [id, open] : kWith) {
    SCOPED_TRACE(id);
    screens().Show(id);
    for (int i = 0; i < 30; ++i) step();
    EXPECT_FALSE(log.faults().empty());
    while (log.take("")) {
    }
    EXPECT_FALSE(sees(id + "/Button_Close"));  // others end with a tap
    screens().Close(id);
    for (int i = 0; i < 10; ++i) step();
  }
}

}  // namespace
}  // namespace Ostra
