#pragma once

#include <string>

#include "values/Type.h"

// Returns a first template for a widget. It has an object for each reference in the widget's fields, with the name of
// the field or its link, and with the components to be seen and touched. You only have to arrange the objects.
Ostra::Json firstTemplate(const Ostra::Type& widget);

// Writes short lists and objects in one line, like templates that are written by hand.
std::string templateText(const Ostra::Json& json);
