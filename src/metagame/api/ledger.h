#pragma once
#include "platform/foundation/api/ledger.h"
