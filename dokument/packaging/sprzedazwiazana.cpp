#include "dokument/frame.hpp"
#include "dokument/frame/figures.hpp"
#include "dokument/packaging/generated.hpp"
#include "dokument/retail.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/values/wholeunits.hpp"
#include <algorithm>

namespace {
constexpr byte roundedUp = 1;

struct Subject {
    DocumentFamily kind;
    date day;
    bool packaging;
    ref invoice, warehouseDocument, contractor;
    ref document() const { return kind == DocumentFamily::warehouse ? warehouseDocument : invoice; }
};

struct LinkedArticle {
    ref article, document;
    Text<10> unit;
    Decimal<6> factor;
    Decimal<4> fromDocument, due;  // the second in storage units
    Decimal<4> issued, received;
    Text<30> returnNumber;

    Text<40> name;
    ref place;
    Text<50> warehouse;
    Text<30> index;
    Text<1> kind;
    Decimal<4> stock, rounded, dueInUnit, roundedInUnit;
    bool marked = false, fractional = false;  // a part of a unit that has none

    bool isService() const { return kind == "U"; }
};

bool isDivisible(ref article, text unit)
{
    const auto found = tryRows<std::string, decimal, bool>("call HX_PobierzJednostkeArtykulu(0,{},{},{})", GLO::ID_FIRMY, article, unit);
    if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    return found.empty() || std::get<2>(found[0]);
}

void evaluate(LinkedArticle& row, byte rounding)
{
    bool divisible = true;
    for (const auto& found : rows<std::string, ref, std::string, std::string, std::string, decimal, bool>(
             "select a.NAZWA, m.ID_MAGAZYNU, m.NAZWA, a.INDEKS_KATALOGOWY, a.RODZAJ, a.STAN-a.ILOSC_EDYTOWANA-a.ZAREZERWOWANO,"
             " j.PODZIELNA from ARTYKUL a join MAGAZYN m on m.ID_MAGAZYNU=a.ID_MAGAZYNU"
             " left join JEDNOSTKA j on j.ID_JEDNOSTKI=a.ID_JEDNOSTKI where a.ID_ARTYKULU={}",
             row.article))
        std::tie(row.name, row.place, row.warehouse, row.index, row.kind, row.stock, divisible) = found;
    if (row.factor <= 0) row.factor = 1;
    row.rounded = divisible || isWhole(row.due) ? decimal(row.due) : std::trunc(row.due) + (rounding == roundedUp);
    row.dueInUnit = row.due / row.factor;
    row.roundedInUnit = row.rounded / row.factor;
    row.fractional = !isWhole(row.roundedInUnit) && !isDivisible(row.article, row.unit);
    row.marked = (row.due <= row.stock || row.isService()) && !row.fractional && row.rounded != 0;
}

std::vector<LinkedArticle> soldTogether(const Subject& of)
{
    std::vector<LinkedArticle> all;
    const auto found =
        tryRows<ref, std::string, decimal, decimal, byte>("select * from dbo.HX_Func_PodajArtykulyWiazane({},{})", of.kind, of.document());
    if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    for (const auto& [article, unit, factor, due, rounding] : found)
        evaluate(all.emplace_back(LinkedArticle{article, 0, unit, factor, due, due}), rounding);
    return all;
}

std::vector<LinkedArticle> packagingOf(const Subject& of)
{
    std::vector<LinkedArticle> all;
    const auto found = tryRows<ref, ref, std::string, decimal, decimal, decimal, decimal, decimal, std::string, byte>(
        "select id_art, id_dok_mag, jednostka_wiaz, przelicznik_wiaz, iloc_wiaz_oryg, ilosc_wiaz, wydano_ro, przyjeto_ro,"
        " (select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO=id_dok_ro), zaokraglenie"
        " from dbo.HX_Func_PodajOpakowania({},{},{},{},0)",
        GLO::ID_FIRMY, of.kind, std::int64_t(of.document()), GLO::ID_UZYTKOWNIKA);
    if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    for (const auto& [article, document, unit, factor, fromDocument, due, issued, received, number, rounding] : found)
        evaluate(all.emplace_back(LinkedArticle{article, document, unit, factor, fromDocument, due, issued, received, number}), rounding);
    return all;
}

class Proposal final : public WINDOWMANAGER {
public:
    explicit Proposal(const Subject& subject)
        : WINDOWMANAGER("SprzedazWiazana", subject.packaging ? "Specyfikacja opakowań" : "Specyfikacja sprzedaży wiązanej"),
          subject(subject)
    {
        help("dok_handl.htm");
        leastWidth = 178;
        Rows.clicked = [this](const Column& column) {
            if (column.field == current.marked) toggle();
        };
        Rows.onKey(Key::Space, [this] {
            toggle();
            Rows.move(1);
        });
        onKey(Key::F5, &Proposal::load);
        Put.standard = true;
        layout(column(Heading, Rows, row(stretch(), Put, Close)));
    }

    LinkedOutcome result = LinkedOutcome::nothingAdded;
private:
    byte Init() override
    {
        load();
        if (!articles.empty()) return WINDOWMANAGER::Init();
        if (subject.kind == DocumentFamily::warehouse && !subject.invoice && !subject.warehouseDocument)
            result = LinkedOutcome::nothingLinked;
        return notifyLevel;
    }

    byte Kill() override
    {
        if (Opened) ODZNACZALLSQL(MarkKind::linkedArticles);
        return WINDOWMANAGER::Kill();
    }

    void load()
    {
        articles = subject.packaging ? packagingOf(subject) : soldTogether(subject);
        Rows.reload();
    }

