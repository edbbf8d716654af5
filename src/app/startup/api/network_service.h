#pragma once
#include "framework/mvvm/network_service.h"
