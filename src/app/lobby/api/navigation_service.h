#pragma once
#include "framework/shell/api/navigation_service.h"
