#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/kurs_waluty.hpp"
#include "platform/tables/waluty.hpp"

namespace {
using Look = Dictionary::Look;
constexpr int32 baseCurrency = 1;

void preparePaymentForm(byte request)
{
    if (request != insertRecord) return;
    FORP.ID_FIRMY = GLO::ID_FIRMY;
    FORP.AKTYWNA = 1;
}

std::string paymentForms(bool restricted)
{
    std::string condition = sqlText("A.ID_FIRMY in (0,{})", GLO::ID_FIRMY);
    if (GLOBALREQUEST == selectRecord) condition += " and A.AKTYWNA=1";
    if (restricted) condition += sqlText(" and (A.KOD in ('g','k') or A.NAZWA={})", KON.FORMA_PLATNOSCI);
    return condition;
}

decimal lastRate(int32* bank = nullptr) { return WAL_POBIERZPRZELICZNIK("", WAL.SYM_WALUTY, 0, 0, bank); }

void keepRate(byte request, decimal rate)
{
    int32 bank = 0;
    if (request == deleteRecord) runOrWarn("delete from KURS_WALUTY where SYM_WALUTY={}", WAL.SYM_WALUTY);
    else if (rate > 0 && rate != toPlaces(lastRate(&bank), 4))
        AKTUALIZACJAKURSUWAL(WAL.SYM_WALUTY, rate, TODAY(), bank == KursWaluty::ofDocument ? 0 : bank);
}
}

void FORMA_PLATNOSCI_BRW(byte restricted)
{
    DictionaryWindow({.procedure = "Forma_Platnosci_Brw",
                      .title = "Formy płatności",
                      .formTitle = "Forma płatności",
                      .record = FORP,
                      .columns = {{"Nazwa", FORP.NAZWA, "", 30},
                                  {"Dni należności", FORP.DNI_NALEZNOSCI, "@n4"},
                                  {"Dni zobowiązań", FORP.DNI_ZOBOWIAZAN, "@n4"}},
                      .list = {.sorts = {{"nazwa", {FORP.NAZWA}}}, .filter = paymentForms(restricted)},
                      .inputs = {{"&Nazwa", FORP.NAZWA, Dictionary::naturalKey},
                                 {"Dni na&leżności", FORP.DNI_NALEZNOSCI, Dictionary::optional, Look::Entry, "", "@n4"},
                                 {"Dni z&obowiązań", FORP.DNI_ZOBOWIAZAN, Dictionary::optional, Look::Entry, "", "@n4"},
                                 {"&Rozliczana", FORP.GEN_AUTO_ROZLICZ, Dictionary::optional, Look::Choice,
                                  "później|#0|od razu w kasie|#1|od razu poza kasą|#2"},
                                 {"Przez &terminal", FORP.TERMINAL, Dictionary::optional, Look::Check},
                                 {"A&ktywna", FORP.AKTYWNA, Dictionary::optional, Look::Check}},
                      .rights = only("Konfig"),
                      .key = FORP.NAZWA,
                      .uses = {{"FORMA_PLATNOSCI"}},
                      .kept = [] { return FORP.KOD == "g"; },
                      .prepare = preparePaymentForm})
        .Run();
}

// The one of that name, or the only one that begins so.
static bool readPaymentForm(text typed)
{
    auto forms = records<FormaPlatnosci>(
        "select * from FORMA_PLATNOSCI where AKTYWNA=1 and ID_FIRMY in (0,{}) order by NAZWA, ID_FIRMY desc", GLO::ID_FIRMY);
    std::erase_if(forms, [&](const FormaPlatnosci& form) { return !startsWith(form.NAZWA, CLIP(typed)); });
    if (forms.empty() || !(forms[0].NAZWA == typed || forms[0].NAZWA == forms.back().NAZWA)) return false;
    return !FORP.read(forms[0].ID_FORMY_PLATNOSCI);
}

bool takeTypedPaymentForm(text typed, text present, const std::function<bool()>& pick, const std::function<void()>& taken)
{
    if (same(typed, present)) return true;
    if (!readPaymentForm(typed) && !pick()) return false;
    if (!same(FORP.NAZWA, present)) taken();
    return true;
}

int32 WALUTY_BRW()
{
    Decimal<4> shownRate, typedRate;
    const auto prepare = [&](byte request) {
        typedRate = request == insertRecord ? 0 : lastRate();
        if (request == insertRecord) WAL.NUMER = std::max(one<int32>("select max(NUMER) from WALUTY"), baseCurrency) + 1;
    };
    const byte response =
        DictionaryWindow(
            {.procedure = "Waluty_Brw",
             .title = "Waluty",
             .formTitle = "Waluta",
             .record = WAL,
             .columns = {{"Symbol", WAL.SYM_WALUTY}, {"Nazwa", WAL.NAZWA, "", 30}, {"Ostatni kurs", shownRate, "@n12_`4b"}},
             .list = {.sorts = {{"symbol", {WAL.SYM_WALUTY}}, {"nazwa", {WAL.NAZWA}}}, .row = [&](Row&) { shownRate = lastRate(); }},
             .inputs = {{"&Symbol", WAL.SYM_WALUTY, Dictionary::naturalKey},
                        {"&Nazwa", WAL.NAZWA, Dictionary::required},
                        {"&Kurs od dziś", typedRate, Dictionary::optional, Look::Entry, "", "@n12_`4"}},
             .rights = only("Konfig"),
             .key = WAL.SYM_WALUTY,
             .uses = {{"SYM_WAL"}, {"DOM_SYM_WAL"}, {"SYM_WAL_DM"}},
             .kept = [] { return WAL.NUMER == baseCurrency; },
             .prepare = prepare,
             .fault = [&] { return WAL.NUMER == baseCurrency && typedRate != 1 ? "Kurs waluty bazowej wynosi zawsze 1!" : ""; },
             .stored = [&](byte request) { keepRate(request, typedRate); }})
            .Run();
    int32 bank = 0;
    if (response == completed) lastRate(&bank);
    return bank;
}
