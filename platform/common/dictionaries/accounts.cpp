// Bank accounts of contractors and of the firm.
#include "platform/procedures/contractors/accounts.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/rachunek_firmy.hpp"
#include "platform/tables/rachunek_kontrahenta.hpp"

namespace {
constexpr std::size_t checkDigits = 2, domesticDigits = 26;

bool checkDigitsFit(text number) { return number.starts_with(accountCheckDigits(number.substr(checkDigits))); }

// What the form shows in place of the stored columns.
template <class Stored> class Account {
public:
    explicit Account(Stored& row) : row(row) {}

    void load()
    {
        bank = one<std::string>("select NAZWA from BANKI where ID_BANKU={}", row.ID_BANKU);
        number = row.LK.blank() ? CLIP(row.NUMER_RACHUNKU) : row.LK + " " + row.NUMER_RACHUNKU;
    }

    // A number that begins with another country's letters is kept as typed.
    Dictionary::Fault store()
    {
        const std::string plain = plainAccount(number);
        if (plain.empty()) return {"Proszę podać numer rachunku!", number};
        const bool domestic = plain[0] >= '0' && plain[0] <= '9';
        if (domestic && (plain.size() != domesticDigits || plain.find_first_not_of("0123456789") != plain.npos || !checkDigitsFit(plain)))
            return {"Niepoprawny numer rachunku!|Polski numer ma 26 cyfr, a zagraniczny zaczyna się od symbolu kraju.", number};
        row.LK = domestic ? plain.substr(0, checkDigits) : "";
        row.NUMER_RACHUNKU = domestic ? inFours(plain.substr(checkDigits)) : plain;

        if (!bank.blank()
            && EXECSQL("insert into BANKI (NAZWA) select {} where not exists (select 1 from BANKI where NAZWA={})", bank, bank))
            return FILEERRORMSG();
        row.ID_BANKU = one<ref>("select ID_BANKU from BANKI where NAZWA={}", bank);
        return "";
    }

    Text<50> bank, number;
private:
    static std::string inFours(std::string digits)
    {
        for (std::size_t at = 4; at < digits.size(); at += 5) digits.insert(at, " ");
        return digits;
    }
    Stored& row;
};

bool isContractorsDefault()
{
    return one<bool>("select 1 from KONTRAHENT where ID_KONTRAHENTA={} and ID_RACHUNKU={}", RACHKON.ID_KONTRAHENTA, RACHKON.ID_RACHUNKU);
}

bool isVirtual(const RachunekKontrahenta& account)
{
    return one<bool>("select 1 from (select {} as ID_KONTRAHENTA, {} as NUMER_RACHUNKU, {} as OPIS) a where " + isOurAccount("a"),
                     account.ID_KONTRAHENTA, account.NUMER_RACHUNKU, account.OPIS);
}

void storeContractorsDefault(bool standard)
{
    if (standard) runOrWarn("update KONTRAHENT set ID_RACHUNKU={} where ID_KONTRAHENTA={}", RACHKON.ID_RACHUNKU, RACHKON.ID_KONTRAHENTA);
    else
        runOrWarn("update KONTRAHENT set ID_RACHUNKU=null where ID_KONTRAHENTA={} and ID_RACHUNKU={}", RACHKON.ID_KONTRAHENTA,
                  RACHKON.ID_RACHUNKU);
}

constexpr text currencies = "select SYM_WALUTY, SYM_WALUTY from WALUTY order by NUMER";

void keepOneDefaultAccount(byte request)
{
    if (request != deleteRecord && RACHFIR.DOMYSLNY)
        runOrWarn("update RACHUNEK_FIRMY set DOMYSLNY=0 where ID_FIRMY={} and ID_RACHUNKU<>{} and SYM_WAL in ({}, {})", GLO::ID_FIRMY,
                  RACHFIR.ID_RACHUNKU, RACHFIR.SYM_WAL, RACHFIR.SYM_WAL == GLO::WAL_BAZOWA ? "" : std::string(RACHFIR.SYM_WAL));
    refreshSession();
}

// As they stand, or as they were before a change that may yet be cancelled.
bool isAccountOf(const std::string& table, const std::string& condition, ref account)
{
    for (const std::string& from : {table, "T_" + table})
        if (tryOne<int>("select count(*) from " + from + " where " + condition + " and ID_RACHUNKU={}", account) != 0) return true;
    return false;
}

// Purchases and orders to suppliers keep the contractor's account in the same column.
bool ownAccountInUse()
{
    return isAccountOf("DOKUMENT_HANDLOWY", "TYP_DOKUMENTU not in ('z','kz')", RACHFIR.ID_RACHUNKU)
           || isAccountOf("ZAMOWIENIE", sqlText("TYP={}", +orders::fromCustomer), RACHFIR.ID_RACHUNKU);
}
}

