// A model that holds a single text.
#pragma once
#include "base/text.h"
#include "framework/mvvm/model_base.h"

namespace Harbix {

struct StringModel : ModelBase {
    Text Value;
    StringModel() = default;
    explicit StringModel(Text value) : Value(std::move(value)) {}
};

}
