#pragma once

#include <string>

#include "reflection/Type.h"

// Returns a draft of a template for a widget. It has objects for most references in the widget's fields. An object has
// the name of the field, unless the widget's WidgetFieldLinks declare another name. It has the components that it needs
// to be visible and touchable. You only have to arrange the objects.
Ostra::Json firstTemplate(const Ostra::Type& widget);

// Writes short lists and objects in one line, like templates that are written by hand.
std::string templateText(const Ostra::Json& json);
