#pragma once
#include "framework/shell/api/trigger_service.h"
