/*
 * Tests the expression evaluator from the cutting into tokens to the final value. The fixture
 * binds small functions anew for each test, and those that add a mark to calls show what was
 * called and in which order. Wrong expressions make EvaluateFloatExpression throw BadData, while
 * EvaluatePredicate answers false for them. Compiled expressions are kept between evaluations, and
 * the later tests pin what that means when a function is bound again or the cache is cleared
 * halfway.
 */
#include "base/Error.h"
#include "logic/expressions/InfixExpressionEvaluator.h"
#include "logic/expressions/Tokenizer.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

#include <cmath>

namespace Zelk {

namespace {

std::string Repeated(const std::string& text, int times) {
    std::string all;
    while (times-- > 0) all += text;
    return all;
}

class Expressions : public testing::Test {
protected:
    Expressions() {
        Bind("a.b", [this] { return property; });
        Bind("a.long", [] { return int64_t(1); });
        // A null text is not an empty one: a.null == '' is false, yet joined to other texts it
        // adds nothing.
        Bind("a.null", [] { return base::Text(); });
        Bind("f", [](int number) { return number + 1; });
        Bind("half", [](double number) { return float(number / 2); });
        Bind("minus", [](int left, int right) { return left - right; });
        Bind("yes", [this] { return Called('y', true); });
        Bind("one", [this] { return Called('1', 1); });
        Bind("two", [this] { return Called('2', 2); });
        Bind("s", [this] { return Called('s', "text"); });
        Bind("v", [this] { calls += 'v'; });
        // Three functions share the name and are told apart by their arguments: lift() * 100 +
        // lift(5) * 10 + lift('x') is 100 + 20 + 3.
        Bind("lift", [] { return 1; });
        Bind("lift", [](int) { return 2; });
        Bind("lift", [](std::string_view) { return 3; });
    }
    void Bind(const std::string& name, auto function) {
        evaluator.RegisterExternalFunction(name, Callable::Of(function));
    }
    template <class T>
    T Called(char mark, T result) {
        calls += mark;
        return result;
    }

