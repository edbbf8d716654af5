// For macros that take a list of names, such as RECORD and SCREEN_FIELDS. The compiler sees the names as code
// and the program as text, so they are written only once, and a misspelt one doesn't compile.
#pragma once
#include <algorithm>
#include <string_view>

namespace Base {

// Removes the first name from `names` and returns it. `names` is what a macro gets from #__VA_ARGS__, such as
// "_score, _flash".
inline std::string_view NextName(std::string_view& names) {
    // After the last name there is no comma: find returns npos, and min turns that into the length
    // of the rest.
    size_t end = std::min(names.find(','), names.size());
    auto name = names.substr(0, end);
    // Steps over the comma too. For the last name, end + 1 is past the text, and remove_prefix
    // must not get more than the size, so min leaves `names` empty. The caller has to know how
    // many names there are, since an empty list just yields empty names.
    names.remove_prefix(std::min(end + 1, names.size()));
    // Only blanks before the name go. From "_score, _flash" the first call returns "_score" and
    // leaves " _flash"; the second drops that leading space. Blanks before a comma would stay in
    // the name, and a name of nothing but blanks becomes empty.
    name.remove_prefix(std::min(name.find_first_not_of(" \n\t"), name.size()));
    // The result points into the caller's characters, so they must outlive it; a string literal
    // does.
    return name;
}

}

// FOR_EACH(M, a, x, y, z) expands to M(a, x) M(a, y) M(a, z). It takes up to 48 names.
#define FOR_EACH(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH2(M, a, __VA_ARGS__))
// The preprocessor doesn't expand a macro again inside its own expansion, so each step needs a
// macro with a name of its own. A step handles one name and hands the others on; __VA_OPT__ leaves
// out the next step when there are none, which ends the chain.
#define FOR_EACH2(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH3(M, a, __VA_ARGS__))
// With the names x, y, z, FOR_EACH emits M(a, x), FOR_EACH2 emits M(a, y), and here M(a, z) comes
// out with nothing after it, as __VA_ARGS__ is empty.
#define FOR_EACH3(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH4(M, a, __VA_ARGS__))
#define FOR_EACH4(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH5(M, a, __VA_ARGS__))
#define FOR_EACH5(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH6(M, a, __VA_ARGS__))
#define FOR_EACH6(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH7(M, a, __VA_ARGS__))
#define FOR_EACH7(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH8(M, a, __VA_ARGS__))
#define FOR_EACH8(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH9(M, a, __VA_ARGS__))
#define FOR_EACH9(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH10(M, a, __VA_ARGS__))
#define FOR_EACH10(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH11(M, a, __VA_ARGS__))
#define FOR_EACH11(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH12(M, a, __VA_ARGS__))
#define FOR_EACH12(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH13(M, a, __VA_ARGS__))
#define FOR_EACH13(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH14(M, a, __VA_ARGS__))
#define FOR_EACH14(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH15(M, a, __VA_ARGS__))
#define FOR_EACH15(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH16(M, a, __VA_ARGS__))
#define FOR_EACH16(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH17(M, a, __VA_ARGS__))
#define FOR_EACH17(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH18(M, a, __VA_ARGS__))
#define FOR_EACH18(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH19(M, a, __VA_ARGS__))
#define FOR_EACH19(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH20(M, a, __VA_ARGS__))
#define FOR_EACH20(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH21(M, a, __VA_ARGS__))
#define FOR_EACH21(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH22(M, a, __VA_ARGS__))
#define FOR_EACH22(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH23(M, a, __VA_ARGS__))
#define FOR_EACH23(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH24(M, a, __VA_ARGS__))
#define FOR_EACH24(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH25(M, a, __VA_ARGS__))
#define FOR_EACH25(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH26(M, a, __VA_ARGS__))
#define FOR_EACH26(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH27(M, a, __VA_ARGS__))
#define FOR_EACH27(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH28(M, a, __VA_ARGS__))
#define FOR_EACH28(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH29(M, a, __VA_ARGS__))
#define FOR_EACH29(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH30(M, a, __VA_ARGS__))
#define FOR_EACH30(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH31(M, a, __VA_ARGS__))
#define FOR_EACH31(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH32(M, a, __VA_ARGS__))
#define FOR_EACH32(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH33(M, a, __VA_ARGS__))
#define FOR_EACH33(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH34(M, a, __VA_ARGS__))
#define FOR_EACH34(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH35(M, a, __VA_ARGS__))
#define FOR_EACH35(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH36(M, a, __VA_ARGS__))
#define FOR_EACH36(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH37(M, a, __VA_ARGS__))
#define FOR_EACH37(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH38(M, a, __VA_ARGS__))
#define FOR_EACH38(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH39(M, a, __VA_ARGS__))
#define FOR_EACH39(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH40(M, a, __VA_ARGS__))
#define FOR_EACH40(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH41(M, a, __VA_ARGS__))
#define FOR_EACH41(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH42(M, a, __VA_ARGS__))
#define FOR_EACH42(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH43(M, a, __VA_ARGS__))
#define FOR_EACH43(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH44(M, a, __VA_ARGS__))
#define FOR_EACH44(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH45(M, a, __VA_ARGS__))
#define FOR_EACH45(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH46(M, a, __VA_ARGS__))
#define FOR_EACH46(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH47(M, a, __VA_ARGS__))
#define FOR_EACH47(M, a, x, ...) M(a, x) __VA_OPT__(FOR_EACH48(M, a, __VA_ARGS__))
// The end of the chain has no `...`, so a 49th name is a compile error and isn't silently dropped.
// To allow more, give this macro the form of the others and add the next number after it.
#define FOR_EACH48(M, a, x) M(a, x)
