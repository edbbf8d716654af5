// The text of a predicate as a tree.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

enum class PredicateToken : uint8_t {
    // as written
    AND,
    OR,
    TRUE,
    FALSE,
    TRUE_LOWER,
    FALSE_LOWER,
    GT,
    GE,
    LT,
    LE,
    EQ,
    NEQ,
    LPAREN,
    RPAREN,
    LBRA,
    RBRA,
    IN,
    COMMA,
    DECIMAL,
    NAMESPACE,
    LIST,
    STRING,
    WS,
    END,
};

// `kind` is AND, OR or a comparison, which have two branches; TRUE, FALSE, DECIMAL, NAMESPACE, LIST or STRING, which have
// their text; END for an operand that is missing.
struct PredicateNode {
    PredicateToken kind = PredicateToken::END;
    std::string text;
    std::unique_ptr<PredicateNode> left, right;
};

// Never fails: what does not belong there goes to `complain` and is passed over.
PredicateNode ParsePredicate(std::string_view text, const std::function<void(std::string)>& complain);

}
