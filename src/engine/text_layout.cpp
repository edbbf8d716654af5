#include "engine/text_layout.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "engine/theme.h"

namespace Engine {

// ---- Tags ----

namespace {

struct Look {
    TextPiece piece;
    bool bold, italic;
    Text font;
    bool literal = false;  // <noparse>
};

float Number(std::string_view text, float otherwise) {
    float value = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return std::isfinite(value) ? value : otherwise;
}

void SetSize(Look& look, std::string_view value) {
    float size = Number(value[0] == '+' ? value.substr(1) : value, 0);
    if (value.ends_with('%')) {
        look.piece.size *= size / 100;
    } else if (size > 0) {
        look.piece.size = size;
        look.piece.absolute = true;
    }
}

void SetColumn(Look& look, std::string_view value) {
    if (value == "left" || value == "center" || value == "right") {
        look.piece.column = value == "left" ? 0 : value == "center" ? 1 : 2;
    }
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
    {"alpha",
        [](Look& l, std::string_view v) {
            l.piece.alpha =
                float(strtol(std::string(v.substr(v.starts_with('#'))).c_str(), nullptr, 16)) / 255;
        }},
    {"size",
        [](Look& l, std::string_view v) {
            if (!v.empty()) SetSize(l, v);
        }},
    {"font",
        [](Look& l, std::string_view v) {
            if (Font::Find(v)) l.font = v;
        }},
    {"sup", [](Look& l, std::string_view) { l.piece.size *= 0.6f, l.piece.raise += 0.55f; }},
    {"sub", [](Look& l, std::string_view) { l.piece.size *= 0.6f, l.piece.raise -= 0.15f; }},
    {"cspace", [](Look& l, std::string_view v) { l.piece.space = Number(v, 0); }},
    {"voffset", [](Look& l, std::string_view v) { l.piece.raise = Number(v, 0); }},
    {"align", SetColumn},
    {"nobr", [](Look& l, std::string_view) { l.piece.together = true; }},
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

static Ref<Sprite> EmojiOf(char32_t code) {
    if (code < 0x2600 || !SpriteSet::emojis) return nullptr;
    char name[8];
    return SpriteSet::emojis->Find({name, std::to_chars(name, std::end(name), uint32_t(code), 16).ptr});
}

namespace {

// Walks through a text and keeps which tags are open.
class TagReader {
public:
    TagReader(const Text& text, const TextStyle& style)
        : _text(text), _style(style), _base{{}, style.bold, style.italic, style.font} {
        _base.piece.underline = style.underline, _base.piece.strike = style.strike,
        _base.piece.space = style.characterSpacing;
        Restyle();
    }

    TextSource Read() {
        for (std::string_view rest = _text; !rest.empty();) {
            const size_t at = _text.Size() - rest.size();
            const size_t end = _style.tags && rest[0] == '<' ? rest.find('>') : rest.npos;
            if (end != rest.npos && end > 1 && TakeTag(rest.substr(1, end - 1), at)) {
                rest.remove_prefix(end + 1);
                continue;
            }
            const char32_t code = TakeCodePoint(rest);
            if (code != '\r' && code != 0x200B && code != 0xFE0F) Add(code, at);
        }
        return std::move(_source);
    }

private:
    void Restyle() {
        _look = _base;
        for (auto& tag : _open) {
            tag.tag->apply(_look, tag.value);
            if (tag.link >= 0) _look.piece.link = tag.link;
        }
        _font = &Font::Named(_look.font).Styled(_look.bold, _look.italic);
    }

    void Add(char32_t code, size_t at) {
        auto& piece = _source.pieces.emplace_back(_look.piece);
        piece.code = code, piece.source = at;
        piece.font = code < 0x80 ? _font : &_font->For(code);
        piece.sprite = EmojiOf(code);
        if (piece.link < 0 || !code) return;
        auto& link = _source.links[size_t(piece.link)];
        std::string more = link.text.Str();
        AppendCodePoint(more, code);
        link.text = more;
    }

    void AddSprite(std::string_view value, size_t at) {
        if (value.starts_with("name=") || value.starts_with("index=")) {
            value = Unquoted(value.substr(value.find('=') + 1));
        }
        Add(0xFFFC, at);
        if (_style.sprites) _source.pieces.back().sprite = _style.sprites->Find(value);
    }

    // False when the bytes between < and > are no tag, but text.
    bool TakeTag(std::string_view inner, size_t at) {
        const bool closing = inner.starts_with('/');
        if (closing) inner.remove_prefix(1);
        const size_t equals = inner.find_first_of("= ");
        auto name = inner.substr(0, equals);
        auto value = equals == inner.npos ? "" : Unquoted(Trim(inner.substr(equals + 1)));
        if (_look.literal && !(closing && name == "noparse")) return false;
        if (name == "br") return Add('\n', at), true;
        if (name == "sprite") return AddSprite(value, at), true;
        if (name.starts_with('#')) value = name, name = "color";
        auto* tag = std::ranges::find(tags, name, &Tag::name);
        if (tag == std::end(tags)) return false;
        if (closing) {
            Close(*tag);
        } else {
            Open(*tag, value);
        }
        return Restyle(), true;
    }

    void Open(const Tag& tag, std::string_view value) {
        int link = -1;
        if (tag.name == "link") link = int(_source.links.size()), _source.links.push_back({value, ""});
        _open.push_back({&tag, std::string(value), link});
    }

    void Close(const Tag& tag) {
        auto last = std::ranges::find(_open | std::views::reverse, &tag, &OpenTag::tag);
        if (last != _open.rend()) _open.erase(std::next(last).base());
    }

    const Text& _text;
    const TextStyle& _style;
    Look _base, _look;
    Font* _font = nullptr;
    std::vector<OpenTag> _open;
    TextSource _source;
};

// "-25" gets a true minus, which stays with its number, like "−25". Between words or numbers a hyphen remains one.
void WriteMinus(std::vector<TextPiece>& pieces) {
    constexpr char32_t minus = 0x2212;
    for (size_t i = 0; i + 1 < pieces.size(); ++i) {
        if (pieces[i].code != '-' || !IsDigit(pieces[i + 1].code)) continue;
        if (const char32_t before = i ? pieces[i - 1].code : ' ';
            !IsSpace(before) && before != '(' && before != '-') {
            continue;
        }
        pieces[i].code = minus;
        pieces[i].font = &pieces[i].font->For(minus);
    }
}

// Pieces in a row with one font are measured together, for the spaces between pairs of letters.
void Shape(std::vector<TextPiece>& pieces) {
    std::u32string run;
    for (size_t i = 0, end; i < pieces.size(); i = end) {
        run.clear();
        for (end = i; end == i ||
            (end < pieces.size() && pieces[end].font == pieces[i].font && pieces[end].size == pieces[i].size);
            ++end) {
            const bool unseen = pieces[end].code < 32 || pieces[end].code == 0xFFFC;
            run += unseen || pieces[end].code == 0xA0 ? U' ' : pieces[end].code;
        }
        for (auto& glyph : pieces[i].font->Shape(run)) pieces[i + glyph.character].glyph = glyph;
    }
}

}

TextSource TextSource::Parse(const Text& text, const TextStyle& style) {
    TextSource source = TagReader(text, style).Read();
    WriteMinus(source.pieces);
    Shape(source.pieces);
    for (auto& piece : source.pieces) {
        if (piece.code == '\n') piece.glyph.advance = 0;
        if (piece.sprite) {
            const Vec2 size = piece.sprite->Size();
            const float high = 1.1f * (piece.code == 0xFFFC ? style.sprites->scale : 1),
                        wide = high * size.x / std::max(1e-3f, size.y);
            piece.glyph = {0, 0, wide, {}, {0, piece.font->capHeight / 2 - high / 2, wide, high}};
        }
        if (piece.code != '\n') piece.glyph.advance += piece.space;
    }
    return source;
}

// ---- Lines ----

static bool IsIdeograph(char32_t c) {
    return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0x20000 && c < 0x30000);
}

static bool MayEndLine(const TextPiece& piece, const TextPiece* next) {
    if (piece.together && next && next->together) return false;
    if (piece.code == ' ' || piece.code == '\t' || piece.code == 0x3000) return true;
    if (next && (next->code == ' ' || next->code == '\n')) return false;
    return piece.code == '-' || piece.code == 0x2013 || piece.code == 0x2014 || IsIdeograph(piece.code) ||
        (next && IsIdeograph(next->code));
}

TextBlock TextBlock::Arrange(
    std::span<const TextPiece> pieces, float base, float maxWidth, bool wrap, float lineSpacing) {
    TextBlock block;
    float top = 0;
    auto close = [&](size_t first, size_t end) {
        TextLine line{first, end};
        float width = 0, tallest = 0;
        for (size_t i = first; i < end; ++i) {
            auto& piece = pieces[i];
            float size = piece.SizeAt(base);
            width += piece.glyph.advance * size;
            if (piece.code != ' ' && piece.code != '\n') line.width = width - piece.space * size;
            line.ascent = std::max(line.ascent, (piece.font->ascent + std::max(0.f, piece.raise)) * size);
            line.descent = std::max(line.descent, (piece.font->descent + std::max(0.f, -piece.raise)) * size);
            tallest = std::max(tallest, piece.font->lineHeight * size);
        }
        if (first == end && !pieces.empty()) {  // after a final break: as high as what stands before it
            auto& last = pieces[first ? first - 1 : 0];
            float size = last.SizeAt(base);
            line.ascent = last.font->ascent * size, line.descent = last.font->descent * size,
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

    size_t first = 0, lastEnd = 0;  // where the line began; the last place where it may end
    float width = 0, widthAtEnd = 0;
    for (size_t i = 0; i < pieces.size(); ++i) {
        auto& piece = pieces[i];
        if (piece.code == '\n') {
            close(first, i + 1);
            first = lastEnd = i + 1, width = widthAtEnd = 0;
            continue;
        }
        float advance = piece.glyph.advance * piece.SizeAt(base);
        if (wrap && width + advance - piece.space * piece.SizeAt(base) > maxWidth + 0.01f &&
            piece.code != ' ' && i > first) {
            bool cut = lastEnd == first;
            size_t end = cut ? i : lastEnd;
            close(first, end);
            width = cut ? 0 : width - widthAtEnd;
            first = lastEnd = end, widthAtEnd = 0;
            block.tooLong = block.tooLong || cut;
        }
        width += advance;
        if (MayEndLine(piece, i + 1 < pieces.size() ? &pieces[i + 1] : nullptr)) {
            lastEnd = i + 1, widthAtEnd = width;
        }
    }
    close(first, pieces.size());
    block.size.y = -top;
    return block;
}

}
