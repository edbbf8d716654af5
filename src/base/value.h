// A value whose type is known only at run time: metadata, properties of logs and events, settings, JSON
// without a record. Whole numbers keep their width, so a 32-bit 7 doesn't equal a 64-bit 7. As<T>() needs
// exactly the type that is held; To<T>() converts.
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
    using Variant = std::variant<std::monostate, bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t,
        int64_t, uint64_t, float, double, char16_t, Text, Bytes, DateTime, TimeSpan, Guid, Decimal, Enum,
        Ref<Object>, List, Map>;

    // An absent text, an empty Ref and an empty optional become "no value".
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
    Value(const void*) = delete;  // a pointer would become `true`

    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();

    bool None() const { return _held.index() == 0; }
    std::string TypeName() const;  // "Int32", "Text", or the name of the enumeration or class

    // Is: whether exactly a T is held. As: returns it, or throws InvalidCast for any other type. "No value"
    // is returned as an absent text or an empty Ref.
    template <class T>
    bool Is() const;
    template <class T>
    decltype(auto) As() const;

    // Converts to T. Numbers change their width and are rounded half to even; texts are read and written the
    // same way in every language; bytes are Base64 in texts; lists and maps are converted with all their
    // elements. "No value" becomes an absent text, an empty Ref or an empty optional. Throws InvalidCast if
    // there is no conversion, FormatError for a text that doesn't contain a T, and Overflow for a number out
    // of T's range.
    template <class T>
    T To() const;

    // Returns the value as text, such as "True", "WAITING" or "-1.5", and "no value" as an absent text.
    Text ToText() const;

    // Returns an entry of a map, or "no value" if the key is missing or this isn't a map.
    const Value& operator[](const Text& key) const;

    // For code that has to handle every type: std::visit(..., value.AsVariant()).
    const Variant& AsVariant() const { return _held; }

    friend bool operator==(const Value& a, const Value& b);

private:
    // The type in Held for whole numbers like N.
    template <std::integral N>
    using Whole = std::conditional_t<std::is_signed_v<N>,
        std::conditional_t<sizeof(N) == 1, int8_t,
            std::conditional_t<sizeof(N) == 2, int16_t,
                std::conditional_t<sizeof(N) == 4, int32_t, int64_t>>>,
        std::conditional_t<sizeof(N) == 1, uint8_t,
            std::conditional_t<sizeof(N) == 2, uint16_t,
                std::conditional_t<sizeof(N) == 4, uint32_t, uint64_t>>>>;

    // A must be one of the types in Held. If another type is held, Find returns null and Get throws.
    template <class A>
    const A* Find() const;
    template <class A>
    const A& Get() const;
    bool IsEnum(const EnumTable& names) const;

    [[noreturn]] void ThrowWrongType(std::string_view expected) const;
    void Read(bool& to) const;
    void Read(double& to) const;
    void Read(Bytes& to) const;
    void Read(DateTime& to) const;
    void Read(TimeSpan& to) const;
    void Read(Guid& to) const;
    void Read(Decimal& to) const;
    __int128 ReadInteger(__int128 min, __int128 max) const;
    int64_t ReadEnum(const EnumTable& names) const;

    Variant _held;
};

// ---- Templates ----

namespace Detail {
// The types that are inside a Ref, an optional, a list or a map.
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
        if (!Is<T>()) ThrowWrongType(Base::TypeName(typeid(typename Detail::Parts<T>::Object)));
        return Get<Ref<Object>>().template As<typename Detail::Parts<T>::Object>();
    } else if constexpr (NamedEnum<T>) {
        if (!Is<T>()) ThrowWrongType(EnumNamesOf(T{}).Type());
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
        return T(ReadInteger(std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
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
