/*
 * Turns infix text into one Operand in a single pass over its tokens. Values go on one stack;
 * operators, names, parentheses and comas wait on the other until a later token shows that their
 * operands are complete. Take sorts the tokens, TakeBinary settles priority, CloseParenthesis ends
 * a group or an argument list, and ApplyRemaining empties the operator stack at the end. Each
 * value also carries a parenthesis depth, by which a call tells its own arguments from other
 * values. Operands are only combined here, so mistakes in kinds or signatures surface while
 * compiling and not when the result is run.
 */
#include "logic/expressions/ExpressionCompiler.h"

#include "base/Error.h"
#include "core/log/BDebug.h"
#include "logic/expressions/Tokenizer.h"

#include <algorithm>
#include <charconv>

namespace Zelk {

namespace {

// The higher binds tighter; 0 for what is no binary operator.
int PriorityOf(TokenType kind) {
    using enum TokenType;
    // The place in this list plus one is the priority: or_ gets 1, add and sub 5, pow 7. Kinds
    // joined by | share a rank and so group from the left among each other.
    constexpr TokenType ranks[] = {
        or_, and_, equal | notEqual, moreThan | moreOrEqual | lessThan | lessOrEqual, add | sub, mult | div, pow};
    for (int rank = 0; rank < std::ssize(ranks); rank++) {
        if (HasAny(ranks[rank], kind)) return rank + 1;
    }
    return 0;
}

bool IsBinary(TokenType kind) { return PriorityOf(kind) > 0; }

template <class Number>
Operand NumberLiteral(const ExpressionToken& token) {
    Number number{};
    // An int literal of 2147483648 ends here, one past the greatest int.
    if (std::from_chars(token.text.data(), token.text.data() + token.text.size(), number).ec != std::errc()) {
        throw base::BadData("The number " + token.text + " is out of range");
    }
    return operations::Constant(token.kind, number);
}

// One pass over the tokens, with a stack of values and one of operators that wait for theirs.
class ExpressionCompiler {
public:
    explicit ExpressionCompiler(const FunctionTable& functions) : _functions(functions) {}

    Operand Compile(const std::vector<ExpressionToken>& tokens) {
        for (size_t step = 0; step < tokens.size(); step++) {
            Take(tokens[step]);
            LogState(step);
        }
        ApplyRemaining();
        // An empty text leaves no value and "1 2" leaves two; both are refused.
        if (_values.size() != 1) {
            throw base::BadData(fmt::format("Incorrect values amount left in the stack: {}", _values.size()));
        }
        return PopValue();
    }

private:
    struct Value {
        Operand operand;
        int depth;  // of the parentheses that it belongs to
    };
    // An operator, a "(", a "," or a name.
    struct Waiting {
        TokenType kind;
        std::string text;
        // How many values stood on the stack when this was pushed. It is read for the "(" of a
        // call, to keep the call from taking values written before it.
        size_t valuesBefore;
    };

    void Take(const ExpressionToken& token) {
        // Binary operators must come before the check below, because a name may stand without
        // parentheses in front of one, as in `player.WinStreak >= 3`. Before any other token a
        // name needs its "(".
        if (IsBinary(token.kind)) return TakeBinary(token);
        if (token.kind != TokenType::parenthesisOpen && IsOnTop(TokenType::methodCall)) {
            throw base::BadData(fmt::format("Unexpected token '{}' after method identifier '{}' when expected a "
                                            "parenthesis token or binary operator",
                                            TokenName(token.kind), _operators.back().text));
        }
        switch (token.kind) {
        case TokenType::parenthesisOpen:
            _depth++;
            return PushOperator(token);
        case TokenType::parenthesisClose:
            return CloseParenthesis();
        case TokenType::methodCall:
            return TakeName(token);
        case TokenType::coma:
            return TakeComa(token);
        case TokenType::not_:
            return PushOperator(token);
        default:
            return PushValue(Literal(token), _depth);
        }
    }

