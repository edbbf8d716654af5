// Checks lists in content files that need a row for each member of an enumeration:
//
//   void Squares::CheckRows() const { CheckRowOfEach(_rows, &Row::state, EnumValues<Premium>()); }
//       // "there is no row for DOUBLE_WORD"
#pragma once
#include "base/enum_names.h"
#include "base/exception.h"
#include "base/strings.h"

namespace Engine {

// Throws if a member has no row.
template <class Row, class E>
void CheckRowOfEach(const std::vector<Row>& rows, E Row::* key, const std::vector<E>& members) {
    for (E member : members) {
        if (std::ranges::find(rows, member, key) == rows.end()) {
            throw FormatError(Concat("there is no row for ", EnumName(member)));
        }
    }
}

// Throws if two rows are for the same member. The game would only use the first one.
template <class Row, class E>
void CheckRowsDiffer(const std::vector<Row>& rows, E Row::* key) {
    for (size_t i = 0; i < rows.size(); ++i) {
        const auto first = std::ranges::find(rows, rows[i].*key, key);
        if (first != rows.begin() + ptrdiff_t(i)) {
            throw FormatError(Concat("two rows are for ", EnumName(rows[i].*key)));
        }
    }
}

}
