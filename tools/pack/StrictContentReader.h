#pragma once

#include "Packing.h"
#include "reflection/Type.h"

// Reads JSON from content/. What the client would only log is a fault here.
class StrictContentReader : public Ostra::ReadContext {
public:
  StrictContentReader(Packing& packing, const std::string& file) : ReadContext(file), packing_(packing) {}
  void fault(std::string_view what) override { packing_.fault(fmt::format("{}: {}", place(), what)); }

private:
  Packing& packing_;
};