    static Operand Literal(const ExpressionToken& token) {
        if (token.kind == TokenType::intNum) return NumberLiteral<int>(token);
        if (token.kind == TokenType::floatNum) return NumberLiteral<float>(token);
        if (token.kind == TokenType::stringConst) {
            return operations::Constant(token.kind, std::make_shared<const std::string>(token.text));
        }
        return operations::Constant(TokenType::boolean, token.kind == TokenType::trueConst);
    }

    void TakeName(const ExpressionToken& token) {
        if (!_functions.Find(token.text)) {
            throw base::BadData("Unknown method identifier '" + token.text +
                                "'. All external method calls identifiers should be manually registered via method "
                                "RegisterExternalFunction or RegisterObject");
        }
        PushOperator(token);
    }

    void TakeComa(const ExpressionToken& token) {
        const auto opensCall = [](const Waiting& below, const Waiting& above) {
            return below.kind == TokenType::methodCall && above.kind == TokenType::parenthesisOpen;
        };
        // A name directly below a "(" marks an open argument list, so "(1, 2)" on its own is
        // refused.
        if (std::ranges::adjacent_find(_operators, opensCall) == _operators.end()) {
            throw base::BadData("Coma token is not inside method arguments declaration");
        }
        PushOperator(token);
    }

    // All binary operators group from the left.
    void TakeBinary(const ExpressionToken& token) {
        // A bare name is a call without arguments and has to become a value before the operator
        // can use it as its left side.
        if (IsOnTop(TokenType::methodCall)) ApplyCall({});
        // In 10 - 4 - 3 the second "-" finds an equal priority waiting and applies it, giving 6
        // and later 3. In 1 + 2 * 3 the "+" has 5 against 6 and stays. A "(" or a coma has
        // priority 0 and stops the loop, so nothing outside the parentheses or the argument is
        // touched.
        while (!_operators.empty() && PriorityOf(_operators.back().kind) >= PriorityOf(token.kind)) {
            ApplyBinary(PopOperator().kind, _depth);
        }
        PushOperator(token);
    }

    void CloseParenthesis() {
        // The nearest "(" decides: with a name right below it this ends a call, otherwise a group.
        // If there is none, the distance to rend is 0, and CloseGroup empties the stack and
        // throws.
        const auto open =
            std::ranges::find(_operators.rbegin(), _operators.rend(), TokenType::parenthesisOpen, &Waiting::kind);
        const bool endsCall = _operators.rend() - open > 1 && open[1].kind == TokenType::methodCall;
        if (endsCall) {
            // `valuesBefore` is passed by value, since CloseArguments pops the very entry that
            // `open` points to. After that the name is on top, where ApplyCall expects it.
            ApplyCall(CloseArguments(open->valuesBefore));
        } else {
            CloseGroup();
        }
        // A "not" in front of the group lay below its "(" and can be applied only now that this is
        // gone.
        ApplyNots(--_depth);
    }

    void CloseGroup() {
        while (!_operators.empty()) {
            const TokenType kind = PopOperator().kind;
            if (kind == TokenType::parenthesisOpen) return;
            // The result belongs outside the group. In f((1 + 2)) the sum is made at depth 2 but
            // stored with depth 1, where CloseArguments looks for it.
            if (IsBinary(kind)) ApplyBinary(kind, _depth - 1);
        }
        throw base::BadData("close parenthesis token is not paired with open parenthesis token");
    }

    // No value that was there before the list began is one of its arguments.
    std::vector<Operand> CloseArguments(size_t valuesBefore) {
        const auto hasValue = [&] { return _values.size() > valuesBefore; };
        const auto hasOwnValue = [&] { return hasValue() && _values.back().depth == _depth; };
        std::vector<Operand> arguments;
        // Works from right to left. For f(1 + 2, 3 * 4) it applies "*" to get 12, takes that at
        // the coma, applies "+" to get 3, and stops at the "(", which the caller has already
        // found. The first argument has no coma before it and is taken after the loop; the list is
        // then reversed to 3, 12.
        for (TokenType kind; (kind = PopOperator().kind) != TokenType::parenthesisOpen;) {
            if (IsBinary(kind)) ApplyBinary(kind, _depth);
            if (kind != TokenType::coma) continue;
            if (!hasValue()) throw base::BadData("Coma token has no argument value");
            arguments.push_back(PopValue());
        }
        if (hasOwnValue()) arguments.push_back(PopValue());
        // Each coma took one value and the first argument one more, so a value still left at this
        // depth had no coma, as in f(1 2).
        if (hasOwnValue()) {
            throw base::BadData("More than one value argument exists for method call without coma separation");
        }
        std::ranges::reverse(arguments);
        return arguments;
    }

