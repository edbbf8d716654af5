#pragma once
#include "framework/shell/api/navigation_views.h"
