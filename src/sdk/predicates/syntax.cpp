#include "sdk/predicates/syntax.h"

namespace Corvane {

using enum PredicateToken;

namespace {

// ---- Tokens ----

constexpr std::string_view Literals[] = {"AND", "OR", "TRUE", "FALSE", "true", "false", ">", ">=", "<",
    "<=", "=", "!=", "(", ")", "[", "]", "IN", ","};

constexpr std::string_view Digits = "0123456789";
constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
constexpr std::string_view KeyLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-.";
constexpr std::string_view Blanks = "\t\n\f\r ";

// Compares the beginning of a text with a pattern, one step after the other.
struct Match {
    std::string_view text;
    size_t readLength = 0;      // the characters that fit the pattern
    size_t completeLength = 0;  // the length of the longest token that was found

    // Reads one character if it is among these.
    bool ReadOne(std::string_view chars) {
        bool fits = readLength < text.size() && chars.find(text[readLength]) != chars.npos;
        if (fits) ++readLength;
        return fits;
    }
    // Reads one or more of these characters.
    bool ReadSome(std::string_view chars) {
        if (!ReadOne(chars)) return false;
        while (ReadOne(chars)) {}
        return true;
    }
    void MarkComplete() { completeLength = readLength; }
};

Match MatchToken(PredicateToken token, std::string_view text) {
    Match match{text};
    switch (token) {
        case DECIMAL:
            match.ReadOne("-");
            if (match.ReadSome(Digits)) match.MarkComplete();
            if (match.completeLength && match.ReadOne(".") && match.ReadSome(Digits)) match.MarkComplete();
            break;
        case NAMESPACE:
            if (match.ReadSome(Letters) && match.ReadOne(":") && match.ReadSome(KeyLetters)) {
                match.MarkComplete();
            }
            break;
        case LIST:
            // This only fits lists of two texts of which the second has one letter, such as
            // "gold","s". The parser reads all others.
            if (match.ReadOne("\"") && match.ReadSome(Letters) && match.ReadOne("\"")) {
                while (!match.ReadOne("\"")) {
                    if (!match.ReadOne(",") || !match.ReadOne("\"") ||
                        !(match.ReadOne(Letters) || match.ReadOne("_"))) {
                        return match;
                    }
                }
                match.MarkComplete();
            }
            break;
        case STRING:
            if (match.ReadOne("\"")) {
                match.readLength = std::min(text.find('"', 1), text.size());
                if (match.ReadOne("\"")) match.MarkComplete();
            }
            break;
        case WS:
            if (match.ReadSome(Blanks)) match.MarkComplete();
            break;
        default:
            for (char c : Literals[int(token)]) {
                if (!match.ReadOne({&c, 1})) return match;
            }
            match.MarkComplete();
    }
    return match;
}

// A token and its text.
struct Word {
    PredicateToken token;
    std::string_view text;
};

// Splits a text into tokens. The longest one wins. If several are equally long, the first in
// PredicateToken wins. If none fits, the characters up to the one that doesn't fit are dropped.
std::vector<Word> SplitIntoWords(std::string_view text, const std::function<void(std::string)>& reportFault) {
    std::vector<Word> words;
    while (!text.empty()) {
        Word longest{END, {}};
        size_t fittingLength = 0;
        for (int token = 0; token < int(END); ++token) {
            auto match = MatchToken(PredicateToken(token), text);
            fittingLength = std::max(fittingLength, match.readLength);
            if (match.completeLength > longest.text.size()) {
                longest = {PredicateToken(token), text.substr(0, match.completeLength)};
            }
        }
        if (longest.token == END) {
            auto droppedText = text.substr(0, fittingLength + 1);
            reportFault("\"" + std::string(droppedText) + "\" is no part of a predicate");
            text.remove_prefix(droppedText.size());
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
    Parser(std::vector<Word> words, const std::function<void(std::string)>& reportFault)
        : _words(std::move(words)), _reportFault(reportFault) {}

    PredicateNode Parse() {
        auto tree = ParseExpression();
        if (NextToken() != END) ReportFault("too much");
        return tree;
    }

private:
    static bool IsComparison(PredicateToken token) { return (token >= GT && token <= NEQ) || token == IN; }
    static bool IsConnective(PredicateToken token) { return token == AND || token == OR; }
    // Comparisons bind more tightly than AND and OR. Returns 0 if the token is no operator.
    static int PrecedenceOf(PredicateToken token) {
        if (IsComparison(token)) return 2;
        return IsConnective(token) ? 1 : 0;
    }

    PredicateToken NextToken() const { return _words[_position].token; }
    std::string_view ReadWord() { return _words[_position++].text; }
    void ReportFault(const char* fault) {
        _reportFault(std::string(fault) + " at \"" + std::string(_words[_position].text) + "\"");
    }
    // Whether the next word can follow an operand. After a fault in an operand,
    // the parser goes on there.
    bool IsAtEndOfOperand() const {
        return IsComparison(NextToken()) || IsConnective(NextToken()) || NextToken() == END ||
            (NextToken() == RPAREN && _depth > 0);
    }

    // Parses an expression whose operators have at least this precedence.
    PredicateNode ParseExpression(int minPrecedence = 1) {
        static constexpr int MaxOperators = 1000;  // each one adds a level to the tree
        PredicateNode left;
        if (!ParseOperand(left)) return left;
        for (;;) {
            const int precedence = PrecedenceOf(NextToken());
            if (precedence < minPrecedence) return left;
            ++_operatorCount;
            if (_operatorCount > MaxOperators) throw FormatError("Too many operators");
            PredicateNode operation{
                NextToken(), {}, std::make_unique<PredicateNode>(std::move(left)), nullptr};
            ReadWord();
            operation.right = std::make_unique<PredicateNode>(ParseExpression(precedence + 1));
            left = std::move(operation);
        }
    }

    // Returns false if the operand is missing. Then the node's kind is END.
    bool ParseOperand(PredicateNode& node) {
        node.kind = NextToken();
        switch (NextToken()) {
            case TRUE_LOWER: node.kind = TRUE; break;
            case FALSE_LOWER: node.kind = FALSE; break;
            case TRUE:
            case FALSE:
            case DECIMAL:
            case NAMESPACE:
            case STRING: break;
            case LPAREN: node = ParseParentheses(); return true;
            case LBRA: ParseList(node); return true;
            default:
                node.kind = END;
                ReportFault("an operand is missing");
                while (!IsAtEndOfOperand()) ReadWord();
                return false;
        }
        node.text = ReadWord();
        return true;
    }

    PredicateNode ParseParentheses() {
        static constexpr int MaxDepth = 100;
        if (_depth == MaxDepth) throw FormatError("Too many parentheses");
        ++_depth;
        ReadWord();
        PredicateNode content = ParseExpression();
        if (NextToken() != RPAREN) {
            ReportFault("\")\" is missing");
            if (NextToken() != END && _words[_position + 1].token == RPAREN) ReadWord();
        }
        if (NextToken() == RPAREN) ReadWord();
        --_depth;
        return content;
    }

    // Most lists don't fit the pattern of LIST. They go on until something
    // follows that ends an operand.
    void ParseList(PredicateNode& node) {
        node.kind = LIST;
        node.text = ReadWord();
        const bool fitsPattern = NextToken() == LIST && _words[_position + 1].token == RBRA;
        if (fitsPattern) {
            node.text += ReadWord();
            node.text += ReadWord();
        } else {
            while (!IsAtEndOfOperand()) node.text += ReadWord();
        }
    }

    std::vector<Word> _words;
    const std::function<void(std::string)>& _reportFault;
    size_t _position = 0;
    int _depth = 0;  // open parentheses
    int _operatorCount = 0;
};

}

PredicateNode ParsePredicate(std::string_view text, const std::function<void(std::string)>& reportFault) {
    return Parser(SplitIntoWords(text, reportFault), reportFault).Parse();
}

}
