#include "base/json.h"

#include <nlohmann/json.hpp>

#include "base/encoding.h"
#include "base/unicode.h"

namespace Base {

// ---- Text to values ----

namespace {

constexpr size_t deepestText = 200;  // levels; deeper texts could overflow the stack

// Builds a Value from what nlohmann's parser reports.
class Builder {
public:
    using number_integer_t = nlohmann::json::number_integer_t;
    using number_unsigned_t = nlohmann::json::number_unsigned_t;
    using number_float_t = nlohmann::json::number_float_t;
    using string_t = nlohmann::json::string_t;
    using binary_t = nlohmann::json::binary_t;

    bool null() { return Add({}); }
    bool boolean(bool value) { return Add(value); }
    bool number_integer(int64_t value) { return Add(value); }
    bool number_unsigned(uint64_t value) {
        return value <= uint64_t(std::numeric_limits<int64_t>::max()) ? Add(int64_t(value)) : Add(value);
    }
    bool number_float(double value, const std::string&) { return Add(value); }
    bool string(std::string& value) { return Add(std::move(value)); }
    bool binary(binary_t&) { return false; }

    bool start_object(size_t) { return Open(/*isMap=*/true); }
    bool start_array(size_t) { return Open(/*isMap=*/false); }
    bool key(std::string& name) {
        if (strict && _open.back().map.Contains(name)) {
            throw FormatError("JSON: \"" + name + "\" stands twice in one object");
        }
        _open.back().key = std::move(name);
        return true;
    }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }

    bool parse_error(size_t, const std::string&, const std::exception& error) {
        std::string_view message = error.what();
        // Removes the parser's own error code, such as "[json.exception.parse_error.101] ".
        message.remove_prefix(std::min(message.find("] ") + 2, message.size()));
        throw FormatError("JSON: " + std::string(message));
    }

    Value result;
    bool strict = false;

private:
    struct Container {
        bool isMap;
        Text key;
        Value::Map map;
        Value::List list;
    };

    bool Open(bool isMap) {
        if (_open.size() == deepestText) throw FormatError("JSON: too many levels");
        _open.push_back({isMap, {}, {}, {}});
        return true;
    }
    bool Close() {
        auto container = std::move(_open.back());
        _open.pop_back();
        return container.isMap ? Add(std::move(container.map)) : Add(std::move(container.list));
    }
    bool Add(Value value) {
        if (_open.empty()) {
            result = std::move(value);
        } else if (_open.back().isMap) {
            _open.back().map.Set(_open.back().key, std::move(value));
        } else {
            _open.back().list.push_back(std::move(value));
        }
        return true;
    }

    std::vector<Container> _open;
};

// Turns 'text' into "text", because some settings are written with single quotes. Comments are removed, since
// an apostrophe in them isn't a quote.
std::string WithDoubleQuotes(std::string_view text) {
    std::string out;
    char quote = 0;  // the one that began the text in which `i` is, or 0 between texts
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        const bool isLineComment = !quote && text.substr(i).starts_with("//");
        const bool isBlockComment = !quote && text.substr(i).starts_with("/*");
        const bool isQuote = quote ? c == quote : (c == '"' || c == '\'');
        if (isLineComment) {
            i = std::min(text.find('\n', i), text.size());
            out += '\n';
        } else if (isBlockComment) {
            i = std::min(text.find("*/", i + 2), text.size()) + 1;  // the last character of the comment
        } else if (quote && c == '\\' && i + 1 < text.size()) {
            // Keeps escaped characters as they are, but between double quotes a single one needs no
            // backslash.
            ++i;
            if (text[i] != '\'') out += c;
            out += text[i];
        } else if (isQuote) {
            quote = quote ? 0 : c;
            out += '"';
        } else {
            if (c == '"') out += '\\';
            out += c;
        }
    }
    return out;
}

}

Value ParseJson(std::string_view text, bool strict) {
    std::string quoted;
    if (text.find('\'') != text.npos) {
        quoted = WithDoubleQuotes(text);
        text = quoted;
    }
    Builder builder;
    builder.strict = strict;
    nlohmann::json::sax_parse(text, &builder, nlohmann::json::input_format_t::json, /*strict=*/true,
        /*ignore_comments=*/true);
    return std::move(builder.result);
}

