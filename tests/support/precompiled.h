#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "objects/Component.h"
#include "world/Global.h"
#include "world/Log.h"
