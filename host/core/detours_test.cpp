// The same work, straight and with a slip that is mended, leaves the same company. The slips come from the forms themselves, so that a new
// field is among them. Each form is tried with every control once; TORVAN_DETOURS=1 tries every slip at every step.
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "platform/desk/detours.hpp"
#include "platform/sample/invoices.hpp"
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <map>
#include <span>

using namespace detours;

namespace {

void save(Desk& desk) { desk.key(Key::F10); }
void agree(Desk& desk)
{
    const bool asks = std::ranges::any_of(desk.box()->items, [](const auto& item) { return replaced(item.text, "&", "") == "Tak"; });
    desk.answer("", asks ? "Tak" : "");
}
void approve(Desk& desk)  // whatever it asks about, and through the windows that follow
{
    for (int windows = desk.windows(), presses = 0; presses < 8 && desk.windows() >= windows && !desk.title().empty(); ++presses)
        if (desk.box()) agree(desk);
        else save(desk);
    while (desk.box()) agree(desk);
}
Step typed(text field, text value)
{
    return {.name = field, .take = [=](Desk& desk) { desk.type(field, value); }, .anyTime = true};
}
Step picked(text field, text row)
{
    return {.name = field,
            .take =
                [=](Desk& desk) {
                    desk.press(fmt::format("Wybierz: {}", field));
                    desk.choose(row);
                    desk.key(Key::Enter);
                },
            .anyTime = true};
}
void chooseContractor(Desk& desk, text name)
{
    desk.fill("Kontrahent", name);
    desk.key(Key::Enter);
    if (desk.title().starts_with("Kontrahenci")) desk.key(Key::Enter);
}

struct Register {
    text list, table, key, name = "NUMER";
};
constexpr Register warehouseDocuments{"Dokumenty magazynowe", "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO"},
    commercialDocuments{"Dokumenty handlowe", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO"},
    orders{"Zamówienia", "ZAMOWIENIE", "ID_ZAMOWIENIA"}, articles{"Artykuły", "ARTYKUL", "ID_ARTYKULU", "NAZWA"},
    contractors{"Kontrahenci", "KONTRAHENT", "ID_KONTRAHENTA", "NAZWA"};

void chooseNewest(Desk& desk, const Register& where)
{
    if (desk.title() != where.list) desk.hostMenu(where.list);
    desk.choose(CLIP(
        desk.company.db.value<std::string>(fmt::format("select {} from {} order by {} desc limit 1", where.name, where.table, where.key))));
}
std::function<void(Desk&)> removed(const Register& where)
{
    return [=](Desk& desk) {
        chooseNewest(desk, where);
        desk.key(Key::Delete);
        if (desk.title().starts_with("Usuwanie")) desk.press("Tak");
        while (desk.box()) agree(desk);
    };
}
std::function<void(Desk&)> resumed(const Register& where, text page = "")
{
    return [=](Desk& desk) {
        while (desk.box()) agree(desk);
        chooseNewest(desk, where);
        desk.key(Key::F2);
        if (!page.empty()) desk.press(page);
    };
}
Step openedAgain(const Register& where, text row = "")
{
    return {"form", [=](Desk& desk) {
                if (row.empty()) chooseNewest(desk, where);
                else desk.hostMenu(where.list), desk.choose(row);
                desk.key(Key::F2);
            }};
}

// Through the list of articles and the position's form, which stays open.
Step chosenArticle(text article, text field, text quantity)
{
    return {.name = "article", .take = [=](Desk& desk) {
                desk.key(Key::Insert);
                desk.keys(article);
                desk.key(Key::Enter);
                desk.type(field, quantity);
            }};
}
Step storedPosition(text article, text field, text quantity)
{
    return {.name = "position",
            .take =
                [=](Desk& desk) {
                    if (!contains(desk.title(), "pozycji")) chosenArticle(article, field, quantity).take(desk);
                    save(desk);
                },
            .takeBack =
                [](Desk& desk) {
                    desk.key(Key::Delete);
                    desk.answer("usunąć", "Tak");
                }};
}

Work warehouseDocument(text name, text type, text contractor, text article = "Cement", text quantity = "Ilość")
{
    return {name,
            {{"form",
              [=](Desk& desk) {
                  desk.hostMenu("Dokumenty magazynowe");
                  desk.key(Key::Insert);
                  desk.pick("Typ dokumentu", type);
                  chooseContractor(desk, contractor);
              }},
             chosenArticle(article, quantity, "10"),
             storedPosition(article, quantity, "10"),
             {"remarks", [](Desk& desk) { desk.type("Uwagi", "na rampę"); }},
             {"saved", approve}},
            {},
            removed(warehouseDocuments),
            type == "RO" ? std::function<void(Desk&)>() : resumed(warehouseDocuments)};  // those are listed elsewhere
}
Work invoice(text name, text type, ref contractor, const std::vector<Step>& fields, std::function<void(Server&)> prepare = {})
{
    Work work{name, {{"form", [=](Desk& desk) {
                          desk.open([=] {
                              DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, "",
                                                    {.type = std::string(type), .contractor = contractor});
                          });
                      }}}};
    for (const Step& field : fields) work.steps.push_back(field);
    work.steps.push_back({"positions", [](Desk& desk) { desk.press("1) Pozycje dokumentu"); }});
    work.steps.push_back(chosenArticle("Cement portl", "Ilość", "10"));
    work.steps.push_back(storedPosition("Cement portl", "Ilość", "10"));
    work.steps.push_back({"saved", approve});
    work.prepare = std::move(prepare);
    work.remove = removed(commercialDocuments);
    work.resume = resumed(commercialDocuments, "1) Pozycje dokumentu");
    return work;
}
Work order(text name, text side, text contractor)
{
    return {name,
            {{"form",
              [=](Desk& desk) {
                  desk.hostMenu("Zamówienia");
                  desk.key(Key::Insert);
                  desk.pick("Zamówienie", side);
                  chooseContractor(desk, contractor);
              }},
             typed("Z dnia", "2024-06-12"),
             typed("Termin płatności [dni]", "21"),
             {"positions", [](Desk& desk) { desk.press("1) Pozycje zamówienia"); }},
             chosenArticle("Cement", "Ilość zamówiono", "10"),
             storedPosition("Cement", "Ilość zamówiono", "10"),
             {"saved", save}},
            [](Server& db) {  // another price on the day that is typed
                const date day = dateOf(2024, 6, 12);
                db.execute(
                    "update ARTYKUL set PROMOCJA_OD={}, PROMOCJA_DO={}, CENA_PROMOCJI_N=15, CENA_PROMOCJI_B=18.45 where ID_ARTYKULU={}",
                    day, day, sample::cement);
            },
            removed(orders),
            resumed(orders, "1) Pozycje zamówienia")};
}

// With an invoice over it, which stands in a window of its own until the document is saved.
Work invoicedIssue()
{
    Work work = warehouseDocument("InvoicedIssue", "WZ", "budomex");
    work.steps.insert(work.steps.end() - 1, {"invoice", [](Desk& desk) {
                                                 desk.press("Rejestruj dok. handl.");
                                                 save(desk);
                                             }});
    work.remove = work.resume = {};  // the invoice is deleted first, and begun again
    return work;
}
Work correctedIssue()
{
    return {"CorrectedIssue",
            {{"form",
              [](Desk& desk) {
                  chooseNewest(desk, warehouseDocuments);
                  desk.key(Key::Ctrl + 'K');
                  desk.key(Key::Insert);
              }},
             {"position",
              [](Desk& desk) {
                  desk.key(Key::F2);
                  desk.type("Ilość", "3");
              }},
             {"stored", save},
             {"saved", approve}},
            [](Server& db) {
                sample::Clerk(db).issue({{sample::cement, 5}});
            }};
}

// The approved record is opened again, and its first position gets another quantity.
Work changed(text name, const Register& where, text positions, text field, std::function<void(Server&)> prepare)
{
    Work work{name, {openedAgain(where)}, std::move(prepare)};
    if (!positions.empty()) work.steps.push_back({"positions", [=](Desk& desk) { desk.press(positions); }});
    work.steps.push_back({"position", [=](Desk& desk) {
                              desk.press("Popraw");
                              desk.type(field, "7");
                          }});
    work.steps.push_back({"stored", save});
    work.steps.push_back({"saved", save});
    return work;
}

// What a sale earns besides its price.
void rewardPoints(Server& db)
{
    db.execute("update KONTRAHENT set PRG_LOJAL=1");
    db.execute("update ARTYKUL set PRG_LOJAL=1, PRG_ILOSC=2");
}
void rewardPointsAndThresholds(Server& db)
{
    rewardPoints(db);
    db.execute("delete from PROGI_RABATOWE");
    db.execute("insert into PROGI_RABATOWE (ID_FIRMY, WARTOSC_OD, RABAT) values ({}, 100, -5)", sample::company);
    db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
               " values ('u', 0, {}, 'ProgiRabat', 'Tak')",
               sample::administrator);
}