// ---- Writing ----

namespace {

class Writer {
public:
    explicit Writer(bool indented) : _indented(indented) {}

    std::string out;

    void Write(std::monostate) { out += "null"; }
    void Write(bool value) { out += value ? "true" : "false"; }
    void Write(const std::integral auto& value) { out += Concat(value); }
    void Write(const std::floating_point auto& value) {
        if (std::isfinite(value)) {
            out += Concat(value);
        } else {
            Quote(Concat(value));
        }
    }
    void Write(char16_t value) { Quote(FromUtf16({&value, 1})); }
    void Write(const Text& value) {
        if (value == nullptr) {
            Write(std::monostate());
        } else {
            Quote(value);
        }
    }
    void Write(const Bytes& value) { Quote(Base64(value)); }
    void Write(const Decimal& value) { out += value.ToString(); }
    void Write(const Value::Enum& value) { out += Concat(value.number); }
    void Write(const Value& value) {
        std::visit([this](const auto& held) { Write(held); }, value.Inside());
    }
    void Write(const auto& value) { Quote(value.ToString()); }

    void Write(const Value::List& list) {
        Open('[');
        for (auto& element : list) {
            Next();
            Write(element);
        }
        Close(']');
    }
    void Write(const Value::Map& map) {
        Open('{');
        for (auto& [key, value] : map) {
            Name(key);
            Write(value);
        }
        Close('}');
    }
    void Write(const Ref<Object>& object) {
        auto record = object.As<Record>();
        if (!record) throw NotSupported(TypeName(*object) + " is no record: it has no JSON");
        WriteRecord(*record, /*declared=*/nullptr);
    }

    void WriteAt(const ValueType& type, const void* at) {
        switch (type.kind) {
            case Kind::Enum: return WriteAt(*type.element, at);
            case Kind::Record:
                if (auto* record = type.peek(at)) return WriteRecord(*record, type.record);
                return Write(std::monostate());
            case Kind::Optional:
                if (type.Count(at)) return WriteAt(*type.element, type.At(at, 0));
                return Write(std::monostate());
            case Kind::List:
            case Kind::Set:
                Open('[');
                for (size_t i = 0, count = type.Count(at); i < count; ++i) {
                    Next();
                    WriteAt(*type.element, type.At(at, i));
                }
                return Close(']');
            case Kind::Map:
                Open('{');
                for (size_t i = 0, count = type.Count(at); i < count; ++i) {
                    Writer key(/*indented=*/false);
                    key.WriteAt(*type.key, type.KeyAt(at, i));
                    // A key must be a text, so a number gets quotes.
                    if (key.out.starts_with('"')) {
                        Next();
                        out += key.out + (_indented ? ": " : ":");
                    } else {
                        Name(key.out);
                    }
                    WriteAt(*type.element, type.At(at, i));
                }
                return Close('}');
            default:
                WithHeldType(
                    type.kind, [&]<class T>(std::type_identity<T>) { Write(*static_cast<const T*>(at)); });
        }
    }

    // `declared` is the type that a reader expects, null if it expects none.
    void WriteRecord(const Record& record, const RecordType* declared) {
        auto& type = record.recordType();
        Open('{');
        if (&type != declared) {
            Name("$type");
            Quote(RecordType::Named(type.Name()) == &type ? type.Name() : type.FullName());
        }
        for (auto* field : type.Fields()) {
            Name(field->name);
            field->Look(record, [&](const void* value) { WriteAt(*field->type, value); });
        }
        Close('}');
    }

private:
    void Quote(std::string_view text) {
        out += '"';
        while (!text.empty()) {
            char32_t code = TakeCodePoint(text);
            if (code == '"' || code == '\\') {
                out += '\\';
                out += char(code);
            } else if (code == '\n') {
                out += "\\n";
            } else if (code < 0x20) {
                out += "\\u00";
                out += HexLower(std::string_view(reinterpret_cast<char*>(&code), 1));
            } else {
                AppendCodePoint(out, code);
            }
        }
        out += '"';
    }

