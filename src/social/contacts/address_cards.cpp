#include "social/contacts/address_cards.h"

#include "base/strings.h"
#include "base/unicode.h"

namespace Lexaro {

namespace {

// "=C3=A9" is a letter: old phones write names like that.
std::string FromQuotedPrintable(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned value = 0;
        const bool isEscape = text[i] == '=' && i + 2 < text.size() &&
            std::from_chars(text.data() + i + 1, text.data() + i + 3, value, 16).ptr == text.data() + i + 3;
        plain += isEscape ? char(value) : text[i];
        if (isEscape) i += 2;
    }
    return plain;
}

std::string Unescaped(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\\' && i + 1 < text.size()) {
            ++i, plain += text[i] == 'n' || text[i] == 'N' ? ' ' : text[i];
        } else {
            plain += text[i];
        }
    }
    return plain;
}

// "item1.tel;type=cell"
std::string WhatOf(std::string_view line) {
    return ToLower(line.substr(0, line.find(':')));
}
bool IsQuoted(std::string_view what) {
    return what.find("quoted-printable") != what.npos;
}

// A long one goes on in the next line, after a blank, or after "=" at its end. Photos have thousands of such lines.
std::vector<std::string> WholeLines(std::string_view file) {
    std::vector<std::string> lines;
    bool goesOn = false;
    for (auto& part : Split(file, "\n")) {
        std::string_view line = part.View();
        if (line.ends_with('\r')) line.remove_suffix(1);
        const bool isFolded = !lines.empty() && (line.starts_with(' ') || line.starts_with('\t'));
        if (isFolded) {
            lines.back() += line.substr(1);
        } else if (goesOn) {
            lines.back() += line;
        } else {
            lines.emplace_back(line);
        }
        goesOn = line.ends_with('=') && IsQuoted(WhatOf(lines.back()));
        if (goesOn) lines.back().pop_back();
    }
    return lines;
}

// "Family;Given;…" in the order in which one says it.
std::string SpokenName(std::string_view parts) {
    const auto names = Split(parts, ";");
    return std::string(Trim(Concat(names.size() > 1 ? names[1] : Text(""), ' ', names[0])));
}

}

std::vector<Contact> ReadAddressCards(std::string_view file) {
    std::vector<Contact> contacts;
    Contact card;
    Text structuredName;
    for (auto& line : WholeLines(file)) {
        const size_t colon = line.find(':');
        if (colon == line.npos) continue;
        const std::string what = WhatOf(line);
        std::string value = line.substr(colon + 1);
        if (IsQuoted(what)) value = FromQuotedPrintable(value);
        std::string_view field = std::string_view(what).substr(0, what.find(';'));
        field = field.substr(field.find('.') + 1);  // without a group: from the start
        if (field == "begin") card = {}, structuredName = "";
        if (field == "fn") card.Name = Trim(Unescaped(value));
        if (field == "n") structuredName = SpokenName(Unescaped(value));
        if (field == "tel") card.Phones.push_back(Trim(value.starts_with("tel:") ? value.substr(4) : value));
        if (field != "end" || card.Phones.empty()) continue;
        if (card.Name.Empty()) card.Name = structuredName.OrIfEmpty(card.Phones[0]);
        // somebody else may have written the card, and labels read tags
        card.Name = Replace(card.Name, "<", "‹");
        contacts.push_back(std::move(card));
    }
    return contacts;
}

}