    InfixExpressionEvaluator evaluator;
    int property = 4;
    std::string calls;
};

TEST_F(Expressions, AreCutIntoTokens) {
    // Keywords are matched by how a word begins, in upper or lower case: truest gives trueConst
    // and notify gives not followed by a methodCall, while an and tru fall short of a keyword. A
    // minus is a token of its own, so -1 is sub and intNum.
    const std::pair<const char*, const char*> cases[] = {
        {"5>3", "intNum moreThan intNum"},
        {"x = 1 ==2", "methodCall equal intNum equal intNum"},
        {"!x !=x", "not methodCall notEqual methodCall"},
        {"x Or y | z & w", "methodCall or methodCall or methodCall and methodCall"},
        {"notify android", "not methodCall and methodCall"},
        {"TrUe truest an tru", "trueConst trueConst methodCall methodCall methodCall"},
        {"12abc 5. 1.5", "intNum methodCall floatNum floatNum"},
        {"'it''s' 'a\"b' ''", "stringConst stringConst stringConst stringConst"},
        {"a.b:C(1,2)>=-1", "methodCall parenthesisOpen intNum coma intNum parenthesisClose moreOrEqual sub intNum"},
        {" \t", ""}};
    for (const auto& [text, expected] : cases) {
        std::string kinds;
        for (const auto& token : ParseExpressionIntoTokensList(text))
            kinds += (kinds.empty() ? "" : " ") + TokenName(token.kind);
        EXPECT_EQ(kinds, expected) << text;
    }
}

TEST_F(Expressions, GiveTheirValues) {
    // Whole numbers stay whole: 2 ^ (0 - 1) is cut from 0.5 to 0, (0 - 7) / 2 is -3, 5 / 0 is 0
    // and sums wrap round. A fractional operand makes it a float calculation, so 5 / 0.0 is
    // infinite. Powers group from the left, (2 ^ 3) ^ 2 = 64. Equality drops the fraction, so 3 ==
    // 3.7 holds, but so does 3 < 3.7. Negative numbers are written as 0 - 1 because there is no
    // unary minus.
    const std::pair<const char*, float> cases[] = {{"", 0},
                                                   {"1 + 2 * 3", 7},
                                                   {"(1 + 2) * 3", 9},
                                                   {"8 - 3 - 2", 3},
                                                   {"2 ^ 3 ^ 2", 64},
                                                   {"2 ^ (0 - 1)", 0},
                                                   {"4 ^ 0.5", 2},
                                                   {"(0 - 7) / 2", -3},
                                                   {"7 / 2.0", 3.5},
                                                   {"5 / 0", 0},
                                                   {"5 / 0.0", INFINITY},
                                                   {"2147483647 + 1", -2147483648.f},
                                                   {"(2147483647 + 1) / (0 - 1)", -2147483648.f},
                                                   {"9 ^ 99 > 0", 1},
                                                   {"3 == 3.7", 1},
                                                   {"3 != 3.7", 0},
                                                   {"3 < 3.7", 1},
                                                   {"1 == true", 0},
                                                   {"1 != 'a'", 1},
                                                   {"! 0 && 1 > 2", 0},
                                                   {"! ! 3", 1},
                                                   {"not (1 > 2)", 1},
                                                   {"true or false and false", 1},
                                                   {"'ab' + a.null + 'c' == \"abc\"", 1},
                                                   {"'abc' == 'ABC'", 0},
                                                   {"'a' < 'B'", 1},
                                                   {"a.null == ''", 0},
                                                   {"'a' < a.null", 0},
                                                   {"a.b > 1", 1},
                                                   {"! a.b", 0},
                                                   {"f(a.b * 1)", 5},
                                                   {"f(f(1))", 3},
                                                   {"f((1 + 0))", 2},
                                                   {"minus(1 + 9, 2 * 3)", 4},
                                                   {"half(3) + half(1.0)", 2},
                                                   {"lift() * 100 + lift(5) * 10 + lift('x')", 123},
                                                   {"(yes()) and yes()", 1},
                                                   {"(2) * f(1)", 4}};
    for (const auto& [text, value] : cases) EXPECT_EQ(evaluator.EvaluateFloatExpression(text), value) << text;
}

TEST_F(Expressions, TellWhatIsWrongWithThem) {
    // The texts are std::string because Repeated returns temporaries, which a const char* would
    // outlive. The last three could exhaust the call stack of a recursive evaluator, so they have
    // to end in BadData instead.
    const std::pair<std::string, const char*> cases[] = {
        {"a>b", "Unidentified token type. Value: 'a>b'"},
        {"1 =1", "Value: '=1'"},
        {"1.2.3", "Value: '.3'"},
        {"'abc", "doesn't end with quote symbol: 'abc"},
        {"'", "doesn't end with quote"},
        {"'abc\"", "quotes are different"},
        {" ", "left in the stack: 0"},
        {"1 2", "left in the stack: 2"},
        {"-5", "Binary operator 'sub' expected 2 values in stack but got 1"},
        {"(1 + 2", "Unused operator left: parenthesisOpen"},
        {"1 + 2)", "is not paired"},
        {"1, 2", "Coma token is not inside"},
        {"u > 1", "Unknown method identifier 'u'"},
        {"f(a.b)", "Unexpected token 'parenthesisClose' after method identifier 'a.b'"},
        {"f(1 2)", "More than one value"},
        {"f(1, 2)", "count = 2, expected = 1 : arg1(Int32)"},
        {"f((1))", "count = 0"},
        {"f(,)", "no argument value"},
        {"1 + f(,)", "no argument value"},
        {"f('x')", "Could't find method 'f'"},
        {"f(1.5)", "Could't find"},
        {"lift(1.5)", "(arguments count=1)"},
        {"f(v())", "Token: voidToken"},
        {"a.long > 0", "Unexpected retType: Int64"},
        {"not", "Unary operator 'not'"},
        {"not ()", "values stack is empty"},
        {"not 'a'", "type 'stringConst' for operand of the Not"},
        {"2147483648", "out of range"},
        {"s()", "1Can't convert token 'stringConst' into floatNum"},
        {"a.null < 'a'", "null string"},
        {"1 + true", "0Unexpected binary operation 'add' operands: a='intNum', b=boolean"},
        {"'ab' + 1", "2Unexpected"},
        {"! 1 + 1", "3Unexpected"},
        {"true && 1", "16Unexpected"},
        {"1 && true", "17Unexpected"},
        {"'b' > 'a'", "22Unexpected"},
        {"'a' < 1", "28Unexpected"},
        {"'a' == v()", "35Unexpected"},
        {"v() != 1", "41Unexpected"},
        {Repeated("(", 100'000), "nested too deeply"},
        {Repeated("! ", 100'000) + "1", "nested too deeply"},
        {Repeated("1 + ", 100'000) + "1", "nested too deeply"}};
    for (const auto& [text, message] : cases) {
        // An exception that is no BadData fails the case whatever its text. The output is cut to
        // 20 characters, as the longest expression has 400,001.
        EXPECT_THAT([&] { evaluator.EvaluateFloatExpression(text); },
                    testing::ThrowsMessage<base::BadData>(testing::HasSubstr(message)))
            << text.substr(0, 20);
    }
}

TEST_F(Expressions, CallOnlyWhatTheyNeedAndDoSoEachTime) {
    // Operands run from left to right, 12, but arguments from the last to the first, 21. Operands
    // of different kinds, as in one() == yes(), are unequal without either being called, and s()
    // is refused before its call because a text is no number. v() is called and then yields false
    // for want of a value.
    const struct {
        const char *text, *calls;
        bool truth;
    } cases[] = {{"false and yes()", "", false},
                 {"true or yes()", "", true},
                 {"true and yes()", "y", true},
                 {"one() - two()", "12", true},
                 {"minus(one(), two())", "21", true},
                 {"one() == yes()", "", false},
                 {"s()", "", false},
                 {"v()", "v", false}};
    for (const auto& [text, expected, truth] : cases) {
        calls.clear();
        // The second time the compiled expression is used again, and its functions must be called
        // anew and not an old result given.
        for (int time = 0; time < 2; time++) EXPECT_EQ(evaluator.EvaluatePredicate(text), truth) << text;
        EXPECT_EQ(calls, Repeated(expected, 2)) << text;
    }
}

TEST_F(Expressions, KeepTheFunctionsThatTheyWereCompiledWith) {
    EXPECT_EQ(evaluator.EvaluateFloatExpression("f(1)"), 2);
    // Binding a name again with the same arguments is reported as an error but still takes effect,
    // for expressions compiled from then on. The cached f(1) goes on giving 1 + 1 = 2 until the
    // cache is cleared, and then 9.
    support::ExpectError("Already registered function 'f'");
    Bind("f", [](int) { return 9; });
    EXPECT_EQ(evaluator.EvaluateFloatExpression("f(1)"), 2);
    evaluator.ClearCachedExpressions();
    EXPECT_EQ(evaluator.EvaluateFloatExpression("f(1)"), 9);
}

TEST_F(Expressions, MayAskForOthersButNotForThemselvesWithoutEnd) {
    int requests = 0;
    // Clears the cache while the expression that called it is still running, which must not pull
    // the compiled form from under it. The two requests give 9 and 2, hence 7.
    Bind("ask", [&](const std::string& text) {
        evaluator.ClearCachedExpressions();
        return int(evaluator.EvaluateFloatExpression(text));
    });
    EXPECT_EQ(evaluator.EvaluateFloatExpression("minus(ask('f(8)'), ask('minus(5, 3)'))"), 7);

    // Each evaluation calls again nine times, so a limit on depth alone would not do: two full
    // levels make 9 + 81 = 90 requests, and a third would pass the bound of 100 by far.
    const std::string forever = Repeated("again() + ", 9) + "1";
    Bind("again", [&] {
        requests++;
        // Swallows the refusal, so that it does not end the outer evaluations and their remaining
        // calls still come.
        try {
            return int(evaluator.EvaluateFloatExpression(forever));
        } catch (const base::BadData&) {
            return 0;
        }
    });
    evaluator.EvaluateFloatExpression(forever);
    EXPECT_LT(requests, 100);
    // The refusal must leave nothing behind that blocks later expressions.
    EXPECT_TRUE(evaluator.EvaluatePredicate("1"));
}

}  // namespace

}  // namespace Zelk
