#include "dokument/commercial.hpp"
#include "dokument/commercial_list/admission.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/figures.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/links/chainissues.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace {

struct Values {
    Decimal<2> net, vat, gross;
    static Values of(decimal net, decimal gross) { return {net, gross - net, gross}; }
};

Values valuesOf(const DokumentHandlowy& h)
{
    return h.DOK_WAL ? Values::of(h.WARTOSC_NETTO_WAL, h.WARTOSC_BRUTTO_WAL) : Values::of(h.WARTOSC_NETTO, h.WARTOSC_BRUTTO);
}

// All amounts are in its currency.
struct Chain {
    void read(ref firstAdvance)
    {
        if (!firstAdvance) return;  // every document outside a chain has 0 there
        members.clear();
        closed = false;
        invoiced = {};
        for (const DokumentHandlowy& h :
             records<DokumentHandlowy>("select * from DOKUMENT_HANDLOWY where ID_FZAL_ORG={} and FLAGA_STANU<>EditState::added"
                                       " order by DATA_WYSTAWIENIA, ID_DOKUMENTU_HANDLOWEGO",
                                       firstAdvance)) {
            if (closed && h.ID_DOKUMENTU_HANDLOWEGO > h.ID_FZAL_OST) continue;
            if (h.ID_DOKUMENTU_HANDLOWEGO == firstAdvance) takeFirst(h);
            invoiced = Values::of(invoiced.net + valuesOf(h).net, invoiced.gross + valuesOf(h).gross);
            closed = closed || (h.ID_DOKUMENTU_HANDLOWEGO == h.ID_FZAL_OST && h.TRYBREJESTRACJI == Registration::ordinary);
            members.push_back(h);
        }
        if (members.empty()) *this = {};
        left = Values::of(agreed.net - invoiced.net, agreed.gross - invoiced.gross);
    }

