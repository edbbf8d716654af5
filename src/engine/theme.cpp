/*
 * Turns the text of a colour into its four channels. ParseColor takes off a percentage at the end
 * and calls itself for the rest, then tries hex digits, and last the names. The names are read
 * from the content folder when one is first looked up, and stay in memory from then on.
 */
#include "engine/theme.h"

#include "base/files.h"
#include "base/json.h"
#include "base/numbers.h"
#include "engine/device.h"
#include "engine/part_reader.h"

namespace Engine {

static std::optional<Color> ParseHex(std::string_view digits) {
    uint32_t bits = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), bits, 16);
    // The number must use up all characters, so "12345g" is refused although it begins well.
    if (error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
    if (digits.size() == 6) {
        // Six digits get a full alpha: ff8000 becomes ff8000ff. So the shifts below fit both
        // lengths.
        bits = bits << 8 | 0xff;
    } else if (digits.size() != 8) {
        return std::nullopt;
    }
    auto channel = [&](int shift) { return float(bits >> shift & 0xff) / 255; };
    return Color{channel(24), channel(16), channel(8), channel(0)};
}

static const OrderedMap<Text, Color>& ThemeColors() {
    static const auto theme = [] {
        OrderedMap<Text, Color> colors;
        auto bytes = ReadFile(Device::ContentFolder() / "theme.json");
        if (!bytes) return colors;
        WithErrorContext("content/theme.json", [&] {
            for (auto& [name, value] : FromJson<OrderedMap<Text, Text>>(AsChars(*bytes), true)) {
                // ParseColor can't be used here. It would look up a name in `theme` while `theme`
                // is still being made.
                auto color = value.View().starts_with('#') ? ParseHex(value.View().substr(1)) : std::nullopt;
                if (!color) throw FormatError(Concat(name, " has no colour like \"#rrggbb\""));
                colors.Set(name, *color);
            }
        });
        return colors;
    }();
    return theme;
}

std::optional<Color> ParseColor(std::string_view text) {
    if (auto blank = text.find(' '); blank != text.npos && text.ends_with('%')) {
        // In "gold 50%", the blank is at 4 and the length is 8, so 8 − 4 − 2 = 2 characters are
        // taken: "50".
        auto alpha = ParseNumber<float>(text.substr(blank + 1, text.size() - blank - 2));
        auto color = ParseColor(text.substr(0, blank));
        return alpha && color ? std::optional(color->WithAlpha(*alpha / 100)) : std::nullopt;
    }
    if (text.starts_with('#')) return ParseHex(text.substr(1));
    auto* color = ThemeColors().Find(text);
    return color ? std::optional(*color) : std::nullopt;
}

}
