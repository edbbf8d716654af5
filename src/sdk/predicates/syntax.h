// Parses the text of a condition (predicates.h) into a tree.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

enum class PredicateToken : uint8_t {
    // These have only one spelling. syntax.cpp lists the spellings in the same order.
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
    // These follow a pattern.
    DECIMAL,
    NAMESPACE,
    LIST,
    STRING,
    WS,
    END,  // the end of the text
};

// `kind` is one of these:
//
//   AND, OR or a comparison                             The node has two branches.
//   TRUE, FALSE, DECIMAL, NAMESPACE, LIST or STRING     The node has its text.
//   END                                                 The operand is missing.
struct PredicateNode {
    PredicateToken kind = PredicateToken::END;
    std::string text;
    std::unique_ptr<PredicateNode> left, right;
};

// Parts that don't belong in a condition are described to the callback and ignored. Throws FormatError only
// if there are too many operators or parentheses.
PredicateNode ParsePredicate(std::string_view text, const std::function<void(std::string)>& reportFault);

}
