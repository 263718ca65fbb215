// The keys of a working day, on the sample company and on the large one. Each should take 16 ms at most (`keys` 1), and at most three
// times as long on the large company; a filter's first page 50 ms (3), and the totals of everything 400 ms (25).
#include "bench/largedesk.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/filters/criteria.hpp"
#include "dokument/warehouse.hpp"
#include "host/core/windows/windows.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "zelkorin/contractors.hpp"

namespace {

// The busy article and the busy customer of either company.
struct Office {
    explicit Office(benchmark::State& state) : state(state), desk(deskFor(state)) {}
    template <class Step, class Back> void time(Step step, Back back) { measure(state, step, back); }
    void openIssue(ref contractor)
    {
        desk.open([=] {
            DOKMAG.ID_DOK_MAGAZYNOWEGO = 0;
            POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, 0, {.type = "WZ", .contractor = contractor});
        });
    }
    void addByScan()
    {
        desk.scan(barcode);
        if (desk.has("Ilość") && desk.windows() > 1) desk.key(Key::F10);
    }
    // A key that did nothing would be quick too.
    void expect(text select)
    {
        if (!desk.company.db.value<bool>(select))
            throw std::logic_error("The step had no effect: " + std::string(select) + "\n" + desk.shown() + desk.question());
    }
    void leave()
    {
        while (desk.windows() > 0) {
            desk.key(Key::Esc);
            if (desk.box()) desk.answer("", "Nie");
        }
    }

    benchmark::State& state;
    Desk& desk;
    const bool big = isLarge(state);
    const ref customer = big ? large::bigCustomer : sample::customer;
    const std::string customerName = big ? "Generalny Wykonawca" : "Budomex";
    const std::string barcode = big ? unlessTrial("2000000047514", "2000000000138") : std::string(sample::screwsBarcode);
};

void openNewIssue(benchmark::State& state)
{
    Office office(state);
    office.time([&] { office.openIssue(0); }, [&] { office.leave(); });
}
ON_BOTH(openNewIssue);

void chooseCustomer(benchmark::State& state)
{
    Office office(state);
    const auto prepare = [&] {
        office.leave();
        office.openIssue(0);
        office.desk.fill("Kontrahent", office.customerName);
        office.desk.key(Key::Enter);  // the picker opens on him
    };
    prepare();
    office.time([&] { office.desk.key(Key::Enter); },
                [&] {
                    office.expect("select count(*) from DOKUMENT_MAGAZYNOWY where SEMAFOR > 0 and ID_KONTRAHENTA > 0");
                    prepare();
                });
    office.leave();
}
ON_BOTH(chooseCustomer);

// For a customer who never bought the article, so that no last price is found.
void storePosition(benchmark::State& state, bool withLastPrices)
{
    Office office(state);
    office.desk.run([&] { USTAWPARAMKONF("u", "PorOstatCenaDlaKontr", withLastPrices ? "Tak" : "Nie"); });
    const auto prepare = [&] {
        office.leave();
        office.openIssue(office.big ? large::newCustomer : sample::customer);
    };
    prepare();
    office.time([&] { office.addByScan(); },
                [&] {
                    office.expect("select count(*) from ARTYKUL where ILOSC_EDYTOWANA > 0");
                    prepare();
                });
    office.leave();
    office.desk.run([&] { USTAWPARAMKONF("u", "PorOstatCenaDlaKontr", "Nie"); });
}
ON_BOTH(storePosition, false);
ON_BOTH(storePosition, true);

// Twenty further positions on an issue that has so many.
void nextPositions(benchmark::State& state, int before)
{
    Office office(state);
    office.openIssue(large::bigCustomer);
    int line = 0;
    const auto add = [&] {
        office.desk.scan(fmt::format("20{:011}", std::int64_t(large::stockedArticle(++line) - large::firstArticle)));
        if (office.desk.has("Ilość") && office.desk.windows() > 1) office.desk.key(Key::F10);
    };
    while (line < before) add();
    office.time(add, [] {});
    office.leave();
}
ON_LARGE(nextPositions, 0);
ON_LARGE(nextPositions, 480);

void approveIssue(benchmark::State& state)
{
    Office office(state);
    const auto prepare = [&] {
        office.leave();
        office.openIssue(office.customer);
        office.addByScan();
    };
    prepare();
    office.time([&] { office.desk.key(Key::F10); },
                [&] {
                    office.expect("select count(*) = 0 from DOKUMENT_MAGAZYNOWY where SEMAFOR > 0");
                    prepare();
                });
    office.leave();
}
ON_BOTH(approveIssue);

