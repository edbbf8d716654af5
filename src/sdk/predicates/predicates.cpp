/*
 * Evaluates a predicate in two steps: the parser builds a tree from the text, and Evaluation walks
 * it recursively. Attributes are read through the registered namespaces at the moment the walk
 * reaches them. A value can also be absent, which comparisons accept but AND, OR and the final
 * result don't. Failures of either step are exceptions, and Eval() turns them into a logged and
 * reported false.
 */
#include "sdk/predicates/predicates.h"

#include "base/encoding.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/core/logger.h"
#include "sdk/core/native_info.h"
#include "sdk/predicates/syntax.h"

namespace Corvane {

using enum PredicateToken;

namespace {

// ---- Facts about the device ----

Value DeviceFact(const Text& key) {
    // The table holds functions, so each fact is read anew whenever a predicate asks for it. Keys
    // are case-sensitive. Where a text is escaped here, the predicate has to contain the escaped
    // form.
    static const std::pair<std::string_view, Value (*)()> facts[] = {
        {"IsRooted", [] { return Value(NativeInfo::IsRooted()); }},
        {"DeviceModel", [] { return Value(UrlEscape(NativeInfo::GetDeviceModel(true))); }},
        {"DeviceBrand", [] { return Value(UrlEscape(NativeInfo::GetDeviceBrand())); }},
        {"AppVersion", [] { return Value(NativeInfo::GetAppVersion()); }},
        {"OSName", [] { return Value(UrlEscape(NativeInfo::GetOSName())); }},
        {"OSVersionShort", [] { return Value(UrlEscape(NativeInfo::GetOSVersionShort())); }},
        {"Locale", [] { return Value(UrlEscape(NativeInfo::GetLocale())); }},
        {"PushEnabled", [] { return Value(NativeInfo::GetPushNotificationsEnabled()); }},
        {"TimeZoneOffset", [] { return Value(NativeInfo::GetTimeZoneOffset()); }},
        {"NetworkState", [] { return Value(NativeInfo::GetNetworkType()); }},
        {"NetworkType", [] { return Value(NativeInfo::GetNetworkType()); }},
        {"batteryLevel", [] { return Value(NativeInfo::GetBatteryLevel()); }},
        {"operatingSystem", [] { return Value(NativeInfo::GetOSVersion()); }},
        {"deviceUniqueIdentifier", [] { return Value(NativeInfo::GetDeviceID()); }},
    };
    for (auto& [name, read] : facts) {
        if (key == name) return read();
    }
    return {};
}

// ---- Operands ----

// Splits a list such as ["gold","silver"] or [1,2]. Its elements are always texts.
Value::List SplitList(std::string_view text) {
    auto strip = [](std::string_view from, std::string_view chars) {
        size_t first = from.find_first_not_of(chars);
        return first == from.npos ? std::string_view()
                                  : from.substr(first, from.find_last_not_of(chars) - first + 1);
    };
    Value::List elements;
    // ["gold","silver"] loses its brackets, is split at the comma, and then each piece loses its
    // quotes: gold and silver.
    for (auto& piece : Split(strip(Trim(text), "[]"), ",", true)) elements.push_back(strip(piece, "\""));
    return elements;
}

// Converts all numbers to double, the only type of number in conditions.
Value ToDoubleIfNumber(Value value) {
    return std::visit(
        [&]<class T>(const T& content) -> Value {
            // In C++, bool and char16_t are arithmetic types too. Without the exclusions, a true
            // attribute would become 1 and no longer count as yes or no.
            if constexpr (std::is_arithmetic_v<T> && !std::same_as<T, bool> && !std::same_as<T, char16_t>) {
                return double(content);
            } else {
                return value;
            }
        },
        value.AsVariant());
}

// Writes a value as it stands in a list.
Text ToListElement(const Value& value) {
    if (!value.Is<double>()) return value.ToText();
    char digits[32];
    // List elements are texts, so a number must look the way it is written there: 1.0 becomes "1"
    // and 2.5 becomes "2.5". Fifteen digits hide rounding errors. The longest result has 22
    // characters: sign, 15 digits, point and an exponent such as E+308.
    snprintf(digits, sizeof digits, "%.15G", value.As<double>());
    return digits;
}

// ---- Evaluating ----

struct Evaluation {
    const OrderedMap<Text, Predicates::Attributes>& namespaces;

