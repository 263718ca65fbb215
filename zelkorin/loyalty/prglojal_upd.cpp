// The form of a loyalty entry. Of one that a sale has made only the description can change.
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/program_lojal.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include <cmath>

namespace {

class PrgLojalUpd final : public WINDOWMANAGER {
public:
    explicit PrgLojalUpd(ref contractor)
        : WINDOWMANAGER("PrgLojal_Upd", titleFor(GLOBALREQUEST, "Zapis zostanie dodany", "Zapis zostanie zmieniony", "Podgląd zapisu")),
          contractor(contractor)
    {
        edits(PRGL);
        help("kontrah_lojal.htm");
        layout(column(Heading, Contractor,
                      tabs(Pages, tab(Basic, form(Kind, Day, Number, Points, Value), User), tab(Described, Description)), Buttons));
    }
private:
    void PrimeFields() override
    {
        PRGL.ID_FIRMY = GLO::ID_FIRMY;
        PRGL.ID_KONTRAHENTA = contractor;
        PRGL.RODZAJ = "R";
        PRGL.DATA_DOK = TODAY();
        PRGL.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        Contractor.caption +=
            replaced(one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", PRGL.ID_KONTRAHENTA), "&", "&&");
        User.caption += replaced(one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", PRGL.ID_UZYTKOWNIKA), "&", "&&");
        if (Request != changeRecord || PRGL.RODZAJ != "A") return;
        Day.Value.disabled = Number.disabled = Points.disabled = Value.disabled = true;
        Pages.bringForward(Described);
    }

    void signValue()
    {
        if (!Value.disabled) PRGL.WARTOSC = std::abs(PRGL.WARTOSC) * (PRGL.ILOSC_PKT < 0 ? -1 : 1);
    }

    const ref contractor;
    Label Heading{*this, "Dane zapisu", {.bold = true}}, Contractor{*this, "Kontrahent: "}, User{*this, "Użytkownik: "};
    Sheet Pages{*this};
    Tab Basic{*this, "&1) Dane podstawowe"}, Described{*this, "&2) Opis"};
    DropList Kind{*this, "Rodzaj:", PRGL.RODZAJ, "Automatyczny|#A|Ręczny|#R", {.disabled = true}};
    DateEntry Day{*this, Request == insertRecord ? "&Data rejestr." : "&Data dok.", PRGL.DATA_DOK};
    Entry Number{*this, "&Nr dok.", PRGL.NR_DOK};
    Entry Points{*this, "&Ilość punktów", PRGL.ILOSC_PKT, {.picture = "@n-14"}},
        Value{*this, "&Wartość", PRGL.WARTOSC, {.picture = "@n-14_`2"}};
    Memo Description{*this, "Opis", PRGL.OPIS, {.lines = 6}};
    FieldHistory Recalled{*this, Key::Ctrl + 'H'};
    FormButtons Buttons{*this, &PrgLojalUpd::signValue};
};

}

void PRGLOJAL_UPD(ref contractor) { PrgLojalUpd{contractor}.Run(); }
