#pragma once
#include "rules/play/api/store_front_contexts.h"
