#pragma once
#include "framework/shell/api/navigation_model.h"
