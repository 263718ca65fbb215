// A contractor's form and the lists around it, on the large company.
#include "bench/largedesk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/common/keptnames.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"

namespace {

void openForm(Desk& desk, ref contractor)
{
    desk.open([=] {
        KON.read(contractor);
        GLOBALREQUEST = contractor ? changeRecord : insertRecord;
        KONTRAHENT_UPD();
    });
}

// Until the form has gone.
void save(Desk& desk)
{
    desk.key(Key::F10);
    while (desk.box()) desk.answer("");
}

void opening(benchmark::State& state, ref contractor)
{
    Desk& desk = deskFor(state);
    measure(
        state, [&] { openForm(desk, contractor); }, [&] { desk.press("Anuluj"); });
}
ON_LARGE(opening, large::bigCustomer);
ON_LARGE(opening, ref());

void cancellingANewOne(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    openForm(desk, 0);
    measure(
        state, [&] { desk.press("Anuluj"); }, [&] { openForm(desk, 0); });
    desk.press("Anuluj");
}
ON_LARGE(cancellingANewOne);

void saving(benchmark::State& state, ref contractor, text field)
{
    Desk& desk = deskFor(state);
    desk.company.db.run("update FIRMA set NR_FK_PULA_DO = 9999999");
    int round = 0;
    const auto edit = [&] {
        if (desk.windows()) throw std::logic_error("The form was not saved");
        openForm(desk, contractor);
        desk.type(field, "Zmiana " + std::to_string(contractor) + " " + std::to_string(++round));
    };
    edit();
    measure(
        state, [&] { save(desk); }, edit);
    desk.press("Anuluj");
}
ON_LARGE(saving, large::bigCustomer, "Ulica, lokal");
ON_LARGE(saving, large::newCustomer + 1, "Nazwa");
ON_LARGE(saving, large::bigCustomer, "Nazwa");

// What follows that save in the background: one batch, for which the windows and the other programs wait.
void batchOfANewName(benchmark::State& state)
{
    Server& db = deskFor(state).company.db;
    const auto keepOneWaiting = [&] {
        if (!db.value<int>("select count(*) from ZMIANA_NAZWY"))
            db.execute("update KONTRAHENT set NAZWA = NAZWA || '.' where ID_KONTRAHENTA = {}", large::bigCustomer);
    };
    keepOneWaiting();
    measure(
        state, [&] { carryNamesOn(db); }, keepOneWaiting);
}
ON_LARGE(batchOfANewName);

void contractorsWithContacts(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    measure(
        state, [&] { desk.open(KONTRAHENTKONTAKT_BRW); }, [&] { desk.key(Key::Esc); });
}
ON_LARGE(contractorsWithContacts);

// Of 5000 entries.
void loyaltyPage(benchmark::State& state, text order)
{
    Desk& desk = deskFor(state);
    desk.company.db.execute("with recursive n(i) as (select 1 union all select i+1 from n where i<5000) insert into PROGRAM_LOJAL"
                            " (ID_FIRMY, ID_KONTRAHENTA, RODZAJ, DATA_DOK, NR_DOK, ILOSC_PKT, ID_UZYTKOWNIKA) select 1, {}, 'R', 80000+i/9,"
                            " 'FV ' || (i*7919%5000), i%300, 2 from n where not exists (select 1 from PROGRAM_LOJAL where NR_DOK='FV 1')",
                            large::bigCustomer);
    desk.open([] { PRGLOJAL_BRW(large::bigCustomer); });
    desk.pick("Sortuj wg", order);
    measure(
        state, [&] { desk.key(Key::Ctrl + Key::Home); }, [&] { desk.key(Key::Ctrl + Key::End); });
    desk.key(Key::Esc);
}
ON_LARGE(loyaltyPage, "numer");
ON_LARGE(loyaltyPage, "data");
ON_LARGE(loyaltyPage, "punkty");
ON_LARGE(loyaltyPage, "kontrahent");
ON_LARGE(loyaltyPage, "użytkownik");

void groupChangeOfTenThousand(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    ZAZNACZALLSQL(MarkKind::contractors, "select A.ID_KONTRAHENTA from KONTRAHENT A where A.ID_KONTRAHENTA%2=0", "A.ID_KONTRAHENTA");
    const auto prepare = [&] {
        desk.open([] { GrupowaZmianaKontr(MarkKind::contractors); });
        desk.press("Limit kupiecki");
    };
    prepare();
    measure(
        state, [&] { desk.key(Key::F10); }, prepare);
    desk.press("Rezygnuj");
}
ON_LARGE(groupChangeOfTenThousand);

}
