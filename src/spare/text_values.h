// What a text stands for: a truth value, a whole number or itself.
#pragma once
#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "base/value.h"

namespace Kindrel {
using namespace Base;

inline Value TryGetObjectValue(const Text& text) {
    if (text == nullptr) return {};
    const std::string word = ToLower(Trim(text.View()));
    if (word == "true" || word == "false") return word == "true";
    const auto number = ParseNumber<int>(std::string_view(word).substr(word.starts_with('+')));
    return number ? Value(*number) : Value(text);
}

// The metadata of an event, a banner or a reward: a JSON object in a text.
inline Value::Map MetadataOf(const auto& record) {
    return record.Metadata.Empty() ? Value::Map() : ParseJson(record.Metadata).template As<Value::Map>();
}

}
