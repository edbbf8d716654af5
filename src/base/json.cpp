/*
 * Converts JSON text to Values, Values to records and containers, and both back to text. Reading
 * has two steps: ParseJson lets nlohmann's parser drive a ValueBuilder that assembles a tree, then
 * JsonReader walks this tree and a ValueType side by side and fills the memory that the type
 * describes. Faults in the second step collect their path on the way up, and FromJson makes a
 * FormatError of them. Writing takes one step: JsonWriter appends to a single string, led either
 * by what a Value holds or by a ValueType.
 */
#include "base/json.h"

#include <nlohmann/json.hpp>

#include "base/encoding.h"
#include "base/strings.h"
#include "base/unicode.h"

namespace Base {

// ---- Text to values ----

namespace {

constexpr size_t MaxJsonDepth = 200;  // levels; deeper texts could overflow the stack

// Builds a Value from what nlohmann's parser reports.
class ValueBuilder {
public:
    using number_integer_t = nlohmann::json::number_integer_t;
    using number_unsigned_t = nlohmann::json::number_unsigned_t;
    using number_float_t = nlohmann::json::number_float_t;
    using string_t = nlohmann::json::string_t;
    using binary_t = nlohmann::json::binary_t;

    // The parser calls these members in the order of the text and goes on as long as they return
    // true. Faults in the text leave as exceptions, so ParseJson needs no result from sax_parse.
    bool null() { return AddValue({}); }
    bool boolean(bool value) { return AddValue(value); }
    bool number_integer(int64_t value) { return AddValue(value); }
    bool number_unsigned(uint64_t value) {
        // The parser reports 5 as unsigned and -5 as signed. Both become int64 here, and only
        // numbers from 9223372036854775808 on stay uint64.
        return value <= uint64_t(std::numeric_limits<int64_t>::max()) ? AddValue(int64_t(value))
                                                                      : AddValue(value);
    }
    bool number_float(double value, const std::string&) { return AddValue(value); }
    bool string(std::string& value) { return AddValue(std::move(value)); }
    bool binary(binary_t&) { return false; }

    bool start_object(size_t) { return OpenContainer(/*isMap=*/true); }
    bool start_array(size_t) { return OpenContainer(/*isMap=*/false); }
    bool key(std::string& name) {
        // The earlier value is in the map by now, because AddValue stores it before the parser
        // reaches the next name. Without `strict`, Set then replaces it.
        if (strict && _openContainers.back().map.Contains(name)) {
            throw FormatError("JSON: \"" + name + "\" stands twice in one object");
        }
        // The name waits here until its value is complete. If that is a container, it lies above
        // this one on the stack and has a name of its own.
        _openContainers.back().key = std::move(name);
        return true;
    }
    bool end_object() { return CloseContainer(); }
    bool end_array() { return CloseContainer(); }