    void ApplyRemaining() {
        // A bare name at the very end has no later token that would turn it into a call.
        if (IsOnTop(TokenType::methodCall)) ApplyCall({});
        while (!_operators.empty()) {
            const TokenType kind = PopOperator().kind;
            if (kind == TokenType::not_) {
                throw base::BadData("Unary operator 'not' was not converted into value in main processing loop");
            }
            if (!IsBinary(kind)) throw base::BadData("Unused operator left: " + TokenName(kind));
            ApplyBinary(kind, _depth);
        }
    }

    void ApplyCall(std::vector<Operand> arguments) {
        // TakeName has refused unknown names, so Find gives no null here.
        const std::string name = PopOperator().text;
        PushValue(operations::Call(name, *_functions.Find(name), std::move(arguments)), _depth - 1);
    }

    void ApplyBinary(TokenType operation, int depth) {
        if (_values.size() < 2) {
            throw base::BadData(fmt::format("Binary operator '{}' expected 2 values in stack but got {}",
                                            TokenName(operation), _values.size()));
        }
        // The right side was pushed last and comes off first.
        Operand b = PopValue();
        Operand a = PopValue();
        _values.push_back({operations::Binary(operation, std::move(a), std::move(b)), depth});
    }

    // A "not" takes the one operand after it as soon as that is complete.
    void ApplyNots(int depth) {
        // Runs as soon as a value is complete, so `not a == b` means (not a) == b. The loop serves
        // `not not a`, from the inner one outwards.
        while (IsOnTop(TokenType::not_)) {
            if (_values.empty()) throw base::BadData("Operator not expected a value but values stack is empty");
            PopOperator();
            _values.push_back({operations::Not(PopValue()), depth});
        }
    }

    bool IsOnTop(TokenType kind) const { return !_operators.empty() && _operators.back().kind == kind; }

    void PushValue(Operand operand, int depth) {
        _values.push_back({std::move(operand), depth});
        ApplyNots(depth);
    }

    void PushOperator(const ExpressionToken& token) {
        // Limits what waits at once, such as 257 opening parentheses. A long flat sum keeps this
        // stack short and is limited by the height of its tree instead.
        if (_operators.size() >= Operand::GreatestHeight) throw base::BadData("Expression is nested too deeply");
        _operators.push_back({token.kind, token.text, _values.size()});
    }

    Operand PopValue() {
        Operand top = std::move(_values.back().operand);
        _values.pop_back();
        return top;
    }

    Waiting PopOperator() {
        Waiting top = std::move(_operators.back());
        _operators.pop_back();
        return top;
    }

    void LogState(size_t step) const {
        // Leaves before the texts are built, since this is called after each token.
        if (!BDebug::IsOn(LogCat::Lua)) return;
        std::string values, operators;
        for (const auto& [operand, depth] : _values)
            values += fmt::format("*<{}>[{}]* ", TokenName(operand.kind), depth);
        for (const Waiting& waiting : _operators) {
            operators += fmt::format("*<{}>'{}'* ", TokenName(waiting.kind), waiting.text);
        }
        BDebug::Log(LogCat::Lua, "step={}, pDepth={}\n## v stack ## {}\n## op stack ## {}", step, _depth, values,
                    operators);
    }

    const FunctionTable& _functions;
    std::vector<Value> _values;
    std::vector<Waiting> _operators;
    // Between tokens this equals the number of "(" on the operator stack. It cannot fall below 0,
    // as an unpaired ")" throws before it is lowered.
    int _depth = 0;
};

}  // namespace

Operand CompileExpression(std::string_view expression, const FunctionTable& functions) {
    return ExpressionCompiler(functions).Compile(ParseExpressionIntoTokensList(expression));
}

}  // namespace Zelk