void settlementsOfCustomer(benchmark::State& state)
{
    Office office(state);
    const auto open = [&] {
        GLO::KONTEKST = std::to_string(office.customer);
        showSettlements();
    };
    office.time([&] { office.desk.open(open); }, [&] { office.leave(); });
}
ON_BOTH(settlementsOfCustomer);

void unsettledTab(benchmark::State& state)
{
    Office office(state);
    office.desk.open([] { KONTRAHENT_BRW("", ""); });
    office.desk.pick("Sortuj wg", "nazwa");
    office.desk.keys(office.customerName.substr(0, 7));
    office.desk.press("Rozrachunki nierozliczone");
    const auto go = [&](int key) {
        office.desk.key(key);
        office.desk.wait(50);
    };
    go(Key::Down);
    office.time([&] { go(Key::Up); }, [&] { go(Key::Down); });
    office.leave();
}
ON_BOTH(unsettledTab);

// From F10 in the filter to the first page of the list.
void filter(benchmark::State& state, text criteria)
{
    Office office(state);
    office.desk.open([] { DOKUMENT_MAGAZYNOWY_BRW("1"); });
    const auto prepare = [&] {
        office.desk.key(Key::Ctrl + Key::F10);
        office.desk.key(Key::End);
        for (const std::string& one : split(criteria, ' '))
            Record(document_filter::GLOFM).field(one.substr(0, one.find('='))).set(one.substr(one.find('=') + 1));
        office.desk.key(Key::F8);
    };
    prepare();
    office.time([&] { office.desk.key(Key::F10); }, prepare);
    office.desk.key(Key::Esc);
    office.desk.key(Key::Ctrl + Key::F10);
    office.leave();
}
ON_LARGE(filter, "ASORTYMENT=48514");
ON_LARGE(filter, "ASORTYMENT=16838");
ON_LARGE(filter, "KATEGORIA=2");
ON_LARGE(filter, "KATEGORIA=9");
ON_LARGE(filter, "KATEGORIA_TREE=2");
ON_LARGE(filter, "DATA_WAZNOSCI=81000");
ON_LARGE(filter, "AKCYZA=1");
ON_LARGE(filter, "AKCYZA=3");
ON_LARGE(filter, "NUMER_DOK_HAN=012345");
ON_LARGE(filter, "NUMER_DOK_HAN=FV");
ON_LARGE(filter, "NUMER_WZ_RO=012345");
ON_LARGE(filter, "UWAGI=pilne");
ON_LARGE(filter, "FAKTUROWANE=1");
ON_LARGE(filter, "FAKTUROWANE=2");
ON_LARGE(filter, "DO_ZAFAKTUROWANIA=2");
ON_LARGE(filter, "ID_MAGAZYNU_DOC=2");
ON_LARGE(filter, "ID_PRACOWNIKA=2");
ON_LARGE(filter, "DM_FZAL=1");
ON_LARGE(filter, "MARZOWY=1");
ON_LARGE(filter, "KOD_EGZEMPLARZOWY=123");
ON_LARGE(filter, "FLAGAKWOTA=1 KWOTAOD=1 KWOTADO=2");
ON_LARGE(filter, "DATA_VAT_OD=80000 DATA_VAT_DO=80030");
ON_LARGE(filter, "DHZAKRESOKRES=dowolny DHZAKRESDATAOD=80000 DHZAKRESDATADO=80030");

void totalsOfEverything(benchmark::State& state)
{
    Office office(state);
    office.desk.open([] { DOKUMENT_MAGAZYNOWY_BRW("1"); });
    office.time([&] { office.desk.key(Key::Ctrl + 'S'); }, [&] { office.desk.key(Key::Esc); });
    office.leave();
}
ON_LARGE(totalsOfEverything);

void markingAll(benchmark::State& state, int key, int back)
{
    Office office(state);
    office.desk.open([] { DOKUMENT_MAGAZYNOWY_BRW("1"); });
    office.desk.key(back);
    office.time([&] { office.desk.key(key); }, [&] { office.desk.key(back); });
    office.desk.key(Key::Minus);
    office.leave();
}
ON_LARGE(markingAll, Key::Plus, Key::Minus);
ON_LARGE(markingAll, Key::Minus, Key::Plus);

}