    bool parse_error(size_t, const std::string&, const std::exception& error) {
        std::string_view message = error.what();
        // Removes the parser's own error code, such as "[json.exception.parse_error.101] ".
        message.remove_prefix(std::min(message.find("] ") + 2, message.size()));
        throw FormatError(
            Concat("JSON: ", message, ". Often, a comma is missing, or there is one after the last entry"));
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

    bool OpenContainer(bool isMap) {
        // 200 open containers are allowed, and the next bracket throws. The builder keeps its
        // levels in a vector, but the functions that later walk the tree, such as Write and Read,
        // call themselves for each level.
        if (_openContainers.size() == MaxJsonDepth) throw FormatError("JSON: too many levels");
        _openContainers.push_back({isMap, {}, {}, {}});
        return true;
    }
    bool CloseContainer() {
        // The container must be off the stack before AddValue, which then puts it into its parent.
        // For {"a":[1,2]}, the first closing bracket stores the list under "a" in the map below,
        // and the second finds the stack empty and makes the map the result.
        auto container = std::move(_openContainers.back());
        _openContainers.pop_back();
        return container.isMap ? AddValue(std::move(container.map)) : AddValue(std::move(container.list));
    }
    bool AddValue(Value value) {
        if (_openContainers.empty()) {
            result = std::move(value);
        } else if (_openContainers.back().isMap) {
            _openContainers.back().map.Set(_openContainers.back().key, std::move(value));
        } else {
            _openContainers.back().list.push_back(std::move(value));
        }
        return true;
    }

    std::vector<Container> _openContainers;
};

// Turns 'text' into "text", because some settings are written with single quotes. Comments are removed, since
// an apostrophe in them isn't a quote.
std::string WithDoubleQuotes(std::string_view text) {
    std::string out;
    char quote = 0;  // the one that began the text in which `i` is, or 0 between texts
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        // Comment signs count only between texts, so "a//b" stays whole.
        const bool isLineComment = !quote && text.substr(i).starts_with("//");
        const bool isBlockComment = !quote && text.substr(i).starts_with("/*");
        // Within a text only the quote that began it can end it: the apostrophe in "it's" is a
        // plain character.
        const bool isQuote = quote ? c == quote : (c == '"' || c == '\'');
        if (isLineComment) {
            // `i` stops on the line break, which the loop then steps over, so the break is written
            // here.
            i = std::min(text.find('\n', i), text.size());
            out += '\n';
        } else if (isBlockComment) {
            const size_t last = std::min(text.find("*/", i + 2), text.size()) + 1;
            // Messages about later mistakes name their lines, so these must stay the same.
            out.append(size_t(std::ranges::count(text.substr(i, last - i), '\n')), '\n');
            i = last;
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
            // A double quote gets here only within single quotes, where it was a plain character.
            // Between double quotes it needs a backslash: 'a "b"' becomes "a \"b\"".
            if (c == '"') out += '\\';
            out += c;
        }
    }
    return out;
}

}

Value ParseJson(std::string_view text, bool strict) {
    std::string quoted;
    // Texts without an apostrophe go to the parser as they are, and it skips their comments
    // itself. `quoted` has to live as long as `text`, which is a view of it from here on.
    if (text.find('\'') != text.npos) {
        quoted = WithDoubleQuotes(text);
        text = quoted;
    }
    ValueBuilder builder;
    builder.strict = strict;
    // The parser's own `strict` only forbids anything after the value. It is on in both modes and
    // has nothing to do with the parameter of this function.
    nlohmann::json::sax_parse(text, &builder, nlohmann::json::input_format_t::json, /*strict=*/true,
        /*ignore_comments=*/true);
    return std::move(builder.result);
}

// ---- Writing ----

namespace {

// Write() picks an overload by the C++ type and serves Values. WriteValue() follows a ValueType
// through memory and ends in Write() for plain kinds. Both open, separate and close containers
// with the same private methods, which therefore must be called in pairs and before each element.
class JsonWriter {
public:
    explicit JsonWriter(bool indented) : _indented(indented) {}

    std::string out;

    void Write(std::monostate) { out += "null"; }
    void Write(bool value) { out += value ? "true" : "false"; }
    void Write(const std::integral auto& value) { out += Concat(value); }
    void Write(const std::floating_point auto& value) {
        // JSON has no numbers for infinity and NaN, so these go out as texts.
        if (std::isfinite(value)) {
            out += Concat(value);
        } else {
            WriteQuoted(Concat(value));
        }
    }
    // char16_t is an integral type, too, but an exact overload that is no template wins. So a
    // character becomes a text and not a number.
    void Write(char16_t value) { WriteQuoted(FromUtf16({&value, 1})); }
    void Write(const Text& value) {
        // A null Text is told apart from a text without characters, and ReadNull makes a null Text
        // of it again.
        if (value == nullptr) {
            Write(std::monostate());
        } else {
            WriteQuoted(value);
        }
    }
    void Write(const Bytes& value) { WriteQuoted(Base64(value)); }
    void Write(const Decimal& value) { out += value.ToString(); }
    void Write(const Value::Enum& value) { out += Concat(value.number); }
    void Write(const Value& value) {
        // Calls the overload for whatever the Value holds. Lists and maps come back here for their
        // elements.
        std::visit([this](const auto& held) { Write(held); }, value.AsVariant());
    }
    // Takes the types that have no overload of their own; they need a ToString().
    void Write(const auto& value) { WriteQuoted(value.ToString()); }

    void Write(const Value::List& list) {
        OpenContainer('[');
        for (auto& element : list) {
            BeginElement();
            Write(element);
        }
        CloseContainer(']');
    }
    void Write(const Value::Map& map) {
        OpenContainer('{');
        for (auto& [key, value] : map) {
            WriteName(key);
            Write(value);
        }
        CloseContainer('}');
    }
    void Write(const Ref<Object>& object) {
        auto record = object.As<Record>();
        if (!record) throw NotSupported(TypeName(*object) + " is no record: it has no JSON");
        // Nothing tells a reader what a Value holds, so without a declared type "$type" is written
        // in any case.
        WriteRecord(*record, /*declared=*/nullptr);
    }

