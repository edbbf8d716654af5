#pragma once
#include "framework/shell/api/startup_service.h"
