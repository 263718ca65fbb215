#include "platform/services/session.hpp"
#include "platform/engine/programs.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/blokada.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>
#include <utility>

namespace {

bool waited = false, blocked = false;

const BeforeCommit registered{[](Server& db) {
    if (isByWindow(db)) refuseBlockedUser();
}};
const BlockedUser registeredAnswer{sessionBlocked};

template <class G, class... V> void fill(Queue<G>& queue, text sql, const V&... values)
{
    auto found = database().records<G>(sql, values...);
    queue.assign(found.begin(), found.end());
}

// Another thread would run its statements inside this thread's transaction.
void refuseWaitingInTransaction()
{
    bool inside = false;
    try {
        inside = database().inTransaction();
    } catch (const std::exception&) {
        return;  // no database is open
    }
    if (inside) throw std::logic_error("Okno nie może czekać na użytkownika w trakcie zapisu do bazy danych.");
}

void registerWithThreads()
{
    static const HandOver context{GLO::KONTEKST};
    static const HandOver articleContext{GLO::KONTEKST_ARTYKULU};
    static const HandOver address{GLO::LASTURL};
    static const HandOver linked{GLO::ASYSTENTGRUPA};
    static const HandOver task{GENNOSTREL};
    static const HandOver document{GLO::DOKUMENTGRUPA};
    [[maybe_unused]] static const bool checked = (beforeWaiting(refuseWaitingInTransaction), beforeWaiting([] { waited = true; }), true);
}

void check(Server& db, ref user, ref company, ref warehouse)
{
    if (!db.value<bool>("select 1 from UZYTKOWNIK where ID_UZYTKOWNIKA={} and ZABLOKOWANY=0", user))
        throw DatabaseError("Nie ma takiego użytkownika albo jego konto jest zablokowane.");
    if (!db.value<bool>("select 1 from FIRMA where ID_FIRMY={}", company)) throw DatabaseError("Nie ma takiej firmy.");
    if (!db.value<bool>("select 1 from MAGAZYN where ID_MAGAZYNU={} and ID_FIRMY={}", warehouse, company))
        throw DatabaseError("Firma nie ma takiego magazynu.");
}

std::vector<std::function<void()>>& keptForUser()
{
    static std::vector<std::function<void()>> all;
    return all;
}

void forgetSession()
{
    blocked = false;
    forgetSettings();
    forgetRights();
    GLO::ID_KONTR_SPRZEDAZY = GLO::ID_TYPU_PARAGONU = GLO::ID_MAGAZYNU_LAST = GLO::ID_KATEGORII = 0;
    GLO::TORVAN_MIEJSCE_WYSTAWIENIA.clear();
    DOKMAG_DRZEWKO_LOADED = DOKHANDL_DRZEWKO_LOADED = ZAM_DRZEWKO_LOADED = KONTR_DRZEWKO_LOADED = ART_DRZEWKO_LOADED = 0;
    GLO::ZAKRESPOS = 1;
    GLO::DATA_OD = GLO::DATA_DO = 0;
    GLO::ZAKRES = "pełny zakres";
    GLO::ZAKRESOPIS = "pełny zakres";
}

void readEmployee(Server& db)
{
    GLO::ID_PRACOWNIKA = 0;
    GLO::NAZWA_PRACOWNIKA.clear();
    for (auto& [id, surname, name] : db.select<ref, std::string, std::string>(
             "select top 1 p.ID_PRACOWNIKA, p.NAZWISKO, p.IMIE_1 from PRACOWNIK p, UZYTKOWNIK u where u.ID_UZYTKOWNIKA={} and p.ID_FIRMY={}"
             " and (p.ID_PRACOWNIKA=u.ID_PRACOWNIKA or p.ID_UZYTKOWNIKA=u.ID_UZYTKOWNIKA) order by p.ID_PRACOWNIKA=u.ID_PRACOWNIKA desc",
             GLO::ID_UZYTKOWNIKA, GLO::ID_FIRMY)) {
        GLO::ID_PRACOWNIKA = id;
        GLO::NAZWA_PRACOWNIKA = CLIP(surname + " " + name);
    }
}

void readMoney(Server& db)
{
    GLO::ID_KASY = db.value<ref>("select min(ID_KASY) from KASA where ID_FIRMY={}", GLO::ID_FIRMY);
    GLO::WAL_BAZOWA = db.value<std::string>("select SYM_WALUTY from WALUTY where NUMER=1");
    if (GLO::WAL_BAZOWA.blank()) GLO::WAL_BAZOWA = "PLN";
    for (const auto& marks : db.select<byte, byte>("select MP, METODA_KASOWA from FIRMA where ID_FIRMY={}", GLO::ID_FIRMY))
        std::tie(GLO::MP, GLO::METODA_KASOWA) = marks;
    GLO::ID_KONTA_BANKOWEGO = db.value<ref>(
        "select top 1 ID_RACHUNKU from RACHUNEK_FIRMY where ID_FIRMY={} order by SYM_WAL in ('', {}) desc, DOMYSLNY desc, ID_RACHUNKU",
        GLO::ID_FIRMY, GLO::WAL_BAZOWA);
    GLO::ID_KONTA_MAGAZYNU = db.value<ref>("select ID_RACHUNKU from MAGAZYN where ID_MAGAZYNU={}", GLO::ID_MAGAZYNU);
    fill(GLO::KOLRACHBANK,
         "select SYM_WAL, ID_RACHUNKU from RACHUNEK_FIRMY where ID_FIRMY={} and SYM_WAL not in ('', {})"
         " order by SYM_WAL, DOMYSLNY desc, ID_RACHUNKU",
         GLO::ID_FIRMY, GLO::WAL_BAZOWA);
    fill(VATQ, "select KOD_VAT as KOD, STAWKA from STAWKA_VAT where AKTYWNY=1 order by STAWKA desc, KOD_VAT");
}

void readAccess(Server& db)
{
    auto condition = [&](text object) {
        return db.value<std::string>("select WARUNEK from FILTR_DOSTEPU where ID_UZYTKOWNIKA={} and OBIEKT={}", GLO::ID_UZYTKOWNIKA,
                                     object);
    };
    FILTRYDOSTEPU.DOKUMENTY_MAGAZYNOWE = condition("DokMag");
    FILTRYDOSTEPU.DOKUMENTY_HANDLOWE = condition("DokHandl");
    FILTRYDOSTEPU.ZAMOWIENIA = condition("Zam");
    FILTRYDOSTEPU.ROZRACHUNKI = condition("Rozr");
}

}

