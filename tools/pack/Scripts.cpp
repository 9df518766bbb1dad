#include "Packing.h"
#include "ai/AIManager.h"
#include "world/Files.h"

// The texts of GameAssets/TxtData are packed as they are: here they are only read, as a battle will.
void packScripts(Packing& packing) {
  const std::filesystem::path minds = "GameAssets/TxtData/BehaviorTrees.txt";
  const auto text = Ostra::readFile(packing.content / minds);
  if (!text) return packing.fault(fmt::format("{} is missing: nobody would think", minds.generic_string()));
  try {
    Ostra::GameBattle::AIManager::Instance().Read(minds.stem().string(), *text);
  } catch (const Ostra::Error& failure) {
    packing.fault(fmt::format("{}: {}", minds.generic_string(), failure.what()));
  }
}
