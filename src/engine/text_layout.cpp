#include "engine/text_layout.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "engine/emoji_font.h"
#include "engine/theme.h"

namespace Engine {

// ---- Tags ----

namespace {

constexpr char32_t ObjectCharacter = 0xFFFC;  // stands for a picture
constexpr char32_t EmojiSelector = 0xFE0F;  // stands behind a character that should be an emoji

// What the open tags say about the next characters.
struct Look {
    TextPiece piece;
    bool bold, italic;
    Text font;
    bool literal = false;  // inside <noparse>, where other tags are shown as text
};

float NumberOr(std::string_view text, float otherwise) {
    float value = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return std::isfinite(value) ? value : otherwise;
}

void SetSize(Look& look, std::string_view value) {
    if (value.empty()) return;
    float size = NumberOr(value[0] == '+' ? value.substr(1) : value, 0);
    if (value.ends_with('%')) {
        look.piece.size *= size / 100;
    } else if (size > 0) {
        look.piece.size = size;
        look.piece.absolute = true;
    }
}

void SetFont(Look& look, std::string_view value) {
    if (Font::Find(value)) look.font = value;
}

struct Tag {
    std::string_view name;
    void (*apply)(Look& look, std::string_view value);
};
constexpr Tag tags[] = {
    {"b", [](Look& l, std::string_view) { l.bold = true; }},
    {"i", [](Look& l, std::string_view) { l.italic = true; }},
    {"u", [](Look& l, std::string_view) { l.piece.underline = true; }},
    {"s", [](Look& l, std::string_view) { l.piece.strike = true; }},
    {"color", [](Look& l, std::string_view v) { l.piece.color = ParseColor(v); }},
    {"size", SetSize},
    {"font", SetFont},
    {"nobr", [](Look& l, std::string_view) { l.piece.keepTogether = true; }},
    {"noparse", [](Look& l, std::string_view) { l.literal = true; }},
    {"link", [](Look&, std::string_view) {}},
};

struct OpenTag {
    const Tag* tag;
    std::string value;
    int link;
};

std::string_view Unquoted(std::string_view value) {
    if (value.size() >= 2 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0]) {
        return value.substr(1, value.size() - 2);
    }
    return value;
}

}

// Returns the picture of a character that the font lacks, or null if it isn't an emoji.
static Ref<Sprite> EmojiOf(std::u32string_view character, const Font& font) {
    constexpr char32_t firstEmoji = 0x203C;
    if (character.back() < firstEmoji) return nullptr;
    const bool isSingle = character.size() == 1 || (character.size() == 2 && character[1] == EmojiSelector);
    if (isSingle && SpriteSet::emojis && character[0] >= 0x2600) {
        char name[8];
        const auto end = std::to_chars(name, std::end(name), uint32_t(character[0]), 16).ptr;
        if (auto picture = SpriteSet::emojis->Find({name, end})) return picture;
    }
    const bool isLetter = std::ranges::all_of(
        character, [&](char32_t code) { return code == EmojiSelector || font.HasCharacter(code); });
    return isLetter ? nullptr : FindEmoji(character);
}

namespace {

// Reads a text and keeps track of the open tags.
class TagReader {
public:
    TagReader(const Text& text, const TextStyle& style)
        : _text(text), _style(style), _baseLook{{}, style.bold, style.italic, style.font} {
        _baseLook.piece.underline = style.underline;
        _baseLook.piece.strike = style.strike;
        _baseLook.piece.spacing = style.characterSpacing;
        ApplyOpenTags();
    }

