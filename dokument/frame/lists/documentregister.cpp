#include "dokument/frame/lists/documentregister.hpp"
#include "platform/common/attachments.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/common/dialogs/fieldsofrow.hpp"
#include "platform/common/dialogs/groupchange.hpp"
#include "platform/common/dictionaries/listlabels.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/common/tasks.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "zelkorin/contractors.hpp"

namespace document_list {
namespace {

template <class T> T valueIn(const Record& document, text column)
{
    const Field field = document.field(column);
    return field ? fromValue<T>(field.value()) : T();
}

template <class T> T valueIn(Browse& list, text column) { return valueIn<T>(list.buffer.record(), column); }
std::string textIn(Browse& list, text column) { return CLIP(valueIn<std::string>(list, column)); }

}

DocumentRegister::DocumentRegister(WINDOWMANAGER& window, Browse& list, Marks& marks, DetailTabs& details, Subject subject)
    : Component(window),
      Attachments(window, "e-Dokumenty", {this, &DocumentRegister::attachments}, {.icon = "zalaczniki", .key = Key::Ctrl + 'E'}),
      ODSWIEZB(window, command::refresh, {this, &DocumentRegister::refresh}), manager(window), list(list), marks(marks), details(details),
      subject(subject), slots(window, subject.slotPrefix, marks.kind)
{
    using namespace Key;
    if (window.Request == selectRecord) window.title += "- wybór";
    window.FirstField = &list;
    list.before = {this, &DocumentRegister::beforeRequest};
    list.after = {this, &DocumentRegister::afterRequest};
    list.changed = {this, &DocumentRegister::highlightMoved};
    list.updated = {this, &DocumentRegister::showStatus};
    list.clicked = {this, &DocumentRegister::cellClicked};
    list.onKey(F3, {this, &DocumentRegister::linkedDocuments});
    if (list.buffer.record().field("DOK_ZAKSIEGOWANY")) list.onKey(Ctrl + Shift + 'K', {this, &DocumentRegister::switchPosted});
    window.onKey(Ctrl + Alt + 'K', {this, &DocumentRegister::contacts});
    window.onKey(Ctrl + Shift + 'S', &OPENDRAWER);
}

void DocumentRegister::takeEvent()
{
    const Event event = owner.event();
    if (event == Event::Reload) refresh();
    // Whatever a button does, the work goes on in the list.
    if (event == Event::Accepted && owner.field() && owner.field()->look == screen::Look::Button) owner.select(list);
}

// The status line must not go on telling of a row that nobody sees.
void DocumentRegister::close() { POKAZSTATUSDOK("Dokument"); }

void DocumentRegister::refresh()
{
    refreshing(owner);
    marks.refresh();
    details.show();
}

// --- Insert, change and delete

bool DocumentRegister::takesRequests() const { return !GLO::BRWOPENING && manager.Request != viewRecord; }

byte DocumentRegister::beforeRequest(byte request)
{
    requested = list.id();
    if (!slots.run(Hooks::actionOf(request), "1", requested)) return notifyLevel;
    if (request == insertRecord) requested = 0;
    return goOn;
}

void DocumentRegister::afterRequest(byte request, byte response)
{
    slots.afterRequest(request, response, requested);
    marks.refresh();  // the slots may have changed rows and marks
    details.show();
}

// --- What follows the highlight

void DocumentRegister::highlightMoved()
{
    if (labelAskedOf != list.id()) labelAskedOf = 0;
    showStatus();
    details.showSoon();
}

void DocumentRegister::showStatus()
{
    if (labelAskedOf) return POKAZSTATUSDOK("1" + textIn(list, "ET_NAZWA"));
    POKAZSTATUSDOK("Dokument", valueIn<ref>(list, "SEMAFOR"), valueIn<int32>(list, "FLAGA_STANU"), valueIn<byte>(list, "DOK_ZAKSIEGOWANY"),
                   valueIn<byte>(list, "DOK_ZABLOKOWANY"), valueIn<byte>(list, "DO_KSIEGOWANIA"));
}

void DocumentRegister::cellClicked(const Column& column)
{
    const bool onLabel = column.field == list.buffer.record().field("NUMER") && !textIn(list, "ET_NAZWA").empty();
    labelAskedOf = onLabel ? list.id() : ref();
    showStatus();
}

// --- For the window's own commands

bool DocumentRegister::readHighlighted()
{
    if (list.empty()) return false;
    if (list.buffer.read(list.id()) == 0) return true;
    MSG_OSTRZEZENIE("Dokument nie istnieje. Mógł zostać usunięty przez innego użytkownika.");
    list.reload();
    return false;
}

void DocumentRegister::describeRows(bool marked)
{
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.WARUNEK = marked ? marks.condition() : list.filterText();
    PARAMETRYRPORTUG.KOLEJNOSC = list.orderText();
}

void DocumentRegister::print(const std::function<std::string()>& report, text listReport)
{
    PARAMETRYRPORTUG = {};
    if (!marks.meant()) return;
    if (marks.count() > 0 && WYDRUKGRUPOWY(marks.kind)) return list.reload();
    if (!readHighlighted()) return;
    describeRows(marks.count() > 0);
    WYBIERZ_RAPORT(report(), listReport, list.id());
    list.reload();
}

void DocumentRegister::showMarked()
{
    marks.refresh();
    if (marks.count() > 0) marks.showOnly(true);
}

// --- Menu items

void DocumentRegister::addContacts(POPUPCLASS& menu)
{
    menu.add("Kontakty kontrahenta <Ctrl+Alt+K>", {this, &DocumentRegister::contacts}, "kf_kontrahenta");
}

void DocumentRegister::addTools(POPUPCLASS& menu, ListOperations& operations, ListLabels& labels)
{
    POPUPADDEDOKUMENTY(menu);
    menu.find("eDokumenty")->mimicked = &Attachments;
    operations.addTo(menu);
    labels.addToPopup();
    menu.add("Dodaj zadanie NOSTREL", {this, &DocumentRegister::newTask}, "zegarek");
    menu.separator();
    const Handler exportRows = [this] { EXPORTBROWSERTOEXCEL(list, subject.exportKey); };
    const Handler arrange = [this] { configureColumns(list, subject.columnsRight); };
    menu.add("Eksport do Excela", exportRows, "export");
    menu.add("Konfiguracja kolumn", arrange, "_konfkol");
    menu.separator();
    details.addTo(menu);
}

void DocumentRegister::addChangeLog(POPUPCLASS& menu)
{
    const Handler show = [this] {
        if (!list.empty()) LOGDOK_BRW(list.id(), marks.kind == MarkKind::orders ? MarkKind::orderLog : marks.kind);
    };
    menu.add("Wykonane zmiany", show, "aktywnosc_usera");
}

// --- What is tied to the highlighted document

void DocumentRegister::attachments()
{
    if (list.empty()) return;
    EDOKVIEW(marks.kind, list.id());
    list.reload();
}

void DocumentRegister::contacts()
{
    if (!readHighlighted()) return;
    if (const ref contractor = valueIn<ref>(list, "ID_KONTRAHENTA"))
        KONTAKT_BRW(contractor, ContactRole::own, ContactAccess::readOnly,
                    CLIP(one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", contractor)));
}

void DocumentRegister::newTask()
{
    if (list.empty()) return;
    GENNOSTREL = {};
    GENNOSTREL.ID_KONTRAHENTA = valueIn<ref>(list, "ID_KONTRAHENTA");
    GENNOSTREL.TEMAT = std::string(subject.noun) + " nr " + textIn(list, "NUMER");
    NOSTREL_DODAJ_SRC(TODAY(), CLOCK(), valueIn<ref>(list, "ID_PRACOWNIKA"));
}

void DocumentRegister::linkedDocuments()
{
    if (list.empty()) return;
    GLO::ASYSTENTGRUPA = {};
    GLO::ASYSTENTGRUPA.ID = std::to_string(list.id());
    GLO::ASYSTENTGRUPA.RODZAJ = byte(subject.linked);
    GLO::ASYSTENTGRUPA.UZYCIE = marks.kind;
    GLO::ASYSTENTGRUPA.TYTUL = "Dokumenty powiązane z " + textIn(list, "NUMER");
    ::post(Event::OpenLinked, GLO::WATEKAPP);
}

// The administrator's way to mend the flag that the accounts set.
void DocumentRegister::switchPosted()
{
    if (GLO::ID_UZYTKOWNIKA != builtInAdministrator || !readHighlighted() || !marks.meant()) return;
    const bool posted = valueIn<bool>(list, "DOK_ZAKSIEGOWANY"), marked = marks.count() > 0;
    std::string question = marked ? (posted ? "Zaznaczone dokumenty są zaksięgowane." : "Zaznaczone dokumenty nie są zaksięgowane.")
                                  : (posted ? "Dokument jest zaksięgowany." : "Dokument nie jest zaksięgowany.");
    question += posted ? "|Czy odblokować znacznik księgowania?" : "|Czy ustawić znacznik księgowania?";
    if (MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO) != BUTTON::YES) return;
    const std::string documents = marked ? markedSelect(marks.kind) : sqlText("{}", list.id());
    runOrWarn("update " + std::string(subject.table) + " set DOK_ZAKSIEGOWANY={} where " + std::string(registerOf(subject.table).keyColumn)
                  + " in (" + documents + ")",
              !posted);
    list.reload();
}

// --- Operations

bool DocumentRegister::may(Action action)
{
    if (marks.count() == 0) return mayWithHighlighted(action);
    const bool goesOn = marks.meant() && mayMarkedOrWarned(action, subject.family, marks.kind);
    marks.refresh();
    return goesOn;
}

bool DocumentRegister::mayWithHighlighted(Action action) { return list.empty() || mayOrWarned(action, subject.family, list.id()); }

Command DocumentRegister::on(Action action, Handler run)
{
    return {[this, action] { return may(action); }, std::move(run)};
}

Command DocumentRegister::onHighlighted(Action action, Handler run)
{
    return {[this, action] { return mayWithHighlighted(action); }, std::move(run), ActsOn::highlighted};
}

ListOperations::BuiltIn DocumentRegister::flagging(text code, text caption, ListOperations::WithoutMarks withoutMarks)
{
    auto run = [this, code] {
        if (!list.empty() || marks.count() > 0) WYKONAJOPERACJE(subject.listKey, code, marks.kind, list.id());
    };
    return {code, caption, needs("BlokDok", run), withoutMarks};
}

// The form of an open document would write its own values back.
void DocumentRegister::editAdditionalFields()
{
    if (!readHighlighted()) return;
    const bool editable = !valueIn<ref>(list, "SEMAFOR") && ::may(Action::change, subject.family, list.id());
    editFieldsOfRow(subject.table, list.id(), editable ? changeRecord : viewRecord);
}

void DocumentRegister::changeFieldsOfMarked()
{
    Texts10 values, flags;
    KLASYFIKATORY_OKNO(subject.table, "", 0, values, FieldsMode::groupChange, &flags);
    const text key = registerOf(subject.table).keyColumn;
    if (GLOBALRESPONSE == completed && KLASYFIKATORY_ZAPISZ(subject.table, markedAndFree(key, marks.kind), 0, values, &flags))
        tellSkipped(subject.table, key, marks.kind);
}

// --- Rows

void colourDocument(Row& row, const Record& document, int32 state)
{
    constexpr int32 red = rgb(255, 0, 0), blue = rgb(0, 0, 255), lightBlue = rgb(0, 128, 255);
    const ref holder = valueIn<ref>(document, "SEMAFOR");
    if (holder == GLO::ID_UZYTKOWNIKA) row.colour = row.selectedColour = red;
    else if (holder) std::tie(row.colour, row.selectedColour) = std::pair(blue, lightBlue);
    else row.colour = state;
    if (CLIP(valueIn<std::string>(document, "ET_NAZWA")).empty()) return;
    Cell& number = row[document.field("NUMER")];
    number.colour = number.selectedColour = valueIn<int32>(document, "ET_KOLOR_NAPISU");
    number.background = number.selectedBackground = valueIn<int32>(document, "ET_KOLOR_TLA");
}

void addAdditionalColumns(std::vector<Column>& columns, const Record& document)
{
    for (int number = 1; Field field = document.field("POLE" + std::to_string(number)); ++number)
        columns.push_back({"POLE " + std::to_string(number), field, "", 16});
}

void showNewest(Browse& list)
{
    if (list.descending()) list.first();
    else list.last();
}

}
