#pragma once

#include "core/EventHelper.h"
#include "core/Singletons.h"
#include "objects/Component.h"
#include "ui/Screens.h"
#include "world/Global.h"
#include "world/Log.h"
