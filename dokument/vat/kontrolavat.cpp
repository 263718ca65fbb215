// The three checks of a purchase's VAT are one window over different tables.
#include "dokument/frame/figures.hpp"
#include "dokument/vat.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/inter_dok_vat.hpp"
#include "platform/tables/inter_dokh_vat.hpp"
#include "platform/tables/inter_dokh_vat_ue.hpp"

namespace {

struct VatTable {
    std::string procedure;
    FILEMANAGER& buffer;
    Field document, code, net, vat, typed;
    std::string typedColumn;
    Field currencyNet = {}, currencyVat = {};  // the table of the EU has none

    bool isRegister() const { return &buffer == &INTDV; }
    bool inCurrency() const { return currencyNet && DOKH.DOK_WAL; }
};

class RowForm final : public WINDOWMANAGER {
public:
    explicit RowForm(const VatTable& table) : WINDOWMANAGER(table.procedure + "_Upd", "Edycja stawki VAT"), table(table)
    {
        help("han_dok.htm");
        edits(table.buffer);
        Currency.hidden = !table.inCurrency();
        layout(column(form(Code, Net, Vat), group(Currency, form(CurrencyNet, CurrencyVat)), Buttons));
    }
private:
    const VatTable& table;
    Decimal<2> none;
    Label Code{*this, "Kod VAT", table.code, {.bold = true}};
    Entry Net{*this, "&Netto", table.net, {.picture = amountPicture}};
    Entry Vat{*this, "&VAT", table.vat, {.picture = amountPicture}};
    Panel Currency{*this, "W walucie " + CLIP(DOKH.SYM_WAL)};
    Entry CurrencyNet{*this, "Netto wal", table.currencyNet ? table.currencyNet : Field(none), {.picture = amountPicture}};
    Entry CurrencyVat{*this, "VAT wal.", table.currencyVat ? table.currencyVat : Field(none), {.picture = amountPicture}};
    FormButtons Buttons{*this, [this] { table.typed.set(toValue(1)); }};
};

struct VatTotals {
    Decimal<2> net, vat, gross;
};

class TotalsLine : public Component {
public:
    TotalsLine(Window& window, text currency, VatTotals& totals)
        : Component(window), Currency(window, currency, {.bold = true}),
          Net(window, "Netto", totals.net, {.bold = true, .picture = amountPicture}),
          Vat(window, "VAT", totals.vat, {.bold = true, .picture = amountPicture}),
          Gross(window, "Brutto", totals.gross, {.bold = true, .picture = amountPicture})
    {}
    void hide() { Currency.hidden = Net.hidden = Vat.hidden = Gross.hidden = true; }
    Label Currency, Net, Vat, Gross;
};

class VatCheck final : public WINDOWMANAGER {
public:
    VatCheck(VatTable of, ref document)
        : WINDOWMANAGER(of.procedure, "Weryfikacja kwot z faktury/rachunku " + CLIP(DOKH.NUMER)), table(std::move(of)), document(document),
          readOnly(Request == viewRecord)
    {
        help("han_dok.htm");
        Request = 0;  // what is only viewed can still be confirmed
        Change.disabled = readOnly || secret;
        if (!table.inCurrency() || secret) InCurrency.hide();
        if (secret) InBase.hide();
        layout(column(Rows,
                      group("RAZEM", row(stretch(), grid(4, InBase.Net, InBase.Vat, InBase.Gross, InBase.Currency, InCurrency.Net,
                                                         InCurrency.Vat, InCurrency.Gross, InCurrency.Currency))),
                      row(Change, Buttons)));
    }
private:
    std::vector<Column> columns()
    {
        const bool hidden = !table.inCurrency(), brief = table.isRegister();
        std::vector<Column> all;
        if (table.isRegister())
            all = {{.header = "M", .field = INTDV.MODYFIKOWANY, .picture = Column::iconOnly, .tip = "M - zapis modyfikowany ręcznie"},
                   {.header = "S", .field = INTDV.SPRZEDAZ, .picture = Column::iconOnly, .tip = "S - zapis z rejestru sprzedaży"},
                   {.header = "Z", .field = INTDV.ZAKUP, .picture = Column::iconOnly, .tip = "Z - zapis z rejestru zakupu"},
                   {"Data VAT", INTDV.DATA_VAT}};
        all.insert(all.end(), {{"Kod VAT", table.code, "", 7},
                               {"Kwota netto", table.net, amountPicture, 11},
                               {brief ? "VAT" : "Kwota VAT", table.vat, amountPicture, 10},
                               {"Kwota brutto", gross, amountPicture, 11}});
        if (!hidden)
            all.insert(all.end(), {{"Kwota netto wal.", table.currencyNet, amountPicture, 13},
                                   {brief ? "VAT wal." : "Kwota VAT wal.", table.currencyVat, amountPicture, brief ? 9 : 13},
                                   {"Kwota brutto wal.", currencyGross, amountPicture, 14}});
        if (table.isRegister())
            all.insert(all.end(), {{"Mies.", INTDV.MIESIAC, "@n2", 4},
                                   {"Kw.", INTDV.KWARTAL, "@n1", 3},
                                   {"Rok", INTDV.ROK, "@n04", 5},
                                   {.header = "Data kursu", .field = INTDV.DATA_KURS_WAL, .forbidden = hidden},
                                   {.header = "Kurs", .field = INTDV.PRZELICZNIK_WAL, .picture = "@n8_`4", .forbidden = hidden}});
        for (Column& column : all) column.forbidden |= secret && column.picture == amountPicture;
        return all;
    }

