#include "ranks/RankLists.h"
#include "reflection/Type.h"

// The names by which scripts find a rank list and its scores, such as
// native.FightRankListModel.FightRankListModelList()[1].FightNumber. RankLists.cpp defines the lists.
namespace Ostra {

// The ranking by combat power.
struct FightRankListModel {};
// The ranking by the player's level.
struct RankLevelListModel {};
// The ranking of the arena.
struct PvpRankListModel {};
// The ranking by gems gained during an event.
struct RankAddListModel {};
// The ranking by gems spent during an event.
struct RankCostListModel {};
// The ranking by stars won during an event.
struct RankBattleStarListModel {};
// The ranking by soldiers gained during an event.
struct RankTrainUnitListModel {};

namespace {

using enum RankKind;

template <RankKind kind>
void read(Json players) {
  RankLists::Instance().read(kind, players);
}
template <RankKind kind>
std::vector<RankListModel> all() {
  return RankLists::Instance().of(kind).players;
}
template <RankKind kind>
std::vector<RankListModel> others() {
  std::vector<RankListModel> players = all<kind>();
  std::erase_if(players, [](const RankListModel& each) { return each.isMyself; });
  return players;
}
template <RankKind kind>
std::vector<RankListModel> own() {
  return {RankLists::Instance().of(kind).own};
}
template <RankKind kind>
int32_t ownRank() {
  return RankLists::Instance().of(kind).ownRank;
}
template <RankKind kind>
int32_t ownScore() {
  return RankLists::Instance().of(kind).own.Score;
}

}  // namespace

const MemberTable<RankListModel> kRankListModel = {
    Members<&RankListModel::Rank, &RankListModel::UserID, &RankListModel::UserName, &RankListModel::VipLevel,
        &RankListModel::Score, &RankListModel::title, &RankListModel::activityTitle, &RankListModel::head,
        &RankListModel::isMyself, &RankListModel::RankHeroList>{},
    {"HonorNumber", &RankListModel::Score},
    {"FightNumber", &RankListModel::Score},
    {"FightRankHeroList", &RankListModel::RankHeroList},
    {"ExpLevel", &RankListModel::Score},
    {"RankLevelList", &RankListModel::RankHeroList},
    {"AddScore", &RankListModel::Score},
    {"CostScore", &RankListModel::Score},
    {"BattleStarScore", &RankListModel::Score},
    {"TrainUnitScore", &RankListModel::Score},
    {"InitPlunderRankListModel", &read<Plunder>},
    {"PlunderRankListModelList", &others<Plunder>},
    {"MYPlunderRankListModelList", &own<Plunder>},
    {"MyPlunderRank", &ownRank<Plunder>},
};
const MemberTable<FightRankListModel> kFightRankListModel = {
    {"InitFightRankListModel", &read<Fight>},
    {"FightRankListModelList", &others<Fight>},
    {"MYFughtRankListModelList", &own<Fight>},
    {"MyPlunderRank", &ownRank<Fight>},
    {"MyFightNumber", &ownScore<Fight>},
};
const MemberTable<RankLevelListModel> kRankLevelListModel = {
    {"InitRanLevelkListModel", &read<Level>},
    {"RanlLevelListModelList", &others<Level>},
    {"MYRankLevelListModelList", &own<Level>},
    {"AllRankLevelListModelList", &all<Level>},
    {"MyExpLevelRank", &ownRank<Level>},
    {"MyExpLevel", &ownScore<Level>},
};
const MemberTable<PvpRankListModel> kPvpRankListModel = {
    {"InitPvpRankListModel", &read<Pvp>},
    {"PvpRankListModelList", +[](bool ishaveMy) { return ishaveMy ? all<Pvp>() : others<Pvp>(); }},
    {"MYPvpRankListModelList", &own<Pvp>},
    {"MyPlunderRank", &ownRank<Pvp>},
};
const MemberTable<RankAddListModel> kRankAddListModel = {
    {"InitRankAddListModel", &read<Add>},
    {"RankAddListModelList", &others<Add>},
    {"MYRankAddListModelList", &own<Add>},
    {"MyAddRank", &ownRank<Add>},
    {"MyAddScore", &ownScore<Add>},
};
const MemberTable<RankCostListModel> kRankCostListModel = {
    {"InitRankCostListModel", &read<Cost>},
    {"RankCostListModelList", &others<Cost>},
    {"MYRankCostListModelList", &own<Cost>},
    {"MyCostRank", &ownRank<Cost>},
    {"MyCostScore", &ownScore<Cost>},
};
const MemberTable<RankBattleStarListModel> kRankBattleStarListModel = {
    {"InitRankBattleStarListModel", &read<BattleStar>},
    {"RankBattleStarListModelList", &others<BattleStar>},
    {"MYRankBattleStarListModelList", &own<BattleStar>},
    {"MyBattleStarRank", &ownRank<BattleStar>},
    {"MyBattleStarScore", &ownScore<BattleStar>},
};
const MemberTable<RankTrainUnitListModel> kRankTrainUnitListModel = {
    {"InitRankTrainUnitListModel", &read<TrainUnit>},
    {"RankTrainUnitListModelList", &others<TrainUnit>},
    {"MYRankTrainUnitListModelList", &own<TrainUnit>},
    {"MyTrainUnitRank", &ownRank<TrainUnit>},
    {"MyTrainUnitScore", &ownScore<TrainUnit>},
};

}  // namespace Ostra
