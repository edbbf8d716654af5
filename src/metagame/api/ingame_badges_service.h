#pragma once
#include "framework/shell/api/ingame_badges_service.h"