    void WriteValue(const ValueType& type, const void* value) {
        switch (type.kind) {
            case Kind::Enum: return WriteValue(*type.element, value);
            case Kind::Record:
                // A null reference has no record to look at and becomes null. Otherwise the
                // field's type goes along, so that WriteRecord can tell whether the record is of a
                // derived one.
                if (auto* record = type.peek(value)) return WriteRecord(*record, type.record);
                return Write(std::monostate());
            case Kind::Optional:
                if (type.Count(value)) return WriteValue(*type.element, type.At(value, 0));
                return Write(std::monostate());
            case Kind::List:
            case Kind::Set:
                OpenContainer('[');
                for (size_t i = 0, count = type.Count(value); i < count; ++i) {
                    BeginElement();
                    WriteValue(*type.element, type.At(value, i));
                }
                return CloseContainer(']');
            case Kind::Map:
                OpenContainer('{');
                for (size_t i = 0, count = type.Count(value); i < count; ++i) {
                    // The key is written on its own first, to see whether it comes out as a text.
                    // One that begins with a quote is already escaped and is copied; a bare 7
                    // becomes "7" through WriteName.
                    JsonWriter key(/*indented=*/false);
                    key.WriteValue(*type.key, type.KeyAt(value, i));
                    // A key must be a text, so a number gets quotes.
                    if (key.out.starts_with('"')) {
                        BeginElement();
                        out += key.out + (_indented ? ": " : ":");
                    } else {
                        WriteName(key.out);
                    }
                    WriteValue(*type.element, type.At(value, i));
                }
                return CloseContainer('}');
            default:
                WithHeldType(
                    type.kind, [&]<class T>(std::type_identity<T>) { Write(*static_cast<const T*>(value)); });
        }
    }

    // `declared` is the type that a reader expects, null if it expects none.
    void WriteRecord(const Record& record, const RecordType* declared) {
        auto& type = record.recordType();
        OpenContainer('{');
        if (&type != declared) {
            WriteName("$type");
            // The short name is enough only if RecordType::Named leads from it back to this very
            // type. Otherwise the reader would make another type or none, so the full name is
            // written.
            WriteQuoted(RecordType::Named(type.Name()) == &type ? type.Name() : type.FullName());
        }
        for (auto* field : type.Fields()) {
            WriteName(field->name);
            field->Read(record, [&](const void* value) { WriteValue(*field->type, value); });
        }
        CloseContainer('}');
    }

private:
    void WriteQuoted(std::string_view text) {
        out += '"';
        while (!text.empty()) {
            // Takes one code point off the front of `text`, which is what brings the loop to its
            // end.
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

    void OpenContainer(char bracket) {
        out += bracket;
        ++_depth;
        _isContainerEmpty = true;
    }
    // Writes what stands before each element or member.
    void BeginElement() {
        // Only the first element finds the flag true, and it clears it; each later one gets a
        // comma in front.
        if (!std::exchange(_isContainerEmpty, false)) out += ',';
        BreakLine();
    }
    void WriteName(std::string_view name) {
        BeginElement();
        WriteQuoted(name);
        out += _indented ? ": " : ":";
    }
    void CloseContainer(char bracket) {
        // The level goes down before the line breaks, so that the bracket lines up with the line
        // that opened it.
        --_depth;
        // An empty container stays on one line, as []. The flag becomes false in either case,
        // because the outer container now has at least this element. That is why one flag serves
        // all levels: in [[],1] the inner bracket clears it, and the 1 gets its comma.
        if (!std::exchange(_isContainerEmpty, false)) BreakLine();
        out += bracket;
    }
    void BreakLine() {
        if (_indented) out.append("\n").append(2 * _depth, ' ');
    }

    bool _indented;
    bool _isContainerEmpty = false;  // true while the innermost container is empty
    size_t _depth = 0;
};

}

std::string ToJson(const Value& value, bool indented) {
    JsonWriter writer(indented);
    writer.Write(value);
    // `out` is a member, so without std::move the return would copy it.
    return std::move(writer.out);
}
std::string ToJson(const ValueType& type, const void* value, bool indented) {
    JsonWriter writer(indented);
    writer.WriteValue(type, value);
    return std::move(writer.out);
}
std::string ToJson(const Record& record, bool indented) {
    JsonWriter writer(indented);
    // Naming the record's own type as the declared one leaves out "$type", but only at the top.
    // Records within it still get theirs where they differ from their field's type.
    writer.WriteRecord(record, &record.recordType());
    return std::move(writer.out);
}

// ---- Values to records ----

namespace {

// The exception within JsonReader. On its way up, each level puts its own step in front of `path`.
struct Fault {
    // The path begins with a point if its first step is a member: ".Players[2].Score". FromJson
    // removes this point.
    std::string path, message;
};

// Reads one part of a value. If that fails, step(), such as "[3]", is put in front of the fault's path.
template <class F>
void ReadPart(const F& step, Callee<void()> read) {
    try {
        read();
    } catch (Fault& fault) {
        // The innermost step comes first: ".Score", then "[2].Score", then ".Players[2].Score".
        // step() runs only after a fault, so reading without one builds no such strings.
        fault.path = step() + fault.path;
        throw;
    }
}

// How messages for people who edit a file describe what stands in it.
std::string Described(const Value& node) {
    // Containers are only named, since their whole JSON could fill pages. Plain values are shown
    // as they stand in the text.
    if (node.Is<Value::List>()) return "a list in [ ]";
    if (node.Is<Value::Map>()) return "an object in { }";
    return ToJson(node);
}

class JsonReader {
public:
    explicit JsonReader(bool strict) : _strict(strict) {}

