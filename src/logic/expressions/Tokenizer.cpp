/*
 * Cuts an expression into tokens one character at a time, without looking ahead. A builder holds
 * the text so far and a set of kinds it may still become, and each further character can only
 * narrow that set. For each character the loop asks whether the token ends before it, then adds
 * it, then asks whether the token is now complete. Finishing settles one kind from what is left
 * and empties the builder for the next token. The operator and boolean tables drive both the
 * narrowing and the final choice.
 */
#include "logic/expressions/Tokenizer.h"

#include "base/Error.h"
#include "core/log/BDebug.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace Zelk {

namespace {

struct Spelling {
    std::string_view text;
    TokenType kind;
};

// Several spellings may share a kind, as "||" and "or" do. Where one spelling begins another, as
// ">" begins ">=", the builder waits for the next character before it decides.
constexpr Spelling operatorSpellings[] = {{"(", TokenType::parenthesisOpen},
                                          {")", TokenType::parenthesisClose},
                                          {",", TokenType::coma},
                                          {"+", TokenType::add},
                                          {"-", TokenType::sub},
                                          {"*", TokenType::mult},
                                          {"/", TokenType::div},
                                          {"^", TokenType::pow},
                                          {"||", TokenType::or_},
                                          {"or", TokenType::or_},
                                          {"&&", TokenType::and_},
                                          {"and", TokenType::and_},
                                          {"!", TokenType::not_},
                                          {"not", TokenType::not_},
                                          {">", TokenType::moreThan},
                                          {"<", TokenType::lessThan},
                                          {">=", TokenType::moreOrEqual},
                                          {"<=", TokenType::lessOrEqual},
                                          {"==", TokenType::equal},
                                          {"!=", TokenType::notEqual}};
constexpr Spelling booleanSpellings[] = {{"true", TokenType::trueConst}, {"false", TokenType::falseConst}};

bool IsAnyOf(char sign, std::string_view signs) { return signs.find(sign) != signs.npos; }
bool IsDecimalDigit(char sign) { return sign >= '0' && sign <= '9'; }
bool IsWhiteSpace(char sign) { return IsAnyOf(sign, " \t\n\v\f\r"); }
bool IsQuoteSymbol(char sign) { return sign == '\'' || sign == '"'; }
bool IsOneSymbolOperator(char sign) { return IsAnyOf(sign, "()+-/*^,"); }
char Lowered(char sign) { return sign >= 'A' && sign <= 'Z' ? char(sign - 'A' + 'a') : sign; }
bool StartsName(char sign) { return (Lowered(sign) >= 'a' && Lowered(sign) <= 'z') || sign == '_'; }
// The dot and the colon belong to a name, so "builder:HasBuilding" stays one token.
bool ContinuesName(char sign) { return StartsName(sign) || IsDecimalDigit(sign) || sign == '.' || sign == ':'; }

// Only the text is lowered, so the tables must be written in lower case. "TR" begins "true"; a
// text longer than the spelling does not match, since the lengths then differ.
bool Begins(std::string_view spelling, std::string_view text) {
    return std::ranges::equal(spelling.substr(0, text.size()), text, {}, {}, Lowered);
}

// The kinds that have a spelling which begins with the text.
TokenType KindsBegunBy(const auto& spellings, std::string_view text) {
    TokenType kinds = TokenType::none;
    for (const Spelling& spelling : spellings) {
        if (Begins(spelling.text, text)) kinds |= spelling.kind;
    }
    return kinds;
}

TokenType KindSpeltAs(const auto& spellings, std::string_view text) {
    for (const Spelling& spelling : spellings) {
        if (spelling.text.size() == text.size() && Begins(spelling.text, text)) return spelling.kind;
    }
    return TokenType::none;
}

// One token under construction: its text so far, and the kinds that it can still become.
class TokenBuilder {
public:
    bool IsEmpty() const { return _text.empty(); }

    // White space is dropped only between tokens, which keeps the blanks inside a string. The
    // kinds must be worked out before the sign is appended, because KindsContinuedBy joins the old
    // text and the sign itself.
    void GrowOneChar(char sign) {
        if (IsEmpty() && IsWhiteSpace(sign)) return;
        _possible = IsEmpty() ? KindsStartedBy(sign) : _possible & KindsContinuedBy(sign);
        _text += sign;
    }

    bool EndsBefore(char sign) const {
        // A string takes in everything, operators and blanks included, until IsComplete sees its
        // closing quote.
        if (IsEmpty() || Has(_possible, TokenType::stringConst)) return false;
        if (IsWhiteSpace(sign) || IsOneSymbolOperator(sign)) return true;
        // Digits keep floatNum possible, so this covers whole numbers too. In "1.2.3" the second
        // dot ends "1.2", and the rest then fails as an unidentified token.
        if (Has(_possible, TokenType::floatNum)) return !Has(KindsContinuedBy(sign), TokenType::floatNum);
        if (!IsSpeltAs(operatorSpellings)) return false;
        // An operator ends once the longer text begins no spelling: ">" ends before "5" but not
        // before "=".
        return KindsBegunBy(operatorSpellings, _text + sign) == TokenType::none;
    }