    void Open(char bracket) {
        out += bracket;
        ++_depth;
        _first = true;
    }
    // Writes what stands before each element or member.
    void Next() {
        if (!std::exchange(_first, false)) out += ',';
        Break();
    }
    void Name(std::string_view name) {
        Next();
        Quote(name);
        out += _indented ? ": " : ":";
    }
    void Close(char bracket) {
        --_depth;
        if (!std::exchange(_first, false)) Break();
        out += bracket;
    }
    void Break() {
        if (_indented) out.append("\n").append(2 * _depth, ' ');
    }

    bool _indented;
    bool _first = false;  // true while the innermost container is empty
    size_t _depth = 0;
};

}

std::string ToJson(const Value& value, bool indented) {
    Writer writer(indented);
    writer.Write(value);
    return std::move(writer.out);
}
std::string ToJson(const ValueType& type, const void* value, bool indented) {
    Writer writer(indented);
    writer.WriteAt(type, value);
    return std::move(writer.out);
}
std::string ToJson(const Record& record, bool indented) {
    Writer writer(indented);
    writer.WriteRecord(record, &record.recordType());
    return std::move(writer.out);
}

// ---- Values to records ----

namespace {

// The exception within JsonReader. On its way up, each level puts its own step in front of `path`.
struct Fault {
    std::string path, message;
};

// Reads one part of a value. If that fails, step(), such as "[3]", is put in front of the fault's path.
template <class F>
void At(const F& step, Callee<void()> read) {
    try {
        read();
    } catch (Fault& fault) {
        fault.path = step() + fault.path;
        throw;
    }
}

class JsonReader {
public:
    explicit JsonReader(bool strict) : _strict(strict) {}

    void Read(const Value& node, const ValueType& type, void* to) {
        if (node.None()) return ReadNull(type, to);
        switch (type.kind) {
            case Kind::Record: return ReadRecord(node, type, to);
            case Kind::Optional:
                type.clear(to);
                type.add(to, [&](void*, void* value) { Read(node, *type.element, value); });
                return;
            case Kind::List:
            case Kind::Set: {
                type.clear(to);
                size_t i = 0;
                for (auto& element : Inside<Value::List>(node, "list")) {
                    At([&] { return Concat('[', i, ']'); },
                        [&] {
                            type.add(to, [&](void*, void* value) { Read(element, *type.element, value); });
                        });
                    ++i;
                }
                return;
            }
            case Kind::Map:
                type.clear(to);
                for (auto& [name, element] : Inside<Value::Map>(node, "map")) {
                    At([&] { return Concat("[\"", name, "\"]"); },
                        [&] {
                            type.add(to, [&](void* key, void* value) {
                                Read(name, *type.key, key);
                                Read(element, *type.element, value);
                            });
                        });
                }
                return;
            default: return ReadPlain(node, type, to);
        }
    }

private:
    void ReadNull(const ValueType& type, void* to) {
        if (type.kind == Kind::Text) {
            *static_cast<Text*>(to) = nullptr;
        } else if (type.kind == Kind::Bytes) {
            static_cast<Bytes*>(to)->clear();
        } else if (type.kind == Kind::Record) {
            type.Set(to, nullptr);
        } else if (type.clear) {
            type.clear(to);
        } else if (_strict) {
            throw Fault{"", "null is no value for this"};
        }
    }

