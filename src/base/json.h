// Records, values and containers as JSON, by the names of their fields.
//
//   auto config = FromJson<GameModuleConfig>(text);                       // Ref<GameModuleConfig>
//   auto seen = FromJson<OrderedMap<Text, std::vector<Text>>>(text);      // anything a field may be
//   Value tree = ParseJson(text);  tree["players"]...                     // whatever it holds
//
// Every field is written: enumerations and map keys as numbers, dates as "2024-01-31T23:59:59.1234567Z", bytes as Base64.
// A record of a type derived from the declared one names its own in "$type".
#pragma once
#include "base/record.h"
#include "base/value.h"

namespace Base {

// Whole numbers become int64 (uint64 when larger), others double. Comments and single quotes are understood.
// Throws FormatError with the place of the fault. Of a key that stands twice the last value counts; in strict texts it
// is an error.
Value ParseJson(std::string_view text, bool strict = false);

std::string ToJson(const Value& value, bool indented = false);
std::string ToJson(const ValueType& type, const void* value, bool indented = false);

// What reads is generous: enumerations by number or name, numbers in texts, also "/Date(ms)/"; a null leaves a plain
// value as it was, names of members match in any case, and unknown ones are passed over. Strict reading, for files that people
// write, takes unknown members, misplaced nulls and subtypes that couldn't travel for errors. Throws FormatError:
// "Players[2].Score: …".
void FromJson(const Value& tree, const ValueType& type, void* to, bool strict = false);

Ref<Record> FromJson(std::string_view text, const RecordType& type, bool strict = false);

// ---- With the type as an argument of the template ----

template <class T>
using JsonResult = std::conditional_t<std::derived_from<T, Record>, Ref<T>, T>;

template <class T>
JsonResult<T> FromJson(std::string_view text, bool strict = false) {
    JsonResult<T> result{};
    FromJson(ParseJson(text, strict), valueType<JsonResult<T>>, &result, strict);
    return result;
}
template <class T, std::same_as<Value> V>
JsonResult<T> FromJson(const V& tree, bool strict = false) {
    JsonResult<T> result{};
    FromJson(tree, valueType<JsonResult<T>>, &result, strict);
    return result;
}

template <class T>
    requires(Detail::Container<T>::value && !std::convertible_to<T, Value::List> &&
        !std::convertible_to<T, Value::Map>)
std::string ToJson(const T& value, bool indented = false) {
    return ToJson(valueType<T>, &value, indented);
}

// A record by itself, whose reader knows its type.
std::string ToJson(const Record& record, bool indented = false);

}
