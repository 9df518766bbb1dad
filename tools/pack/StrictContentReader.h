#pragma once

#include "Packing.h"
#include "values/Type.h"

// Reads what people edit: where the client would say a word and go on, the content is refused.
class StrictContentReader : public Ostra::Reading {
public:
  StrictContentReader(Packing& packing, const std::string& file) : Reading(file), packing_(packing) {}
  void fault(std::string_view what) override { packing_.fault(fmt::format("{}: {}", place(), what)); }

private:
  Packing& packing_;
};
