#include "dokument/payments.hpp"
#include "host/core/windows/contractorwindow.hpp"
#include "host/core/windows/windows.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/rozliczenie.hpp"
#include "platform/tables/rozrachunek.hpp"

namespace {
constexpr auto amount = "@n-14_`2";
constexpr text openOnes = "ROZRACHUNEK_OTWARTY";

class Settlements final : public ContractorWindow {
public:
    Settlements() : ContractorWindow("Rozrachunki_Brw", "Rozrachunki", "Rozr")
    {
        layout(column(row(Sort, stretch(), OnlyOpen), Rows, row(Receivable, Overdue, Payable, stretch()), Payments,
                      row(Pay, Return, TakeBack, Print, Buttons)));
        Payments.emptyText = "Brak płatności";
        static_cast<Control&>(Payments).lines = 4;
        onKey(Key::F5, &Settlements::refresh);
    }
private:
    byte Init() override
    {
        if (!mayOrWarned("Rozr") || !mayOrWarned("ORozrK")) return notifyLevel;
        return WINDOWMANAGER::Init();
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        Receivable.hidden = Overdue.hidden = !may("DostDoNal");
        Payable.hidden = !may("DostDoZob");
        Rows.setFilter(Receivable.hidden ? "A.RODZAJ<>'N'" : "", "receivables");
        Rows.setFilter(Payable.hidden ? "A.RODZAJ<>'Z'" : "", "liabilities");
        Rows.setFilter(may("DostDoRozrBezMag") ? "" : "A.ID_MAGAZYNU is not null", "warehouse");
        Rows.setFilter(FILTRYDOSTEPU.ROZRACHUNKI, "access");
    }

    void Reset() override
    {
        Rows.setFilter(ofContractor("A.ID_PLATNIKA"), "contractor");
        Rows.setFilter(onlyOpen ? "A.ROZLICZONY<Rozrachunek::wholly" : "", "open");
        Rows.setSource(onlyOpen ? openOnes : "");
        settlement = Rows.empty() ? ref() : ROZ.ID_ROZRACHUNKU;
        const bool free = ROZ.TYP_DOK == "f", none = Rows.empty() || !Rows.finds();
        Pay.disabled = none || free || (ROZ.SYM_WAL.blank() ? ROZ.POZOSTALO : ROZ.POZOSTALO_WAL) <= 0;
        Return.disabled = none || overpaid(Rozrachunek(ROZ)) <= 0;
        TakeBack.disabled = Print.disabled = none || (Payments.empty() && !free);
    }

    void pay()
    {
        payOpenSettlement(Rozrachunek(ROZ));
        refresh();
    }

    void giveBack()
    {
        if (returnOverpayment(Rozrachunek(ROZ))) refresh();
    }

    // A free payment is its own settlement; another is the marked one of those that paid this.
    static ref markedPayment()
    {
        return ROZ.TYP_DOK == "f"
                   ? ROZ.ID_DOKUMENTU
                   : one<ref>("select ID_DOKUMENTU_FINANSOWEGO from INTER_FIN_ROZRACH where ID_POWIAZANIA={}", ROZV.ID_ROZLICZENIA);
    }
    static bool markedPaymentHas(text condition)
    {
        return one<bool>("select 1 from DOKUMENT_FINANSOWY where ID_DOKUMENTU_FINANSOWEGO={} and " + std::string(condition),
                         markedPayment());
    }

    void takeBack()
    {
        if (!mayOrWarned("UKasy", "Brak uprawnień na cofanie płatności!")) return;
        const std::string number = CLIP(ROZ.TYP_DOK == "f" ? text(ROZ.NUMER) : text(ROZV.NR_DOK));
        const std::string consequence = markedPaymentHas("ZBIORCZY>0")
                                            ? "Zbiorczy dokument zostanie o nią pomniejszony, a kwota znów będzie do rozliczenia."
                                            : "Jej dokument zostanie usunięty, a kwota znów będzie do rozliczenia.";
        if (confirmed("Czy cofnąć płatność " + number + "?|" + consequence) && takeBackPayment(Rozrachunek(ROZ), markedPayment()))
            refresh();
    }

    void print()
    {
        constexpr int32 otherPayment = 110, cashSlip = 111;
        EXECRAP(markedPaymentHas("ID_KASY is not null") ? cashSlip : otherPayment, markedPayment());
    }

