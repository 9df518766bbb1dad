#include "canvas/EventTrigger.h"

namespace Ostra {

void EventTrigger::run(PointerEventKind kind, const PointerEvent& event) {
  for (size_t i = 0; i < entries.size(); ++i)
    if (entries[i].event == kind) entries[i].callback(event);
}

const MemberTable<EventTrigger::Entry> kEntry = Members<&EventTrigger::Entry::event, &EventTrigger::Entry::callback>{};

const MemberTable<EventTrigger> kEventTrigger = Members<&EventTrigger::entries>{};

}  // namespace Ostra
