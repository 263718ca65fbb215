// Invoices of every kind, their corrections, and the documents of their payments.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/common/printouts/paperparts.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/tables/dokument_finansowy.hpp"
#include "platform/values/pictures.hpp"
#include <algorithm>
#include <cmath>

namespace {
using enum Paper::Column::Fit;

class InvoicePaper {
public:
    InvoicePaper(ref id, bool whole)
        : h(commercialDocument(id)), items(itemsOf(h)), vat(vatOf(h, items)),
          prices(whole || mayPrintPrices(h) || (ofFarmer() && h.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA))
    {
        addHead();
        addParties();
        addPositions();
        if (prices) addAmounts();
        addPayment();
        addAnnotations();
        paper.signatures = {{"Wystawił", sale || ofFarmer() ? issuerOf(h.ID_PRACOWNIKA, h.ID_UZYTKOWNIKA) : ""}, {"Odebrał", h.ODEBRAL}};
    }
    Paper paper;
private:
    bool ofFarmer() const { return h.SYGNATURA == "FR"; }  // the buyer writes it
    bool isAdvance() const { return h.TRYBREJESTRACJI == invoices::advance && !h.DOK_KOREKTY; }
    bool refundsAdvance() const { return h.TRYBREJESTRACJI == invoices::advance && h.DOK_KOREKTY; }
    bool isFinal() const { return h.ID_FZAL_ORG && !isAdvance() && !h.DOK_KOREKTY; }
    std::string money(decimal amount) const { return joined({amountText(amount), currency}, " "); }
    void note(const char* name, const std::string& value) { paper.notes.push_back({name, value}); }