    void fill(Row& row)
    {
        gross = table.net.asNumber() + table.vat.asNumber();
        if (table.currencyNet) currencyGross = table.currencyNet.asNumber() + table.currencyVat.asNumber();
        if (!table.isRegister()) return;
        for (Field flag : {Field(INTDV.MODYFIKOWANY), Field(INTDV.SPRZEDAZ), Field(INTDV.ZAKUP)})
            if (flag.asNumber() != 0) row[flag].icon = "32grechk";
    }

    void Ask() override
    {
        sum();
        if (!readOnly) post(Handler(&VatCheck::offerTypedAmounts));
    }

    std::string sumsOf(text prefix) const
    {
        return sqlText("select sum(NETTO), sum(VAT), " + std::string(table.currencyNet ? "sum(NETTO_WAL), sum(VAT_WAL)" : "0, 0") + " from "
                           + std::string(prefix) + table.buffer.source() + " where ID_DOKUMENTU_HANDLOWEGO={}",
                       document);
    }
    static auto read(text sums) { return rows<Decimal<2>, Decimal<2>, Decimal<2>, Decimal<2>>(sums); }

    void sum()
    {
        for (const auto& [net, vat, currencyNet, currencyVat] : read(sumsOf("") + (table.isRegister() ? " and ZAKUP=1" : ""))) {
            base = {net, vat, net + vat};
            currency = {currencyNet, currencyVat, currencyNet + currencyVat};
            DOKH.WARTOSC_NETTO = decimal(base.net);
            DOKH.WARTOSC_BRUTTO = decimal(base.gross);
            if (!table.currencyNet) return;
            DOKH.WARTOSC_NETTO_WAL = decimal(currency.net);
            DOKH.WARTOSC_BRUTTO_WAL = decimal(currency.gross);
        }
    }

    void offerTypedAmounts()
    {
        std::ignore = Rows.empty();  // reads them now: the person compares them while he is asked
        show();
        if (!one<int>("select count(1) from T_" + table.buffer.source() + " where " + table.typedColumn
                          + "=1 and ID_DOKUMENTU_HANDLOWEGO={}",
                      document)
            || read(sumsOf("")) == read(sumsOf("T_"))
            || !confirmed("Kwoty w stawkach VAT obliczone na podstawie pozycji są inne niż poprzednio zapisane. "
                          "Czy przywrócić poprzednie wartości?"))
            return;
        runOrWarn("call WU_PrzywrocVATzkopii_Server({},{})", document, &table.buffer == &INTHVUE ? 2 : 1);
        Rows.reload();
        sum();
    }

    void change()
    {
        if (Change.disabled || Rows.empty()) return;
        GLOBALREQUEST = changeRecord;
        RowForm(table).Run();
        Rows.reload();
        sum();
    }

    byte confirm() { return !table.isRegister() || runOrWarn("call WU_DoRejestru_ModyfikacjaVAT({})", document) ? goOn : notifyLevel; }

    const VatTable table;
    ref document;
    const bool secret = !maySeePrices(DOKH);  // he confirms what was computed, unseen
    const bool readOnly;
    Decimal<2> gross, currencyGross;
    VatTotals base, currency;
    Browse Rows{*this,
                table.buffer,
                columns(),
                {.sorts = {{"stawka", {table.isRegister() ? Field(INTDV.ID_INTER_DOK_VAT) : table.code}, Locator::None}},
                 .range = {{table.document, document}},
                 .row = &VatCheck::fill,
                 .chosen = &VatCheck::change,
                 .whole = true}};
    TotalsLine InBase{*this, GLO::WAL_BAZOWA, base}, InCurrency{*this, DOKH.SYM_WAL, currency};
    Button Change{*this, command::change, &VatCheck::change};
    FormButtons Buttons{*this, &VatCheck::confirm, "&Zatwierdź"};
};
}

void KONTROLAVATZPZ_2014(ref commercialDocument)
{
    VatCheck({"KontrolaVATzPZ_2014", INTDV, INTDV.ID_DOKUMENTU_HANDLOWEGO, INTDV.KOD_VAT, INTDV.NETTO, INTDV.VAT, INTDV.MODYFIKOWANY,
              "MODYFIKOWANY", INTDV.NETTO_WAL, INTDV.VAT_WAL},
             commercialDocument)
        .Run();
}

void KONTROLAVATZPZ(ref commercialDocument)
{
    VatCheck({"KontrolaVATzPZ", INTHV, INTHV.ID_DOKUMENTU_HANDLOWEGO, INTHV.KOD_VAT, INTHV.NETTO, INTHV.VAT, INTHV.CZY_MODYFIKOWANO,
              "CZY_MODYFIKOWANO", INTHV.NETTO_WAL, INTHV.VAT_WAL},
             commercialDocument)
        .Run();
}

void KONTROLAVATUEZPZ(ref commercialDocument)
{
    VatCheck({"KontrolaVATUEzPZ", INTHVUE, INTHVUE.ID_DOKUMENTU_HANDLOWEGO, INTHVUE.KOD_VAT, INTHVUE.NETTO, INTHVUE.VAT,
              INTHVUE.CZY_MODYFIKOWANO, "CZY_MODYFIKOWANO"},
             commercialDocument)
        .Run();
}
