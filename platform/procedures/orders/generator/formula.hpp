// A user's formula for the quantity to order: numbers, + - * /, parentheses and named variables. It never becomes SQL.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <array>

namespace orders::generator {
enum Variable {
    available,
    forProduction,
    forOrderedProducts,
    stock,
    maximum,
    minimum,
    fromSuppliers,
    forCustomers,
    reserved,
    forecast,
    firstField,  // the article's ten additional fields
    variableCount = firstField + 10
};
using Figures = std::array<decimal, variableCount>;
struct VariableName {
    text name, description;
};
extern const std::array<VariableName, variableCount> variables;

class Formula {
public:
    // Throws a Refusal that says what is wrong. Of the variables only the `offered` ones are known.
    Formula(text written, const std::vector<std::string>& offered);
    decimal valueFor(const Figures&) const;  // a division by 0 refuses with "divide by zero"
    bool uses(int variable) const;
private:
    class Parser;
    enum class Operation : char { Number, Read, Add = '+', Subtract = '-', Multiply = '*', Divide = '/' };
    struct Step {
        Operation operation;
        decimal number = 0;
        int variable = -1;
    };
    std::vector<Step> steps;  // operands before their operation
};
}
