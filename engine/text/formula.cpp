/*
 * Reads a formula by recursive descent and computes as it goes, with no tree in between. sum()
 * calls product(), product() calls factor() and factor() calls value(), so the deeper a method,
 * the tighter its signs bind; brackets and arguments lead back to sum(). All of them eat from the
 * front of the same `_rest`, so the order of the calls is the order of the text. A Formula is used
 * up by one result().
 */
#include "engine/text/formula.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

constexpr double NONE = std::numeric_limits<double>::quiet_NaN();  // whatever is reckoned with it is none, too

// In each entry of FUNCTIONS exactly one of the two pointers is set; value() tells from that
// whether to expect one argument or two.
struct Function {
    std::string_view name;
    double (*of_one)(double) = nullptr;
    double (*of_two)(double, double) = nullptr;
};
constexpr Function FUNCTIONS[] = {
    {"abs", [](double x) { return std::abs(x); }},
    {"ceil", [](double x) { return std::ceil(x); }},
    {"floor", [](double x) { return std::floor(x); }},
    {"max", nullptr, [](double x, double y) { return std::max(x, y); }},
    {"min", nullptr, [](double x, double y) { return std::min(x, y); }},
    {"pow", nullptr, [](double x, double y) { return std::pow(x, y); }},
    {"round", [](double x) { return std::round(x); }},
    {"sqrt", [](double x) { return std::sqrt(x); }},
};

class Formula {
public:
    Formula(std::string_view text, std::string_view variable, double value)
        : _rest(text), _variable(variable), _value(value) {}

    std::optional<double> result() {
        const double found = sum();
        skip_blanks();
        // Each check catches something else: `_sound` a mistake, the second any text behind a
        // complete formula, as in "2 3", and the last a division by zero.
        if (!_sound || !_rest.empty() || !std::isfinite(found)) return {};
        return found;
    }

private:
    void skip_blanks() { _rest.remove_prefix(std::min(_rest.find_first_not_of(" \t\r\n"), _rest.size())); }
    bool follows(char sign) {
        skip_blanks();
        if (!_rest.starts_with(sign)) return false;
        _rest.remove_prefix(1);
        return true;
    }
    // Emptying the rest makes each later follows() fail, so the loops in sum() and product() end
    // at once. `_sound` is needed as well, since NONE can get lost on the way: std::max(3, NONE)
    // is 3.
    double mistake() {
        _sound = false;
        _rest = {};
        return NONE;
    }

    double sum() {
        double total = product();
        while (true) {
            if (follows('+')) total += product();
            else if (follows('-')) total -= product();
            else return total;
        }
    }
    double product() {
        double total = factor();
        while (true) {
            if (follows('*')) total *= factor();
            else if (follows('/')) total /= factor();
            else if (follows('%')) total = std::fmod(total, factor());
            else return total;
        }
    }
    double factor() {
        constexpr int DEEPEST = 100;
        // Signs, brackets and arguments all recurse through here, so the limit keeps a long row of
        // "(" from using up the stack.
        if (++_depth > DEEPEST) return mistake();
        const double found = follows('-')   ? -factor()
                             : follows('+') ? factor()
                             : follows('(') ? closed(sum())
                                            : value();
        --_depth;
        return found;
    }
    double closed(double inside) { return follows(')') ? inside : mistake(); }

    double value() {
        double number = 0;
        // from_chars() skips no blanks; the follows() calls in factor() have done that already.
        const auto [end, error] = std::from_chars(_rest.data(), _rest.data() + _rest.size(), number);
        if (error == std::errc()) {
            _rest.remove_prefix(size_t(end - _rest.data()));
            return number;
        }
        const auto is_letter = [](char sign) { return std::isalnum(static_cast<unsigned char>(sign)) || sign == '_'; };
        const std::string_view name = _rest.substr(
            0,
            size_t(std::ranges::find_if_not(_rest, is_letter) - _rest.begin())
        );
        _rest.remove_prefix(name.size());
        if (name == _variable) return _value;
        const auto* function = std::ranges::find(FUNCTIONS, name, &Function::name);
        if (function == std::end(FUNCTIONS) || !follows('(')) return mistake();
        const double first = sum();
        if (function->of_one) return closed(function->of_one(first));
        return follows(',') ? closed(function->of_two(first, sum())) : mistake();
    }

    std::string_view _rest;
    const std::string_view _variable;
    const double _value;
    bool _sound = true;
    int _depth = 0;
};

}  // namespace

std::optional<double> evaluate(std::string_view formula, std::string_view variable, double value) {
    return Formula(formula, variable, value).result();
}
