#include "sdk/predicates/syntax.h"

namespace Corvane {

using enum PredicateToken;

namespace {

// ---- Tokens ----

constexpr std::string_view literals[] = {"AND", "OR", "TRUE", "FALSE", "true", "false", ">", ">=", "<",
    "<=", "=", "!=", "(", ")", "[", "]", "IN", ","};

constexpr std::string_view digits = "0123456789";
constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
constexpr std::string_view keyLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-.";
constexpr std::string_view blanks = "\t\n\f\r ";

// Follows one pattern through the text, as far as it goes.
struct Match {
    std::string_view text;
    size_t read = 0;      // characters that fit
    size_t complete = 0;  // up to here they are a whole token

    bool One(std::string_view of) {
        bool fits = read < text.size() && of.find(text[read]) != of.npos;
        read += fits;
        return fits;
    }
    bool Some(std::string_view of) {
        if (!One(of)) return false;
        while (One(of)) {}
        return true;
    }
    void Done() { complete = read; }
};

Match Try(PredicateToken token, std::string_view text) {
    Match m{text};
    switch (token) {
        case DECIMAL:
            m.One("-");
            if (m.Some(digits)) m.Done();
            if (m.complete && m.One(".") && m.Some(digits)) m.Done();
            break;
        case NAMESPACE:
            if (m.Some(letters) && m.One(":") && m.Some(keyLetters)) m.Done();
            break;
        case LIST:  // "gold","s" or "gold"": no more than that was ever meant to be a list
            if (m.One("\"") && m.Some(letters) && m.One("\"")) {
                while (!m.One("\"")) {
                    if (!m.One(",") || !m.One("\"") || !(m.One(letters) || m.One("_"))) return m;
                }
                m.Done();
            }
            break;
        case STRING:
            if (m.One("\"")) {
                m.read = std::min(text.find('"', 1), text.size());
                if (m.One("\"")) m.Done();
            }
            break;
        case WS:
            if (m.Some(blanks)) m.Done();
            break;
        default:
            for (char c : literals[int(token)]) {
                if (!m.One({&c, 1})) return m;
            }
            m.Done();
    }
    return m;
}

struct Word {
    PredicateToken token;
    std::string_view text;
};

// The longest token wins, of equal ones the first. Where none is complete, all goes that was read for it, and the
// character at which it failed.
std::vector<Word> Words(std::string_view text, const std::function<void(std::string)>& complain) {
    std::vector<Word> words;
    while (!text.empty()) {
        Word longest{END, {}};
        size_t read = 0;
        for (int token = 0; token < int(END); ++token) {
            auto match = Try(PredicateToken(token), text);
            read = std::max(read, match.read);
            if (match.complete > longest.text.size()) {
                longest = {PredicateToken(token), text.substr(0, match.complete)};
            }
        }
        if (longest.token == END) {
            auto dropped = text.substr(0, read + 1);
            complain("\"" + std::string(dropped) + "\" is no part of a predicate");
            text.remove_prefix(dropped.size());
            continue;
        }
        if (longest.token != WS) words.push_back(longest);
        text.remove_prefix(longest.text.size());
    }
    words.push_back({END, "its end"});
    return words;
}

// ---- The tree ----

class Parser {
public:
    Parser(std::vector<Word> words, const std::function<void(std::string)>& complain)
        : _words(std::move(words)), _complain(complain) {}

    PredicateNode Parse() {
        auto whole = Expression(0);
        if (Next() != END) Complain("too much");
        return whole;
    }

private:
    static bool IsComparison(PredicateToken token) { return (token >= GT && token <= NEQ) || token == IN; }
    static bool IsJoint(PredicateToken token) { return token == AND || token == OR; }

    PredicateToken Next() const { return _words[_at].token; }
    std::string_view Take() { return _words[_at++].text; }
    void Complain(const char* fault) {
        _complain(std::string(fault) + " at \"" + std::string(_words[_at].text) + "\"");
    }
    // What may follow an operand: there a fault within it ends.
    bool AtEndOfOperand() const {
        return IsComparison(Next()) || IsJoint(Next()) || Next() == END || (Next() == RPAREN && _depth > 0);
    }

    // Operators that bind at least as tightly as `level`: comparisons 7, joints 6.
    PredicateNode Expression(int level) {
        PredicateNode left;
        if (!Operand(left)) return left;
        for (;;) {
            int binds = IsComparison(Next()) ? 7 : IsJoint(Next()) ? 6 : -1;
            if (binds < level) return left;
            if (++_operators > 1000) throw FormatError("Too many operators");  // each is a level of the tree
            PredicateNode both{Next(), {}, std::make_unique<PredicateNode>(std::move(left)), nullptr};
            Take();
            both.right = std::make_unique<PredicateNode>(Expression(binds + 1));
            left = std::move(both);
        }
    }

    bool Operand(PredicateNode& node) {
        node.kind = Next();
        switch (Next()) {
            case TRUE_LOWER: node.kind = TRUE; break;
            case FALSE_LOWER: node.kind = FALSE; break;
            case TRUE:
            case FALSE:
            case DECIMAL:
            case NAMESPACE:
            case STRING: break;
            case LPAREN: return Parentheses(node);
            case LBRA: return List(node);
            default:
                node.kind = END;
                Complain("an operand is missing");
                while (!AtEndOfOperand()) Take();
                return false;
        }
        node.text = Take();
        return true;
    }

    bool Parentheses(PredicateNode& node) {
        if (_depth == 100) throw FormatError("Too many parentheses");
        ++_depth;
        Take();
        node = Expression(0);
        if (Next() != RPAREN) {
            Complain("\")\" is missing");
            if (Next() != END && _words[_at + 1].token == RPAREN) Take();
        }
        if (Next() == RPAREN) Take();
        --_depth;
        return true;
    }

    // Nearly every list breaks the rule of LIST; it then reaches as far as its operand.
    bool List(PredicateNode& node) {
        node.kind = LIST;
        node.text = Take();
        bool regular = Next() == LIST && _words[_at + 1].token == RBRA;
        for (int taken = 0; regular ? taken < 2 : !AtEndOfOperand(); ++taken) node.text += Take();
        return true;
    }

    std::vector<Word> _words;
    const std::function<void(std::string)>& _complain;
    size_t _at = 0;
    int _depth = 0;  // open parentheses
    int _operators = 0;
};

}

PredicateNode ParsePredicate(std::string_view text, const std::function<void(std::string)>& complain) {
    return Parser(Words(text, complain), complain).Parse();
}

}
