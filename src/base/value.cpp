/*
 * Holds a value of one of many types in a variant and converts it on request. The constructors
 * fill `_held`. As in the header leads to Get, which insists on the held type, while To leads to
 * ToText, a Read overload, ReadInteger or ReadEnum, which convert. These choose a case by the held
 * type and call ThrowWrongType where there is no conversion. A text that can't be parsed ends in
 * FormatError, and a whole number outside the wanted range in Overflow.
 */
#include "base/value.h"

#include "base/encoding.h"
#include "base/strings.h"
#include "base/unicode.h"

namespace Base {

namespace {

// Makes one visitor for std::visit out of several lambdas.
template <class... F>
struct Cases : F... {
    using F::operator()...;
};
// Deduces the types of the lambdas from the braces, as they can't be written out.
template <class... F>
Cases(F...) -> Cases<F...>;

// Also true for bool and char16_t. A visitor that treats one of these differently needs a lambda
// for exactly that type, which is preferred to the generic one.
template <class T>
concept Number = std::is_arithmetic_v<T>;

// Quotes at most 60 UTF-16 units, so that a huge text doesn't fill the message.
[[noreturn]] void ThrowUnreadable(const Text& text, std::string_view expected) {
    throw FormatError(Concat("\"", Truncate(text, 60), "\" is no ", expected));
}

template <class T>
T ParsedOrThrow(const Text& text, const std::optional<T>& value, std::string_view expected) {
    if (!value) ThrowUnreadable(text, expected);
    return *value;
}

}

// ---- Construction and comparison ----

// These are defined here so that the code for all types isn't compiled again in every file.

Value::Value() noexcept = default;
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;
bool operator==(const Value& a, const Value& b) {
    return a._held == b._held;
}

Value::Value(bool value) : _held(value) {}
Value::Value(char16_t value) : _held(value) {}
Value::Value(int8_t value) : _held(value) {}
Value::Value(uint8_t value) : _held(value) {}
Value::Value(int16_t value) : _held(value) {}
Value::Value(uint16_t value) : _held(value) {}
Value::Value(int32_t value) : _held(value) {}
Value::Value(uint32_t value) : _held(value) {}
Value::Value(int64_t value) : _held(value) {}
Value::Value(uint64_t value) : _held(value) {}
Value::Value(float value) : _held(value) {}
Value::Value(double value) : _held(value) {}
Value::Value(Bytes value) : _held(std::move(value)) {}
Value::Value(DateTime value) : _held(value) {}
Value::Value(TimeSpan value) : _held(value) {}
Value::Value(Guid value) : _held(value) {}
Value::Value(Decimal value) : _held(value) {}
Value::Value(Enum value) : _held(value) {}
Value::Value(List value) : _held(std::move(value)) {}
Value::Value(Map value) : _held(std::move(value)) {}
// Goes through uint8_t because char may be signed: '\xE9' becomes 0x00E9 and not 0xFFE9.
Value::Value(char value) : _held(char16_t(uint8_t(value))) {}
Value::Value(Text value) {
    // An absent text leaves the variant at its first type, so None() is true and the value equals
    // one made from nullptr.
    if (value != nullptr) _held = std::move(value);
}
Value::Value(Ref<Object> object) {
    if (object) _held = std::move(object);
}

// ---- The held value ----

static constexpr const char* TypeNames[] = {"none", "Bool", "Int8", "UInt8", "Int16", "UInt16", "Int32",
    "UInt32", "Int64", "UInt64", "Float", "Double", "Char", "Text", "Bytes", "DateTime", "TimeSpan", "Guid",
    "Decimal", "Enum", "Object", "List", "Map"};
// Compares only the number of names. Their order must follow that of Variant as well, since the
// names are looked up by index.
static_assert(std::size(TypeNames) == std::variant_size_v<Value::Variant>);

std::string Value::TypeName() const {
    if (auto* value = Find<Enum>()) return std::string(value->names->Type());
    // The constructor turns an empty Ref into "no value", so there is an object to ask for its
    // class.
    if (auto* object = Find<Ref<Object>>()) return Base::TypeName(**object);
    return TypeNames[_held.index()];
}

template <class A>
const A* Value::Find() const {
    return std::get_if<A>(&_held);
}

template <class A>
const A& Value::Get() const {
    if (auto* held = std::get_if<A>(&_held)) return *held;
    if constexpr (std::same_as<A, Text>) {
        // Static, because the caller gets a reference that must outlive this call.
        static const Text absent;
        if (None()) return absent;
    }
    // A variant made to hold an A has the index of A, which is also the place of its name in
    // TypeNames.
    ThrowWrongType(TypeNames[Variant(std::in_place_type<A>).index()]);
}

bool Value::IsEnum(const EnumTable& names) const {
    auto* held = Find<Enum>();
    // Enumerations are told apart by the address of their table. Two tables with equal names are
    // still different types.
    return held && held->names == &names;
}

void Value::ThrowWrongType(std::string_view expected) const {
    throw InvalidCast(None() ? Concat("There is no value where a ", expected, " is wanted")
                             : Concat("A value of type ", TypeName(), " is no ", expected));
}

const Value& Value::operator[](const Text& key) const {
    // One shared "no value" serves every miss, so lookups can be chained: value["a"]["b"] gives
    // "no value" even if "a" is missing.
    static const Value none;
    auto* map = Find<Map>();
    auto* found = map ? map->Find(key) : nullptr;
    return found ? *found : none;
}

// ---- Converting ----

Text Value::ToText() const {
    // A number without a name is written as digits, which ReadEnum can read again.
    const auto enumToText = [](const Enum& e) {
        auto name = e.names->NameOf(e.number);
        return name ? Text(*name) : Text(Concat(e.number));
    };
    // The most specific lambda wins, so their order doesn't matter. The last one is left with
    // DateTime, TimeSpan, Guid and Decimal. Half of a surrogate pair in a char16_t becomes U+FFFD.
    const Cases cases{
        [](std::monostate) { return Text(); },
        [](char16_t c) { return Text(FromUtf16({&c, 1})); },
        [](const Number auto& n) { return Text(Concat(n)); },
        [](const Text& t) { return t; },
        [](const Bytes& b) { return Text(Base64(b)); },
        enumToText,
        [](const Ref<Object>& o) { return Text(Base::TypeName(*o)); },
        [this](const List&) -> Text { ThrowWrongType("Text"); },
        [this](const Map&) -> Text { ThrowWrongType("Text"); },
        [](const auto& other) { return Text(other.ToString()); },
    };
    return std::visit(cases, _held);
}

void Value::Read(bool& to) const {
    // Takes the two words in any case, but neither digits nor surrounding spaces: "1" and " true"
    // throw, though the number 1 is true.
    const auto textToBool = [](const Text& t) {
        if (EqualIgnoreCase(t, "true")) return true;
        if (EqualIgnoreCase(t, "false")) return false;
        throw FormatError(Concat("\"", Truncate(t, 60), "\" is neither true nor false"));
    };
    const Cases cases{
        [](const Number auto& n) { return n != 0; },
        textToBool,
        [this](const auto&) -> bool { ThrowWrongType("Bool"); },
    };
    to = std::visit(cases, _held);
}

void Value::Read(double& to) const {
    // Whole numbers beyond 2^53 may lose their last digits here.
    const Cases cases{
        [](const Number auto& n) { return double(n); },
        [](const Text& t) { return ParsedOrThrow(t, ParseNumber<double>(t), "number"); },
        [](const Decimal& d) { return d.ToDouble(); },
        [](const Enum& e) { return double(e.number); },
        [this](const auto&) -> double { ThrowWrongType("Double"); },
    };
    to = std::visit(cases, _held);
}

// Reads every kind of number into 128 bits, which hold the ranges of both int64_t and uint64_t, so
// a single check against `min` and `max` serves all widths. For an int8_t, 127.4 gives 127, while
// 127.5 is rounded to 128 and throws.
__int128 Value::ReadInteger(__int128 min, __int128 max) const {
    const auto decimalToInteger = [](const Decimal& d) {
        auto rounded = d.Round();
        auto whole = __int128(rounded.UnscaledValue());
        // The sign is applied separately to the unscaled value.
        return rounded.IsNegative() ? -whole : whole;
    };
    const auto realToInteger = [](const std::floating_point auto& n) {
        double rounded = RoundEven(double(n));
        // Written as a negation so that NaN, for which each comparison is false, throws too;
        // converting it or an infinity to an integer would be undefined. The limit is above the
        // largest uint64_t, about 1.8e19, so no number that could fit is refused here.
        if (!(std::abs(rounded) < 1e20)) throw Overflow(Concat(n, " is no whole number of any width"));
        return __int128(rounded);
    };
    const Cases cases{
        realToInteger,
        [](const std::integral auto& n) { return __int128(n); },
        [&](const Text& t) { return decimalToInteger(ParsedOrThrow(t, Decimal::Parse(Trim(t)), "number")); },
        decimalToInteger,
        [](const Enum& e) { return __int128(e.number); },
        [this](const auto&) -> __int128 { ThrowWrongType("whole number"); },
    };
    const __int128 whole = std::visit(cases, _held);
    if (whole < min || whole > max) {
        // Only numbers, texts and enumerations get this far, so ToText has a conversion for them
        // and can't throw InvalidCast in place of Overflow.
        throw Overflow(Concat(ToText(), " is not within ", int64_t(min), " and ", uint64_t(max)));
    }
    return whole;
}

int64_t Value::ReadEnum(const EnumTable& names) const {
    // A value of another enumeration is refused even if its number would fit.
    if (auto* value = Find<Enum>(); value && value->names != &names) ThrowWrongType(names.Type());
    if (auto* text = Find<Text>()) {
        // Names go first and digits second. A number doesn't need a name in the table, so values
        // unknown to it are kept.
        if (auto number = names.ValueOf(*text, /*ignoreCase=*/true)) return *number;
        return ParsedOrThrow(*text, ParseNumber<int64_t>(*text), names.Type());
    }
    return int64_t(ReadInteger(std::numeric_limits<int64_t>::min(), std::numeric_limits<int64_t>::max()));
}

void Value::Read(Decimal& to) const {
    // Goes through the text, so that 0.1f becomes 0.1 and not 0.100000001.
    const auto floatToDecimal = [](const float& n) {
        return Decimal::FromDouble(*ParseNumber<double>(Concat(n)));
    };
    // Unlike Read(double&), this has no case for Enum, so an enumeration throws InvalidCast.
    const Cases cases{
        floatToDecimal,
        [](const double& n) { return Decimal::FromDouble(n); },
        [](const std::integral auto& n) { return Decimal(n); },
        [](const Text& t) { return ParsedOrThrow(t, Decimal::Parse(Trim(t)), "number"); },
        [](const Decimal& d) { return d; },
        [this](const auto&) -> Decimal { ThrowWrongType("Decimal"); },
    };
    to = std::visit(cases, _held);
}

void Value::Read(Bytes& to) const {
    auto* text = Find<Text>();
    // Only a text is parsed. Anything else must already be Bytes, and "no value" throws as well,
    // because Get makes an exception only for Text. The three functions below work the same way.
    to = text ? ParsedOrThrow(*text, FromBase64(*text), "Base64") : As<Bytes>();
}
void Value::Read(DateTime& to) const {
    auto* text = Find<Text>();
    to = text ? ParsedOrThrow(*text, DateTime::Parse(*text), "date") : As<DateTime>();
}
void Value::Read(TimeSpan& to) const {
    auto* text = Find<Text>();
    to = text ? ParsedOrThrow(*text, TimeSpan::Parse(*text),
                    "time span. 04:00:00 is four hours, and 1.00:00:00 is a day")
              : As<TimeSpan>();
}
void Value::Read(Guid& to) const {
    auto* text = Find<Text>();
    to = text ? ParsedOrThrow(*text, Guid::Parse(*text), "Guid") : As<Guid>();
}

// ---- Instances for the templates in the header ----

#define INSTANTIATE(A)                        \
    template const A* Value::Find<A>() const; \
    template const A& Value::Get<A>() const;
// Is and As in the header call Find and Get, whose bodies are only here. A type added to Variant
// needs a line in this list, or files that use it won't link.
INSTANTIATE(bool)
INSTANTIATE(int8_t)
INSTANTIATE(uint8_t)
INSTANTIATE(int16_t)
INSTANTIATE(uint16_t)
INSTANTIATE(int32_t)
INSTANTIATE(uint32_t)
INSTANTIATE(int64_t)
INSTANTIATE(uint64_t)
INSTANTIATE(float)
INSTANTIATE(double)
INSTANTIATE(char16_t)
INSTANTIATE(Text)
INSTANTIATE(Bytes)
INSTANTIATE(DateTime)
INSTANTIATE(TimeSpan)
INSTANTIATE(Guid)
INSTANTIATE(Decimal)
INSTANTIATE(Value::Enum)
INSTANTIATE(Ref<Object>)
INSTANTIATE(Value::List)
INSTANTIATE(Value::Map)

}