void RACHUNKI_KONTRAHENTA_BRW(byte request)
{
    if (request) GLOBALREQUEST = request;
    ref contractor = KON.ID_KONTRAHENTA;
    const std::string title = "Rachunki bankowe: " + KON.NAZWA;
    Account listed(RACHKON), edited(RACHKON);
    byte standard = 0;
    const auto prepare = [&](byte asked) {
        if (asked == insertRecord) RACHKON.SYM_WAL = GLO::WAL_BAZOWA;
        edited.load();
        standard = isContractorsDefault();
    };
    const auto fault = [&]() -> Dictionary::Fault {
        const Dictionary::Fault ofNumber = edited.store();
        if (!ofNumber.said.empty() || !standard || !isVirtual(RACHKON)) return ofNumber;
        return {"Na rachunek wirtualny kontrahent płaci nam, więc nie może on być domyślnym do płacenia kontrahentowi!", standard};
    };
    const auto inUse = [] {
        return isAccountOf("DOKUMENT_HANDLOWY", sqlText("ID_PLATNIKA={} and TYP_DOKUMENTU in ('z','kz')", RACHKON.ID_KONTRAHENTA),
                           RACHKON.ID_RACHUNKU);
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
                                       row.bold = isContractorsDefault();
                                   }},
                      .inputs = {{"&Numer rachunku", edited.number, Dictionary::required},
                                 {"&Bank", edited.bank},
                                 {"&Waluta", RACHKON.SYM_WAL, Dictionary::optional, Dictionary::Look::Choice, currencies},
                                 {"&Opis", RACHKON.OPIS},
                                 {"&Domyślny", standard, Dictionary::optional, Dictionary::Look::Check}},
                      .rights = only("EKontr"),
                      .uses = {{"ID_RACHUNKU", "KONTRAHENT"}},
                      .kept = inUse,
                      .prepare = prepare,
                      .fault = fault,
                      .stored =
                          [&](byte asked) {
                              if (asked != deleteRecord) storeContractorsDefault(standard);
                          }})
        .Run();
}

void RACHUNKI_FIRMY_BRW()
{
    Account listed(RACHFIR), edited(RACHFIR);
    std::string standard;
    const auto fill = [&](Row&) {
        listed.load();
        standard = RACHFIR.DOMYSLNY ? "tak" : "";
        if (RACHFIR.SYM_WAL.blank()) RACHFIR.SYM_WAL = GLO::WAL_BAZOWA;
    };
    const auto prepare = [&](byte request) {
        if (RACHFIR.SYM_WAL.blank()) RACHFIR.SYM_WAL = GLO::WAL_BAZOWA;
        if (request == insertRecord) RACHFIR.DOMYSLNY = !GLO::ID_KONTA_BANKOWEGO;
        edited.load();
    };
    DictionaryWindow({.procedure = "Rachunki_Firmy_Brw",
                      .title = "Rachunki bankowe firmy",
                      .formTitle = "Rachunek bankowy",
                      .record = RACHFIR,
                      .columns = {{"Bank", listed.bank, "", 22},
                                  {"Numer", listed.number, "", 34},
                                  {"Waluta", RACHFIR.SYM_WAL},
                                  {"Domyślny", standard, "", 9}},
                      .list = {.sorts = {{"numer", {RACHFIR.NUMER_RACHUNKU}, Locator::Contains}},
                               .range = {{RACHFIR.ID_FIRMY, GLO::ID_FIRMY}},
                               .row = fill},
                      .inputs = {{"&Numer rachunku", edited.number, Dictionary::required},
                                 {"&Bank", edited.bank},
                                 {"&Waluta", RACHFIR.SYM_WAL, Dictionary::fixedInUse, Dictionary::Look::Choice, currencies},
                                 {"&Domyślny w tej walucie", RACHFIR.DOMYSLNY, Dictionary::optional, Dictionary::Look::Check}},
                      .rights = only("Konfig"),
                      .uses = {{"ID_RACHUNKU", "MAGAZYN"},
                               {"ID_RACHUNKU", "DOKUMENT_FINANSOWY"},
                               {"ID_RACHUNKU", "RAPORT_KAS_BANK"},
                               {"ID_RACHUNKU_FIRMY"}},
                      .kept = ownAccountInUse,
                      .prepare = prepare,
                      .fault = [&] { return edited.store(); },
                      .stored = keepOneDefaultAccount})
        .Run();
}
