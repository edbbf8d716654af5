#pragma once
#include "platform/services/api/account_service.h"