    void ReadRecord(const Value& node, const ValueType& type, void* to) {
        auto& members = Inside<Value::Map>(node, type.record->Name());
        auto* actual = type.record;
        if (auto& name = node["$type"]; !name.None()) {
            actual = RecordType::Named(name.ToText());
            if (!actual || !actual->DerivesFrom(*type.record)) {
                throw Fault{"", Concat(name.ToText(), " is no known ", type.record->Name())};
            }
            auto& family = type.record->Root();
            // A record whose table lists subtypes (Includes) can only be sent as one of these.
            const bool canTravel = family.Includes().empty() || &actual->Root() == &family;
            if (_strict && !canTravel) {
                throw Fault{"", Concat(name.ToText(), " can't be sent as a ", type.record->Name())};
            }
        }
        if (actual->Abstract()) {
            throw Fault{"", Concat("\"$type\" must say which ", actual->Name(), " this is")};
        }
        auto record = actual->New();
        for (auto& [name, value] : members) {
            if (name == "$type") continue;
            auto* field = FindField(*actual, name);
            if (!field && _strict) {
                throw Fault{"." + name.Str(), Concat(actual->Name(), " has no such member")};
            }
            if (!field) continue;
            At([&] { return "." + name.Str(); },
                [&] { field->Change(*record, [&](void* member) { Read(value, *field->type, member); }); });
        }
        type.Set(to, record);
    }

    const Field* FindField(const RecordType& type, std::string_view name) {
        if (auto* field = type.Find(name)) return field;
        if (_strict) return nullptr;
        auto& fields = type.Fields();
        auto found =
            std::ranges::find_if(fields, [&](auto* field) { return EqualIgnoreCase(field->name, name); });
        return found == fields.end() ? nullptr : *found;
    }

    void ReadPlain(const Value& node, const ValueType& type, void* to) try {
        auto& held = type.kind == Kind::Enum ? *type.element : type;
        Value number;
        // An enumeration's member may be given by its name.
        if (auto* name = std::get_if<Text>(&node.Inside()); name && type.names) {
            if (auto member = type.names().ValueOf(*name, /*ignoreCase=*/true)) number = *member;
        }
        WithHeldType(held.kind, [&]<class T>(std::type_identity<T>) {
            auto& value = number.None() ? node : number;
            if constexpr (std::integral<T> && !std::same_as<T, bool>) {
                if (auto* real = std::get_if<double>(&value.Inside()); real && *real != std::trunc(*real)) {
                    throw FormatError(Concat(*real, " is no whole number"));
                }
            }
            if constexpr (std::same_as<T, DateTime>) {
                if (auto date = MillisecondsDate(value.ToText())) {
                    *static_cast<T*>(to) = *date;
                    return;
                }
            }
            *static_cast<T*>(to) = value.To<T>();
        });
    } catch (const Exception& e) {
        throw Fault{"", e.Message()};
    }

    // Reads "/Date(1700000000000)/": milliseconds since 1970 in UTC. An offset such as "+0100" may follow
    // them, but doesn't change the moment.
    static std::optional<DateTime> MillisecondsDate(std::string_view text) {
        constexpr std::string_view start = "/Date(", end = ")/";
        if (!text.starts_with(start) || !text.ends_with(end)) return std::nullopt;
        text = text.substr(start.size(), text.size() - start.size() - end.size());
        auto milliseconds = ParseNumber<int64_t>(text.substr(0, text.find_first_of("+-", 1)));
        if (!milliseconds) return std::nullopt;
        return DateTime(DateTime::UnixEpochTicks, DateTimeKind::Utc).AddMilliseconds(double(*milliseconds));
    }

    template <class T>
    const T& Inside(const Value& node, std::string_view wanted) {
        if (auto* held = std::get_if<T>(&node.Inside())) return *held;
        throw Fault{"", Concat("a ", node.TypeName(), " stands where a ", wanted, " belongs")};
    }

    bool _strict;
};

}

void FromJson(const Value& tree, const ValueType& type, void* to, bool strict) try {
    JsonReader(strict).Read(tree, type, to);
} catch (const Fault& fault) {
    std::string_view path = fault.path;
    if (path.starts_with('.')) path.remove_prefix(1);
    throw FormatError(path.empty() ? fault.message : Concat(path, ": ", fault.message));
}

Ref<Record> FromJson(std::string_view text, const RecordType& type, bool strict) {
    // `to` is a Ref<Record> here, whatever `type` is.
    ValueType declared{.kind = Kind::Record, .record = &type, .put = [](void* ref, Ref<Record>&& value) {
                           *static_cast<Ref<Record>*>(ref) = std::move(value);
                       }};
    Ref<Record> record;
    FromJson(ParseJson(text, strict), declared, &record, strict);
    return record;
}

}
