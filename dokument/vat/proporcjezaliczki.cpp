#include "dokument/frame/figures.hpp"
#include "dokument/vat.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/inter_dokh_vat_proporcje_zaliczki.hpp"

namespace {
constexpr auto proportionPicture = "@n6_`2";

// What WU_PrzygotujFzalProporcjeVAT is to do; 1 to 4 are the methods.
enum Step : byte { prepareRows = 0, byNetValue = 1, byGrossValue = 2, highestRateFirst = 3, byHand = 4, recompute = 5 };

class Proportions final : public WINDOWMANAGER {
public:
    Proportions(bool prepare, ref document)
        : WINDOWMANAGER("ProporcjeZaliczki", "Sposób opodatkowania zaliczki"), recomputeFirst(prepare), document(document)
    {
        Rows.sortByAnyHeader();
        Rows.emptyText = "Kwoty w stawkach VAT zostaną wyliczone przy zapisie faktury";
        Rows.onKey(Key::Ctrl + Key::Enter, &Proportions::editAmount);
        Rows.clicked = [this](const Column& column) {
            if (column.field == INTPZ.KWOTA_BRUTTO_ZALICZKI) editAmount();
        };
        FirstField = &Rows;
        layout(column(group(Methods, HighestRate, ByGross, ByNet, ByHand), Rows, row(Hint, stretch(), Total), Undivided,
                      row(stretch(), Close)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        for (const auto& [stored, gross, fixed] : rows<byte, decimal, bool>(
                 "select PROPORCJA_ZAL_AUTO_NETTO_BRUTTO, case DOK_WAL when 1 then WARTOSC_BRUTTO_WAL else WARTOSC_BRUTTO end,"
                 " FISKALNY_OK=1 or ID_OST_KOREKTY<>ID_DOKUMENTU_HANDLOWEGO or (FLAGA_STANU<>EditState::added and"
                 " ID_FZAL_OST<>ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                 document)) {
            readOnly = Request == viewRecord || fixed;
            advance = gross;
            method = applied = stored >= byNetValue && stored <= highestRateFirst ? Step(stored) : Rows.empty() ? highestRateFirst : byHand;
        }
        const bool oneRate = !one<bool>("select dbo.WU_Func_CzyProporcjaZaliczkiVAT({})", document);
        Methods.disabled = readOnly || oneRate;
        if (!readOnly && recomputeFirst) run(recompute);
        run(prepareRows);
        if (readOnly || !oneRate) return;
        method = highestRateFirst;
        takeMethod();
    }

    void Reset() override
    {
        Hint.hidden = !editable();
        undivided = advance - total;
        Undivided.hidden = !editable() || undivided <= 0;
    }

    byte TakeCloseEvent() override
    {
        if (!readOnly) run(recompute);
        return goOn;
    }

    bool editable() const { return !readOnly && method == byHand; }

    bool run(byte step)
    {
        const bool done = runOrWarn("call WU_PrzygotujFzalProporcjeVAT({},{})", document, step);
        Rows.reload();
        total = sumOf("KWOTA_BRUTTO_ZALICZKI");
        return done;
    }

    void takeMethod()
    {
        if (!run(method)) method = applied;
        applied = method;
        if (DOKH.ID_DOKUMENTU_HANDLOWEGO == document) DOKH.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO = method == byHand ? 0 : method;
    }

    decimal sumOf(text column, text exceptCode = "") const
    {
        return one<decimal>("select sum(" + std::string(column)
                                + ") from INTER_DOKH_VAT_PROPORCJE_ZALICZKI where ID_DOKUMENTU_HANDLOWEGO={} and KOD_VAT<>{}",
                            document, exceptCode);
    }

    static bool inBaseCurrency() { return INTPZ.WALUTA == GLO::WAL_BAZOWA; }
    static decimal mostOfRate()
    {
        return inBaseCurrency() ? INTPZ.WARTOSC_NETTO + INTPZ.WARTOSC_VAT : INTPZ.WARTOSC_NETTO_WAL + INTPZ.WARTOSC_VAT_WAL;
    }

    void fill(Row&)
    {
        most = mostOfRate();
        currency = inBaseCurrency() ? "" : CLIP(INTPZ.WALUTA);
    }

    void editPercent()
    {
        if (editable()) Rows.edit(INTPZ.PROCENT_PROPORCJI, &Proportions::takePercent);
    }
    void editAmount()
    {
        if (editable()) Rows.edit(INTPZ.KWOTA_BRUTTO_ZALICZKI, &Proportions::takeAmount);
    }

    byte takePercent()
    {
        const decimal free = 100 - sumOf("PROCENT_PROPORCJI", INTPZ.KOD_VAT);
        INTPZ.PROCENT_PROPORCJI = std::max(0.0, std::min<decimal>(INTPZ.PROCENT_PROPORCJI, free));
        INTPZ.KWOTA_BRUTTO_ZALICZKI = advance * INTPZ.PROCENT_PROPORCJI / 100;
        return INTPZ.KWOTA_BRUTTO_ZALICZKI > mostOfRate() ? takeAmount() : store();
    }

    byte takeAmount()
    {
        const decimal free = std::min(advance - sumOf("KWOTA_BRUTTO_ZALICZKI", INTPZ.KOD_VAT), mostOfRate());
        INTPZ.KWOTA_BRUTTO_ZALICZKI = std::max(0.0, std::min<decimal>(INTPZ.KWOTA_BRUTTO_ZALICZKI, free));
        INTPZ.PROCENT_PROPORCJI = advance > 0 ? INTPZ.KWOTA_BRUTTO_ZALICZKI * 100 / advance : 0;
        return store();
    }

    byte store()
    {
        if (!runOrWarn("update INTER_DOKH_VAT_PROPORCJE_ZALICZKI set PROCENT_PROPORCJI={}, KWOTA_BRUTTO_ZALICZKI={}"
                       " where ID_DOKUMENTU_HANDLOWEGO={} and KOD_VAT={}",
                       INTPZ.PROCENT_PROPORCJI, INTPZ.KWOTA_BRUTTO_ZALICZKI, document, INTPZ.KOD_VAT))
            return notifyLevel;
        total = sumOf("KWOTA_BRUTTO_ZALICZKI");
        return goOn;
    }

    const bool recomputeFirst;
    ref document;
    bool readOnly = true;
    byte method = highestRateFirst, applied = highestRateFirst;
    Decimal<2> advance, total, undivided, most;
    std::string currency;
    Panel Methods{*this, "Opodatkowanie zaliczki faktury zaliczkowej"};
    Radio HighestRate{*this, "od najwyższej &stawki VAT", method, +highestRateFirst, {.accepted = &Proportions::takeMethod}};
    Radio ByGross{*this,
                  "proporcjonalnie w stosunku do wartości &BRUTTO w stawkach VAT",
                  method,
                  +byGrossValue,
                  {.accepted = &Proportions::takeMethod}};
    Radio ByNet{
        *this, "proporcjonalnie w stosunku do wartości &NETTO w stawkach VAT", method, +byNetValue, {.accepted = &Proportions::takeMethod}};
    Radio ByHand{*this, "&indywidualnie ustawiona proporcja", method, +byHand, {.accepted = &Proportions::takeMethod}};
    Browse Rows{*this,
                INTPZ,
                {{"Stawka VAT", INTPZ.STAWKA, proportionPicture, 10},
                 {"Proporcja [%]", INTPZ.PROCENT_PROPORCJI, proportionPicture, 12},
                 {"Kwota brutto w stawce", INTPZ.KWOTA_BRUTTO_ZALICZKI, amountPicture, 19},
                 {"Maksymalna kwota brutto", most, amountPicture, 21},
                 {"Wal.", currency, "", 4}},
                {.sorts = {{"stawka", {INTPZ.KOD_VAT}, Locator::None}},
                 .range = {{INTPZ.ID_DOKUMENTU_HANDLOWEGO, document}},
                 .row = &Proportions::fill,
                 .chosen = &Proportions::editPercent,
                 .whole = true}};
    Label Hint{*this, "Enter: proporcja, Ctrl+Enter: kwota"};
    Label Total{*this, "Wartość brutto faktury zaliczkowej", total, {.bold = true, .picture = amountPicture}};
    Label Undivided{
        *this, "Nierozdzielona część zostanie opodatkowana od najwyższej stawki:", undivided, {.bold = true, .picture = amountPicture}};
    Button Close{*this, command::close, &Proportions::closes};
};

class ProportionForm final : public WINDOWMANAGER {
public:
    ProportionForm() : WINDOWMANAGER("UpdateINTER_DOKH_VAT_PROPORCJE_ZALICZKI", "")
    {
        title = Request == insertRecord ? "Dodanie grupy" : Request == viewRecord ? "Podgląd grupy" : "Edycja grupy";
        edits(INTPZ);
        layout(column(form(Code, Percent, Amount, Currency), Buttons));
    }
private:
    Entry Code{*this, "Kod &VAT", INTPZ.KOD_VAT, {.required = true}};
    Entry Percent{*this, "&Proporcja [%]", INTPZ.PROCENT_PROPORCJI, {.picture = proportionPicture}};
    Entry Amount{*this, "&Kwota brutto w stawce", INTPZ.KWOTA_BRUTTO_ZALICZKI, {.picture = amountPicture}};
    Entry Currency{*this, "&Waluta", INTPZ.WALUTA};
    FormButtons Buttons{*this};
};
}

void ProporcjeZaliczki(byte request, bool prepare, ref document)
{
    GLOBALREQUEST = request == viewRecord ? viewRecord : 0;
    Proportions(prepare, document).Run();
}

void UPDATEINTER_DOKH_VAT_PROPORCJE_ZALICZKI() { ProportionForm().Run(); }