const std::vector<Work>& works()
{
    static const std::vector<Work> all{
        warehouseDocument("Issue", "WZ", "budomex"),
        warehouseDocument("Receipt", "PZ", "cementownia"),
        invoice("SaleInvoice", "FV", sample::customer, {picked("Forma płatności", "pobranie")}, rewardPointsAndThresholds),
        invoice("PurchaseInvoice", "FZ", sample::supplier, {}),
        invoice("UnionInvoice", "FUE", sample::customer, {}),
        warehouseDocument("Packaging", "RO", "budomex", "Paleta", "Wydano"),
        invoicedIssue(),
        correctedIssue(),
        {"RetailReceipt",
         {{"form", [](Desk& desk) { desk.hostMenu("Sprzedaż detaliczna"); }},
          {"goods", [](Desk& desk) { desk.scan(sample::cementBarcode); }},
          {"saved",
           [](Desk& desk) {
               save(desk);
               desk.keys("100");
               desk.key(Key::Enter);
               save(desk);
           }}},
         rewardPoints},
        order("CustomersOrder", "od odbiorcy", "ogród"),
        order("SuppliersOrder", "do dostawcy", "cementownia"),
        {"Article",
         {{"form",
           [](Desk& desk) {
               desk.hostMenu("Artykuły");
               desk.key(Key::Insert);
               desk.type("Nazwa artykułu", "Tynk mozaikowy");
               desk.type("Indeks handlowy", "TYNK");
           }},
          {"purchase price", [](Desk& desk) { desk.type("Cena zakupu netto", "10,05"); }},
          {"price",
           [](Desk& desk) {
               desk.choose("Detaliczna", "Nazwa ceny");
               desk.press("Popraw");
               desk.type("Cena brutto", "19,99");
               save(desk);
           }},
          {"saved", save}},
         {},
         removed(articles)},
        {"Contractor",
         {{"form",
           [](Desk& desk) {
               desk.hostMenu("Kontrahenci");
               desk.key(Key::Insert);
               desk.type("Nazwa", "Nowa Firma");
               desk.press("Odbiorca");
               desk.type("NIP", "123-456-32-18");
           }},
          {"saved", save}},
         {},
         removed(contractors)},
        changed("ChangedIssue", warehouseDocuments, "", "Ilość",
                [](Server& db) {
                    sample::Clerk(db).issue({{sample::cement, 5}});
                }),
        changed("ChangedReceipt", warehouseDocuments, "", "Ilość",
                [](Server& db) {
                    sample::Clerk(db).receipt({{sample::cement, 5}});
                }),
        changed("ChangedInvoice", commercialDocuments, "1) Pozycje dokumentu", "Ilość",
                [](Server& db) {
                    rewardPointsAndThresholds(db);
                    const ref made = sample::InvoiceClerk(db).invoice({{sample::cement, 5}}, {.paymentForm = "przelew"});
                    db.execute("update DOKUMENT_HANDLOWY set ID_RACHUNKU=1 where ID_DOKUMENTU_HANDLOWEGO={}", made);
                    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ZNACZNIK_CENY='k' where ID_DOK_HANDLOWEGO={}", made);
                }),
        changed("ChangedOrder", orders, "1) Pozycje zamówienia", "Ilość zamówiono",
                [](Server& db) {
                    const ref made = sample::Clerk(db).order({{sample::cement, 5}});
                    db.execute("update ZAMOWIENIE set ID_RACHUNKU=1 where ID_ZAMOWIENIA={}", made);
                    db.execute("update POZYCJA_ZAMOWIENIA set ZNACZNIK_CENY='k' where ID_ZAMOWIENIA={}", made);
                }),
        {"ChangedArticle",
         {openedAgain(articles, "Cement portlandzki 25 kg"), typed("Indeks handlowy", "ZMIENIONY"), {"saved", save}},
         [](Server& db) {  // as the form would have stored it
             db.execute("update ARTYKUL set NAZWA_INTRASTAT=NAZWA, NAZWA_ORYG=NAZWA where ID_ARTYKULU={}", sample::cement);
             db.execute("update CENA_ARTYKULU set KROTNOSC_ZAKUPU=CENA_NETTO/(select CENA_ZAKUPU_NETTO from ARTYKUL a"
                        " where a.ID_ARTYKULU=CENA_ARTYKULU.ID_ARTYKULU) where ID_ARTYKULU={}",
                        sample::cement);
         }},
        {"ChangedContractor", {openedAgain(contractors, "Budomex"), typed("Telefon", "123456789"), {"saved", save}}},
    };
    return all;
}

