// Tables that answer a question for each member of an enumeration. Each table is a line with one letter for
// each member:
//
//   //                             ?CMTS
//   constexpr MemberTable<Mode::UNKNOWN> CanZoom{"----x"};
//   constexpr MemberTable<Mode::UNKNOWN, Square> Look{"---a-", {{'-', Square::PLAIN}, {'a', Square::WILD}}};
//   …
//   if (CanZoom(mode)) …
//
// When the enumeration gets another member, all these lines are too short and don't compile until each has a
// letter for it.
#pragma once
#include <array>
#include <initializer_list>
#include <string_view>
#include <utility>

namespace Base {

// Whether an enumeration has a member with this value. The compiler writes any other value as a cast:
// (Mode)7.
template <auto Value>
consteval bool IsMember() {
    return std::string_view(__PRETTY_FUNCTION__).find("= (") == std::string_view::npos;
}

// Counts the members from First on. Their values must have no gaps.
template <auto First>
consteval int CountMembersFrom() {
    if constexpr (IsMember<First>()) {
        return 1 + CountMembersFrom<decltype(First)(int(First) + 1)>();
    } else {
        return 0;
    }
}

template <auto First, class T = bool>
class MemberTable {
    static constexpr int MemberCount = CountMembersFrom<First>();

public:
    consteval MemberTable(const char (&line)[MemberCount + 1])
        requires std::same_as<T, bool>
        : MemberTable(line, {{'x', true}, {'-', false}}) {}

    consteval MemberTable(
        const char (&line)[MemberCount + 1], std::initializer_list<std::pair<char, T>> meanings) {
        for (int i = 0; i < MemberCount; ++i) {
            bool isKnown = false;
            for (auto& [letter, answer] : meanings) {
                if (letter == line[i]) {
                    _answers[i] = answer;
                    isKnown = true;
                }
            }
            if (!isKnown) throw "a letter without a meaning";
        }
    }

    // A value that this version doesn't know yet gets the answer of the first member.
    constexpr const T& operator()(decltype(First) member) const {
        const int column = int(member) - int(First);
        return _answers[column >= 0 && column < MemberCount ? column : 0];
    }

private:
    std::array<T, MemberCount> _answers{};
};

}
