#include "kontrahent/dictionaries/positionfields.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/sql.hpp"
#include <span>

void namePositionFields(std::vector<Column>& columns)
{
    constexpr auto table = "Pozycja_dokumentu_magazynowego";
    const auto fields = std::span(columns).last(std::tuple_size_v<Texts10>);
    for (Column& column : fields) column.forbidden = true;
    for (const AdditionalField& field : additionalFieldsOf(table)) {
        Column& column = fields[std::size_t(field.number - 1)];
        column.header = field.caption;
        column.picture = CLIP(
            one<std::string>("select MASKA_POLA from KLASYFIKATOR_POLE where KOD_KLAS_GRUPY={} and NUMER_POLA={}", table, field.number));
        column.forbidden = false;
    }
}
