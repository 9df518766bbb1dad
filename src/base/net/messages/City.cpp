#include "net/messages/City.h"

#include "reflection/Type.h"

namespace Ostra {

const MemberTable<C2S_PING> kC2S_PING = {};
const MemberTable<C2S_Return_Home> kC2S_Return_Home = {};
const MemberTable<C2S_Get_Point_Count> kC2S_Get_Point_Count = Members<&C2S_Get_Point_Count::codename>{};
const MemberTable<PointStock> kPointStock = Members<&PointStock::codename, &PointStock::curPoint>{};
const MemberTable<C2S_Gem_Buy_Res> kC2S_Gem_Buy_Res =
    Members<&C2S_Gem_Buy_Res::resource, &C2S_Gem_Buy_Res::amount, &C2S_Gem_Buy_Res::gems, &C2S_Gem_Buy_Res::reserved>{};
const MemberTable<C2S_Building_Create> kC2S_Building_Create =
    Members<&C2S_Building_Create::codename, &C2S_Building_Create::instanceId, &C2S_Building_Create::x,
        &C2S_Building_Create::y, &C2S_Building_Create::reserved>{};
const MemberTable<C2S_Building_Upgrade> kC2S_Building_Upgrade =
    Members<&C2S_Building_Upgrade::reserved, &C2S_Building_Upgrade::level>{};
const MemberTable<C2S_Building_Complete> kC2S_Building_Complete =
    Members<&C2S_Building_Complete::instanceId, &C2S_Building_Complete::reserved>{};
const MemberTable<C2S_Building_Complete_Gem> kC2S_Building_Complete_Gem =
    Members<&C2S_Building_Complete_Gem::instanceId, &C2S_Building_Complete_Gem::reserved,
        &C2S_Building_Complete_Gem::gems>{};
const MemberTable<C2S_Building_Create_Upgrade_Cancel> kC2S_Building_Create_Upgrade_Cancel =
    Members<&C2S_Building_Create_Upgrade_Cancel::instanceId, &C2S_Building_Create_Upgrade_Cancel::reserved>{};
const MemberTable<C2S_Building_Move> kC2S_Building_Move = Members<&C2S_Building_Move::x, &C2S_Building_Move::y>{};
const MemberTable<C2S_Building_Reform> kC2S_Building_Reform = Members<&C2S_Building_Reform::choice>{};
const MemberTable<C2S_Obstacle_Complete> kC2S_Obstacle_Complete = {};
const MemberTable<C2S_Collect_Resource> kC2S_Collect_Resource =
    Members<&C2S_Collect_Resource::instanceId, &C2S_Collect_Resource::amount, &C2S_Collect_Resource::reserved>{};
const MemberTable<C2S_Recover_Gate> kC2S_Recover_Gate = Members<&C2S_Recover_Gate::type, &C2S_Recover_Gate::payNum>{};
const MemberTable<C2S_Building_Add_Buff> kC2S_Building_Add_Buff = Members<&C2S_Building_Add_Buff::listID>{};
const MemberTable<C2S_Building_Decos> kC2S_Building_Decos = Members<&C2S_Building_Decos::codename,
    &C2S_Building_Decos::instanceId, &C2S_Building_Decos::x, &C2S_Building_Decos::y>{};
const MemberTable<C2S_Building_Decos_Move> kC2S_Building_Decos_Move =
    Members<&C2S_Building_Decos_Move::x, &C2S_Building_Decos_Move::y>{};
const MemberTable<C2S_Building_Decos_Sell> kC2S_Building_Decos_Sell = {};
const MemberTable<C2S_Work_Start> kC2S_Work_Start = Members<&C2S_Work_Start::listID, &C2S_Work_Start::num>{};
const MemberTable<C2S_WORK_GET_REWARD> kC2S_WORK_GET_REWARD = {};
const MemberTable<C2S_Save_Building_LineUp> kC2S_Save_Building_LineUp =
    Members<&C2S_Save_Building_LineUp::slot, &C2S_Save_Building_LineUp::buildings>{};
const MemberTable<C2S_Change_Building_LineUp> kC2S_Change_Building_LineUp =
    Members<&C2S_Change_Building_LineUp::slot, &C2S_Change_Building_LineUp::heroes>{};
const MemberTable<ChangeLayoutResult> kChangeLayoutResult = Members<&ChangeLayoutResult::code>{};
const MemberTable<C2S_Item_Use> kC2S_Item_Use = Members<&C2S_Item_Use::listID, &C2S_Item_Use::num>{};
const MemberTable<C2S_ShopSpecial_Mall> kC2S_ShopSpecial_Mall =
    Members<&C2S_ShopSpecial_Mall::listID, &C2S_ShopSpecial_Mall::num>{};
const MemberTable<C2S_MysteryShop_Refresh_Free> kC2S_MysteryShop_Refresh_Free = {};
const MemberTable<C2S_MysteryShop_Refresh_Fee> kC2S_MysteryShop_Refresh_Fee = {};
const MemberTable<C2S_MysteryShop_Buy> kC2S_MysteryShop_Buy = Members<&C2S_MysteryShop_Buy::listID>{};
const MemberTable<C2S_Spoil_Open> kC2S_Spoil_Open = Members<&C2S_Spoil_Open::instanceId>{};
const MemberTable<C2S_Spoil_Reward> kC2S_Spoil_Reward = Members<&C2S_Spoil_Reward::instanceId>{};
const MemberTable<C2S_Item_Fragment> kC2S_Item_Fragment = Members<&C2S_Item_Fragment::listID>{};
const MemberTable<C2S_Random_Task_RefResh> kC2S_Random_Task_RefResh = {};
const MemberTable<C2S_Random_Task_Finish> kC2S_Random_Task_Finish = Members<&C2S_Random_Task_Finish::tempId>{};
const MemberTable<C2S_Random_Task_Add> kC2S_Random_Task_Add = Members<&C2S_Random_Task_Add::tempId>{};
const MemberTable<C2S_Access_Random_Taske> kC2S_Access_Random_Taske = Members<&C2S_Access_Random_Taske::tempId>{};
const MemberTable<C2S_Give_Up_Random_Task> kC2S_Give_Up_Random_Task = Members<&C2S_Give_Up_Random_Task::tempId>{};
const MemberTable<C2S_Random_Task_Reward_Receive> kC2S_Random_Task_Reward_Receive =
    Members<&C2S_Random_Task_Reward_Receive::listID>{};
const MemberTable<C2S_Guide_Receive> kC2S_Guide_Receive =
    Members<&C2S_Guide_Receive::guide, &C2S_Guide_Receive::step>{};
const MemberTable<C2S_Charge> kC2S_Charge = Members<&C2S_Charge::order>{};
const MemberTable<C2S_Activity_Update> kC2S_Activity_Update = {};
const MemberTable<C2S_Activity_Reward> kC2S_Activity_Reward = Members<&C2S_Activity_Reward::codename>{};

}  // namespace Ostra
