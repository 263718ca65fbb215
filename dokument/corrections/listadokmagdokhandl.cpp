// The warehouse documents of a commercial one: to look at, and to number by hand where their type has no format.
#include "dokument/corrections.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/warehouse/admission.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {

std::vector<Column> columns()
{
    return {{"Rodzaj", DOKMAG1.RODZAJ_DOKUMENTU, "", 6},
            {"Numer", DOKMAG1.NUMER, "", 22},
            {"Data", DOKMAG1.DATA},
            {"Magazyn", DOKMAG1.MAGAZYN, "", 22},
            {"Wartość netto", DOKMAG1.WARTOSC_NETTO, "@n-14_`2"},
            {"Wartość brutto", DOKMAG1.WARTOSC_BRUTTO, "@n-14_`2"}};
}

class Documents final : public WINDOWMANAGER {
public:
    Documents() : WINDOWMANAGER("ListaDokMagDokHandl", "Dokumenty magazynowe dokumentu handlowego")
    {
        Rows.emptyText = "Dokument nie ma dokumentów magazynowych";
        layout(column(row(Number, stretch()), Rows, row(View, stretch(), Close)));
    }
private:
    void Reset() override { View.disabled = Rows.empty(); }
    void view()
    {
        if (!Rows.empty() && DOKMAG.read(Rows.id()) == 0) viewWarehouseDocument();
    }

    ref invoice = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    Text<30> number = DOKH.NUMER;
    Entry Number{*this, "Dokument handlowy", number, {.bold = true, .readOnly = true, .skipped = true, .width = 22}};
    Browse Rows{*this, DOKMAG1, columns(), {.range = {{DOKMAG1.ID_DOKUMENTU_HANDLOWEGO, invoice}}, .chosen = &Documents::view}};
    Button View{*this, command::view, &Documents::view};
    Button Close{*this, command::close, &Documents::closes};
};

class NadajNumer final : public WINDOWMANAGER {
public:
    NadajNumer() : WINDOWMANAGER("NadajNumer", "Numer dokumentu " + CLIP(DOKMAG1.RODZAJ_DOKUMENTU))
    {
        layout(column(form(Number), Buttons));
    }
private:
    byte store()
    {
        return runSql(sqlText("call HX_NadajNumerDokMag({},{})", document, CLIP(number))) ? goOn : refuse(FILEERRORMSG(), Number);
    }

    const ref document = DOKMAG1.ID_DOK_MAGAZYNOWEGO;
    Text<30> number;
    Entry Number{*this, "&Numer", number, {.required = true, .width = 30}};
    FormButtons Buttons{*this, &NadajNumer::store};
};

bool anyWhere(const std::string& condition) { return one<bool>("select top 1 1 from DOKUMENT_MAGAZYNOWY A where " + condition); }

// It stays until every document has its number.
class Unnumbered final : public WINDOWMANAGER {
public:
    explicit Unnumbered(const std::string& condition)
        : WINDOWMANAGER("NumeracjaDokMagDokHandl", "Nadaj numery dokumentom magazynowym"), condition(condition)
    {
        Rows.setFilter(condition);
        layout(column(Rows, row(Give, stretch(), Close)));
    }
private:
    void give()
    {
        if (Rows.empty()) return closes();
        GLOBALREQUEST = 0;
        NadajNumer{}.Run();
        Rows.reload();
        if (!anyLeft()) finish(completed);
    }
    bool anyLeft() { return anyWhere(condition); }
    byte TakeCloseEvent() override { return anyLeft() ? refuse("Wszystkie dokumenty magazynowe muszą otrzymać numery!") : goOn; }

    const std::string condition;
    Browse Rows{*this, DOKMAG1, columns(), {.chosen = &Unnumbered::give}};
    Button Give{*this, "&Nadaj numer", &Unnumbered::give, {.icon = "popraw2", .key = Key::F2}};
    Button Close{*this, command::close, &Unnumbered::closes};
};

}

void LISTADOKMAGDOKHANDL(byte)
{
    const short invoice = DOKH.saveBuffer(), document = DOKMAG.saveBuffer();
    GLOBALREQUEST = 0;
    Documents{}.Run();
    DOKH.restoreBuffer(invoice);
    DOKMAG.restoreBuffer(document);
}

void NUMERACJADOKMAGDOKHANDL(ref invoice, const std::vector<ref>& documents)
{
    std::string ids;
    for (ref document : documents) ids += sqlText(ids.empty() ? "{}" : ",{}", document);
    const std::string condition =
        (ids.empty() ? sqlText("A.ID_DOKUMENTU_HANDLOWEGO={}", invoice) : "A.ID_DOK_MAGAZYNOWEGO in (" + ids + ")")
        + sqlText(" and +A.NUMER={} and A.FLAGA_STANU=EditState::atRest", autoNumber);
    if (!anyWhere(condition)) return;
    const byte response = GLOBALRESPONSE;
    GLOBALREQUEST = 0;
    Unnumbered{condition}.Run();
    GLOBALRESPONSE = response;
}
