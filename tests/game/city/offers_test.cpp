#include "../OfferTest.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "panels/FeatViewModel.h"
#include "panels/SoldierViewModel.h"
#include "panels/WorkshopViewModel.h"

namespace Ostra {
namespace {

const OfferCase kCases[] = {
    {.name = "A product needs a workshop of its level",
        .request = C2S_Work_Start{"Work_3"},
        .isOffered = [] { return isOpen(WorkshopViewModel::products(), "Work_3"); },
        .lacks = R"({"instances": [{"instanceId": 1, "level": 3}]})"},
    {.name = "A draft needs an office of its level",
        .request = C2S_Unit_Draft{"2"},
        .isOffered = [] { return isOpen(SoldierViewModel::drafts(), "2"); },
        .lacks = R"({"instances": [{"instanceId": 2, "level": 3}]})"},
};

TEST_F(OfferTest, ClientOffersWhatTheServiceAcceptsInTheCity) {
  for (const OfferCase& each : kCases) check(each);
}

}  // namespace
}  // namespace Ostra