    void refresh()
    {
        Rows.reload();
        Payments.reload();
    }

    // Whenever the rows are read. What is paid adds nothing, and there are years of it.
    void sum()
    {
        Rows.setSource(openOnes);
        // What was overpaid is owed the other way.
        const std::string sums = sqlText("sum(max(0, iif(A.RODZAJ='N', A.POZOSTALO, -A.POZOSTALO))),"
                                         " sum(case when A.RODZAJ='N' and A.TERMIN_PLATNOSCI<{} then max(0, A.POZOSTALO) end),"
                                         " sum(max(0, iif(A.RODZAJ='Z', A.POZOSTALO, -A.POZOSTALO)))",
                                         TODAY());
        for (const auto& found : rows<decimal, decimal, decimal>(Rows.selectOf(sums))) std::tie(receivable, overdue, payable) = found;
        if (!onlyOpen) Rows.setSource("");
    }

    void fill(Row& row)
    {
        kind = ROZ.RODZAJ == "N" ? "należność" : "zobowiązanie";
        late = ROZ.POZOSTALO > 0 && ROZ.TYP_DOK != "f" ? std::max(TODAY() - ROZ.TERMIN_PLATNOSCI, 0) : 0;
        if (late) row.colour = rgb(192, 0, 0);
    }

    byte onlyOpen = 1;
    std::string kind;
    int32 late = 0;
    Decimal<2> receivable, overdue, payable;
    Browse Rows{*this,
                ROZ,
                {{"Dokument", ROZ.NUMER, "", 18},
                 {"Kontrahent", KON1.NAZWA, "", 26},
                 {"Rodzaj", kind, "", 12},
                 {"Data", ROZ.DATA},
                 {"Termin", ROZ.TERMIN_PLATNOSCI},
                 {"Dni zwłoki", late, "@n5b"},
                 {"Kwota", ROZ.DO_ZAPLATY, amount},
                 {"Pozostało", ROZ.POZOSTALO, amount},
                 {"Wal.", ROZ.SYM_WAL, "", 4},
                 {"Pozostało wal.", ROZ.POZOSTALO_WAL, "@n-14_`2b", 14}},
                {.sorts = {{"termin", {ROZ.TERMIN_PLATNOSCI}},
                           {"numer (intuicja)", {ROZ.NUMER}, Locator::Contains},
                           {"kontrahent (intuicja)", {KON1.NAZWA}, Locator::Contains}},
                 .range = {{ROZ.ID_FIRMY, GLO::ID_FIRMY}},
                 .joins = {{KON1, "B.ID_KONTRAHENTA=A.ID_PLATNIKA"}},
                 .row = &Settlements::fill,
                 .updated = &Settlements::sum}};
    ref settlement;
    Browse Payments{*this,
                    ROZV,
                    {{"Płatność", ROZV.NR_DOK, "", 18},
                     {"Data płatności", ROZV.DATA_DOK, "", 14},
                     {"Kwota płatności", ROZV.KWOTA, amount, 15},
                     {"Wal. płatności", ROZV.SYM_WALUTY, "", 13},
                     {"Opis", ROZV.OPIS, "", 26}},
                    {.sorts = {{"", {ROZV.ID_ROZLICZENIA}, Locator::None}}, .range = {{ROZV.ID_ROZRACHUNKU, settlement}}}};
    SortBox Sort{*this, Rows};
    Check OnlyOpen{*this, "Tylko &nierozliczone", onlyOpen};
    Label Receivable{*this, "Należności:", receivable, {.bold = true, .picture = amount}};
    Label Overdue{*this, "w tym po terminie:", overdue, {.picture = amount}};
    Label Payable{*this, "Zobowiązania:", payable, {.bold = true, .picture = amount}};
    Button Pay{*this, "Za&płaty", &Settlements::pay, {.icon = "rozlicz2", .key = Key::F7}};
    Button Return{*this, "Z&wrot nadpłaty", &Settlements::giveBack, {.icon = "rozlicz2"}};
    Button TakeBack{*this, "&Cofnij płatność", &Settlements::takeBack, {.icon = "anuluj"}};
    Button Print{*this, "&Drukuj płatność", &Settlements::print, {.icon = "druk_handl"}};
    ListButtons Buttons{*this, Rows};
};
}

void showSettlements() { Settlements().Run(); }