    std::vector<Column> columns()
    {
        const std::string inUnit = "Ilość powiązana w j. miary", inStorage = "Ilość powiązana w j. mag.", onReturn = "Dokument RO";
        const auto quantity = [](text header, Field field, const std::string& group, int width, bool forbidden = false) {
            return Column{.header = std::string(header),
                          .field = field,
                          .picture = quantityPicture,
                          .width = width,
                          .forbidden = forbidden,
                          .group = group};
        };
        return {{"", current.marked, Column::iconOnly},
                {"Nazwa asortymentu", current.name, "", 18},
                {"Magazyn", current.warehouse, "", 9},
                {"R", current.kind, "", 2},
                {"Indeks katalogowy", current.index, "", 14},
                quantity("Stan mag.", current.stock, "", 9),
                quantity("Wynikająca z dok.", current.fromDocument, inUnit, 14),
                quantity("Przed zaokrągl.", current.dueInUnit, inUnit, 12),
                quantity("Po zaokrągl.", current.roundedInUnit, inUnit, 9),
                {"j.m.", current.unit, "", 4},
                quantity("Przelicznik", current.factor, "", 8),
                quantity("Przed zaokrągl.", current.due, inStorage, 12),
                quantity("Po zaokrągl.", current.rounded, inStorage, 10),
                {.header = "Numer", .field = current.returnNumber, .width = 13, .forbidden = !subject.packaging, .group = onReturn},
                quantity("Wydano", current.issued, onReturn, 7, !subject.packaging),
                quantity("Przyjęto", current.received, onReturn, 7, !subject.packaging)};
    }

    bool nothingDue() const { return subject.packaging && current.rounded == 0; }

    void fill(Row& row)
    {
        row[current.marked].icon = current.marked ? "boxon" : nothingDue() ? "wyk" : "boxoff";
        const bool seesStock = may("ArtykOgladStanow", current.place);
        if (subject.packaging && seesStock && current.fromDocument > current.stock) row[current.fromDocument].icon = "wyk";
        if (!seesStock) row[current.stock].shown = "";
        if (current.fractional) row[current.roundedInUnit].icon = "zakaz";
        if (current.rounded != current.due) row[current.rounded].icon = current.rounded > current.due ? "c_z_up" : "c_c_down";
    }

    bool mayBeMarked()
    {
        if (current.fractional)
            return !refuse("Nie można realizować pozycji, gdyż ilość artykulu w niepodzielnej jednostce magazynowania jest ułamkowa!");
        if (!nothingDue() && (current.rounded <= current.stock || current.isService())) return true;
        if (nothingDue() || current.stock <= 0) return !refuse("Nie można realizować pozycji, gdyż stan magazynu wynosi 0!");
        return confirmed("Stan magazynu jest mniejszy niż ilość artykulu w jednostce magazynowania!|Czy realizować częściowo?");
    }

    void toggle()
    {
        if (articles.empty() || (!current.marked && !mayBeMarked())) return;
        articles[std::size_t(Rows.selectedRow())].marked = !current.marked;
        Rows.reload();
    }

    void put()
    {
        if (articles.empty()) return MSG_OSTRZEZENIE("Brak artykułów do wprowadzenia na dokument!");
        if (std::ranges::none_of(articles, &LinkedArticle::marked))
            return MSG_OSTRZEZENIE(std::string("Nie zaznaczono ") + (subject.packaging ? "opakowań" : "artykułów")
                                   + " do wprowadzenia na dokument!");
        ODZNACZALLSQL(MarkKind::linkedArticles);
        for (const LinkedArticle& row : articles)
            if (row.marked) ZAZNACZSQL(MarkKind::linkedArticles, row.article, row.document);
        if (subject.packaging ? putPackaging() : putArticles()) finish(completed);
    }

    bool putPackaging() const
    {
        return generateAndOpen(sqlText("call HX_OpakowaniaNaDokumenty({},{},{},{},{})", GLO::ID_FIRMY, subject.kind, subject.document(),
                                       subject.day, GLO::ID_UZYTKOWNIKA),
                               DocumentFamily::warehouse);
    }

    bool putArticles()
    {
        if (!runSql(call(HX_ArtykulyWiazaneNaDokument{.company = GLO::ID_FIRMY,
                                                      .warehouse = GLO::ID_MAGAZYNU,
                                                      .family = int32(subject.kind),
                                                      .invoice = subject.invoice,
                                                      .document = subject.warehouseDocument,
                                                      .contractor = subject.contractor,
                                                      .day = subject.day,
                                                      .user = GLO::ID_UZYTKOWNIKA}))) {
            const bool partly = refusalKind() == refusals::done;
            MSG_OSTRZEZENIE(FILEERRORMSG());
            if (!partly) return false;
        }
        if (subject.kind != DocumentFamily::warehouse) LADUJDMFAKTURY(subject.invoice);
        result = LinkedOutcome::added;
        return true;
    }

    const Subject subject;
    std::vector<LinkedArticle> articles;
    LinkedArticle current;
    Label Heading{*this, title, {.bold = true}};
    MemoryList Rows{*this, articles, current, columns(), &Proposal::fill};
    Button Put{*this,
               subject.packaging ? "Utwórz/popraw dokument RO" : "Wprowadź na dokument",
               &Proposal::put,
               {.icon = "zapisz", .key = Key::F10}};
    Button Close{*this, command::close, &Proposal::closes};
};
}

LinkedOutcome SprzedazWiazana(DocumentFamily kind, date day, Linked linked, ref commercialDocument, ref warehouseDocument, ref contractor)
{
    GLOBALREQUEST = 0;
    Proposal window({kind, day, linked == Linked::packaging, commercialDocument, warehouseDocument, contractor});
    window.Run();
    return window.result;
}
