#include "platform/procedures/orders/generator/formula.hpp"
#include "platform/engine/server.hpp"
#include "platform/procedures/common/refusals.hpp"
#include <algorithm>
#include <charconv>

namespace orders::generator {
const std::array<VariableName, variableCount> variables{{
    {"ILOSC_DOSTEPNA", "Ilość dostępna: stan bez rezerwacji i otwartych dokumentów"},
    {"ZAP_SUR", "Zapotrzebowanie na surowiec z otwartych zleceń produkcyjnych"},
    {"ZAP_ZAM_SUR", "Zapotrzebowanie na surowiec z zamówień odbiorców na produkty"},
    {"STAN", "Aktualny stan magazynu"},
    {"SMAX", "Stan maksymalny"},
    {"SMIN", "Stan minimalny"},
    {"ZAM_DOSTAWCY", "Ilość zamówiona u dostawców, jeszcze nie dostarczona"},
    {"ZAM_ODBIORCY", "Ilość zamówiona przez odbiorców, jeszcze nie wydana"},
    {"ZAM_REZ", "Ilość zarezerwowana"},
    {"PROGNOZA", "Prognoza rozchodów według okresu analizy"},
    {"_A_", "Pole dodatkowe 1 artykułu"},
    {"_B_", "Pole dodatkowe 2 artykułu"},
    {"_C_", "Pole dodatkowe 3 artykułu"},
    {"_D_", "Pole dodatkowe 4 artykułu"},
    {"_E_", "Pole dodatkowe 5 artykułu"},
    {"_F_", "Pole dodatkowe 6 artykułu"},
    {"_G_", "Pole dodatkowe 7 artykułu"},
    {"_H_", "Pole dodatkowe 8 artykułu"},
    {"_I_", "Pole dodatkowe 9 artykułu"},
    {"_J_", "Pole dodatkowe 10 artykułu"},
}};

class Formula::Parser {
public:
    Parser(text written, const std::vector<std::string>& offered) : rest(written), offered(offered) {}
    std::vector<Step> whole()
    {
        sum();
        if (!atEnd()) unexpected();
        return steps;
    }
private:
    static constexpr text blanks = " \t\r\n", separators = " \t\r\n+-*/()";
    bool atEnd()
    {
        rest.remove_prefix(std::min(rest.size(), rest.find_first_not_of(blanks)));
        return rest.empty();
    }
    char take(text signs)
    {
        if (atEnd() || signs.find(rest[0]) == text::npos) return 0;
        const char sign = rest[0];
        rest.remove_prefix(1);
        return sign;
    }
    [[noreturn]] void unexpected()
    {
        if (atEnd()) throw Refusal("Wzór jest niedokończony: brakuje liczby, zmiennej lub nawiasu.");
        throw Refusal("Błąd w miejscu: " + cut(rest, 20));
    }
    void sum()
    {
        product();
        while (const char sign = take("+-")) {
            product();
            steps.push_back({Operation(sign)});
        }
    }
    void product()
    {
        factor();
        while (const char sign = take("*/")) {
            factor();
            steps.push_back({Operation(sign)});
        }
    }
    void factor()
    {
        if (const char sign = take("+-")) {
            steps.push_back({Operation::Number});
            factor();
            steps.push_back({Operation(sign)});
        } else if (take("(")) {
            sum();
            if (!take(")")) unexpected();
        } else operand();
    }
    void operand()
    {
        const std::string word(rest.substr(0, rest.find_first_of(separators)));
        if (word.empty()) unexpected();
        rest.remove_prefix(word.size());
        if (word.find_first_not_of("0123456789.,") == word.npos) return number(word);
        const auto known = std::ranges::find_if(variables, [&](const VariableName& v) { return same(v.name, word); });
        if (known == variables.end() || std::ranges::none_of(offered, [&](text name) { return same(name, word); }))
            throw Refusal("Nieznana zmienna: " + word);
        steps.push_back({Operation::Read, 0, int(known - variables.begin())});
    }
    void number(const std::string& word)
    {
        const std::string digits = replaced(word, ",", ".");
        decimal value = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
        if (error != std::errc() || end != digits.data() + digits.size()) throw Refusal("Niepoprawna liczba: " + word);
        steps.push_back({Operation::Number, value});
    }
    text rest;
    const std::vector<std::string>& offered;
    std::vector<Step> steps;
};

Formula::Formula(text written, const std::vector<std::string>& offered) : steps(Parser(written, offered).whole()) {}

bool Formula::uses(int variable) const
{
    return std::ranges::any_of(steps, [&](const Step& step) { return step.variable == variable; });
}

decimal Formula::valueFor(const Figures& figures) const
{
    constexpr decimal nothing = 1e-12;  // what binary fractions leave of a difference that is 0
    std::vector<decimal> stack;
    for (const Step& step : steps) {
        if (step.operation == Operation::Number || step.operation == Operation::Read) {
            stack.push_back(step.operation == Operation::Read ? figures[step.variable] : step.number);
            continue;
        }
        const decimal right = stack.back();
        stack.pop_back();
        if (step.operation == Operation::Add) stack.back() += right;
        else if (step.operation == Operation::Subtract) stack.back() -= right;
        else if (step.operation == Operation::Multiply) stack.back() *= right;
        else if (std::fabs(right) < nothing) throw Refusal(refusals::byZero, "divide by zero");
        else stack.back() /= right;
    }
    return stack.back();
}
}
