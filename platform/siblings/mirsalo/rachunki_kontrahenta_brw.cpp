#include "platform/procedures/contractors/accounts.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/services/vestran/texts.hpp"
#include "platform/siblings/mirsalo/dictionary.hpp"
#include "platform/siblings/mirsalo/pickers.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/rachunek_kontrahenta.hpp"

namespace {
constexpr std::size_t checkDigits = 2, domesticDigits = 26;

bool checkDigitsFit(text number) { return number.starts_with(accountCheckDigits(number.substr(checkDigits))); }

// What the form shows in place of the stored columns.
class Account {
public:
    void load()
    {
        bank = one<std::string>("select NAZWA from BANKI where ID_BANKU={}", RACHKON.ID_BANKU);
        number = RACHKON.LK.blank() ? CLIP(RACHKON.NUMER_RACHUNKU) : RACHKON.LK + " " + RACHKON.NUMER_RACHUNKU;
        standard =
            one<byte>("select 1 from KONTRAHENT where ID_KONTRAHENTA={} and ID_RACHUNKU={}", RACHKON.ID_KONTRAHENTA, RACHKON.ID_RACHUNKU);
    }

    // A number that begins with another country's letters is kept as typed.
    std::string store()
    {
        std::string plain = UPPER(REPLACEALLSPACE(replaced(number, "-", "")));
        if (plain.starts_with("PL")) plain.erase(0, 2);
        if (plain.empty()) return "Proszę podać numer rachunku!";
        const bool domestic = plain[0] >= '0' && plain[0] <= '9';
        if (domestic && (plain.size() != domesticDigits || plain.find_first_not_of("0123456789") != plain.npos || !checkDigitsFit(plain)))
            return "Niepoprawny numer rachunku!|Polski numer ma 26 cyfr, a zagraniczny zaczyna się od symbolu kraju.";
        RACHKON.LK = domestic ? plain.substr(0, checkDigits) : "";
        RACHKON.NUMER_RACHUNKU = domestic ? inFours(plain.substr(checkDigits)) : plain;

        if (!bank.blank()
            && EXECSQL("insert into BANKI (NAZWA) select {} where not exists (select 1 from BANKI where NAZWA={})", bank, bank))
            return FILEERRORMSG();
        RACHKON.ID_BANKU = one<ref>("select ID_BANKU from BANKI where NAZWA={}", bank);
        return "";
    }

    void storeDefault() const
    {
        if (standard)
            runOrWarn("update KONTRAHENT set ID_RACHUNKU={} where ID_KONTRAHENTA={}", RACHKON.ID_RACHUNKU, RACHKON.ID_KONTRAHENTA);
        else
            runOrWarn("update KONTRAHENT set ID_RACHUNKU=null where ID_KONTRAHENTA={} and ID_RACHUNKU={}", RACHKON.ID_KONTRAHENTA,
                      RACHKON.ID_RACHUNKU);
    }
    Text<50> bank, number;
    byte standard = 0;  // the contractor's default account
private:
    static std::string inFours(std::string digits)
    {
        for (std::size_t at = 4; at < digits.size(); at += 5) digits.insert(at, " ");
        return digits;
    }
};
}

void RACHUNKI_KONTRAHENTA_BRW(byte request)
{
    if (request) GLOBALREQUEST = request;
    ref contractor = KON.ID_KONTRAHENTA;
    const std::string title = "Rachunki bankowe: " + KON.NAZWA;
    Account listed, edited;
    const auto prepare = [&](byte asked) {
        if (asked == insertRecord) RACHKON.SYM_WAL = GLO::WAL_BAZOWA;
        edited.load();
    };
    const auto inUse = [] {
        return tryOne<int>("select count(*) from DOKUMENT_HANDLOWY where ID_KONTRAHENTA={} and TYP_DOKUMENTU='z' and ID_RACHUNKU={}",
                           RACHKON.ID_KONTRAHENTA, RACHKON.ID_RACHUNKU)
               != 0;
    };
    DictionaryWindow({.procedure = "Rachunki_Kontrahenta_Brw",
                      .title = title,
                      .formTitle = "Rachunek bankowy",
                      .record = RACHKON,
                      .columns = {{"Bank", listed.bank, "", 22},
                                  {"Numer", listed.number, "", 34},
                                  {"Waluta", RACHKON.SYM_WAL},
                                  {"Opis", RACHKON.OPIS, "", 24}},
                      .list = {.sorts = {{"numer", {RACHKON.NUMER_RACHUNKU}, Locator::Contains}},
                               .range = {{RACHKON.ID_KONTRAHENTA, contractor}},
                               .row =
                                   [&](Row& row) {
                                       listed.load();
                                       row.bold = listed.standard;
                                   }},
                      .inputs = {{"&Numer rachunku", edited.number, Dictionary::required},
                                 {"&Bank", edited.bank},
                                 {"&Waluta", RACHKON.SYM_WAL, Dictionary::optional, Dictionary::Look::Choice,
                                  "select SYM_WALUTY, SYM_WALUTY from WALUTY order by NUMER"},
                                 {"&Opis", RACHKON.OPIS},
                                 {"&Domyślny", edited.standard, Dictionary::optional, Dictionary::Look::Check}},
                      .right = "EKontr",
                      .uses = {{"ID_RACHUNKU", "KONTRAHENT"}},
                      .kept = inUse,
                      .prepare = prepare,
                      .fault = [&] { return edited.store(); },
                      .stored =
                          [&](byte asked) {
                              if (asked != deleteRecord) edited.storeDefault();
                          }})
        .Run();
}
