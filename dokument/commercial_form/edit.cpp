#include "dokument/commercial_form/edit.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/texts.hpp"

namespace commercial_form {
namespace {

constexpr text ownColumns[] = {"MP",
                               "METODA_KASOWA",
                               "POTWIERDZONY_UE",
                               "TROJSTRONNY_UE",
                               "WEWNETRZNY",
                               "UPROSZCZONY",
                               "ODWROTNY",
                               "MARZOWY_OPIS",
                               "GRUPUJ_POZYCJE",
                               "NUMER_PARAGONU",
                               "DOK_WAL",
                               "DOK_WAL_KRAJOWY",
                               "SYM_WAL",
                               "PRZELICZNIK_WAL",
                               "DATA_KURS_WAL",
                               "PRZELICZNIK_WAL_PZ",
                               "DATA_KURS_WAL_PZ",
                               "ID_BANKU",
                               "POZ_KOSZTOWE_BAZOWE",
                               "DATA_SPRZEDAZY",
                               "ID_RACHUNKU",
                               "NARZUT_RABAT",
                               "WYROZNIK"};
constexpr text columnsOfNew[] = {"ID_KONTRAHENTA", "ID_PLATNIKA", "ID_PRACOWNIKA",   "DATA_WYSTAWIENIA",  "DATA_OTRZYMANIA",
                                 "DATA_WPLYWU",    "TERMIN_PLAT", "FORMA_PLATNOSCI", "OBLICZANIE_WG_CEN", "MIEJSCE",
                                 "ODEBRAL",        "UWAGI",       "TRYBREJESTRACJI", "MARZOWY",           "ZALICZKA_ODROCZONA"};

}

bool sellsToConsumer()
{
    return isSale() && (isReceipt() || one<bool>("select AUTOFISKALIZACJA from KONTRAHENT where ID_KONTRAHENTA={}", DOKH.ID_KONTRAHENTA));
}

void addRemark(text remark) { DOKH.UWAGI = DODAJTEKSTJESLINIEMA(DOKH.UWAGI, remark); }

void reachFromAnyTab(Button& button)
{
    button.window().onKey(button.key, [&button] {
        if (!button.usable() || button.window().acceptTyped()) return;
        if (!button.inSight()) button.window().select(button);
        button.press();
    });
}

bool refused(text why, Control* at)
{
    MSG_OSTRZEZENIE(why);
    if (at) at->window().select(*at);
    return false;
}

bool invalid(text why, Control* at)
{
    WALIDACJA(why, at);
    return false;
}

byte Edit::request() const { return viewing() ? viewRecord : byte(mode); }

bool Edit::mayChangePositions() const
{
    return !changing() || mayAllOrWarned(Action::change, DocumentFamily::warehouse, sqlText("A.ID_DOKUMENTU_HANDLOWEGO={}", documentId()));
}

bool Edit::store() const
{
    if (documentId() == 0 || viewing()) return true;
    std::string assignments;
    auto assign = [&](text column) {
        const Field field = DOKH.record().field(column);
        assignments += (assignments.empty() ? "" : ", ") + std::string(column) + sqlText("={}", field.value());
    };
    for (text column : ownColumns) assign(column);
    if (adding() && !overDocument()) {
        for (text column : columnsOfNew) assign(column);
        assignments += sqlText(", ID_FZAL_ORG={}, ID_FZAL_OST={}", std::int64_t(DOKH.ID_FZAL_ORG), std::int64_t(DOKH.ID_FZAL_OST));
    }
    return succeededOrWarned("update DOKUMENT_HANDLOWY set " + assignments + sqlText(" where ID_DOKUMENTU_HANDLOWEGO={}", documentId()));
}

void Edit::unsettleTaxPoints()
{
    taxPointsSettled = taxPointsByHand = false;
    if (stored())
        runOrWarn("update DOKUMENT_MAGAZYNOWY set SYM_WAL_VAT='' where ID_DOKUMENTU_HANDLOWEGO={} and SYM_WAL_VAT <> ''"
                  " and (+NUMER='<auto>' or {})",
                  documentId(), adding());
}

}
