// Converts records, Values and containers to JSON and back. Members have the names of the records' fields.
//
//   auto config = FromJson<GameModuleConfig>(text);                       // Ref<GameModuleConfig>
//   auto seen = FromJson<OrderedMap<Text, std::vector<Text>>>(text);      // any type that a field may have
//   Value tree = ParseJson(text);  tree["players"]...                     // JSON of any shape
//
// Every field is written. Enumerations become numbers, also as keys of maps; dates become
// "2024-01-31T23:59:59.1234567Z", and bytes Base64. If a record's type derives from the declared one, the
// member "$type" names it.
#pragma once
#include "base/record.h"
#include "base/value.h"

namespace Base {

// Whole numbers become int64 (uint64 if they are too large for it), others double. Comments and single quotes
// are allowed. If an object has the same key twice, the last value counts; with `strict` it is an error.
// Throws FormatError, which says where the fault is.
Value ParseJson(std::string_view text, bool strict = false);

std::string ToJson(const Value& value, bool indented = false);
std::string ToJson(const ValueType& type, const void* value, bool indented = false);

// Reads leniently: enumerations may be numbers or names, numbers may be texts, dates may have the form
// "/Date(ms)/", the names of members match in any case, and unknown members are ignored. A null leaves a
// plain value as it was. `strict` is for files that people write: unknown members, misplaced nulls, whole
// numbers with a point and subtypes that can't be sent are errors there. Throws FormatError with the path of
// the fault: "Players[2].Score: …".
void FromJson(const Value& tree, const ValueType& type, void* to, bool strict = false);

Ref<Record> FromJson(std::string_view text, const RecordType& type, bool strict = false);

// ---- With the type as a template argument ----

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

// Writes a record without "$type", for readers that know its type.
std::string ToJson(const Record& record, bool indented = false);

}