struct Exception {
    text work, slip, reason;  // an empty work is any; the slip is a part of its name, or its end with a $
};

// What leaves a trace because it is no slip to whoever looks at the form.
constexpr Exception meant[] = {
    {"", "[Cena netto] typed", "a price that was typed is one by hand, whatever it was before"},
    {"", "[Cena brutto] typed", "the same"},
    {"", "[Cena brutto pozycji] typed", "the same"},
    {"", "[C. netto w j. magaz.] typed", "the same"},
    {"", "[C. brutto w j. magaz.] typed", "the same"},
    {"", "[Wybierz: Forma płatności] row", "a form of payment brings its days, which stand beside it"},
    {"", "[Wybierz: Płatnik] row", "a payer brings his terms, which stand beside him"},
    {"CustomersOrder", "[Wybierz: Kontrahent] row 1$", "who declines a discount twice has none"},
    {"CustomersOrder", "[Wybierz: Kontrahent] row 2$", "the same"},
    {"CustomersOrder", "[Wybierz: Kontrahent] row 3$", "the same"},
    {"", "[Bez grupy cenowej] opened", "takes the group away at once"},
    {"", "[Wybierz: Kategoria asortymentowa] row", "the person has agreed to new indexes"},
    {"", "[Wybierz: Kod CN] row", "the person has agreed to another description"},
    {"", "[Wybierz: Towar z dostawy] row", "a button beside it gives the choice up"},
    {"", "[Ustaw domyślne warunki płatności dla kontrahenta] opened", "does so at once"},
    {"SaleInvoice", "[Domyślna] opened", "the same"},
    {"", "[Nadaj kolejny PLU] opened", "the same"},
    {"RetailReceipt", "[Zwiększ o 1", "the same"},
    {"RetailReceipt", "[Zmniejsz o 1", "the same"},
    {"RetailReceipt", "[Zawieś edytowany] opened", "the same"},
    {"RetailReceipt", "[Tryb dodawania] opened", "the next goods are taken off, as the button says then"},
    {"CorrectedIssue", "[Zeruj] opened", "does so at once"},
    {"CustomersOrder", "[Rezerwacja] automatyczna (Tak)", "the goods were reserved as the person agreed"},
    {"", "[Usuń przypisanie preferowanego dostawcy] opened", "does so at once"},
    {"", "[Kopiuj z adresu] opened", "the same"},
    {"Article", "is deleted, and made anew", "an index that was given once names no other article"},
    {"InvoicedIssue", "is refused once", "the invoice's window is in front, which leaves the saving to the document's"},
    {"ChangedContractor", "[Handlowiec] toggled", "who it is has to be chosen anew"},
    {"ChangedOrder", "[Rezerwacja] ręczna$", "who declines to reserve everything goes on by hand"},
};

