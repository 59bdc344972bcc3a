/*
 * Joins two operands under a binary operator. Binary looks at the kinds of both sides, picks the
 * one way of joining that fits, and throws if there is none. Sides does the joining: it moves both
 * functions into a new one that runs them later, and derives the kind of the result from what the
 * combining function returns. Equality, arithmetic and text each have their own rules for mixed
 * kinds, null and overflow, kept in the small functions between Sides and Binary.
 */
#include "base/Error.h"
#include "logic/expressions/Operations.h"

#include <fmt/core.h>

#include <algorithm>
#include <cctype>
#include <cmath>

namespace Zelk::operations {

namespace {

template <class T>
constexpr TokenType kindOf = std::is_same_v<T, int>     ? TokenType::intNum
                             : std::is_same_v<T, float> ? TokenType::floatNum
                             : std::is_same_v<T, bool>  ? TokenType::boolean
                                                        : TokenType::stringConst;

// The two sides of an operator. Each way of joining them uses them up.
struct Sides {
    Operand a, b;

    // The sides need not be of the same kind unless `kinds` is a single one: an int beside a float
    // passes AreNumbers.
    bool Are(TokenType kinds) const { return HasAny(kinds, a.kind) && HasAny(kinds, b.kind); }
    bool AreNumbers() const { return Are(TokenType::intNum | TokenType::floatNum); }
    int Height() const { return HeightAbove(std::max(a.height, b.height)); }

    // Both are of type T; the left one is evaluated first.
    template <class T, class Combine>
    Operand Join(Combine combine) {
        auto run = [left = std::move(a.run), right = std::move(b.run), combine]() -> ExpressionValue {
            // Kept in a variable because C++ leaves the order of evaluation open for two arguments
            // of one call.
            const T first = std::get<T>(left());
            return combine(first, std::get<T>(right()));
        };
        // Only the functions have been moved out of the sides, so their heights can still be read.
        return {kindOf<std::invoke_result_t<Combine, T, T>>, std::move(run), Height()};
    }

    // Two ints stay ints; beside a float, an int is widened.
    template <class OfInts, class OfFloats>
    Operand JoinNumbers(OfInts ofInts, OfFloats ofFloats) {
        if (Are(TokenType::intNum)) return Join<int>(ofInts);
        // ToNumber leaves a float as it is and wraps an int, which adds a level to the tree on
        // that side.
        a = ToNumber(std::move(a));
        b = ToNumber(std::move(b));
        return Join<float>(ofFloats);
    }

