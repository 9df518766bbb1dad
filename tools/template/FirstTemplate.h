#pragma once

#include <string>

#include "values/Type.h"

// A first template for a widget: an object for each one that its fields refer to, named after the field or what it is
// linked to, with the components that it needs to be seen and touched. All that is left to do is to arrange them.
Ostra::Json firstTemplate(const Ostra::Type& widget);

// Short lists and objects in one line, as templates are written by hand.
std::string templateText(const Ostra::Json& json);