    void takeFirst(const DokumentHandlowy& h)
    {
        number = CLIP(h.NUMER);
        currency = h.DOK_WAL ? CLIP(h.SYM_WAL) : "";
        const auto sums = tryRows<decimal, decimal, decimal, decimal>("call QZ_SumujDokumentHandlowy({},'s',{},1)",
                                                                      h.ID_DOKUMENTU_HANDLOWEGO, h.OBLICZANIE_WG_CEN);
        if (sums.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
        for (auto [net, gross, currencyNet, currencyGross] : sums)
            agreed = h.DOK_WAL ? Values::of(currencyNet, currencyGross) : Values::of(net, gross);
    }

    bool nothingLeft() const { return !members.empty() && left.gross <= 0; }

    std::vector<DokumentHandlowy> members;
    std::string number, currency;
    Values invoiced, agreed, left;
    bool closed = false;  // by a final invoice
};

class ValuesLine : public Component {
public:
    ValuesLine(Window& window, text caption, Values& values, bool bold = false)
        : Component(window), Caption(window, caption, {.bold = bold}), Net(window, "", values.net, shown(bold)),
          Vat(window, "", values.vat, shown(bold)), Gross(window, "", values.gross, shown(bold))
    {}
    Node place() override { return row(Caption, stretch(), Net, Vat, Gross); }
    void hide() { Caption.hidden = Net.hidden = Vat.hidden = Gross.hidden = true; }
    Label Caption;
    Entry Net, Vat, Gross;
private:
    static Setup shown(bool bold) { return {.bold = bold, .picture = amountPicture, .readOnly = true, .skipped = true}; }
};

class Advances final : public WINDOWMANAGER {
public:
    explicit Advances(ref firstAdvance) : WINDOWMANAGER("Fzal_BRW", "Dokumenty powiązane z fakturą"), first(firstAdvance)
    {
        help("dokhanfzal.htm");
        Rows.emptyText = "Brak faktur zaliczkowych";
        Rows.chosen = &Advances::change;
        Rows.Popup.add(AddAdvance, "Dodaj fakturę zal.");
        for (Button* button : {&AddFinal, &Change, &Delete, &View}) Rows.Popup.add(*button);
        Rows.Popup.separator();
        Rows.Popup.add(Print, "Wydruki");
        Rows.Popup.separator();
        Rows.Popup.add("Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); });
        Left.Gross.tip = "Pozostało brutto";
        layout(column(Rows, Invoiced, Agreed, Left, row(stretch(), Currency), row(AddAdvance, AddFinal, Delete, stretch()),
                      row(Change, View, Print, stretch(), Close), group(Issues, row(AttachIssues, DetachIssues, ShowIssues, stretch()))));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        read();
    }

    void read()
    {
        chain.read(first);
        if (chain.members.empty()) first = 0;
        withheld = !chain.members.empty() && !maySeePrices(chain.members.front());
        if (withheld)
            for (ValuesLine* line : {&Invoiced, &Agreed, &Left}) line->hide();
        Rows.reload();
        select(Rows);
    }

    void Reset() override
    {
        const bool none = chain.members.empty(), paidInFull = !none && !chain.closed && chain.left.gross == 0;
        title = none ? "Faktury zaliczkowe"
                     : "Dokumenty powiązane z fakturą zaliczkową " + chain.number
                           + (chain.currency.empty() ? "" : " w walucie " + chain.currency);
        Currency.caption = chain.currency.empty() ? "Wartości podano w PLN" : "Wartości podano w " + chain.currency;
        Print.disabled = Change.disabled = Delete.disabled = View.disabled = none;
        AddAdvance.disabled = chain.closed;
        AddFinal.disabled = none || chain.closed;
        AddAdvance.caption = paidInFull ? "Generuj WZ/SU do f.zal." : "Dodaj fakturę zaliczkową";
        Issues.hidden = !paidInFull;
        Invoiced.Caption.caption = chain.closed ? "Suma faktur zaliczkowych i faktury końcowej" : "Suma faktur zaliczkowych";
        Left.Caption.caption = !chain.closed           ? "Pozostało do rozliczenia fakturą końcową"
                               : chain.left.gross != 0 ? "Różnica między fakturą zaliczkową początkową a końcową"
                                                       : "Pozostało do rozliczenia";
    }

    void fill(Row& row)
    {
        shown = valuesOf(current);
        if (withheld) withhold(row, {shown.net, shown.vat, shown.gross});
    }

    NewDocument next() const
    {
        if (chain.members.empty()) return {.type = "FV", .advance = 1};
        return {.type = CLIP(one<std::string>("select SYGNATURA from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO={}", first)),
                .contractor = current.ID_KONTRAHENTA,
                .firstAdvance = current.ID_FZAL_ORG};
    }

    void add(CommercialPurpose purpose)
    {
        if (!mayAddCommercialDocument()) return;
        const NewDocument added = next();
        DOKH.clear();
        if (completes(changeRecord, DOKUMENT_HANDLOWY_UPD, FormMode::create, purpose, "", added) && DOKH.ID_FZAL_ORG)
            first = DOKH.ID_FZAL_ORG;
        read();
        Rows.last();
    }

    void addAdvance()
    {
        if (chain.nothingLeft()) ChainIssues(current).generate();
        else add(CommercialPurpose::advance);
    }

    void addFinal()
    {
        if (!chain.nothingLeft()) return add(CommercialPurpose::finalInvoice);
        MSG_OSTRZEZENIE("Zgodnie z art. 106f Ustawy o podatku od towarów i usług faktura zaliczkowa dokumentuje całość lub część zapłaty.  "
                        "Fakturę wystawianą po wydaniu towaru lub wykonaniu usługi (fakturę zaliczkową końcową)  można wystawić jeśli "
                        "wcześniejsza faktura zaliczkowa nie obejmuje całej zapłaty. Wystawiono już faktury zaliczkowe, które obejmują "
                        "łącznie całą zapłatę.");
        ChainIssues(current).generate();
    }

    bool readHighlighted() { return DOKH.read(current.ID_DOKUMENTU_HANDLOWEGO) == 0; }

    void change()
    {
        if (readHighlighted() && KontrolaEdycjiDokHandl()) completes(changeRecord, DOKUMENT_HANDLOWY_UPD_PRE, DocumentRequest());
        read();
    }

    void removeLast()
    {
        if (DOKH.read(current.ID_FZAL_OST)) return read();
        if (!KontrolaUsuwaniaDokHandl() || !ChainIssues(current).allowDeleting()) return;
        if (DOKH.ID_OST_KOREKTY == DOKH.ID_DOKUMENTU_HANDLOWEGO) completes(deleteRecord, DOKUMENT_HANDLOWY_UPD_PRE, DocumentRequest());
        else if (confirmed("Do ostatniej faktury zaliczkowej istnieją korekty! Czy chcesz przejść do okna usuwania korekt?")
                 && mayOrWarned("KorDokHandl", "Brak uprawnień na dostęp do korekt dokumentów handlowych!"))
            KOREKTA_PRE(insertRecord);
        read();
    }

    void view()
    {
        constexpr text refusal = "Brak uprawnień na oglądanie dokumentów handlowych!";
        if (mayOrWarned("ODokHandl", refusal) && readHighlighted()) viewCommercialDocument(refusal);
        select(Rows);
    }

    void print()
    {
        if (readHighlighted()) WYBIERZ_RAPORT(DOKH.DOK_KOREKTY ? "QZ_FVk_S_Dom" : "QZ_FV_S_Dom", "", DOKH.ID_DOKUMENTU_HANDLOWEGO);
        select(Rows);
    }

    ref first;
    bool withheld = false;  // the prices of the chain
    Chain chain;
    DokumentHandlowy current;
    Values shown;
    MemoryList Rows{*this,
                    chain.members,
                    current,
                    {{"Numer", current.NUMER, "", 16},
                     {"Data wystawienia", current.DATA_WYSTAWIENIA, "", 14},
                     {"Kontrahent", current.KONTRAHENT, "", 26},
                     {"Wartość netto", shown.net, amountPicture},
                     {"Kwota VAT", shown.vat, amountPicture},
                     {"Wartość brutto", shown.gross, amountPicture}},
                    &Advances::fill};
    ValuesLine Invoiced{*this, "", chain.invoiced};
    ValuesLine Agreed{*this, "Wartość pozycji na początkowej fakturze zaliczkowej ", chain.agreed};
    ValuesLine Left{*this, "", chain.left, true};
    Label Currency{*this, ""};
    Button AddAdvance{*this, "Dodaj fakturę zaliczkową", &Advances::addAdvance, {.icon = "dodaj2", .key = Key::Insert}};
    Button AddFinal{*this, "Dodaj fakturę końcową", &Advances::addFinal, {.icon = "dodaj2", .key = Key::Ctrl + Key::Insert}};
    Button Change{*this, command::change, &Advances::change};
    Button Delete{*this, "Usuń ostatnią fakturę zal./ końcową", &Advances::removeLast, {.icon = "usun2", .key = Key::Delete}};
    Button View{*this, command::view, &Advances::view};
    Button Print{*this, command::print, &Advances::print};
    Button Close{*this, command::close, &Advances::closes};
    Panel Issues{*this, "Wydania do faktur zaliczkowych na 100% wartości"};
    Button AttachIssues{*this, "Podłącz WZ do faktury zal.", [this] { ChainIssues(current).attach(); }, {.key = Key::Ctrl + 'A'}};
    Button DetachIssues{*this, "Odłącz WZ od faktury zal.", [this] { ChainIssues(current).detach(); }, {.key = Key::Ctrl + 'O'}};
    Button ShowIssues{*this, "Pokaż WZ do faktury zal.", [this] { ChainIssues(current).show(); }, {.key = Key::Ctrl + 'W'}};
};
}

void FZAL_BRW(ref firstAdvance)
{
    GLOBALREQUEST = 0;
    Advances(firstAdvance).Run();
}
