#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Requests about the player's city. A request's name is its message type, and its fields are the parameters, in order.
// Fields named `reserved` must be sent, but have no effect.

namespace Ostra {

// --- The connection.

struct C2S_PING {};  // heartbeat; the reply is the server's time

struct C2S_Return_Home {};  // returns to the player's own city; the reply is the same as that to the login

struct C2S_Get_Point_Count {
  std::string codename;  // the kind of points, e.g. "Pnt_AP"
};
struct PointStock {  // a kind of points, such as "Pnt_AP", and how many of them the player has
  std::string codename, curPoint;
};

struct C2S_Gem_Buy_Res {
  std::string resource;
  int32_t amount = 0;
  int32_t gems = 0;
  int32_t reserved = 0;
};

// --- Buildings. Costs and gains are sent as pushes.

struct C2S_Building_Create {
  std::string codename;
  int64_t instanceId = 0;
  int32_t x = 0, y = 0;
  int32_t reserved = -1;
};
struct C2S_Building_Upgrade {
  int32_t reserved = 0;
  int32_t level = 0;  // level of the building after the upgrade
};
struct C2S_Building_Complete {
  int64_t instanceId = 0;
  int32_t reserved = 0;
};
struct C2S_Building_Complete_Gem {
  int64_t instanceId = 0;
  int32_t reserved = 0;
  int32_t gems = 0;
};
struct C2S_Building_Create_Upgrade_Cancel {
  int64_t instanceId = 0;
  int32_t reserved = 0;
};
struct C2S_Building_Move {
  int32_t x = 0, y = 0;
};
struct C2S_Building_Reform {
  int32_t choice = 1;  // which building it is converted into: 1 for `ChangeTo1` in buildings.tsv, etc.
};
struct C2S_Obstacle_Complete {};  // removes an obstacle
struct C2S_Collect_Resource {
  int64_t instanceId = 0;
  int32_t amount = 0;
  int32_t reserved = 0;
};
struct C2S_Recover_Gate {  // finishes the repair of the gate
  int32_t type = 0;
  int32_t payNum = 0;  // price in gems
};
struct C2S_Building_Add_Buff {
  std::string listID;  // id of the buff in the table item_buff
};

struct C2S_Building_Decos {  // buys and places a decoration
  std::string codename;
  int64_t instanceId = 0;
  int32_t x = 0, y = 0;
};
struct C2S_Building_Decos_Move {
  int32_t x = 0, y = 0;
};
struct C2S_Building_Decos_Sell {};  // sells a decoration; the reply contains the gains

// --- The workshop.

struct C2S_Work_Start {
  std::string listID;  // id of the product
  int32_t num = 1;
};
struct C2S_WORK_GET_REWARD {};  // collects one finished product

// --- Saved layouts. `buildings` and `heroes` have the format "id,x,y-id,x,y".

struct C2S_Save_Building_LineUp {
  std::string slot;
  std::string buildings;
};
struct C2S_Change_Building_LineUp {  // moves the buildings to the places of a saved layout
  std::string slot;
  std::string heroes;  // the heroes that defend the city; "-1": none
};
struct ChangeLayoutResult {
  static constexpr int32_t kDone = 200;
  // kDone: success; any other value: the layout can't be used, e.g. because a new building is in the way
  int32_t code = 0;
};

// --- Items.

struct C2S_Item_Use {
  std::string listID;
  int32_t num = 1;
};

struct C2S_Item_Fragment {  // combines fragments to a hero, a soldier, equipment or an item
  std::string listID;       // the type of fragments, such as "Fra_Uni_daodun"
};

// --- Shops. The goods are in the table req. The row NAME contains what the player gets, and NAME_price what it costs.

struct C2S_ShopSpecial_Mall {  // buys in the shop that always has the same goods
  std::string listID;
  int32_t num = 1;
};
struct C2S_MysteryShop_Refresh_Free {};  // the reply contains today's goods
struct C2S_MysteryShop_Refresh_Fee {};   // costs gems; the reply contains new goods
struct C2S_MysteryShop_Buy {
  std::string listID;
};

// --- Chests. They are opened at the altar, one after another, which takes some time.

struct C2S_Spoil_Open {
  int64_t instanceId = 0;
};
struct C2S_Spoil_Reward {  // takes the contents of an opened chest; the reply lists them
  int64_t instanceId = 0;
};

// --- Tasks.

struct C2S_Random_Task_RefResh {};  // replaces the tasks that the player hasn't accepted or has failed
struct C2S_Random_Task_Finish {     // collects the reward of a task
  std::string tempId;
};
struct C2S_Random_Task_Add {  // delivers the goods that a task asks for
  std::string tempId;
};
struct C2S_Access_Random_Taske {  // accepts a task
  std::string tempId;
};
struct C2S_Give_Up_Random_Task {
  std::string tempId;
};
struct C2S_Random_Task_Reward_Receive {
  std::string listID;  // id of a chest that the week's points have opened, in the table Random_task_reward
};

// --- The player.

struct C2S_Guide_Receive {  // reports the progress of the tutorial
  std::string guide;
  std::string step;  // empty: the guide is finished
};
struct C2S_Charge {  // confirms a payment
  std::string order;
};

// --- Events that run for some days, and monthly cards.

struct C2S_Activity_Update {};  // the reply lists all running events; the server also sends this list without a request
struct C2S_Activity_Reward {    // collects all earned rewards of an event
  std::string codename;
};

}  // namespace Ostra
