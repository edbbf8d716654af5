/*
 * Pairs the names of an enumeration with their values and looks them up both ways: by binary
 * search for a value, one by one for a name.
 */
#include "base/enum_names.h"

#include "base/each.h"

namespace Base {

void EnumTable::Fill(
    std::string_view names, size_t count, int64_t (*valueAt)(const void* all, size_t), const void* all) {
    for (size_t i = 0; i < count; ++i) _members.push_back({NextName(names), valueAt(all, i)});
    // NameOf's binary search needs this order. As the sort is stable, a value with several names
    // gets the first one listed.
    std::ranges::stable_sort(_members, {}, &Member::value);
}

std::optional<std::string_view> EnumTable::NameOf(int64_t value) const {
    auto found = std::ranges::lower_bound(_members, value, {}, &Member::value);
    if (found == _members.end() || found->value != value) return std::nullopt;
    return found->name;
}

std::optional<int64_t> EnumTable::ValueOf(std::string_view name, bool ignoreCase) const {
    // Changes ASCII letters only, whatever the locale.
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    for (auto& member : _members) {
        if (ignoreCase ? std::ranges::equal(member.name, name, {}, lower, lower) : member.name == name) {
            return member.value;
        }
    }
    return std::nullopt;
}

}
