// The list of 20 000 contractors, from the key to the rows on the screen, beside the bare statements.
#include "zelkorin/contractors.hpp"
#include "bench/timing.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/settings.hpp"

namespace {

// Names do not follow ids, so that the order of the index is not that of the table. One in a thousand supplies, none is
// from the Union, and Budomex has 20 000 settled debts behind it.
Desk& company()
{
    static Desk& desk = []() -> Desk& {
        static Desk made;
        const std::string counting = "with recursive n(i) as (select 1 union all select i+1 from n where i<20000) ";
        made.company.db.run(
            counting
            + "insert into KONTRAHENT (ID_FIRMY, KOD_KONTRAHENTA, NAZWA, NAZWA_PELNA, NIP, MIEJSCOWOSC, KOD_POCZTOWY, ULICA_LOKAL, ODBIORCA,"
              " DOSTAWCA, ID_GRUPY, ID_KLASYFIKACJI, ID_HANDLOWCA, ADRES_EMAIL, UWAGI)"
              " select 1, 100000+i, case i%3 when 0 then 'Ślusarstwo ' when 1 then 'Hurtownia Łąka ' else 'Przedsiębiorstwo ' end"
              " || (i*7919%20000), 'Przedsiębiorstwo Handlowo-Usługowe spółka z ograniczoną odpowiedzialnością', 5000000000+i*7907%20000,"
              " 'Miasteczko ' || (i%400), printf('%02d-%03d', i%100, i%1000), 'ul. Żeromskiego ' || (i*31%5000),"
              " i%1000<>0, i%1000=0, 1, 1, 3,"
              " 'biuro@firma' || i || '.example', 'Towar odbiera osobiście, faktury przyjmuje pocztą' from n");
        made.company.db.run(
            counting
            + "insert into ROZRACHUNEK (ID_FIRMY, ID_MAGAZYNU, ID_PLATNIKA, TYP_PLATNIKA, TYP_DOK, ID_DOKUMENTU, TERMIN_PLATNOSCI,"
              " ROZLICZONY) select 1, 1, 2, 'k', 'h', 100000+i, 70000+i/10, 2 from n");
        return made;
    }();
    return desk;
}

void pick(Desk& desk, text purpose = "", text sought = "")
{
    desk.open([=] {
        GLOBALREQUEST = selectRecord;
        GLO::KONTEKST = purpose;
        KONTRAHENT_BRW(sought.empty() ? "" : "12", sought);
    });
}

void firstRows(benchmark::State& state, text purpose, text sought)
{
    Desk& desk = company();
    ZAPISZPARAMETROKNA("Kontrahent_Brw", "sortowanie", "nazwa");
    measure(
        state, [&] { pick(desk, purpose, sought); }, [&] { desk.key(Key::Esc); });
}
BENCHMARK_CAPTURE(firstRows, customers, "Sprzedaż", "") TIMED;
BENCHMARK_CAPTURE(firstRows, fewSuppliers, "Zakup", "") TIMED;
BENCHMARK_CAPTURE(firstRows, soughtSeldom, "Sprzedaż", "5000012345") TIMED;

// The last character of `typed`.
void locatorKey(benchmark::State& state, text purpose, text order, text typed)
{
    Desk& desk = company();
    pick(desk, purpose);
    desk.pick("Sortuj wg", order);
    desk.keys(typed.substr(0, typed.size() - 1));
    measure(
        state, [&] { desk.keys(typed.substr(typed.size() - 1)); }, [&] { desk.key(Key::Back); });
    desk.key(Key::Esc);
}
BENCHMARK_CAPTURE(locatorKey, name, "Sprzedaż", "nazwa", "przedsiębiorstwo 3") TIMED;
BENCHMARK_CAPTURE(locatorKey, nameOfFewSuppliers, "Zakup", "nazwa", "prz") TIMED;
BENCHMARK_CAPTURE(locatorKey, nip, "Sprzedaż", "nip", "5000012") TIMED;
BENCHMARK_CAPTURE(locatorKey, nipOfFewSuppliers, "Zakup", "nip", "5000012") TIMED;
BENCHMARK_CAPTURE(locatorKey, city, "Sprzedaż", "miejscowość", "miasteczko 3") TIMED;
BENCHMARK_CAPTURE(locatorKey, number, "Sprzedaż", "numer", "15000") TIMED;
BENCHMARK_CAPTURE(locatorKey, insideNameOften, "Sprzedaż", "nazwa (intuicja)", "łąka") TIMED;
BENCHMARK_CAPTURE(locatorKey, insideNameSeldom, "Sprzedaż", "nazwa (intuicja)", "wo 1234") TIMED;
BENCHMARK_CAPTURE(locatorKey, insideStreetSeldom, "Sprzedaż", "ulica", "ego 1234") TIMED;
BENCHMARK_CAPTURE(locatorKey, insideKeyNever, "Sprzedaż", "nazwa+nip+adres", "żeromx") TIMED;

void row(benchmark::State& state, text list, text there, text back)
{
    Desk& desk = company();
    ZAPISZPARAMETROKNA("Kontrahent_Brw", "sortowanie", "nazwa");
    pick(desk);
    desk.press("Rozrachunki nierozliczone");
    auto go = [&](text to) {
        desk.choose(to, list);
        desk.wait(10);
    };
    measure(
        state, [&] { go(there); }, [&] { go(back); });
    desk.key(Key::Esc);
}
BENCHMARK_CAPTURE(row, emptyTreeNode, "Rodzaje kontrahentów", "Kontrahenci UE", "Wszystko") TIMED;
BENCHMARK_CAPTURE(row, openSettlements, "Nazwa kontrahenta", "Budomex", "Bruk-Pol") TIMED;

void bare(benchmark::State& state, const char* condition)
{
    Server& db = company().company.db;
    const std::string sql = std::string("select * from KONTRAHENT where ID_FIRMY=1 and ZABLOKOWANY=0 and ") + condition + " limit 45";
    measure(
        state, [&] { db.run(sql); }, [] {});
}
BENCHMARK_CAPTURE(bare, page, "ODBIORCA=1 and NAZWA>='przedsiębiorstwo 3' order by NAZWA") TIMED;
BENCHMARK_CAPTURE(bare, fewSuppliers, "DOSTAWCA=1 order by NAZWA") TIMED;
BENCHMARK_CAPTURE(bare, insideName, "ODBIORCA=1 and NAZWA like '%wo 1234%' order by NAZWA") TIMED;
BENCHMARK_CAPTURE(bare, insideKey, "ODBIORCA=1 and KLUCZ like '%żeromx%' order by KLUCZ") TIMED;

}
