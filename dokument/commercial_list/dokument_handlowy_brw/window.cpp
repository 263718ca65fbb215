// The list of commercial documents: worked in, or picked from under request 4.
#include "dokument/analyses.hpp"
#include "dokument/commercial.hpp"
#include "dokument/commercial_list/admission.hpp"
#include "dokument/commercial_list/dokument_handlowy_brw/commands.hpp"
#include "dokument/commercial_list/dokument_handlowy_brw/details.hpp"
#include "dokument/commercial_list/dokument_handlowy_brw/documentlist.hpp"
#include "dokument/commercial_list/dokument_handlowy_brw/typetree.hpp"
#include "dokument/corrections.hpp"
#include "dokument/filters.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/lists/filters.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include <utility>

namespace commercial_list {
namespace {

using document_list::DocumentRegister;

constexpr auto listKey = "DOKHAN_BRW", registerName = "Dokument_handlowy";
constexpr int32 markKind = MarkKind::commercialDocuments;

void dispatch(byte request, const DocumentRequest& details = {})
{
    GLOBALREQUEST = request;
    DOKUMENT_HANDLOWY_UPD_PRE(details);
}

// A document of a chain of corrections only leads to their list, and may well be there afterwards.
void remove()
{
    if (!KontrolaUsuwaniaDokHandl()) return;
    const bool inChain = DOKH.DOK_KOREKTY || (DOKH.ID_OST_KOREKTY && DOKH.ID_OST_KOREKTY != DOKH.ID_DOKUMENTU_HANDLOWEGO);
    dispatch(deleteRecord);
    if (inChain) GLOBALRESPONSE = cancelled;
}

class Documents final : public WINDOWMANAGER {
public:
    Documents() : WINDOWMANAGER("Dokument_Handlowy_Brw", "Lista dokumentów handlowych")
    {
        using namespace Key;
        help("han_dok.htm");
        registeredAs("DokHandl");
        Rows.onKey(Ctrl + F2, &Documents::changeAtPresentPrices);
        Rows.onKey(Ctrl + 'M', &Documents::listWarehouseDocuments);
        Rows.onKey(Ctrl + Alt + 'G', &Documents::generateSerialDocuments);
        Rows.onKey(Shift + Insert, &Documents::duplicate);
        Register.refreshing = &Documents::refresh;
        Marked.narrowed = &Documents::widenForMarked;
        Marked.noneMarked = "Brak zaznaczonych dokumentów.";
        Operations.finished = {&Lower, &Details::show};
        Buttons.View.accepted = &Documents::view;
        Buttons.View.hidden = false;
        Buttons.needRows({&Sum, &Corrections, &Printouts, &Register.Attachments});
        layout(column(row(Heading, Sort, stretch(), Filters, Register.ODSWIEZB), beside(VSPLIT, Types, above(HSPLIT, Rows, Lower)),
                      row(Marked, stretch(), Sum, Corrections, Advances, Printouts, Register.Attachments, Operations, Lower.Tables.Edit),
                      Buttons));
    }
private:
    byte Init() override
    {
        Rows.setFilter(invoiceAccess(), "rights");
        if (POBIERZPARAMETROKNA(parameters, "sortowanie") == "data") ZAPISZPARAMETROKNA(parameters, "sortowanie", "data wystawienia");
        if (settingIs("s", "MiejscWystMag"))
            GLO::TORVAN_MIEJSCE_WYSTAWIENIA =
                one<std::string>("select MIEJSCE_WYSTAWIENIA from MAGAZYN where ID_MAGAZYNU={}", GLO::ID_MAGAZYNU);
        Buttons.readOnly = Corrections.disabled = Advances.disabled = Operations.Choose.disabled = Request == selectRecord;
        Operations.offer(Work.operations());
        return WINDOWMANAGER::Init();
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        buildMenu();
        Types.open();
        followType();
        if (settingIs("u", "NaOstatZapis")) document_list::showNewest(Rows);
        Lower.show();
        GLO::BRWOPENING = 0;
    }

    void Reset() override { followType(); }

    byte TakeEvent() override
    {
        Register.takeEvent();
        return WINDOWMANAGER::TakeEvent();
    }

    bool editable() const { return Request != selectRecord && Request != viewRecord; }

    void buildMenu()
    {
        POPUPCLASS& menu = Rows.Popup;
        menu.clear();
        for (Button* button : {&Buttons.Select, &Buttons.Insert, &Buttons.Change, &Buttons.Delete, &Buttons.View}) menu.add(*button);
        if (editable()) menu.add("Powiel dokument <Shift+Ins>", &Documents::duplicate, "powiel");
        menu.separator();
        menu.add(Sum);
        menu.add(Corrections);
        menu.add(Advances, "Faktury zaliczkowe");
        Register.addContacts(menu);
        menu.separator();
        menu.add("Dokumenty magazynowe <Ctrl+M>", &Documents::listWarehouseDocuments, "poddokmag2");
        if (editable()) menu.add("Generator dokumentów seryjnych <Alt+Ctrl+G>", &Documents::generateSerialDocuments, "powiel");
        menu.separator();
        menu.add(Printouts);
        menu.separator();
        Marked.addTo(menu);  // as a sub-menu, or the whole would be taller than a small screen
        menu.separator();
        Filters.addTo(menu);
        Register.addTools(menu, Operations, Labels);
        Register.addChangeLog(menu);
        Lower.Corrections.Popup.add("Zaznacz dokument i jego korekty", &Documents::markCorrections, "_zaznall");
    }

    // --- The tree

    // Marked documents may be of the registers that the root leaves out.
    void followType()
    {
        const bool few = Marked.showsOnly() || Filters.Contractor.narrows();
        Rows.setFilter(Marked.showsOnly() && Types.atRoot() ? "" : Types.filter(!few), "type");
    }

