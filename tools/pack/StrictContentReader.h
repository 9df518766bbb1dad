#pragma once

#include "Packing.h"
#include "reflection/Type.h"

// Reads JSON from content/. Errors that the client would only log make the packing fail.
class StrictContentReader : public Ostra::ReadContext {
public:
  StrictContentReader(Packing& packing, const std::string& file) : ReadContext(file), packing_(packing) {}
  void fault(std::string_view what) override { packing_.fault(fmt::format("{}: {}", place(), what)); }

private:
  Packing& packing_;
};