// What is still to be mended. Whoever has done it takes the line away, or the test fails.
const std::vector<Exception> known{};

bool names(text part, const Slip& slip)
{
    return part.ends_with('$') ? slip.name.ends_with(part.substr(0, part.size() - 1)) : contains(slip.name, part);
}
bool isAmong(std::span<const Exception> exceptions, const Work& work, const Slip& slip)
{
    return std::ranges::any_of(exceptions,
                               [&](const Exception& one) { return (one.work.empty() || one.work == work.name) && names(one.slip, slip); });
}

// Every control once, as late as it can be used, and what a person does about whole steps.
std::vector<Slip> sampleOf(const std::vector<Slip>& slips)
{
    std::map<std::string, Slip> chosen;
    for (const Slip& slip : slips) {
        const std::string control = slip.name.substr(slip.name.find(" / "));
        chosen[control.substr(0, control.find(" row ")) + (slip.agrees ? " agreed" : "")] = slip;
    }
    std::vector<Slip> sample;
    for (const auto& [name, slip] : chosen) sample.push_back(slip);
    std::ranges::stable_sort(sample, {}, &Slip::after);
    return sample;
}

std::string told(const Slip& slip, const Outcome& outcome)
{
    constexpr std::size_t most = 40;
    std::string all = fmt::format("### {}\n{}\n", slip.name, outcome.failure);
    for (std::size_t i = 0; i < std::min(most, outcome.cells.size()); ++i) all += "  " + outcome.cells[i] + "\n";
    return all;
}