    TextSource Read() {
        for (std::string_view rest = _text; !rest.empty();) {
            const size_t at = _text.Size() - rest.size();
            const size_t end = _style.interpretsTags && rest[0] == '<' ? rest.find('>') : rest.npos;
            if (end != rest.npos && end > 1 && ReadTag(rest.substr(1, end - 1), at)) {
                rest.remove_prefix(end + 1);
                continue;
            }
            std::u32string codes = CodePoints(FirstCharacter(rest));
            auto emoji = EmojiOf(codes, *_font);
            if (!emoji && codes.size() > 1) {
                codes.resize(1);  // the parts of the character are shown one after another
                emoji = EmojiOf(codes, *_font);
            }
            for (size_t i = 0; i < codes.size(); ++i) TakeCodePoint(rest);
            // The zero-width space and the emoji selector show nothing.
            const bool isShown = codes[0] != '\r' && codes[0] != 0x200B && codes[0] != EmojiSelector;
            if (isShown) AddCharacter(codes, at, std::move(emoji));
        }
        return std::move(_source);
    }

private:
    // Applies the open tags again, from the outermost to the innermost.
    void ApplyOpenTags() {
        _currentLook = _baseLook;
        for (auto& tag : _open) {
            tag.tag->apply(_currentLook, tag.value);
            if (tag.link >= 0) _currentLook.piece.link = tag.link;
        }
        Font* font = Font::Find(_currentLook.font);
        if (!font) font = &Font::Named("Lato-Bold");
        _font = &font->Styled(_currentLook.bold, _currentLook.italic);
    }

    // Adds a code point, or all those of an emoji.
    void AddCharacter(std::u32string_view codes, size_t at, Ref<Sprite> emoji = nullptr) {
        Font& font = emoji ? *_font : FontOf(codes[0]);
        auto& piece = _source.pieces.emplace_back(_currentLook.piece);
        piece.code = codes[0];
        piece.source = at;
        piece.font = &font;
        piece.sprite = std::move(emoji);
        if (piece.link < 0 || !piece.code) return;
        auto& link = _source.links[size_t(piece.link)];
        link.text = Concat(link.text, FromCodePoints(codes));
    }

    Font& FontOf(char32_t code) {
        if (code < 0x80) return *_font;
        // An accent or a joiner has the font of its letter, which may combine them.
        constexpr char32_t joiner = 0x200D;
        const bool isPart = ClassOf(code) == CharClass::Mark || code == joiner;
        Font* before = isPart && !_source.pieces.empty() ? _source.pieces.back().font : nullptr;
        return before && before->HasCharacter(code) ? *before : _font->FontFor(code);
    }

    void AddSprite(std::string_view value, size_t at) {
        if (value.starts_with("name=") || value.starts_with("index=")) {
            value = Unquoted(value.substr(value.find('=') + 1));
        }
        AddCharacter({&ObjectCharacter, 1}, at);
        if (_style.sprites) _source.pieces.back().sprite = _style.sprites->Find(value);
    }

    // Handles what stands between < and >. Returns false if it isn't a tag but text.
    bool ReadTag(std::string_view inner, size_t at) {
        const bool closing = inner.starts_with('/');
        if (closing) inner.remove_prefix(1);
        const size_t equals = inner.find_first_of("= ");
        auto name = inner.substr(0, equals);
        auto value = equals == inner.npos ? "" : Unquoted(Trim(inner.substr(equals + 1)));
        if (_currentLook.literal && !(closing && name == "noparse")) return false;
        if (name == "br") {
            AddCharacter(U"\n", at);
            return true;
        }
        if (name == "sprite") {
            AddSprite(value, at);
            return true;
        }
        // <#ff8800> is short for <color=#ff8800>.
        if (name.starts_with('#')) {
            value = name;
            name = "color";
        }
        auto* tag = std::ranges::find(tags, name, &Tag::name);
        if (tag == std::end(tags)) return false;
        if (closing) {
            EndTag(*tag);
        } else {
            BeginTag(*tag, value);
        }
        ApplyOpenTags();
        return true;
    }

    void BeginTag(const Tag& tag, std::string_view value) {
        int link = -1;
        if (tag.name == "link") {
            link = int(_source.links.size());
            _source.links.push_back({value, ""});
        }
        _open.push_back({&tag, std::string(value), link});
    }

