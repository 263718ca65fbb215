#include "platform/kadris/browse.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/mirsalo/pickers.hpp"
#include "platform/tables/rachunek_firmy.hpp"

void RACHUNKI_FIRMY_BRW()
{
    std::string bank, number;
    const auto describe = [&](Row&) {
        bank = FUNCSQL("select NAZWA from BANKI where ID_BANKU={}", RACHFIR.ID_BANKU);
        number = RACHFIR.LK + " " + RACHFIR.NUMER_RACHUNKU;
    };
    Picker("Rachunki_Firmy_Brw", "Rachunki bankowe firmy", RACHFIR,
           {{"Bank", bank, "", 22}, {"Numer", number, "", 34}, {"Waluta", RACHFIR.SYM_WAL}},
           {.sorts = {{"numer", {RACHFIR.NUMER_RACHUNKU}}}, .range = {{RACHFIR.ID_FIRMY, GLO::ID_FIRMY}}, .row = describe})
        .Run();
}
