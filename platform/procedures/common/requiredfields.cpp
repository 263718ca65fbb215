#include "platform/procedures/common/requiredfields.hpp"

std::vector<RequiredField> requiredFields(Server& db, text table)
{
    std::vector<RequiredField> fields;
    for (auto [number, caption] :
         db.select<std::string, std::string>("select NUMER_POLA, NAZWA_POLA from KLASYFIKATOR_POLE where KOD_KLAS_GRUPY = {}"
                                             " and CZY_AKTYWNE = 1 and WYMAGANE = 1 and NUMER_POLA between 1 and 10",
                                             table))
        fields.push_back(
            {"POLE" + number, "Pole dodatkowe \"" + (caption.empty() ? "Pole " + number : caption) + "\" musi być wypełnione!"});
    return fields;
}