    void EndTag(const Tag& tag) {
        auto lastOpenTag = std::ranges::find(_open | std::views::reverse, &tag, &OpenTag::tag);
        if (lastOpenTag != _open.rend()) _open.erase(std::next(lastOpenTag).base());
    }

    const Text& _text;
    const TextStyle& _style;
    Look _baseLook, _currentLook;
    Font* _font = nullptr;
    std::vector<OpenTag> _open;
    TextSource _source;
};

// Replaces the hyphen before a number, as in "-25", by a minus sign, after which no line can end. A hyphen
// between words or numbers stays.
void UseMinusSigns(std::vector<TextPiece>& pieces) {
    constexpr char32_t minus = 0x2212;
    for (size_t i = 0; i + 1 < pieces.size(); ++i) {
        if (pieces[i].code != '-' || !IsDigit(pieces[i + 1].code)) continue;
        const char32_t before = i ? pieces[i - 1].code : ' ';
        const bool isHyphen = !IsSpace(before) && before != '(' && before != '-';
        if (isHyphen) continue;
        pieces[i].code = minus;
        pieces[i].font = &pieces[i].font->FontFor(minus);
    }
}

// Gives the glyphs of `count` characters to their pieces, which begin at `start`. If a syllable has more
// glyphs than characters, as in Thai, it gets further pieces. Returns their number.
size_t PlaceGlyphs(
    std::vector<TextPiece>& pieces, size_t start, size_t count, std::span<const Font::Glyph> glyphs) {
    constexpr char32_t wordJoiner = 0x2060;  // shows nothing, and no line ends beside it
    size_t added = 0;
    for (size_t i = 0, end; i < glyphs.size(); i = end) {
        // The glyphs from `i` to before `end` belong to the pieces from `at` to before `next`.
        end = i + 1;
        while (end < glyphs.size() && glyphs[end].character == glyphs[i].character) ++end;
        size_t at = start + added + glyphs[i].character;
        const size_t next = start + added + (end < glyphs.size() ? glyphs[end].character : count);
        if (end - i > next - at) {
            const size_t missing = (end - i) - (next - at);
            TextPiece more = pieces[next - 1];
            more.code = wordJoiner;
            pieces.insert(pieces.begin() + ptrdiff_t(next), missing, more);
            added += missing;
        }
        for (auto& glyph : glyphs.subspan(i, end - i)) pieces[at++].glyph = glyph;
    }
    return added;
}

// Chooses the pieces' glyphs. Neighbours of the same font and size are handled together, because the
// distance between two letters depends on both.
void ChooseGlyphs(std::vector<TextPiece>& pieces) {
    std::u32string run;
    for (size_t i = 0, end; i < pieces.size(); i = end) {
        run.clear();
        end = i;
        do {
            const char32_t code = pieces[end].code;
            const bool isControl = code < 32 || (code >= 0x7F && code < 0xA0);
            const bool isBlank = isControl || code == 0xA0 || code == ObjectCharacter || pieces[end].sprite;
            run += isBlank ? U' ' : code;
            ++end;
        } while (
            end < pieces.size() && pieces[end].font == pieces[i].font && pieces[end].size == pieces[i].size);
        end += PlaceGlyphs(pieces, i, run.size(), pieces[i].font->ShapeText(run));
    }
}

}

TextSource TextSource::Parse(const Text& text, const TextStyle& style) {
    TextSource source = TagReader(text, style).Read();
    UseMinusSigns(source.pieces);
    ChooseGlyphs(source.pieces);
    for (auto& piece : source.pieces) {
        if (piece.code == '\n') piece.glyph.advance = 0;
        if (piece.sprite) {
            const Vec2 size = piece.sprite->Size();
            const float high = 1.1f * (piece.code == ObjectCharacter ? style.sprites->scale : 1);
            const float wide = high * size.x / std::max(1e-3f, size.y);
            const Rect box{0, piece.font->capHeight / 2 - high / 2, wide, high};
            piece.glyph = {.advance = wide, .shift = {}, .box = box};
        }
        if (piece.code != '\n') piece.glyph.advance += piece.spacing;
    }
    return source;
}