    // A correction's own is its tax point.
    date saleDay() const
    {
        if (!h.DOK_KOREKTY) return h.DATA_SPRZEDAZY;
        return database().value<date>("select DATA_SPRZEDAZY from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                                      h.ID_DOK_ORYGINALNEGO);
    }

    void addHead()
    {
        paper.title = isAdvance() ? "Faktura zaliczkowa"
                      : isFinal() ? "Faktura końcowa"
                      : h.DOK_KOREKTY && sale && h.SYGNATURA != "PRk"
                          ? "Faktura korygująca"
                          : database().value<std::string>("select NAZWA from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU={}", h.ID_TYPU);
        paper.number = h.NUMER;
        paper.notice = joined({h.FLAGA_STANU != 0 ? unapproved : "", prices ? "" : "WYDRUK BEZ CEN"}, ", ");
        paper.barcode = h.KOD_KRESKOWY;
        paper.facts = {{"Miejsce wystawienia", h.MIEJSCE},
                       {"Data wystawienia", dateText(h.DATA_WYSTAWIENIA)},
                       {h.TRYBREJESTRACJI == invoices::advance ? "Data otrzymania zaliczki" : "Data sprzedaży", dateText(saleDay())}};
        if (!h.DOK_KOREKTY) return;
        for (auto [number, day, corrects] : database().select<std::string, date, bool>(
                 "select NUMER, DATA_WYSTAWIENIA, DOK_KOREKTY from DOKUMENT_HANDLOWY where ID_DOK_ORYGINALNEGO={}"
                 " and +ID_DOKUMENTU_HANDLOWEGO<{} order by ID_DOKUMENTU_HANDLOWEGO",
                 h.ID_DOK_ORYGINALNEGO, h.ID_DOKUMENTU_HANDLOWEGO))
            if (corrects) note("Wcześniejsza korekta", number + " z dnia " + dateText(day));
            else paper.facts.insert(paper.facts.end(), {{"Korekta do", number}, {"z dnia", dateText(day)}});
    }

    // Trade within the Union names both parties by their European numbers.
    void addParties()
    {
        Address company = companyAddress(h.ID_FIRMY, h.DATA_WYSTAWIENIA), other = contractorAddress(h.ID_KONTRAHENTA, h);
        const bool european =
            database().value<bool>("select SYGNATURA in ('FUE', 'FZUE') from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO={}",
                                   h.DOK_KOREKTY ? h.ID_DOK_ORYGINALNEGO : h.ID_DOKUMENTU_HANDLOWEGO);
        for (Address* party : {&company, &other}) {
            if (!european || party->NIP.empty() || std::isalpha(static_cast<unsigned char>(party->NIP[0]))) continue;
            party->NIP = (party->SYM_KRAJU.empty() ? "PL" : same(party->SYM_KRAJU, "GR") ? "EL" : CLIP(party->SYM_KRAJU)) + party->NIP;
        }
        paper.parties = {(sale ? company : other).as("Sprzedawca"), (sale ? other : company).as("Nabywca")};
        if (h.ID_PLATNIKA && h.ID_PLATNIKA != h.ID_KONTRAHENTA) paper.parties.push_back(contractorAddress(h.ID_PLATNIKA, h).as("Płatnik"));
    }

    void addPositions()
    {
        Items shown = items;
        if (h.GRUPUJ_POZYCJE && !h.DOK_KOREKTY) shown.present = grouped(items.present);
        if (refundsAdvance()) shown.corrected.clear();
        addItems(paper, shown, {.prices = prices, .vat = !h.MARZOWY});
        if (h.TRYBREJESTRACJI == invoices::advance) paper.tables.front().caption = "Zamówienie";
        if (!prices) return;
        const std::string own = sqlText("ID_DOKUMENTU_HANDLOWEGO={}", h.ID_DOKUMENTU_HANDLOWEGO);
        addCosts("Koszty przed korektą", "ID_KOSZTU in (select ID_KOSZTU_KORYGOWANEGO from KOSZT_DOK_HANDL where " + own + ")");
        addCosts(h.DOK_KOREKTY ? "Koszty po korekcie" : "Koszty", own);
    }

    static std::vector<Item> grouped(const std::vector<Item>& all)
    {
        auto terms = [](const Item& i) { return std::tie(i.article, i.details, i.unit, i.vatCode, i.price, i.discount); };
        std::vector<Item> groups;
        for (const Item& item : all) {
            auto group = std::ranges::find_if(groups, [&](const Item& known) { return terms(known) == terms(item); });
            if (group == groups.end()) {
                groups.push_back(item);
                continue;
            }
            group->quantity = toPlaces(group->quantity + item.quantity, 4);
            group->value = toPlaces(group->value + item.value, 2);
        }
        return groups;
    }

    // Those that are part of the document's total.
    void addCosts(const char* caption, const std::string& chosen)
    {
        Paper::Table table{caption, {{"Opis", Words}, {"VAT", Figure}, {"Netto", Figure}, {"Brutto", Figure}}};
        for (auto [name, code, net, gross] : database().select<std::string, std::string, decimal, decimal>(
                 "select NAZWA, KOD_VAT, WARTOSC_NETTO, WARTOSC_BRUTTO from KOSZT_DOK_HANDL where " + chosen
                 + " and (ILOSC<>0 or ID_KOSZTU_KORYGOWANEGO>0) and BEZ_WPLYWU_NA_VAT=0 order by ID_KOSZTU"))
            table.lines.push_back({name, vatText(code), amountText(net), amountText(gross)});
        if (!table.lines.empty()) paper.tables.push_back(table);
    }

    void addAmounts()
    {
        if ((isAdvance() || isFinal()) && !h.MARZOWY) addVat(paper, vatOf(items), "Wartość zamówienia");
        if (isAdvance() || isFinal()) addEarlierAdvances();
        if (refundsAdvance() && !h.MARZOWY) {
            addVat(paper, advanceUpTo("<"), "Zaliczka przed korektą");
            addVat(paper, advanceUpTo("<="), "Zaliczka po korekcie");
        }
        if (!h.MARZOWY)
            addVat(paper, vat, h.DOK_KOREKTY ? "Różnica" : isAdvance() ? "Otrzymana zaliczka" : isFinal() ? "Po odliczeniu zaliczek" : "");
        if (!h.MARZOWY && h.DOK_WAL) {
            DokumentHandlowy inBase = h;
            inBase.DOK_WAL = 0;
            addVat(paper, vatOf(inBase, items), "Kwoty w " + CLIP(GLO::WAL_BAZOWA));
        }
        if (h.DOK_KOREKTY)
            addTotal(paper, owed > 0 ? "Do dopłaty" : setOff() ? "Zmniejszenie należności" : "Do zwrotu", std::fabs(owed), currency);
        else addTotal(paper, selfAssessed ? "Do zapłaty" : isAdvance() ? "Kwota zaliczki" : "Razem", owed, currency);
    }

    // The corrected advance with its corrections whose ids compare so with this one's.
    std::vector<VatLine> advanceUpTo(const std::string& comparison) const
    {
        std::vector<VatLine> lines;
        for (
            auto [code, net, tax] : database().select<std::string, decimal, decimal>(
                "select v.KOD_VAT, round(total(case m.DOK_WAL when 1 then v.NETTO_WAL else v.NETTO end), 2),"
                " round(total(case m.DOK_WAL when 1 then v.VAT_WAL else v.VAT end), 2) from DOKUMENT_HANDLOWY m cross join INTER_DOKH_VAT v"
                " on v.ID_DOKUMENTU_HANDLOWEGO=m.ID_DOKUMENTU_HANDLOWEGO where m.ID_DOK_ORYGINALNEGO={} and +m.ID_DOKUMENTU_HANDLOWEGO"
                    + comparison + "{} group by 1 order by 1",
                h.ID_DOK_ORYGINALNEGO, h.ID_DOKUMENTU_HANDLOWEGO))
            lines.push_back({code, net, tax});
        return lines;
    }

    void addEarlierAdvances()
    {
        Paper::Table table{"Wcześniejsze faktury zaliczkowe",
                           {{"Numer"}, {"Data"}, {"Netto", Figure}, {"VAT", Figure}, {"Brutto", Figure}}};
        for (auto [number, day, net, gross] : database().select<std::string, date, decimal, decimal>(
                 "select NUMER, DATA_WYSTAWIENIA, case DOK_WAL when 1 then WARTOSC_NETTO_WAL else WARTOSC_NETTO end,"
                 " case DOK_WAL when 1 then WARTOSC_BRUTTO_WAL else WARTOSC_BRUTTO end from DOKUMENT_HANDLOWY where ID_FZAL_ORG={}"
                 " and +ID_DOKUMENTU_HANDLOWEGO<{} and FLAGA_STANU<>EditState::added order by ID_DOKUMENTU_HANDLOWEGO",
                 h.ID_FZAL_ORG, h.ID_DOKUMENTU_HANDLOWEGO))
            table.lines.push_back({number, dateText(day), amountText(net), amountText(gross - net), amountText(gross)});
        if (!table.lines.empty()) paper.tables.push_back(table);
    }

    // Nobody may be asked to pay again for what the receipts behind the invoice have settled.
    void addPayment()
    {
        if (h.TRYBREJESTRACJI == invoices::nonTurnover) return note("Płatność", "zgodnie z paragonem");
        if (sale && h.WEWNETRZNY) {  // nothing is owed
            if (h.DOK_WAL) addRates();
            return;
        }
        note("Forma płatności", h.FORMA_PLATNOSCI);
        note("Termin płatności", dateText(h.TERMIN_PLAT));
        for (auto [bank, check, number] : database().select<std::string, std::string, std::string>(
                 "select b.NAZWA, a.LK, a.NUMER_RACHUNKU from " + std::string(sale ? "RACHUNEK_FIRMY" : "RACHUNEK_KONTRAHENTA")
                     + " a left join BANKI b on b.ID_BANKU=a.ID_BANKU where a.ID_RACHUNKU={}",
                 h.ID_RACHUNKU))
            if (owed > 0) note("Rachunek", joined({bank, accountText(check, number)}, ", "));
        if (prices) addWhatIsPaid();
        if (h.DOK_WAL) addRates();
    }

    void addWhatIsPaid()
    {
        const bool lowers = owed < 0;
        if (lowers && setOff() && open() > 0) note("Do zwrotu", money(open()));
        if (paid()) note(lowers ? "Zwrócono" : "Zapłacono", money(paid()));
        const decimal deposits = h.DOK_KOREKTY ? 0 : std::max(0.0, settlements::paidDeposits(database(), h.ID_DOKUMENTU_HANDLOWEGO));
        if (deposits > 0) note("Zaliczona kaucja za opakowania", money(deposits));
        const decimal left = isCorrected()           ? leftWithCorrections()
                             : paid() + deposits > 0 ? toPlaces(std::fabs(owed) - paid() - deposits, 2)
                                                     : 0;
        if (left > 0 && sale) note("Pozostało do zapłaty", money(left));
    }

    bool isCorrected() const { return h.DOK_KOREKTY || (h.ID_OST_KOREKTY && h.ID_OST_KOREKTY != h.ID_DOKUMENTU_HANDLOWEGO); }
    // An invoice says what was paid when it was issued. What corrections leave of it is known only by now, and so is what was paid beside.
    decimal paid() const { return isCorrected() ? paidByNow : decimal(h.DOK_WAL ? h.ZAPLACONO_WAL : h.ZAPLACONO); }
    decimal open() const { return h.DOK_WAL ? h.POZOSTALO_WAL : h.POZOSTALO; }
    // What a correction takes off documents that were not paid is not given back.
    bool setOff() const { return toPlaces(std::fabs(owed) - paid() - open(), 2) > 0; }
    // For this document alone; a refund may have settled others of its debt too.
    decimal readPaidByNow() const
    {
        const auto paid = database().value<decimal>(
            "select round(total(iif(r.SYM_WAL='', i.KWOTA, i.KWOTA_WAL)), 2) from ROZRACHUNEK r cross join INTER_FIN_ROZRACH i"
            " on i.ID_ROZRACHUNKU=r.ID_ROZRACHUNKU and i.CZY_POWSTAJE_ROZRACHUNEK<>InterFinRozrach::makesSettlement where r.TYP_DOK='h'"
            " and r.ID_DOKUMENTU={} and r.ID_POZYCJI=0",
            h.ID_DOKUMENTU_HANDLOWEGO);
        return std::clamp(paid, 0.0, std::fabs(owed));
    }
    decimal leftWithCorrections() const
    {
        return database().value<decimal>(
            "select round(total(r.KIERUNEK_ZAPLATY*iif(r.SYM_WAL='', r.POZOSTALO, r.POZOSTALO_WAL)), 2) from DOKUMENT_HANDLOWY k"
            " cross join ROZRACHUNEK r on r.TYP_DOK='h' and r.ID_DOKUMENTU=k.ID_DOKUMENTU_HANDLOWEGO and r.ID_POZYCJI=0"
            " where k.ID_DOK_ORYGINALNEGO={}",
            h.ID_DOK_ORYGINALNEGO);
    }

    // Those at which its VAT was counted.
    void addRates()
    {
        auto rates = database().select<decimal, date>(
            "select distinct PRZELICZNIK_WAL, DATA_KURS_WAL from INTER_DOK_VAT where ID_DOKUMENTU_HANDLOWEGO={} order by 2",
            h.ID_DOKUMENTU_HANDLOWEGO);
        if (rates.empty()) rates.emplace_back(h.PRZELICZNIK_WAL, h.DATA_KURS_WAL);
        for (auto [rate, day] : rates) note("Kurs", joined({format(rate, "@n14_`4"), dateText(day)}, " z dnia "));
    }

    // By what was sold: the mark may have outlived its positions, and is that of the first invoice in a chain.
    bool isReversed() const
    {
        const auto bears = [](const Item& item) { return same(item.vatCode, "--"); };
        return sale ? std::ranges::any_of(items.present, bears) || std::ranges::any_of(items.corrected, bears) : h.ODWROTNY == 1;
    }

    void addAnnotations()
    {
        note("Adnotacje", joined({h.MARZOWY ? text(h.MARZOWY_OPIS) : "", h.METODA_KASOWA ? "metoda kasowa" : "",
                                  isReversed() ? "odwrotne obciążenie" : ""},
                                 ", "));
        if (h.TROJSTRONNY_UE && sale)
            note("Transakcja trójstronna",
                 "VAT: Faktura WE uproszczona na mocy art. 135-138 ustawy o ptu. Podatek z tytułu dostawy rozliczy ostatni"
                 " w kolejności podatnik.");
        note(h.DOK_KOREKTY ? "Przyczyna korekty" : "Uwagi", h.UWAGI);
    }

    const DokumentHandlowyV h;
    const Items items;
    const std::vector<VatLine> vat;
    const bool prices;
    // Who accounts for the VAT himself owes the net value.
    const bool selfAssessed = invoices::readInvoice(database(), h.ID_DOKUMENTU_HANDLOWEGO).isSelfAssessed();
    const decimal owed = selfAssessed ? netOf(vat) : grossOf(vat);
    const decimal paidByNow = isCorrected() ? readPaidByNow() : 0;
    const bool sale = h.TYP_DOKUMENTU == "s";
    const std::string currency = h.DOK_WAL ? CLIP(h.SYM_WAL) : CLIP(GLO::WAL_BAZOWA);
};
}

Paper commercialPaper(ref id) { return InvoicePaper(id, false).paper; }
Paper commercialImage(ref id) { return InvoicePaper(id, true).paper; }
Paper commercialDuplicate(ref id)
{
    Paper paper = commercialPaper(id);
    paper.notice = joined({"DUPLIKAT z dnia " + dateText(TODAY()), paper.notice}, ", ");
    return paper;
}

void closePayment(ref id)
{
    database().execute("update DOKUMENT_FINANSOWY set ZBIORCZY={} where ID_DOKUMENTU_FINANSOWEGO={} and ID_FIRMY={} and ZBIORCZY={}",
                       +settlements::closed, id, GLO::ID_FIRMY, +settlements::collecting);
}

Paper paymentPaper(ref id)
{
    const auto found = database().records<DokumentFinansowy>(
        "select * from DOKUMENT_FINANSOWY where ID_DOKUMENTU_FINANSOWEGO={} and ID_FIRMY={}", id, GLO::ID_FIRMY);
    if (found.empty()) throw Refusal("Nie znaleziono dokumentu finansowego!");
    const DokumentFinansowy& f = found[0];
    const auto [name, incoming] =
        database()
            .select<std::string, bool>("select NAZWA, SYGNATURA in ('KP', 'IW') from TYP_DOKUMENTU_FINANSOWEGO where ID_TYPU={}", f.ID_TYPU)
            .at(0);
    Paper paper{name, f.NUMER};
    paper.facts = {{"Data", dateText(f.DATA)},
                   {"Kasa", database().value<std::string>("select NAZWA from KASA where ID_KASY={}", f.ID_KASY)}};
    paper.parties = {companyAddress(f.ID_FIRMY, f.DATA).as("Firma"),
                     contractorAddress(f.ID_KONTRAHENTA, f.DATA).as(incoming ? "Od kogo" : "Komu")};
    const bool foreign = !f.SYM_WAL.blank();
    const decimal amount = foreign ? f.KWOTA_WAL : f.KWOTA;
    paper.tables = {{"", {{"Za co", Words}, {"Kwota", Figure}}, {}}};
    if (!f.ZBIORCZY) paper.tables[0].lines = {{f.OPIS, amountText(amount)}};
    else
        for (const auto& [number, paid] : database().select<std::string, decimal>(
                 "select r.NUMER, total(abs(i.KWOTA)) from INTER_FIN_ROZRACH i cross join ROZRACHUNEK r"
                 " on r.ID_ROZRACHUNKU=i.ID_ROZRACHUNKU where i.ID_DOKUMENTU_FINANSOWEGO={} group by r.ID_ROZRACHUNKU"
                 " order by min(i.ID_POWIAZANIA)",
                 id))
            paper.tables[0].lines.push_back({number, amountText(paid)});
    addTotal(paper, "Razem", amount, foreign ? text(f.SYM_WAL) : text(GLO::WAL_BAZOWA));
    if (foreign) paper.notes.push_back({"Równowartość", joined({amountText(f.KWOTA), GLO::WAL_BAZOWA}, " ")});
    paper.notes.push_back({"Uwagi", f.UWAGI});
    paper.signatures = {{"Wystawił", issuerOf(f.ID_PRACOWNIKA, f.ID_UZYTKOWNIKA)}, {incoming ? "Wpłacił" : "Otrzymał", ""}};
    return paper;
}
