// Copies a contractor's own row, without what identifies it or it alone has agreed to, and leaves the copy locked for the user's form.
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/kontrahent.hpp"

namespace {

struct Duplicate : Group {
    COLUMN(ref, company);
    COLUMN(ref, user);
    COLUMN(ref, contractor);
};

std::string nameOfCopy(Server& db, ref company, text name)
{
    for (int number = 1;; ++number) {
        std::string ending = number == 1 ? " (kopia)" : " (kopia " + std::to_string(number) + ")";
        std::string proposed = CLIP(cut(name, decltype(Kontrahent::NAZWA)::maximum - ending.size())) + ending;
        if (!anyRow(db, "from KONTRAHENT where ID_FIRMY = {} and NAZWA = {}", company, proposed)) return proposed;
    }
}

Rows duplicate(Server& db, const Duplicate& a)
{
    auto found = db.select<std::string, ref>("select NAZWA, ID_PLATNIKA from KONTRAHENT where ID_KONTRAHENTA = {} and ID_FIRMY = {}",
                                             a.contractor, a.company);
    if (found.empty()) throw Refusal("Kontrahent został usunięty przez innego użytkownika!");
    const auto& [name, payer] = found[0];
    ref made = copyRow(db, "KONTRAHENT", a.contractor,
                       {
                           {"NAZWA", nameOfCopy(db, a.company, name)},
                           {"NIP", ""},
                           {"PESEL", ""},
                           {"REGON", ""},
                           {"DOKUMENT_TOZSAMOSCI_NAZWA", ""},
                           {"DOKUMENT_TOZSAMOSCI_NUMER", ""},
                           {"DOKUMENT_WYDANY_PRZEZ", ""},
                           {"DOKUMENT_DATA_WYDANIA", 0},
                           {"ZGODA_NA_FAKTURY_ELEKTRONICZNE", 0},
                           {"ZGODA_NA_PRZETWARZANIE", 0},
                           {"KTO_WPISAL", ""},
                           {"KTO_POPRAWIL", ""},
                           {"KOD_KRESKOWY", ""},
                           {"KOD_KONTRAHENTA", 0},
                           {"RAKS_KOD_KONTRAHENTA", ""},
                           {"LOGIN_ALLEGRO", ""},
                           {"ID_ALLEGRO", ""},
                           {"UTWORZONY_W_SYSTEMIE_ZEWNETRZNYM", 0},
                           {"DOSTEPNY_W_B2B", 0},
                           {"ID_RACHUNKU", ref()},
                           {"ID_MIEJSCA_DOSTAWY_DOM", ref()},
                           {"LOJAL_PKT", 0},
                           {"LOJAL_WARTOSC", 0},
                           {"SEMAFOR", a.user},
                           {"FLAGA_STANU", EditState::added},
                       });
    if (payer == a.contractor) updateRow(db, "KONTRAHENT", made, {{"ID_PLATNIKA", made}});
    return Rows::of(made);
}
const Procedure registered{"HX_PowielKontrahenta", duplicate};

}