    Value Evaluate(const PredicateNode& node) const {
        switch (node.kind) {
            case TRUE: return true;
            case FALSE: return false;
            case DECIMAL: return *ParseNumber<double>(node.text);
            // The token always includes both quotes, which are cut off here.
            case STRING: return std::string_view(node.text).substr(1, node.text.size() - 2);
            case LIST: return SplitList(node.text);
            case NAMESPACE: return ReadAttribute(node.text);
            // The right side is evaluated only if the left one is true. So an unknown namespace
            // there does no harm in "FALSE AND Foo:x = 1".
            case AND: return IsTrue(*node.left) && IsTrue(*node.right);
            case OR: return IsTrue(*node.left) || IsTrue(*node.right);
            case IN: return IsIn(node);
            // A missing operand counts as an absent value. That makes "User:level =" true, as both
            // sides are absent.
            case END: return {};
            default: return Compare(node);
        }
    }

    // Nothing is converted to bool: 5 and the text "TRUE" both throw, and so does an absent value.
    bool IsTrue(const PredicateNode& node) const {
        Value value = Evaluate(node);
        if (!value.Is<bool>()) {
            throw InvalidCast(value.None() ? "Nothing is known where yes or no is wanted"
                                           : Concat(value.ToText(), " is neither true nor false"));
        }
        return value.As<bool>();
    }

private:
    Value ReadAttribute(std::string_view text) const {
        size_t colon = text.find(':');
        auto* attributes = namespaces.Find(text.substr(0, colon));
        if (!attributes) {
            throw InvalidArgument(Concat("Invalid namespace processor :", text.substr(0, colon)));
        }
        // Integers become doubles here, because literals are doubles and Compare() orders only
        // doubles. An attribute of 12 can thus equal the literal 12.
        return ToDoubleIfNumber((*attributes)(text.substr(colon + 1)));
    }

    bool IsIn(const PredicateNode& node) const {
        // The right side comes first, so if both sides fail, the error names the one on the right.
        Value list = Evaluate(*node.right);
        Value element = Evaluate(*node.left);
        // An absent list contains nothing. Any other value that isn't a list makes the evaluation
        // fail in the next step.
        if (list.None()) return false;
        auto& elements = list.As<Value::List>();
        // An absent element is in no list, not even in one with an empty text.
        return std::ranges::find(elements, Value(ToListElement(element))) != elements.end() &&
            !element.None();
    }

    bool Compare(const PredicateNode& node) const {
        Value left = Evaluate(*node.left);
        Value right = Evaluate(*node.right);
        // Two absent values are equal, and an absent one differs from any number. Since lists are
        // never equal, [1] != [1] is true.
        bool areEqual = left == right && !left.Is<Value::List>();  // lists are never equal
        if (node.kind == EQ) return areEqual;
        if (node.kind == NEQ) return !areEqual;
        // Only numbers have an order. For other operands, all four comparisons are false without
        // an error, so "2" > 1 and "2" <= 1 are both false.
        if (!left.Is<double>() || !right.Is<double>()) return false;
        const double a = left.As<double>();
        const double b = right.As<double>();
        switch (node.kind) {
            case GT: return a > b;
            case GE: return a >= b;
            case LT: return a < b;
            default: return a <= b;
        }
    }
};

}

Predicates::Predicates() {
    // Without this entry, a predicate that mentions User: would fail as an unknown namespace. Now
    // its attributes are merely absent.
    AddNamespace("User", [](const Text&) { return Value(); });
    AddNamespace("Device", &DeviceFact);
}

void Predicates::AddNamespace(const Text& name, Attributes attributes) {
    _namespaces.Set(name, std::move(attributes));
}

bool Predicates::Eval(const Text& predicate) const {
    if (Trim(predicate).empty()) return true;
    try {
        // Parsing belongs inside the try block, since too many operators or parentheses throw.
        // Smaller faults only reach this callback, and the parser goes on with the rest.
        auto tree = ParsePredicate(predicate, [&](const std::string& fault) {
            QDLogger::LogWarning(Concat("In the predicate ", predicate, ": ", fault), "RULE-ENGINE");
        });
        return Evaluation{_namespaces}.IsTrue(tree);
    } catch (const std::exception& failure) {
        QDLogger::LogError(
            Concat("Error while eval predicate: ", predicate, " with error: ", failure.what()));
        Service<IErrorReporterApi>()->ReportException(failure, "[RULE-ENGINE]", {{"predicate", predicate}});
        return false;
    }
}

}
