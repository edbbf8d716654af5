// Gives the members of an enumeration names at run time, for screens, data and logs. It takes one line:
//   enum class PlayerState : int32_t { NONE = 0, WAITING = 1, LEFT = 404 };
//   ENUM_NAMES(PlayerState, NONE, WAITING, LEFT)
// If the enumeration is part of a class, this line follows the class, and the enumeration must be public.
#pragma once
#include "base/text.h"

namespace Base {

// The names and values of one enumeration's members.
class EnumTable {
public:
    struct Member {
        std::string_view name;
        int64_t value;
    };

    // `names` is the list as written in the source: "NONE, WAITING, LEFT".
    template <class E>
    EnumTable(std::string_view type, std::string_view names, std::initializer_list<E> values) : _type(type) {
        Fill(
            names, values.size(),
            [](const void* all, size_t i) { return int64_t(static_cast<const E*>(all)[i]); }, values.begin());
    }

    std::string_view Type() const { return _type; }
    const std::vector<Member>& Members() const { return _members; }  // sorted by value
    std::optional<std::string_view> NameOf(int64_t value) const;
    std::optional<int64_t> ValueOf(std::string_view name, bool ignoreCase = false) const;

private:
    void Fill(
        std::string_view names, size_t count, int64_t (*valueAt)(const void* all, size_t), const void* all);
    std::string_view _type;
    std::vector<Member> _members;
};

#define ENUM_NAMES(E, ...)                                                     \
    [[maybe_unused]] inline const ::Base::EnumTable& EnumNamesOf(E) {          \
        using enum E;                                                          \
        static const ::Base::EnumTable table(#E, #__VA_ARGS__, {__VA_ARGS__}); \
        return table;                                                          \
    }

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires { EnumNamesOf(E{}); };

// Returns the name, such as "WAITING", or the number as text if the value has no name.
template <NamedEnum E>
Text EnumName(E value) {
    auto name = EnumNamesOf(value).NameOf(int64_t(value));
    return name ? Text(*name) : Text(std::to_string(int64_t(value)));
}

template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view name, bool ignoreCase = false) {
    auto value = EnumNamesOf(E{}).ValueOf(name, ignoreCase);
    return value ? std::optional(E(*value)) : std::nullopt;
}

template <NamedEnum E>
bool EnumDefined(E value) {
    return EnumNamesOf(value).NameOf(int64_t(value)).has_value();
}

template <NamedEnum E>
std::vector<E> EnumValues() {
    std::vector<E> values;
    for (auto& member : EnumNamesOf(E{}).Members()) values.push_back(E(member.value));
    return values;
}

}
