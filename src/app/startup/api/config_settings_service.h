#pragma once
#include "sdk/config/api/config_settings_service.h"
