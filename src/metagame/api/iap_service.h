#pragma once
#include "platform/services/api/iap_service.h"