// ---- Lines ----

static bool IsIdeograph(char32_t c) {
    return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0x20000 && c < 0x30000);
}

// Whether a line can end between a piece and the next one.
static bool MayEndLine(const TextPiece& piece, const TextPiece* next) {
    if (piece.keepTogether && next && next->keepTogether) return false;
    if (piece.code == ' ' || piece.code == '\t' || piece.code == 0x3000) return true;
    if (next && (next->code == ' ' || next->code == '\n')) return false;
    // Not within "2027-03-10" or ":-)".
    const bool isHyphen = piece.code == '-' && next && IsLetter(next->code);
    const bool isDash = piece.code == 0x2013 || piece.code == 0x2014;
    return isHyphen || isDash || IsIdeograph(piece.code) || (next && IsIdeograph(next->code));
}

TextBlock TextBlock::Arrange(
    std::span<const TextPiece> pieces, float base, float maxWidth, bool wrap, float lineSpacing) {
    TextBlock block;
    float top = 0;
    // Adds a line with the pieces from `first` to before `end`.
    auto addLine = [&](size_t first, size_t end) {
        TextLine line{first, end};
        float width = 0, tallest = 0;
        for (size_t i = first; i < end; ++i) {
            auto& piece = pieces[i];
            float size = piece.SizeAt(base);
            width += piece.glyph.advance * size;
            if (piece.code != ' ' && piece.code != '\n') line.width = width - piece.spacing * size;
            line.ascent = std::max(line.ascent, piece.font->ascent * size);
            line.descent = std::max(line.descent, piece.font->descent * size);
            tallest = std::max(tallest, piece.font->lineHeight * size);
        }
        // The empty line after a final line break is as high as what stands before the break.
        if (first == end && !pieces.empty()) {
            auto& last = pieces[first ? first - 1 : 0];
            float size = last.SizeAt(base);
            line.ascent = last.font->ascent * size;
            line.descent = last.font->descent * size;
            tallest = last.font->lineHeight * size;
        }
        if (!block.lines.empty()) {
            top -= std::max(0.f, tallest - line.ascent - line.descent) + lineSpacing * base;
        }
        line.baseline = top - line.ascent;
        top = line.baseline - line.descent;
        block.size.x = std::max(block.size.x, line.width);
        block.tooLong = block.tooLong || line.width > maxWidth + 0.01f;
        block.lines.push_back(line);
    };

    size_t first = 0;  // where the line begins
    size_t lastEnd = 0;  // the last place so far where it may end
    float width = 0;  // of the line so far
    float widthAtEnd = 0;  // of the line up to lastEnd
    for (size_t i = 0; i < pieces.size(); ++i) {
        auto& piece = pieces[i];
        if (piece.code == '\n') {
            addLine(first, i + 1);
            first = lastEnd = i + 1;
            width = widthAtEnd = 0;
            continue;
        }
        const float size = piece.SizeAt(base);
        const float advance = piece.glyph.advance * size;
        const bool isTooWide = width + advance - piece.spacing * size > maxWidth + 0.01f;
        if (wrap && isTooWide && piece.code != ' ' && i > first) {
            const bool cut = lastEnd == first;  // the word is wider than a line
            size_t end = cut ? i : lastEnd;
            addLine(first, end);
            width = cut ? 0 : width - widthAtEnd;
            first = lastEnd = end;
            widthAtEnd = 0;
            block.tooLong = block.tooLong || cut;
        }
        width += advance;
        if (MayEndLine(piece, i + 1 < pieces.size() ? &pieces[i + 1] : nullptr)) {
            lastEnd = i + 1;
            widthAtEnd = width;
        }
    }
    addLine(first, pieces.size());
    block.size.y = -top;
    return block;
}

}
