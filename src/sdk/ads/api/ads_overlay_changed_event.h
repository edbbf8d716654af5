#pragma once
#include "framework/mvvm/ads_overlay_changed_event.h"