class Detours : public testing::TestWithParam<std::size_t> {
protected:
    static bool leavesTrace(const Outcome& outcome) { return !outcome.failure.empty() || !outcome.cells.empty(); }
    void tryAlone(const std::vector<Slip>& slips)
    {
        const auto outcomes = alone(work, slips, way);
        for (std::size_t i = 0; i < slips.size(); ++i)
            if (leavesTrace(outcomes[i])) traces += told(slips[i], outcomes[i]);
    }
    // Together in one piece of work, which is a tenth of the time; only where that leaves a trace each by itself.
    void tryTogether(const std::vector<Slip>& slips)
    {
        constexpr std::size_t together = 12;
        for (std::size_t i = 0; i < slips.size(); i += together) {
            const std::vector<Slip> some(slips.begin() + std::ptrdiff_t(i),
                                         slips.begin() + std::ptrdiff_t(std::min(i + together, slips.size())));
            const Outcome outcome = with(work, some, way);
            if (!leavesTrace(outcome)) continue;
            const std::string before = traces;
            tryAlone(some);
            if (traces == before) traces += "Only together with the others before it:\n" + told(some.back(), outcome);
        }
    }

    const Work& work = works()[GetParam()];
    const Outcome way = straight(work);
    std::string traces;
};

TEST_P(Detours, LeaveNoTrace)
{
    ASSERT_EQ(way.failure, "");
    ASSERT_GT(way.cells.size(), text(work.name).starts_with("Changed") ? 0u : 50u) << "nothing was saved";
    std::vector<Slip> slips = way.slips, stillKnown;
    std::erase_if(slips, [&](const Slip& slip) { return isAmong(meant, work, slip); });
    std::erase_if(slips, [&](const Slip& slip) {
        if (!isAmong(known, work, slip)) return false;
        stillKnown.push_back(slip);
        return true;
    });
    tryTogether(std::getenv("TORVAN_DETOURS") ? slips : sampleOf(slips));
    if (!traces.empty()) ADD_FAILURE() << traces;

    for (const Exception& one : known) {
        const auto shows = [&](const Slip& slip) { return names(one.slip, slip) && leavesTrace(with(work, {slip}, way)); };
        EXPECT_TRUE(one.work != work.name || std::ranges::any_of(stillKnown, shows)) << "mended: " << one.slip;
    }
}

INSTANTIATE_TEST_SUITE_P(, Detours, testing::Range(std::size_t(0), works().size()),
                         [](const auto& tested) { return std::string(works()[tested.param].name); });

}
