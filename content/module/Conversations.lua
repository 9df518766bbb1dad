-- The conversations before and after battles. The columns StageBeginDialogID and StageEndDialogID of the table Stage
-- contain their numbers. Each line consists of the speaker and the id of the text. The speaker is a row of the table
-- hero; "" stands for the player.
return {
  [11] = {{"Her_yunque", "talk_11_1"}, {"", "talk_11_2"}},
  [113] = {{"Her_tiechui", "talk_113_1"}, {"", "talk_113_2"}, {"Her_tiechui", "talk_113_3"}},
  [15] = {{"Her_yunque", "talk_15_1"}, {"", "talk_15_2"}},
  [115] = {{"Her_yunque", "talk_115_1"}, {"", "talk_115_2"}},
  [24] = {{"Her_yunque", "talk_24_1"}, {"", "talk_24_2"}, {"Her_yunque", "talk_24_3"}},
  [25] = {{"Her_yunque", "talk_25_1"}, {"", "talk_25_2"}, {"Her_yunque", "talk_25_3"}},
  [26] = {{"Her_yunque", "talk_26_1"}},
  [31] = {{"Her_xiaoman", "talk_31_1"}, {"", "talk_31_2"}, {"Her_xiaoman", "talk_31_3"}},
  [35] = {{"Her_xiaoman", "talk_35_1"}},
  [135] = {{"Her_xiaoman", "talk_135_1"}, {"", "talk_135_2"}, {"Her_xiaoman", "talk_135_3"}, {"", "talk_135_4"}},
  [41] = {{"Her_yunque", "talk_41_1"}, {"", "talk_41_2"}},
  [45] = {{"Her_yunque", "talk_45_1"}, {"", "talk_45_2"}},
  [46] = {{"Her_yunque", "talk_46_1"}, {"", "talk_46_2"}},
}