    void widenForMarked()
    {
        Filters.clearAll();
        Types.selectPlace(1);
        followType();
    }

    void refresh()
    {
        Types.load();
        Filters.refresh();
    }

    // --- The form

    void runRequest()
    {
        const byte request = std::exchange(GLOBALREQUEST, 0);
        if (!Register.takesRequests()) return;
        if (request == insertRecord) add();
        else if (request == changeRecord) change();
        else remove();
    }

    void add()
    {
        if (!mayAddCommercialDocument()) return;
        NewDocument added = Work.addsForReceipts ? NewDocument{.type = "FN"} : Types.newDocument();
        added.contractor = Filters.Contractor.contractor();
        added.treeLevel = Types.level();
        dispatch(Work.addsForReceipts ? invoiceReceipts : insertRecord, {.added = added});
        Register.requested = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    }

    void change()
    {
        if (KontrolaEdycjiDokHandl() && (!atPresentPrices || mayReprice(DocumentFamily::commercial)))
            dispatch(changeRecord, {.atPresentPrices = atPresentPrices});
    }

    void changeAtPresentPrices()
    {
        if (!Buttons.Change.usable()) return;
        if (!mayOrWarned("EDokHandlCen", "Brak uprawnienia na zmianę cen na domyślne sprzedaży z cennika!", DOKH.ID_MAGAZYNU)) return;
        atPresentPrices = true;
        Rows.Ask(changeRecord);
        atPresentPrices = false;
    }

    void view()
    {
        if (Register.readHighlighted()) viewCommercialDocument("Brak uprawnień na oglądanie dokumentów handlowych!");
    }

    void duplicate()
    {
        if (editable()) Work.duplicate();
    }

    // --- Other windows

    void sum()
    {
        if (!mayOrWarned("SumDokHandl", "Brak uprawnień na sumowanie dokumentów handlowych!")) return;
        Register.describeRows(false);
        Suma_DokHandl(Marked.count() > 0);
    }

    void print()
    {
        Register.print([] { return reportOf(DOKH); }, "QZ_ZEST_DH");
    }

    void corrections()
    {
        if (!mayOrWarned("KorDokHandl", "Brak uprawnień na dostęp do korekt dokumentów handlowych!")) return;
        if (Rows.empty()) DOKH.clear();
        else if (!Register.readHighlighted()) return;
        if (KOREKTA_PRE(insertRecord)) Register.showMarked();
        Register.refresh();
    }

    void markCorrections()
    {
        if (!Lower.Corrections.empty()) Work.markChain(KOR.ID_DOK_ORYGINALNEGO);
    }

    void advances()
    {
        FZAL_BRW(Register.readHighlighted() ? ref(DOKH.ID_FZAL_ORG) : ref());
        Register.refresh();
    }

    void listWarehouseDocuments()
    {
        if (Register.readHighlighted()) LISTADOKMAGDOKHANDL(viewRecord);
    }

    void generateSerialDocuments()
    {
        if (!editable() || !mayOrWarned("GenDokSer", "Brak uprawnień na generowanie dokumentów seryjnych!")) return;
        if (!one<bool>("select 1 from DOKUMENT_HANDLOWY A where A.TRYBREJESTRACJI={} and " + Marked.condition(), Registration::pattern))
            return MSG_OSTRZEZENIE("Proszę zaznaczyć szablony dokumentów, na podstawie których będą generowane dokumenty seryjne!");
        if (!Marked.meant() || !GENERUJDOKSERYJNE()) return;
        Marked.clear();
        Types.selectPlace(1);
    }

    bool atPresentPrices = false;  // for the change in hand

    DocumentList Rows{*this, &Documents::runRequest};
    ListButtons Buttons{*this, Rows};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, markKind, "dokumentów"};
    TypeTree Types{*this};
    Details Lower{*this, Rows};
    ListLabels Labels{*this, Rows, Marked, {registerName, "3", "DEtykietyDokHandl", "UEtykietyDokHandl", "dokumentów handlowych"}};
    ListOperations Operations{*this, Rows, Marked, listKey, "XGHL"};
    document_list::DocumentFilters Filters{
        *this,
        Rows,
        Labels,
        {"A.DATA_WYSTAWIENIA", {FiltrDokHandl, chooseSavedCommercialCriteria, clearCommercialCriteria}, FILTRYDOSTEPU.DOKUMENTY_HANDLOWE}};
    DocumentRegister Register{*this,
                              Rows,
                              Marked,
                              Lower,
                              {.table = registerName,
                               .listKey = listKey,
                               .slotPrefix = "XGHLY",
                               .noun = "Dokument handlowy",
                               .linked = DocumentRegister::Linked::commercialDocument,
                               .exportKey = "DOK_HAN",
                               .columnsRight = "KonfKolDokHandl",
                               .family = DocumentFamily::commercial}};
    Commands Work{*this, Rows, Marked, Register};
    Splitter VSPLIT{*this, 210, "split"}, HSPLIT{*this, 660, "hsplit"};

    Label Heading{*this, "Dokumenty handlowe", {.bold = true}};
    Button Sum{*this, command::sum, &Documents::sum};
    Button Corrections{*this, "Korekty", &Documents::corrections, {.icon = "korekta2", .key = Key::Ctrl + 'K'}};
    Button Advances{*this, "F. zaliczk.", &Documents::advances, {.icon = "zaliczka", .key = Key::Ctrl + 'Z', .tip = "Faktury zaliczkowe."}};
    Button Printouts{*this, command::printouts, &Documents::print};
};

}
}

void DOKUMENT_HANDLOWY_BRW() { commercial_list::Documents{}.Run(); }
