// A value whose type is known only at run time: metadata, dimensions of logs and events, settings, JSON without a record.
// Widths stay apart: a 32-bit 7 is no 64-bit 7. As<T>() wants exactly what is held, To<T>() converts.
#pragma once
#include "base/date_time.h"
#include "base/decimal.h"
#include "base/enum_names.h"
#include "base/guid.h"
#include "base/numbers.h"
#include "base/object.h"
#include "base/ordered_map.h"

namespace Base {

class Value {
public:
    using List = std::vector<Value>;
    using Map = OrderedMap<Text, Value>;
    struct Enum {
        const EnumTable* names;
        int64_t number;
        friend bool operator==(const Enum&, const Enum&) = default;
    };
    using Held = std::variant<std::monostate, bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t,
        int64_t, uint64_t, float, double, char16_t, Text, Bytes, DateTime, TimeSpan, Guid, Decimal, Enum,
        Ref<Object>, List, Map>;

    // From anything it can hold. An absent text, an empty reference or optional is no value.
    Value() noexcept;
    Value(std::nullptr_t) : Value() {}
    Value(bool value);
    Value(char value);
    Value(char16_t value);
    Value(int8_t value);
    Value(uint8_t value);
    Value(int16_t value);
    Value(uint16_t value);
    Value(int32_t value);
    Value(uint32_t value);
    Value(int64_t value);
    Value(uint64_t value);
    template <std::integral N>
    Value(N value) : Value(Whole<N>(value)) {}
    Value(float value);
    Value(double value);
    Value(Text value);
    Value(const char* value) : Value(Text(value)) {}
    Value(std::string value) : Value(Text(std::move(value))) {}
    Value(std::string_view value) : Value(Text(value)) {}
    Value(Bytes value);
    Value(DateTime value);
    Value(TimeSpan value);
    Value(Guid value);
    Value(Decimal value);
    Value(Enum value);
    template <NamedEnum E>
    Value(E value) : Value(Enum{&EnumNamesOf(value), int64_t(value)}) {}
    Value(Ref<Object> object);
    template <std::derived_from<Object> T>
    Value(const Ref<T>& object) : Value(Ref<Object>(object)) {}
    Value(List values);
    Value(Map values);
    template <class T>
    Value(const std::optional<T>& value) : Value() {
        if (value) *this = Value(*value);
    }
    template <class T>
        requires(!std::same_as<T, Value>)
    Value(const std::vector<T>& values) : Value(List(values.begin(), values.end())) {}
    template <class T>
        requires(!std::same_as<T, Value>)
    Value(const OrderedMap<Text, T>& values) : Value() {
        Map map;
        for (auto& [key, value] : values) map.Add(key, value);
        *this = Value(std::move(map));
    }
    Value(const void*) = delete;  // or it would be true

    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();

    bool None() const { return _held.index() == 0; }
    std::string TypeName() const;  // "Int32", "Text", an enumeration's or a class's own name

    // What is held, exactly so; InvalidCast otherwise. No value reads as an absent text or an empty reference.
    template <class T>
    bool Is() const;
    template <class T>
    decltype(auto) As() const;

    // Converted: numbers of other widths, rounded half to even; texts read and written invariantly; bytes as Base64;
    // lists and maps throughout. No value is an absent text, an empty reference or optional, and nothing else.
    // InvalidCast when there is no way, FormatError for a text that does not say a T, Overflow beyond T's range.
    template <class T>
    T To() const;

    // "True", "WAITING", "-1.5"; absent for no value.
    Text ToText() const;

    // An entry of a map: no value when it is missing, or when this is no map.
    const Value& operator[](const Text& key) const;

    // For what must treat every type: std::visit(..., value.Inside()).
    const Held& Inside() const { return _held; }

