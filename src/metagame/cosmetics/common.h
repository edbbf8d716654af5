// Small functions that several files of this folder use.
#pragma once
#include "base/date_time.h"
#include "framework/assets/api/localizable_string.h"

namespace Lexaro {

// If there is no date, the server sends the first or the last possible one.
inline bool IsRealDate(DateTime date) {
    return date != DateTime::Min() && date != DateTime::Max();
}

inline Text LocalizeIfKey(const Text& text) {
    return text.Empty() ? text : LocalizableString{text, text}.Localize();
}

// For sorting things that have a property before the others. Negative if only the first one has it.
inline int OrderTrueFirst(bool a, bool b) {
    return int(b) - int(a);
}

}
