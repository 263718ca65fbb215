#include "platform/sample/empty.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/sample/making.hpp"

using namespace sample;

void makeEmptyCompany(Server& db)
{
    db.atomic([&] {
        if (anyRow(db, "from FIRMA")) throw DatabaseError("Nową firmę można założyć tylko w pustej bazie danych.");
        fill(db, "FIRMA", "NAZWA, SYM_KRAJU, NR_FK_PULA_OD, NR_FK_PULA_DO", {{"Nowa firma", "PL", 1, 99999}});
        fill(db, "MAGAZYN", "ID_FIRMY, NAZWA, SYMBOL, STAN_MAGAZYNU", {{company, "Magazyn główny", "MG", "Praca"}});
        fill(db, "UZYTKOWNIK", "ID_UZYTKOWNIKA, NAZWA, LOGIN", {{administrator, "Administrator", "admin"}});
        makeStandards(db);
        // An invoice that comes in, or its correction, bears its supplier's number: payments name it, and one entered twice is noticed.
        db.execute("update FORMAT_NUMERACJI set TRYB = {} where RODZAJ = {} and ID_TYPU in"
                   " (select ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO where SYGNATURA in ('FZ', 'FZUE', 'FZk'))",
                   +numbering::byHand, +numbering::commercialDocument);
        const ref category = insertRow(db, "KATEGORIA_ARTYKULU",
                                       {{"ID_MAGAZYNU", mainWarehouse},
                                        {"NAZWA", "Ogólna"},
                                        {"DOMYSLNA", 1},
                                        {"KOD_VAT", "23"},
                                        {"KOD_VAT_ZAK", "23"},
                                        {"MASKA_I_KATALOG", "OG-####"},
                                        {"ID_DOMYSLNEJ_CENY", retailPrice}});
        fill(db, "CENA_KATEGORII", "ID_KATEGORII, ID_CENY, NARZUT", {{category, retailPrice, 0}});
    });
}
