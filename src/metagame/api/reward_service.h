#pragma once
#include "framework/shell/api/reward_service.h"
