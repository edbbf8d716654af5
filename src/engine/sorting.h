// What is drawn above what: first by layer, then by order within the layer, then by place in the tree.
#pragma once
#include "base/enum_names.h"

namespace Engine {
using namespace Base;

enum class SortingLayer : int32_t { Default, Popups, Rewards, BlackoutLoading, Lasting };
ENUM_NAMES(SortingLayer, Default, Popups, Rewards, BlackoutLoading, Lasting)

}
