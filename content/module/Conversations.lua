-- What is said before and after battles. The numbers stand in the columns StageBeginDialogID and StageEndDialogID of the
-- table Stage. A line is who speaks, a row of the table hero or "" for the player himself, and a text.
return {
  [25] = {{"Her_yunque", "talk_25_1"}, {"", "talk_25_2"}, {"Her_yunque", "talk_25_3"}},
  [26] = {{"Her_yunque", "talk_26_1"}},
  [35] = {{"Her_xiaoman", "talk_35_1"}},
  [45] = {{"Her_yunque", "talk_45_1"}, {"", "talk_45_2"}},
  [46] = {{"Her_yunque", "talk_46_1"}, {"", "talk_46_2"}},
}
