#include "social/contacts/address_cards.h"

#include "base/strings.h"
#include "base/unicode.h"

namespace Lexaro {

namespace {

// Decodes quoted-printable text, in which old phones write names: "=C3=A9" is "é".
std::string FromQuotedPrintable(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned value = 0;
        const char* digits = text.data() + i + 1;
        const bool isEscape = text[i] == '=' && i + 2 < text.size() &&
            std::from_chars(digits, digits + 2, value, 16).ptr == digits + 2;
        plain += isEscape ? char(value) : text[i];
        if (isEscape) i += 2;
    }
    return plain;
}

// Removes the backslashes that stand before special characters. A line break, "\n", becomes a blank.
std::string Unescaped(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\\' && i + 1 < text.size()) {
            ++i;
            const bool isLineBreak = text[i] == 'n' || text[i] == 'N';
            plain += isLineBreak ? ' ' : text[i];
        } else {
            plain += text[i];
        }
    }
    return plain;
}

// What stands before the colon, such as "item1.tel;type=cell", in lower case.
std::string PropertyOf(std::string_view line) {
    return ToLower(line.substr(0, line.find(':')));
}
bool IsQuoted(std::string_view property) {
    return property.find("quoted-printable") != property.npos;
}

// Joins lines that were broken. A continued line begins with a blank, or the line before it ends with "=" if
// the text is quoted-printable. A photo can have thousands of such lines.
std::vector<std::string> JoinBrokenLines(std::string_view file) {
    std::vector<std::string> lines;
    bool isContinued = false;  // the line ended with "="
    for (auto& part : Split(file, "\n")) {
        std::string_view line = part.View();
        if (line.ends_with('\r')) line.remove_suffix(1);
        const bool isFolded = !lines.empty() && (line.starts_with(' ') || line.starts_with('\t'));
        if (isFolded) {
            lines.back() += line.substr(1);
        } else if (isContinued) {
            lines.back() += line;
        } else {
            lines.emplace_back(line);
        }
        isContinued = line.ends_with('=') && IsQuoted(PropertyOf(lines.back()));
        if (isContinued) lines.back().pop_back();
    }
    return lines;
}

// "Family;Given;…" becomes "Given Family".
std::string ToSpokenName(std::string_view parts) {
    const auto names = Split(parts, ";");
    return std::string(Trim(Concat(names.size() > 1 ? names[1] : Text(""), ' ', names[0])));
}

}

std::vector<Contact> ReadAddressCards(std::string_view file) {
    std::vector<Contact> contacts;
    Contact card;
    Text structuredName;
    for (auto& line : JoinBrokenLines(file)) {
        const size_t colon = line.find(':');
        if (colon == line.npos) continue;
        const std::string property = PropertyOf(line);
        std::string value = line.substr(colon + 1);
        if (IsQuoted(property)) value = FromQuotedPrintable(value);
        std::string_view field = std::string_view(property).substr(0, property.find(';'));
        // Removes the group, such as "item1.". Without one, `find` returns npos, and npos + 1 is 0.
        field = field.substr(field.find('.') + 1);
        if (field == "begin") {
            card = {};
            structuredName = "";
        }
        if (field == "fn") card.Name = Trim(Unescaped(value));
        if (field == "n") structuredName = ToSpokenName(Unescaped(value));
        if (field == "tel") card.Phones.push_back(Trim(value.starts_with("tel:") ? value.substr(4) : value));
        if (field != "end" || card.Phones.empty()) continue;
        if (card.Name.Empty()) card.Name = structuredName.OrIfEmpty(card.Phones[0]);
        // Another person may have written the card, and labels would interpret tags in the name.
        card.Name = Replace(card.Name, "<", "‹");
        contacts.push_back(std::move(card));
    }
    return contacts;
}

}