// A warehouse document of an open invoice is resumed with that invoice.
void readUnapproved()
{
    auto leftOpen = [](text table, text key) {
        return fmt::format(
            " r.{1} as ID from {0} r where r.SEMAFOR={2} and r.FLAGA_STANU in (EditState::added, EditState::changed) and not exists"
            " (select 1 from BLOKADA b where b.TABELA='{0}' and b.ID=r.{1} and runs_elsewhere(b.PROGRAM))",
            table, key, std::int64_t(GLO::ID_UZYTKOWNIKA));
    };
    fill(DOKNIEZATWQ,
         "select case when r.DOK_KOREKTY=1 then 11 else 1 end as RODZAJ," + leftOpen("DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO")
             + " and not exists (select 1 from DOKUMENT_HANDLOWY h where h.ID_DOKUMENTU_HANDLOWEGO=r.ID_DOKUMENTU_HANDLOWEGO"
               " and h.FLAGA_STANU<>EditState::atRest) union all select 2,"
             + leftOpen("DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO") + " and not " + isSuspendedReceipt("r.ID_DOKUMENTU_HANDLOWEGO")
             + " union all select 2," + leftOpen("ZAMOWIENIE", "ID_ZAMOWIENIA"));
}

void followOtherPrograms()
{
    if (!std::exchange(waited, false) || !changedElsewhere(database())) return;
    forgetRights();
    forgetConfiguration();
    blocked = database().value<bool>("select ZABLOKOWANY from UZYTKOWNIK where ID_UZYTKOWNIKA={}", GLO::ID_UZYTKOWNIKA);
}

void refreshSession()
{
    followOtherPrograms();
    GLO::SKLEPINTERNETOWY = settingIs("s", "SklepInternetowy");
    readMoney(database());
    readAccess(database());
}

bool sessionBlocked()
{
    followOtherPrograms();
    return blocked;
}

void refuseBlockedUser()
{
    if (sessionBlocked()) throw Refusal("Twoje konto zostało zablokowane. Nie można niczego zapisać.");
}

bool storeWindowState(std::vector<std::string> statements)
try {
    if (!sessionBlocked()) writeWhenFree(database(), std::move(statements));
    return true;
} catch (const std::runtime_error& failure) {
    fileError() = failure.what();
    return false;
}

OfUser::OfUser(std::function<void()> forget) { keptForUser().push_back(std::move(forget)); }

void login(ref user, ref company, ref warehouse)
{
    Server& db = database();
    check(db, user, company, warehouse);
    registerWithThreads();
    forgetSession();
    if (user != GLO::ID_UZYTKOWNIKA || company != GLO::ID_FIRMY)
        for (const auto& forget : keptForUser()) forget();
    GLO::ID_UZYTKOWNIKA = user;
    GLO::ID_FIRMY = company;
    GLO::ID_MAGAZYNU = warehouse;
    GLO::NAZWA_MAGAZYNU = db.value<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", warehouse);
    GLO::TORVAN_WYROZNIK_SYNCHRONIZACJI =
        db.value<std::string>("select WYROZNIK_SYNCHRONIZACJI from MAGAZYN where ID_MAGAZYNU={}", warehouse);
    GLO::SKLEPINTERNETOWY = settingIs("s", "SklepInternetowy");
    GLO::ILOSCARTBEZPRZECINKA = POBIERZPARAMKONF("u", "IloscArtBezPrzecinka");
    GLO::ID_KONTR_SPRZEDAZY =
        db.value<ref>("select ID_KONTRAHENTA from KONTRAHENT where ID_FIRMY={} and NAZWA='Sprzedaż detaliczna'", company);
    readEmployee(db);
    readMoney(db);
    readAccess(db);
    runSql(sqlText("call HX_RozpocznijPrace({})", user));  // what fails now is tried at the next login
    readUnapproved();
    fill(ETYKIETYTABDOD, "select ID_ETYKIETY, KOLOR_NAPISU, KOLOR_TLA from ETYKIETA_DOKUMENTU");
    INICJUJKOLEJKESTATUSOW();
}

byte INICJUJKOLEJKESTATUSOW(byte)
{
    fill(GLO::KOLEJKASTATUSOWZAMOWIEN, "select LITERA, RODZAJ, AKTYWNY from SLOWNIK_STATUSOW order by KOLEJNOSC, LITERA");
    fill(Q_STATUSY, "select LITERA, 2 as ZNACZNIK, NAZWA from SLOWNIK_STATUSOW order by KOLEJNOSC, LITERA");
    return !Q_STATUSY.empty();
}