    bool IsComplete() const {
        // A single sign such as "(" or "-" is finished at once, so "-5" becomes two tokens, sub
        // and intNum.
        if (_text.size() < 2) return !IsEmpty() && IsOneSymbolOperator(_text[0]);
        // The closing quote must be the one that opened the string, so an apostrophe may stand
        // between double quotes. The size check above keeps the opening quote from closing itself.
        if (Has(_possible, TokenType::stringConst)) return _text.back() == _text.front();
        // "&&" is complete at its second sign, having one kind left. "or" could still be a method
        // name and waits for the next character or the end.
        return IsSpeltAs(booleanSpellings) || (HasOneKind() && IsSpeltAs(operatorSpellings));
    }

    // Leaves the builder empty.
    ExpressionToken Finish() {
        // The kind must be read before the set is cleared, and the quotes removed before the text
        // is handed over.
        const TokenType kind = FinalKind();
        if (kind == TokenType::stringConst) Unquote();
        _possible = TokenType::none;
        return {kind, std::exchange(_text, {})};
    }

private:
    // Relies on each TokenType other than none having a bit of its own.
    bool HasOneKind() const { return std::has_single_bit(unsigned(_possible)); }
    bool IsSpeltAs(const auto& spellings) const { return HasAny(_possible, KindSpeltAs(spellings, _text)); }

    static TokenType KindsStartedBy(char sign) {
        // A number starts as both kinds; a dot later removes intNum, and without one FinalKind
        // settles on intNum.
        if (IsDecimalDigit(sign)) return TokenType::intNum | TokenType::floatNum;
        if (IsQuoteSymbol(sign)) return TokenType::stringConst;
        return WordsBegunBy({&sign, 1}) | (StartsName(sign) ? TokenType::methodCall : TokenType::none);
    }

    static TokenType WordsBegunBy(std::string_view text) {
        return KindsBegunBy(operatorSpellings, text) | KindsBegunBy(booleanSpellings, text);
    }

    TokenType KindsContinuedBy(char sign) const {
        // The length of "false". Longer texts match no spelling, so they skip the search; a longer
        // word in the tables needs a larger number here.
        constexpr size_t longestWord = 5;
        // Allowed for any sign, but the caller intersects this with the present set, so it
        // survives only in a token that began with a quote.
        TokenType kinds = TokenType::stringConst;
        if (_text.size() < longestWord) kinds |= WordsBegunBy(_text + sign);
        if (IsDecimalDigit(sign)) kinds |= TokenType::intNum | TokenType::floatNum;
        if (sign == '.' && Has(_possible, TokenType::intNum)) kinds |= TokenType::floatNum;
        if (ContinuesName(sign)) kinds |= TokenType::methodCall;
        return kinds;
    }

    TokenType FinalKind() const {
        if (_possible == TokenType::none) throw base::BadData("Unidentified token type. Value: '" + _text + "'");
        if (HasOneKind()) return _possible;  // which makes a lone "=", "|" or "&" an operator
        if (Has(_possible, TokenType::intNum)) return TokenType::intNum;
        // Decides between kinds that remain open: ">" alone may still be moreOrEqual but is spelt
        // as moreThan, and "or" is preferred to a method of that name.
        if (IsSpeltAs(operatorSpellings)) return KindSpeltAs(operatorSpellings, _text);
        if (IsSpeltAs(booleanSpellings)) return KindSpeltAs(booleanSpellings, _text);
        return TokenType::methodCall;
    }

    void Unquote() {
        // A closed string passes these checks. They fail when the expression ends first: on a lone
        // quote, on 'abc, or on a text that ends with the other quote.
        if (_text.size() < 2 || !IsQuoteSymbol(_text.back())) {
            throw base::BadData("String constant doesn't end with quote symbol: " + _text);
        }
        if (_text.back() != _text.front()) {
            throw base::BadData("String constant start and end quotes are different: " + _text);
        }
        _text = _text.substr(1, _text.size() - 2);
    }

    TokenType _possible = TokenType::none;
    std::string _text;
};

}  // namespace

std::string TokenName(TokenType kinds) {
    std::string text;
    for (const auto& [name, value] : EnumerationOf(kinds).Items()) {
        if (!HasAny(kinds, TokenType(value))) continue;
        if (!text.empty()) text += ", ";
        // Cuts the name at its underscore, so or_ is shown as "or"; a name without one is kept
        // whole.
        text += name.substr(0, name.find('_'));
    }
    return text.empty() ? "none" : text;
}

std::vector<ExpressionToken> ParseExpressionIntoTokensList(std::string_view expression) {
    std::vector<ExpressionToken> tokens;
    TokenBuilder builder;
    for (const char sign : expression) {
        // The sign belongs to the next token here, so one character can yield two: in "a+1" the
        // plus finishes "a" and is then complete itself.
        if (builder.EndsBefore(sign)) tokens.push_back(builder.Finish());
        builder.GrowOneChar(sign);
        if (builder.IsComplete()) tokens.push_back(builder.Finish());
    }
    // The last name, number or unclosed string has no following sign to end it. A blank expression
    // gives an empty list.
    if (!builder.IsEmpty()) tokens.push_back(builder.Finish());

    BDebug::Log(LogCat::Lua, "Parsed expression into '{}' tokens", tokens.size());
    for (const auto& token : tokens) BDebug::Log(LogCat::Lua, "'{}' - {}", token.text, TokenName(token.kind));
    return tokens;
}

}  // namespace Zelk
