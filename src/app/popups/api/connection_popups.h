#pragma once
#include "framework/shell/api/connection_popups.h"
