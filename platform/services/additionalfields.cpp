#include "platform/services/additionalfields.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>
#include <charconv>
#include <fmt/format.h>

namespace {

constexpr std::size_t fieldLength = 100;

bool isSet(const std::string& value) { return !CLIP(value).empty(); }

std::optional<double> asNumber(text value)
{
    std::string written = replaced(CLIP(value), ",", ".");
    double number = 0;
    auto [end, failure] = std::from_chars(written.data(), written.data() + written.size(), number, std::chars_format::fixed);
    if (failure != std::errc() || *end || !std::isfinite(number)) return {};
    return number;
}

}

std::vector<AdditionalField> additionalFieldsOf(text table)
{
    std::vector<AdditionalField> fields;
    for (auto& [number, caption, required] : database().select<int, std::string, bool>(
             "select NUMER_POLA, NAZWA_POLA, WYMAGANE from KLASYFIKATOR_POLE where KOD_KLAS_GRUPY={} and CZY_AKTYWNE=1"
             " and NUMER_POLA between 1 and 10 order by NUMER_POLA",
             registerOf(table).table))
        fields.push_back({number, caption.empty() ? fmt::format("Pole {}", number) : caption, required});
    return fields;
}

// A failure throws: values that were not read must never be written back as empty ones.
bool KLASYFIKATORY_INITUSE(text table, text, ref id, Texts10& values, int32)
{
    const Register& owner = registerOf(table);
    if (id > 0) {
        Rows found = database().query(fmt::format("select POLE1, POLE2, POLE3, POLE4, POLE5, POLE6, POLE7, POLE8, POLE9, POLE10"
                                                  " from {} where {}={{}}",
                                                  owner.table, owner.keyColumn),
                                      id);
        for (std::size_t i = 0; i < values.size(); ++i) values[i] = found.empty() ? "" : textOf(found.rows[0][i]);
    }
    return std::ranges::any_of(values, isSet);
}

byte KLASYFIKATORY_WALIDUJ(text table, const Texts10& values)
{
    for (const AdditionalField& field : additionalFieldsOf(table)) {
        if (!field.required || isSet(values[field.number - 1])) continue;
        MSG_OSTRZEZENIE(fmt::format("Pole dodatkowe \"{}\" musi być wypełnione!", field.caption));
        return 1;
    }
    return 0;
}

bool KLASYFIKATORY_ZAPISZ(text table, text keyOrCondition, ref id, const Texts10& values, const Texts10* flags)
{
    const Register& owner = registerOf(table);
    std::string assignments;
    for (std::size_t i = 0; i < values.size(); ++i)
        if (!flags || (*flags)[i] == "1")
            assignments += fmt::format("{}POLE{}={}", assignments.empty() ? "" : ", ", i + 1, literalOf(cut(CLIP(values[i]), fieldLength)));
    if (assignments.empty()) return true;
    bool isCondition = id == 0 && CLIP(keyOrCondition).find_first_of(" =(") != std::string::npos;
    std::string condition = isCondition ? std::string(keyOrCondition) : std::string(owner.keyColumn) + sqlText("={}", id);
    return runOrWarn(fmt::format("update {} set {} where {}", owner.table, assignments, condition));
}

std::string comparison(text column, text operation, text value)
{
    std::string literal = literalOf(CLIP(value));
    if (same(operation, "zawiera")) return fmt::format("instr(lower({}), lower({}))>0", column, literal);
    if (same(operation, "zaczyna się od")) return fmt::format("instr(lower({}), lower({}))=1", column, literal);
    auto known = std::ranges::find(fieldOperators, CLIP(operation));
    text sign = known == std::end(fieldOperators) ? "=" : *known;
    auto number = asNumber(value);
    if (sign == "=" || sign == "<>") return fmt::format("{}{}{}", column, sign, literal);
    if (!number) return fmt::format("({0}<>'' and {0}{1}{2})", column, sign, literal);
    return fmt::format("({0} like '[-0-9]%' and cast(replace({0}, ',', '.') as real){1}{2})", column, sign, literalOf(*number));
}

std::string KLASYFIKATORY_UTWORZSQL(text table, const Texts10& values, const Texts10& operators)
{
    registerOf(table);
    std::string condition;
    for (std::size_t i = 0; i < values.size(); ++i)
        if (isSet(values[i]))
            condition += (condition.empty() ? "" : " and ") + comparison(fmt::format("A.POLE{}", i + 1), operators[i], values[i]);
    return condition;
}
