#pragma once
#include "platform/foundation/api/error_reporter.h"