    // The right side is evaluated only if the left one is not `deciding`.
    Operand JoinLazily(bool deciding) {
        // "and" passes false and "or" passes true, so in `false and f()` the function is not
        // called.
        auto run = [left = std::move(a.run), right = std::move(b.run), deciding] {
            return std::get<bool>(left()) == deciding ? ExpressionValue(deciding) : right();
        };
        return {TokenType::boolean, std::move(run), Height()};
    }
};

// Ints wrap around, which C++ promises only for unsigned ones.
template <class Operation>
int Wrapping(int a, int b) {
    // 2147483647 + 1 gives -2147483648.
    return int(Operation()(unsigned(a), unsigned(b)));
}
// Division by zero gives 0 and a fraction is dropped, so 7 / 2 is 3. The wider type is for INT_MIN
// / -1, whose result of 2147483648 would overflow an int division.
int Quotient(int a, int b) { return b == 0 ? 0 : int(int64_t(a) / b); }
float FloatPower(float a, float b) { return std::pow(a, b); }
// Goes through float and Truncate: 2 to the power of -1 is 0.5 and gives 0, and 2 to the power of
// 31 gives the greatest int.
int IntPower(int a, int b) { return Truncate(FloatPower(float(a), float(b))); }

ExpressionText Joined(const ExpressionText& a, const ExpressionText& b) {
    // Null counts as empty, and the result is not null even if both sides are.
    return std::make_shared<const std::string>((a ? *a : "") + (b ? *b : ""));
}

// Null equals only null, not an empty string.
bool AreSameText(const ExpressionText& a, const ExpressionText& b) { return a && b ? *a == *b : a == b; }

// As in a dictionary: by the letters, and only then small before capital.
bool SortsBefore(const ExpressionText& a, const ExpressionText& b) {
    if (!a) throw base::BadData("A null string can't be compared");
    if (!b) return false;
    // Takes an unsigned char because tolower is undefined for negative values, which a plain char
    // may hold.
    const auto letter = [](unsigned char sign) { return std::tolower(sign); };
    // Small letters have the higher codes, so ">" puts "a" before "A". Equal texts give false, as
    // a strict order needs.
    if (std::ranges::equal(*a, *b, {}, letter, letter)) return *a > *b;
    return std::ranges::lexicographical_compare(*a, *b, {}, letter, letter);
}

Operand Truncated(Operand number) {
    if (number.kind == TokenType::intNum) return number;
    auto run = [run = std::move(number.run)]() -> ExpressionValue { return Truncate(std::get<float>(run())); };
    return {TokenType::intNum, std::move(run), HeightAbove(number.height)};
}

// Unlike the orderings, equality cuts a float beside an int: 3 == 3.7.
Operand Equality(Sides& sides) {
    // Two floats are compared as they are and must be caught before the last line, which would cut
    // both.
    if (sides.Are(TokenType::floatNum)) return sides.Join<float>(std::equal_to());
    if (sides.Are(TokenType::boolean)) return sides.Join<bool>(std::equal_to());
    if (sides.Are(TokenType::stringConst)) return sides.Join<ExpressionText>(AreSameText);
    // Different kinds, such as 1 == true, are unequal without running either side.
    if (!sides.AreNumbers()) return Constant(TokenType::boolean, false);
    // What is left is two ints or an int beside a float. So 3 == 3.7 is true, and 3 < 3.7 is true
    // as well.
    return Sides{Truncated(std::move(sides.a)), Truncated(std::move(sides.b))}.Join<int>(std::equal_to());
}

std::optional<Operand> OfNumbers(TokenType operation, Sides& sides) {
    switch (operation) {
    case TokenType::add:
        return sides.JoinNumbers(Wrapping<std::plus<>>, std::plus());
    case TokenType::sub:
        return sides.JoinNumbers(Wrapping<std::minus<>>, std::minus());
    case TokenType::mult:
        return sides.JoinNumbers(Wrapping<std::multiplies<>>, std::multiplies());
    case TokenType::div:
        return sides.JoinNumbers(Quotient, std::divides());
    case TokenType::pow:
        return sides.JoinNumbers(IntPower, FloatPower);
    case TokenType::moreThan:
        return sides.JoinNumbers(std::greater(), std::greater());
    case TokenType::moreOrEqual:
        return sides.JoinNumbers(std::greater_equal(), std::greater_equal());
    case TokenType::lessThan:
        return sides.JoinNumbers(std::less(), std::less());
    case TokenType::lessOrEqual:
        return sides.JoinNumbers(std::less_equal(), std::less_equal());
    default:
        // Tells Binary that the operator is not one for numbers, so that it goes on to the
        // refusal.
        return {};
    }
}

// A refusal begins with a number that tells which check failed: one for each left side that the operator takes, and
// after those one for any other.
int RefusalNumber(TokenType operation, TokenType left) {
    using enum TokenType;
    // The order of rows and kinds fixes the numbers in the messages; a new entry shifts those
    // after it.
    const std::pair<TokenType, std::vector<TokenType>> leftSides[] = {
        {add, {intNum, floatNum, stringConst}},
        {sub, {intNum, floatNum}},
        {mult, {intNum, floatNum}},
        {div, {intNum, floatNum}},
        {pow, {intNum, floatNum}},
        {and_, {boolean}},
        {or_, {boolean}},
        {moreThan, {intNum, floatNum}},
        {moreOrEqual, {intNum, floatNum}},
        {lessThan, {intNum, floatNum}},
        {lessOrEqual, {intNum, floatNum}},
        {equal, {intNum, floatNum, boolean, stringConst}},
        {notEqual, {intNum, floatNum, boolean, stringConst}}};
    int number = 0;
    for (const auto& [listed, kinds] : leftSides) {
        // An unlisted left side gives the position past the last kind. "add" uses 0 to 3 and "sub"
        // 4 to 6; `1 and true` gives 17, since "and_" starts at 16 and takes no int.
        if (listed == operation) return number + int(std::ranges::find(kinds, left) - kinds.begin());
        number += int(kinds.size()) + 1;
    }
    throw base::BadCall(fmt::format("{}Unexpected binary operator token: {}", number, TokenName(operation)));
}

}  // namespace

Operand Binary(TokenType operation, Operand a, Operand b) {
    Sides sides{std::move(a), std::move(b)};
    // A call without result cannot be compared, not even for equality, and falls through to the
    // refusal.
    if (sides.Are(~TokenType::voidToken)) {
        if (operation == TokenType::equal) return Equality(sides);
        if (operation == TokenType::notEqual) return Not(Equality(sides));
    }
    if (sides.AreNumbers()) {
        if (auto result = OfNumbers(operation, sides)) return std::move(*result);
    }
    if (sides.Are(TokenType::boolean)) {
        if (operation == TokenType::and_) return sides.JoinLazily(false);
        if (operation == TokenType::or_) return sides.JoinLazily(true);
    }
    // Texts can be added and compared with "<"; the other orderings are refused for them.
    if (sides.Are(TokenType::stringConst)) {
        if (operation == TokenType::add) return sides.Join<ExpressionText>(Joined);
        if (operation == TokenType::lessThan) return sides.Join<ExpressionText>(SortsBefore);
    }
    // No way of joining has used up the sides when this is reached, so their kinds can be named.
    throw base::BadData(fmt::format("{}Unexpected binary operation '{}' operands: a='{}', b={}",
                                    RefusalNumber(operation, sides.a.kind), TokenName(operation),
                                    TokenName(sides.a.kind), TokenName(sides.b.kind)));
}

}  // namespace Zelk::operations
