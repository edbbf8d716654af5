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

// Compares the beginning of a text with a pattern, one step after the other.
struct Match {
    std::string_view text;
    size_t read = 0;      // the characters that fit the pattern
    size_t complete = 0;  // the length of the longest token that was found

    // Reads one character if it is among these.
    bool One(std::string_view of) {
        bool fits = read < text.size() && of.find(text[read]) != of.npos;
        if (fits) ++read;
        return fits;
    }
    // Reads one or more of these characters.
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
        case LIST:
            // This only fits lists of two texts of which the second has one letter, such as
            // "gold","s". The parser reads all others.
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

// A token and its text.
struct Word {
    PredicateToken token;
    std::string_view text;
};

// Splits a text into tokens. The longest one wins. If several are equally long, the first in
// PredicateToken wins. If none fits, the characters up to the one that doesn't fit are dropped.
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
        auto whole = Expression();
        if (Next() != END) Complain("too much");
        return whole;
    }

private:
    static bool IsComparison(PredicateToken token) { return (token >= GT && token <= NEQ) || token == IN; }
    static bool IsConnective(PredicateToken token) { return token == AND || token == OR; }
    // Comparisons bind more tightly than AND and OR. Returns 0 if the token is no operator.
    static int PrecedenceOf(PredicateToken token) {
        if (IsComparison(token)) return 2;
        return IsConnective(token) ? 1 : 0;
    }

    PredicateToken Next() const { return _words[_at].token; }
    std::string_view Take() { return _words[_at++].text; }
    void Complain(const char* fault) {
        _complain(std::string(fault) + " at \"" + std::string(_words[_at].text) + "\"");
    }
    // Whether the next word can follow an operand. After a fault in an operand,
    // the parser goes on there.
    bool AtEndOfOperand() const {
        return IsComparison(Next()) || IsConnective(Next()) || Next() == END ||
            (Next() == RPAREN && _depth > 0);
    }

    // Parses an expression whose operators have at least this precedence.
    PredicateNode Expression(int minPrecedence = 1) {
        static constexpr int MaxOperators = 1000;  // each one adds a level to the tree
        PredicateNode left;
        if (!Operand(left)) return left;
        for (;;) {
            const int precedence = PrecedenceOf(Next());
            if (precedence < minPrecedence) return left;
            ++_operators;
            if (_operators > MaxOperators) throw FormatError("Too many operators");
            PredicateNode operation{Next(), {}, std::make_unique<PredicateNode>(std::move(left)), nullptr};
            Take();
            operation.right = std::make_unique<PredicateNode>(Expression(precedence + 1));
            left = std::move(operation);
        }
    }

    // Returns false if the operand is missing. Then the node's kind is END.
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
            case LPAREN: node = Parentheses(); return true;
            case LBRA: List(node); return true;
            default:
                node.kind = END;
                Complain("an operand is missing");
                while (!AtEndOfOperand()) Take();
                return false;
        }
        node.text = Take();
        return true;
    }

    PredicateNode Parentheses() {
        static constexpr int MaxDepth = 100;
        if (_depth == MaxDepth) throw FormatError("Too many parentheses");
        ++_depth;
        Take();
        PredicateNode content = Expression();
        if (Next() != RPAREN) {
            Complain("\")\" is missing");
            if (Next() != END && _words[_at + 1].token == RPAREN) Take();
        }
        if (Next() == RPAREN) Take();
        --_depth;
        return content;
    }

    // Most lists don't fit the pattern of LIST. They go on until something
    // follows that ends an operand.
    void List(PredicateNode& node) {
        node.kind = LIST;
        node.text = Take();
        const bool fitsPattern = Next() == LIST && _words[_at + 1].token == RBRA;
        if (fitsPattern) {
            node.text += Take();
            node.text += Take();
        } else {
            while (!AtEndOfOperand()) node.text += Take();
        }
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