    friend bool operator==(const Value& a, const Value& b);

private:
    template <std::integral N>
    using Whole = std::conditional_t<std::is_signed_v<N>,
        std::conditional_t<sizeof(N) == 1, int8_t,
            std::conditional_t<sizeof(N) == 2, int16_t,
                std::conditional_t<sizeof(N) == 4, int32_t, int64_t>>>,
        std::conditional_t<sizeof(N) == 1, uint8_t,
            std::conditional_t<sizeof(N) == 2, uint16_t,
                std::conditional_t<sizeof(N) == 4, uint32_t, uint64_t>>>>;

    // For one of the types in Held.
    template <class A>
    const A* Find() const;
    template <class A>
    const A& Get() const;  // throws for another type
    bool IsEnum(const EnumTable& names) const;

    [[noreturn]] void Fail(std::string_view wanted) const;
    void Read(bool& to) const;
    void Read(double& to) const;
    void Read(Bytes& to) const;
    void Read(DateTime& to) const;
    void Read(TimeSpan& to) const;
    void Read(Guid& to) const;
    void Read(Decimal& to) const;
    __int128 ReadWhole(__int128 least, __int128 most) const;
    int64_t ReadEnum(const EnumTable& names) const;

    Held _held;
};

// ---- Bodies ----

namespace Detail {
template <class T>
struct Parts {};
template <class T>
struct Parts<Ref<T>> {
    using Object = T;
};
template <class T>
struct Parts<std::optional<T>> {
    using Optional = T;
};
template <class T>
struct Parts<std::vector<T>> {
    using Element = T;
};
template <class K, class V>
struct Parts<OrderedMap<K, V>> {
    using Key = K;
    using Mapped = V;
};
}

template <class T>
bool Value::Is() const {
    if constexpr (NamedEnum<T>) {
        return IsEnum(EnumNamesOf(T{}));
    } else if constexpr (requires { typename Detail::Parts<T>::Object; }) {
        auto* held = Find<Ref<Object>>();
        return held && held->template Is<typename Detail::Parts<T>::Object>();
    } else if constexpr (std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char16_t>) {
        return Find<Whole<T>>();
    } else {
        return Find<T>();
    }
}

template <class T>
decltype(auto) Value::As() const {
    if constexpr (requires { typename Detail::Parts<T>::Object; }) {
        if (None()) return T();
        if (!Is<T>()) Fail(Base::TypeName(typeid(typename Detail::Parts<T>::Object)));
        return Get<Ref<Object>>().template As<typename Detail::Parts<T>::Object>();
    } else if constexpr (NamedEnum<T>) {
        if (!Is<T>()) Fail(EnumNamesOf(T{}).Type());
        return T(Get<Enum>().number);
    } else if constexpr (std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char16_t>) {
        return T(Get<Whole<T>>());
    } else {
        return Get<T>();
    }
}

template <class T>
T Value::To() const {
    if constexpr (std::same_as<T, Value>) {
        return *this;
    } else if constexpr (std::same_as<T, Text>) {
        return ToText();
    } else if constexpr (std::same_as<T, float>) {
        return float(To<double>());
    } else if constexpr (std::integral<T> && !std::same_as<T, bool>) {
        return T(ReadWhole(std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    } else if constexpr (NamedEnum<T>) {
        return T(ReadEnum(EnumNamesOf(T{})));
    } else if constexpr (requires { typename Detail::Parts<T>::Object; }) {
        return As<T>();
    } else if constexpr (requires { typename Detail::Parts<T>::Optional; }) {
        return None() ? T() : T(To<typename Detail::Parts<T>::Optional>());
    } else if constexpr (requires { typename Detail::Parts<T>::Element; }) {
        T list;
        for (auto& element : As<List>()) {
            list.push_back(element.template To<typename Detail::Parts<T>::Element>());
        }
        return list;
    } else if constexpr (requires { typename Detail::Parts<T>::Mapped; }) {
        T map;
        for (auto& [key, value] : As<Map>()) {
            map.Set(Value(key).To<typename Detail::Parts<T>::Key>(),
                value.template To<typename Detail::Parts<T>::Mapped>());
        }
        return map;
    } else {
        T value{};
        Read(value);
        return value;
    }
}

}
