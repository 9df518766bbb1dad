#pragma once

#include <cstdint>
#include <string>
#include <vector>

// What the client asks of its city. A request is called as its message, and its fields are the parameters, in their
// order.

namespace Ostra {

// --- The connection.

struct C2S_PING {};  // answers with the server's clock

struct C2S_Return_Home {};  // answers as the login does

struct C2S_Get_Point_Count {
  std::string codename;  // "Pnt_AP"
};
struct PointCount {  // how many there are, as a text
  std::string codename, curPoint;
};

struct C2S_Gem_Buy_Res {
  std::string resource;
  int32_t amount = 0;
  int32_t gems = 0;
  int32_t reserved = 0;
};

// --- Buildings. What they cost and give comes as pushes.

struct C2S_Building_Create {
  std::string codename;  // as the client calls the building
  int64_t instanceId = 0;
  int32_t x = 0, y = 0;
  int32_t reserved = -1;
};
struct C2S_Building_Upgrade {
  int32_t reserved = 0;
  int32_t level = 0;  // the one to reach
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
  int32_t choice = 1;  // into which of the buildings that it can become
};
struct C2S_Obstacle_Complete {};
struct C2S_Collect_Resource {
  int64_t instanceId = 0;
  int32_t amount = 0;
  int32_t reserved = 0;
};
struct C2S_Recover_Gate {
  int32_t type = 0;
  int32_t payNum = 0;
};
struct C2S_Building_Add_Buff {
  std::string listID;  // of the buff item
};

struct C2S_Building_Decos {
  std::string codename;
  int64_t instanceId = 0;
  int32_t x = 0, y = 0;
};
struct C2S_Building_Decos_Move {
  int32_t x = 0, y = 0;
};
struct C2S_Building_Decos_Sell {};  // answers with what it brought

// --- The workshop.

struct C2S_Work_Start {
  std::string listID;  // of the product
  int32_t num = 1;
};
struct C2S_WORK_GET_REWARD {};  // one finished product

// --- Saved layouts: "id,x,y-id,x,y".

struct C2S_Save_Building_LineUp {
  std::string slot;
  std::string buildings;
};
struct C2S_Change_Building_LineUp {
  std::string slot;
  std::string heroes;  // "-1": none
};
struct ChangedLayout {
  static constexpr int32_t kDone = 200;
  int32_t code = 0;
};

// --- Things.

struct C2S_Item_Use {
  std::string listID;
  int32_t num = 1;
};

struct C2S_Item_Fragment {  // makes the whole: a hero, a soldier, equipment, an item
  std::string listID;       // of the fragments
};

// --- Shops. What they sell is in the table req: the row is what one gets, the one with "_price" what it costs.

struct C2S_ShopSpecial_Mall {  // always the same goods
  std::string listID;
  int32_t num = 1;
};
struct C2S_MysteryShop_Refresh_Free {};  // answers with today's goods
struct C2S_MysteryShop_Refresh_Fee {};   // with others, for gems
struct C2S_MysteryShop_Buy {
  std::string listID;
};

// --- Spoils are opened at the altar, one after another, and take their time.

struct C2S_Spoil_Open {
  int64_t instanceId = 0;
};
struct C2S_Spoil_Reward {  // answers with what was in it
  int64_t instanceId = 0;
};

// --- Tasks.

struct C2S_Random_Task_RefResh {};
struct C2S_Random_Task_Finish {
  std::string tempId;
};
struct C2S_Random_Task_Add {
  std::string tempId;
};
struct C2S_Access_Random_Taske {
  std::string tempId;
};
struct C2S_Give_Up_Random_Task {
  std::string tempId;
};
struct C2S_Random_Task_Reward_Receive {
  std::string listID;  // of the tier
};

// --- The player himself.

struct C2S_Guide_Receive {  // how far the tutorial has come
  std::string guide;
  std::string step;  // empty: this guide is over
};
struct C2S_Charge {  // of what the player has paid for
  std::string order;
};

// --- What runs for some days: events, and what was bought for a month.

struct C2S_Activity_Update {};  // tells all that runs. It comes by itself, too
struct C2S_Activity_Reward {    // all that the player has earned there and not taken
  std::string codename;
};

}  // namespace Ostra