    void Read(const Value& node, const ValueType& type, void* to) {
        // Nulls are handled before the kinds are told apart, so the cases below can count on a
        // value.
        if (node.None()) return ReadNull(type, to);
        switch (type.kind) {
            case Kind::Record: return ReadRecord(node, type, to);
            case Kind::Optional:
                // add() appends, so the old content has to go first. If the new value then turns
                // out to be faulty, the old one is lost; the same holds for lists, sets and maps.
                type.clear(to);
                type.add(to, [&](void*, void* value) { Read(node, *type.element, value); });
                return;
            case Kind::List:
            case Kind::Set: {
                type.clear(to);
                size_t i = 0;
                for (auto& element : Expect<Value::List>(node, "a list in [ ]")) {
                    ReadPart([&] { return Concat('[', i, ']'); },
                        [&] {
                            type.add(to, [&](void*, void* value) { Read(element, *type.element, value); });
                        });
                    ++i;
                }
                return;
            }
            case Kind::Map:
                type.clear(to);
                for (auto& [name, element] : Expect<Value::Map>(node, "an object in { }")) {
                    ReadPart([&] { return Concat("[\"", name, "\"]"); },
                        [&] {
                            type.add(to, [&](void* key, void* value) {
                                // The name is read like any other value. So "7" can become a
                                // number, and the name of an enumeration's member can serve as a
                                // key.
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
        auto& members = Expect<Value::Map>(node, "an object in { }");
        auto* actual = type.record;
        if (auto& name = node["$type"]; !name.None()) {
            // A name in the text chooses the type, so it must derive from the declared one.
            // Otherwise `to` would refer to a record of a type that its users don't expect.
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
        // This comes after "$type" was looked at, since a derived type named there may well be a
        // concrete one. It also catches a "$type" that itself names an abstract type.
        if (actual->IsAbstract()) {
            throw Fault{"", Concat("\"$type\" must say which ", actual->Name(), " this is")};
        }
        // Every record is made anew. Members that the text leaves out have the values that New()
        // gives them, not those of a record that `to` held before.
        auto record = actual->New();
        for (auto& [name, value] : members) {
            if (name == "$type") continue;
            auto* field = FindField(*actual, name);
            if (!field && _strict) {
                auto names = actual->Fields() | std::views::transform(&Field::name);
                throw Fault{
                    "." + name.Str(), Concat("nobody reads this name. Possible here: ", Join(names, ", "))};
            }
            if (!field) continue;
            ReadPart([&] { return "." + name.Str(); },
                [&] { field->Change(*record, [&](void* member) { Read(value, *field->type, member); }); });
        }
        // Set last, so after a fault in one of the members `to` still refers to its old record.
        type.Set(to, record);
    }

    const Field* FindField(const RecordType& type, std::string_view name) {
        // The exact name goes first, so that it wins over a field whose name differs only in case.
        if (auto* field = type.Find(name)) return field;
        if (_strict) return nullptr;
        auto& fields = type.Fields();
        auto found =
            std::ranges::find_if(fields, [&](auto* field) { return EqualIgnoreCase(field->name, name); });
        return found == fields.end() ? nullptr : *found;
    }

    void ReadPlain(const Value& node, const ValueType& type, void* to) try {
        auto& storedType = type.kind == Kind::Enum ? *type.element : type;
        Value number;
        // An enumeration's member may be given by its name.
        if (auto* name = std::get_if<Text>(&node.AsVariant()); name && type.names) {
            // `number` stays empty if the name isn't known. The text itself is then converted
            // below, which lets "3" stand for the member with the number 3.
            if (auto member = type.names().ValueOf(*name, /*ignoreCase=*/true)) number = *member;
        }
        WithHeldType(storedType.kind, [&]<class T>(std::type_identity<T>) {
            auto& value = number.None() ? node : number;
            if constexpr (std::integral<T> && !std::same_as<T, bool>) {
                // Whole numbers with a fraction are refused in both modes instead of being cut:
                // 2.5 is a fault. 3.0 passes here, and only `strict` stops it below.
                if (auto* real = std::get_if<double>(&value.AsVariant());
                    real && *real != std::trunc(*real)) {
                    throw FormatError(Concat(*real, " is no whole number"));
                }
                // The tree no longer shows how a number was written, but 1.000 has become a double
                // and 1000 an int64. In a text the point itself can be looked for.
                const bool hasPoint = value.Is<double>() ||
                    (value.Is<Text>() && value.As<Text>().View().find('.') != std::string_view::npos);
                if (_strict && hasPoint) {  // many people write a thousand as 1.000
                    throw FormatError("a whole number has no point here: a thousand is 1000, not 1.000");
                }
            }
            if constexpr (std::same_as<T, DateTime>) {
                // Dates in other forms give nothing here and go on to the general conversion.
                if (auto date = ParseMillisecondsDate(value.ToText())) {
                    *static_cast<T*>(to) = *date;
                    return;
                }
            }
            *static_cast<T*>(to) = value.To<T>();
        });
    } catch (const Exception& e) {
        // A conversion knows nothing of the path, so its exception becomes a Fault, the only type
        // to which ReadPart adds steps. For a name that a strict enumeration doesn't have, a list
        // of the possible ones replaces the message.
        if (auto* name = std::get_if<Text>(&node.AsVariant()); name && type.names && _strict) {
            auto names = type.names().Members() | std::views::transform(&EnumTable::Member::name);
            throw Fault{"", Concat("\"", *name, "\" is none of: ", Join(names, ", "))};
        }
        throw Fault{"", e.Message()};
    }

    // Reads "/Date(1700000000000)/": milliseconds since 1970 in UTC. An offset such as "+0100" may follow
    // them, but doesn't change the moment.
    static std::optional<DateTime> ParseMillisecondsDate(std::string_view text) {
        constexpr std::string_view start = "/Date(", end = ")/";
        if (!text.starts_with(start) || !text.ends_with(end)) return std::nullopt;
        text = text.substr(start.size(), text.size() - start.size() - end.size());
        // The search for the offset starts at the second character, because a minus at the first
        // belongs to the number: moments before 1970 are negative. "-5000+0100" gives -5000.
        auto milliseconds = ParseNumber<int64_t>(text.substr(0, text.find_first_of("+-", 1)));
        if (!milliseconds) return std::nullopt;
        return DateTime(DateTime::UnixEpochTicks, DateTimeKind::Utc).AddMilliseconds(double(*milliseconds));
    }

    template <class T>
    const T& Expect(const Value& node, std::string_view expected) {
        // The result refers into `node`, which must outlive its use.
        if (auto* held = std::get_if<T>(&node.AsVariant())) return *held;
        throw Fault{"", Concat(Described(node), " stands where ", expected, " belongs")};
    }

    bool _strict;
};

}

void FromJson(const Value& tree, const ValueType& type, void* to, bool strict) try {
    JsonReader(strict).Read(tree, type, to);
} catch (const Fault& fault) {
    std::string_view path = fault.path;
    // The point of the first member separates nothing, so it goes. A fault at the very top has no
    // path, and its message stands alone.
    if (path.starts_with('.')) path.remove_prefix(1);
    throw FormatError(path.empty() ? fault.message : Concat(path, ": ", fault.message));
}

Ref<Record> FromJson(std::string_view text, const RecordType& type, bool strict) {
    // `to` is a Ref<Record> here, whatever `type` is.
    ValueType declared{.kind = Kind::Record, .record = &type, .put = [](void* ref, Ref<Record>&& value) {
                           *static_cast<Ref<Record>*>(ref) = std::move(value);
                       }};
    // Stays null if the text is just null, so callers must expect that.
    Ref<Record> record;
    FromJson(ParseJson(text, strict), declared, &record, strict);
    return record;
}

}
