#pragma once

#include "objects/Component.h"
#include "world/Global.h"
#include "world/Log.h"
