// Reads values from texts.
#pragma once
#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "base/value.h"

namespace Kindrel {
using namespace Base;

// Returns a bool for "true" and "false", an int for a whole number, and otherwise the text itself.
inline Value TryGetObjectValue(const Text& text) {
    if (text == nullptr) return {};
    const std::string word = ToLower(Trim(text.View()));
    if (word == "true" || word == "false") return word == "true";
    const bool hasPlus = word.starts_with('+');
    const auto number = ParseNumber<int>(std::string_view(word).substr(hasPlus ? 1 : 0));
    return number ? Value(*number) : Value(text);
}

// Returns the metadata of an event, a banner or a reward. The record holds it as a text with a JSON object.
inline Value::Map MetadataOf(const auto& record) {
    return record.Metadata.Empty() ? Value::Map() : ParseJson(record.Metadata).template As<Value::Map>();
}

}
