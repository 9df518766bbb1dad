-- The lessons of the guide. The guide shows the first lesson that has started (`after`) and isn't finished (`over`).
-- Guide.lua defines these conditions.
--
-- The `things` of a lesson are controls, each with the id of a text: {"Panel_WorldMap/Group_Next", "guide_place_next"}.
-- "Field" stands for a free position where a hero can be deployed. The hand points at the last control that can be
-- touched now, so the player finds the way from any screen. Other fields of a thing or a lesson:
--   once      the thing is shown until the player has touched it
--   isAbove   the text is shown above the button, because beside the button it would cover what the player should see
--   go        a row of the table Goto; from the city, the player is led there
--   wants     a building that the player should build; the shop offers it first
--   quiet     the lesson is only shown if the player has done nothing for a while
--   shows     a building that the camera shows when the lesson is finished
local ToTheMap = {"Panel_PlayerMainView/Button_Map", "guide_map"}
local NextPlace = {"Panel_WorldMap/Group_Next", "guide_place_next"}
local Stage = {"Panel_WorldMap/Group_Stage/Button_Take", "guide_stage", isAbove = true}
local Field = {"Field", "guide_field"}
local Attack = {"Panel_BattleMainView/Button_StartPlunder", "guide_attack"}
local Home, Chest = {"Panel_BattleResultUI/Button_OK", "guide_home"}, {"Dialog_BoxAward/Button_CanGet", "guide_chest"}
local IntoTheHall = {
  {"Panel_PlayerMainView/Button_Hall", "guide_hall"}, {"Panel_InternalView/Button_Best", "guide_lineup"},
}
local OutOfTheHall = {"Panel_InternalView/Button_Back", "guide_out"}

return {
  {id = "2", over = {fought = "Exp_Mission_1_Small_1"}, things = {ToTheMap, NextPlace, Stage, Field, Home, Chest}},
  {id = "3", after = {passed = "Exp_Mission_1_Small_3"}, over = {lineup = 2}, things = IntoTheHall},
  {
    id = "4", after = {passed = "Exp_Mission_1_Small_3"}, over = {fought = "Exp_Mission_1_Small_4"},
    things = {OutOfTheHall, ToTheMap, NextPlace, Stage, Field, Home, Chest},
  },
  {
    id = "5", after = {passed = "Exp_Mission_1_Small_4"}, over = {fought = "Exp_Mission_1_Small_5"},
    things = {
      OutOfTheHall, ToTheMap, NextPlace, Stage,
      {"Panel_BattleMainView/Item_1", "guide_item", once = true}, -- also visible before the attack, but not usable yet
      Attack,
      {"Panel_BattleMainView/Rect_UIAutoBtn", "guide_auto", once = true},
      {"Panel_BattleMainView/Button_Accelerate", "guide_speed", once = true},
      Field, Home, Chest,
    },
  },
  {
    id = "6_1", after = {passed = "Exp_Mission_1_Small_5"}, go = "Goto_GoldMine",
    things = {OutOfTheHall, {"Panel_BuildMessage/shouqujinbi", "guide_collect", once = true}},
  },
  {
    id = "6_2", after = {passed = "Exp_Mission_1_Small_5"}, over = {level = {"TownHall", 2}}, go = "Goto_TownHall",
    things = {
      OutOfTheHall, {"Panel_BuildMessage/shengji", "guide_raise"}, {"Dialog_BuildingUpgrade/Button_OK", "guide_begin"},
      {"Panel_BuildMessage/freejiasujianzao", "guide_free"},
    },
  },
  {
    id = "6_3", after = {passed = "Exp_Mission_1_Small_5"}, over = {heroes = 3}, go = "Goto_TrainHero",
    things = {
      OutOfTheHall, {"Panel_BuildMessage/zhaomu", "guide_tavern"}, {"Panel_RecruitUI/List_Ways/Button_Take", "guide_recruit"},
    },
  },
  {id = "6_5", after = {passed = "Exp_Mission_1_Small_5", heroes = 3}, over = {lineup = 3}, things = IntoTheHall},
  {
    id = "6_4", after = {level = {"TownHall", 2}}, over = {level = {"FeiTing", 1}}, wants = "FeiTing1", shows = "FeiTing",
    things = {
      OutOfTheHall, {"Panel_PlayerMainView/Button_Build", "guide_build"}, {"Panel_Shop/List_Offers/Button_Take", "guide_airship"},
      {"Panel_BuildMessage/CreateGroup/Button_OK", "guide_place", isAbove = true},
    },
  },
  {
    id = "6", after = {passed = "Exp_Mission_1_Small_5"}, over = {fought = "raid"},
    things = {
      OutOfTheHall, {"Panel_PlayerMainView/Button_Attack", "guide_raid"}, Field, Attack, Home,
    },
  },
  {
    id = "map", quiet = true, over = {passed = "Exp_Mission_1_Small_5"},
    things = {OutOfTheHall, ToTheMap, NextPlace, Stage, Field, Home, Chest},
  },
  -- If the player does nothing for a while in a battle, this lesson shows how to deploy heroes.
  {id = "field", quiet = true, things = {Field}},
}
