#include "platform/kadris/window.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/columns.hpp"
#include "platform/kadris/library.hpp"
#include "platform/runtime/wholecode.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/record.hpp"
#include <fmt/format.h>
#include <unistd.h>
#include <utility>

using screen::Look;

// A scanner that types may fill a text field. Anywhere else its digits would be read as a quantity or a search, and its Enter as a choice.
static void listenToScanner(const std::vector<Control*>& controls)
{
    SETTHREADBARCODE(THREAD());
    for (Control* control : controls)
        if (!dynamic_cast<Entry*>(control) || control->variable.type().kind != Kind::Text) control->alert(Key::WholeCode);
}

namespace {

std::map<std::string, Value> lastSaved;  // field histories, by procedure and control
const OfUser fieldHistories{lastSaved};

std::string historyKey(const Window& window, const Control& control) { return fmt::format("{}/{}", window.procedure, control.number); }

void restore(FILEMANAGER& file, const std::vector<Value>& values)
{
    for (std::size_t i = 0; i < values.size(); ++i) file.record().field(i).set(values[i]);
}

// Few rows have a lock. Where two people have changed the same field, the later one decides.
bool mayReplaceOthersWork(FILEMANAGER& file, const std::vector<Value>& before, const std::vector<Control*>& controls)
{
    const Record record = file.record();
    if (!file.id() || record.field("SEMAFOR")) return true;
    const std::vector<Value> wanted = record.values();
    const short typed = file.saveBuffer();
    const std::vector<Value> stored = file.read(ref(file.id().asNumber())) ? before : record.values();
    file.restoreBuffer(typed);
    std::string names;
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        const std::string mine = textOf(wanted[i]), theirs = textOf(stored[i]), was = textOf(before[i]);
        if (mine == was || theirs == was || mine == theirs) continue;
        for (const Control* control : controls)
            if (control->variable == record.field(i)) names += "|" + CLIP(replaced(replaced(control->caption, "&", ""), ":", ""));
    }
    return names.empty()
           || MESSAGE("Ktoś inny zmienił w międzyczasie:" + names + "||Czy zastąpić to tym, co jest w tym oknie?", "TORVAN: Pytanie",
                      ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO)
                  == BUTTON::YES;
}

}

WINDOWMANAGER::WINDOWMANAGER(text name, text caption) : Window(name, caption), Request(std::exchange(GLOBALREQUEST, 0)), parameters(name)
{
    GLOBALRESPONSE = 0;
    onKey(Key::F1, &WINDOWMANAGER::showHelp);
}

// --- Life

byte WINDOWMANAGER::Run()
{
    ERRORCLASS& errors = *KADRIS.LibraryErrors;
    std::string outer = errors.SETPROCEDURENAME(procedure);
    ListLayouts layouts;
    guarded([&] { work(layouts); });
    guarded([&] { end(layouts); });
    byte response = Response ? Response : closed ? closingResponse : cancelled;
    guarded([&] { putBuffersBack(response); });
    if (scanned && Opened) GETTHREADBARCODE();
    if (!registerKey.empty() && WEZOKNO(registerKey) == THREAD()) SKASUJOKNO(registerKey);
    disappear();
    errors.SETPROCEDURENAME(outer);
    GLOBALREQUEST = 0;
    return GLOBALRESPONSE = response;
}

void WINDOWMANAGER::work(ListLayouts& layouts)
{
    if (Init()) return;
    Open();
    Ask();
    layouts.load(*this);
    KADRIS.LibraryIni->FETCH(procedure, *this);
    FocusHighlight.Init({});
    for (Look look : {Look::Radio, Look::Check, Look::Combo, Look::List}) FocusHighlight.AddExcludedControlType(look);
    for (Control* control : controls())
        if (control->look == Look::List) EnterAsTab.AddExcludedControl(*control);
    EnterAsTab.Init();
    if (scanned) listenToScanner(controls());
    if (edited && Request == insertRecord) atOpening = edited->record().values();
    Reset();
    fieldsAtOpening = fieldValues();
    Opened = 1;
    appear(firstField());
    takeEvents();
}

// A window closes also when the disk is full, after one message.
void WINDOWMANAGER::end(const ListLayouts& layouts)
{
    ParameterBatch batch;
    guarded([this] { Kill(); });
    if (!layouts.save() || !batch.store()) MSG_OSTRZEZENIE("Nie zapisano ustawień okna.|" + FILEERRORMSG());
}

byte WINDOWMANAGER::Init() { return edited ? initRecord() : goOn; }

void WINDOWMANAGER::Open()
{
    arrange();
    for (Control* control : controls()) {
        if (Request == viewRecord) control->viewOnly();
        auto* splitter = control->look == Look::Splitter ? static_cast<Splitter*>(control) : nullptr;
        if (!splitter || splitter->parameter.empty()) continue;
        int designed = splitter->value;
        remember(splitter->parameter, splitter->value);
        if (splitter->value < 50 || splitter->value > 950) splitter->value = designed;
    }
    if (Request != viewRecord) guards.find(controls());
    for (Component* component : components) component->open();
}

byte WINDOWMANAGER::Kill()
{
    if (!Opened) return goOn;
    for (Component* component : components) component->close();
    for (const auto& [key, variable] : remembered)
        if (variable.asText() != POBIERZPARAMETROKNA(parameters, key)) ZAPISZPARAMETROKNA(parameters, key, variable.asText());
    KADRIS.LibraryIni->UPDATE(procedure, *this);
    return goOn;
}

Control* WINDOWMANAGER::firstField() const
{
    if (FirstField) return FirstField;
    // In a form a field comes first; in a list window the locator and the tree stand before the list itself.
    Control* list = nullptr;
    for (Control* control : controls()) {
        if (!control->inSight() || !control->enabled() || control->skipped) continue;
        if (control->look == Look::List && (!list || !static_cast<List*>(list)->headers)) list = control;
        if (!list && control->takesFocus() && control->look != Look::Button && control->look != Look::Check && !control->readOnly)
            return control;
    }
    return list;
}

// Nothing of the broken handler may reach the next one.
void WINDOWMANAGER::failed(text what)
{
    acceptingAll = false;
    GLOBALREQUEST = 0;
    KADRIS.LibraryErrors->THROWMESSAGE(what);
}

// --- Events

byte WINDOWMANAGER::TakeEvent()
{
    FocusHighlight.TakeEvent();
    return EnterAsTab.TakeEvent() ? notifyLevel : Window::TakeEvent();
}

byte WINDOWMANAGER::TakeWindowEvent()
{
    if (event() == Event::ToFront) toFront();
    if (scanned && (event() == Event::ToFront || event() == Event::GainedFocus) && hasAttention()) SETTHREADBARCODE(THREAD());
    if (scanned && event() == Event::Scanned) takeScan();
    if (event() == Event::LostFocus || event() == Event::GainedFocus) followOtherWindows();
    return Window::TakeWindowEvent();
}

// What the person has stored in another thread's window shows in the lists when they come back.
void WINDOWMANAGER::followOtherWindows()
{
    bool left = event() == Event::LostFocus;
    if (!left && !message().value) return;
    std::optional<std::int64_t> changes;
    for (Control* control : controls()) {
        auto* list = dynamic_cast<Browse*>(control);
        if (!list) continue;
        if (!changes) changes = database().value<std::int64_t>("select total_changes()");
        if (!left && changesSeen >= 0 && changesSeen != *changes && !list->editing()) list->reload();
    }
    changesSeen = changes.value_or(-1);
}

std::vector<Value> WINDOWMANAGER::fieldValues() const
{
    std::vector<Value> values;
    for (Control* control : controls())
        if (control->variable && control->takesFocus()) values.push_back(control->variable.value());
    return values;
}

byte WINDOWMANAGER::TakeCloseEvent()
{
    if (std::exchange(cancelClicked, false) || !edited || Response || Request == viewRecord) return goOn;
    Update();
    bool entered = fieldValues() != fieldsAtOpening || (focused() && !focused()->typingFault().empty());
    if (!entered) return goOn;
    text question = "Wprowadzone dane nie zostały zapisane.|Czy zamknąć okno bez zapisywania?";
    return MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO) == BUTTON::YES ? goOn : notifyLevel;
}

void WINDOWMANAGER::takeScan()
{
    constexpr int longestCode = 100;  // serial numbers and instance codes are longer than barcodes
    for (std::string code; !closing && GETBARCODE(code, longestCode);) scanned(*this, code);
}

void WINDOWMANAGER::refusesScans(text why)
{
    alert(Key::WholeCode);
    takesScans([why = std::string(why)](text) { MSG_OSTRZEZENIE(why + " Zeskanowany towar nie został dodany do dokumentu!"); });
}

void WINDOWMANAGER::showHelp()
{
    std::string page = GLO::LOCALPATH + "/KELDORA/" + helpPage, book = GLO::LOCALPATH + "/KELDORA.chm";
    if (!helpPage.empty() && access(page.c_str(), R_OK) == 0) display().openOutside(page);
    else if (access(book.c_str(), R_OK) == 0) display().openOutside(book);
    else MSG_INFORMACJA("To okno nie ma pomocy.");
}

void WINDOWMANAGER::Update()
{
    for (Control* control : controls())
        if (auto* entry = dynamic_cast<Entry*>(control)) entry->update();
}

// --- Ending

// The answer travels with the close request: a refusal of an earlier request must not take it away.
void WINDOWMANAGER::finish(byte response)
{
    Response = response;
    post(Message{.event = Event::Close, .handOver = [this, response] { Response = response; }});
}

void WINDOWMANAGER::closes()
{
    post(Message{.event = Event::Close, .handOver = [this] { closingResponse = Request == selectRecord ? cancelled : completed; }});
}

void WINDOWMANAGER::cancels()
{
    cancelClicked = keyCode() != Key::Esc;
    post(Event::Close);
}

void WINDOWMANAGER::closeRefused()
{
    Response = 0;
    closingResponse = cancelled;
}

byte WINDOWMANAGER::refuse(text why)
{
    acceptingAll = false;
    MSG_OSTRZEZENIE(why);
    return notifyLevel;
}

byte WINDOWMANAGER::refuse(text why, Control& at)
{
    select(at);
    return refuse(why);
}

byte WINDOWMANAGER::acceptAll()
{
    acceptingAll = true;
    for (Control* control : controls()) {
        auto* entry = dynamic_cast<Entry*>(control);
        if (!control->usable() || control->readOnly || !control->variable) continue;
        Control* focusBefore = focused();
        bool refused = entry && (entry->touched() ? control->finishTyping() : raise(Event::Accepted, control));
        bool missing = lacksValue(*control);
        if (!refused && !missing && acceptingAll) continue;
        acceptingAll = false;
        if (focused() == focusBefore) select(*control);
        std::string label = CLIP(replaced(replaced(control->caption, "&", ""), ":", ""));
        return missing && !refused ? refuse(label.empty() ? "To pole musi być wypełnione!" : "Pole „" + label + "” musi być wypełnione!")
                                   : notifyLevel;
    }
    acceptingAll = false;
    return goOn;
}

void WINDOWMANAGER::saves()
{
    if (Request == viewRecord) return cancels();
    if (acceptAll() || (edited && storeRecord())) return;
    for (Entry* entry : histories) lastSaved[historyKey(*this, *entry)] = entry->variable.value();
    TakeCompleted();
}

byte WINDOWMANAGER::TakeCompleted()
{
    finish(completed);
    return goOn;
}

// --- What is kept

void WINDOWMANAGER::remember(text key, Field variable)
{
    if (std::string saved = POBIERZPARAMETROKNA(parameters, key); !saved.empty()) variable.set(saved);
    remembered.emplace_back(key, variable);
}

void WINDOWMANAGER::remembers(Entry& entry, int key)
{
    histories.push_back(&entry);
    entry.onKey(key, [this, &entry] {
        auto found = lastSaved.find(historyKey(*this, entry));
        if (found == lastSaved.end() || entry.readOnly) return;
        entry.variable.set(found->second);
        raise(Event::Accepted, &entry);
    });
}

void WINDOWMANAGER::keepsUnlessChosen(FILEMANAGER& file) { keptBuffers.emplace_back(&file, file.record().values()); }

// --- A form on a record

void WINDOWMANAGER::edits(FILEMANAGER& file, bool rowAtOpening)
{
    edited = &file;
    insertsAtOpening = rowAtOpening;
    keepsUnlessChosen(file);
}

byte WINDOWMANAGER::initRecord()
{
    if (Request == deleteRecord) {
        if (!confirmedFor("Czy na pewno usunąć wybrany zapis?", subjectOf(edited->record()))) return notifyLevel;
        if (edited->remove()) return refuse(FILEERRORMSG());
        Response = completed;
        return notifyLevel;
    }
    if (Request != insertRecord) {
        edited->keep();
        atOpening = edited->record().values();
        return goOn;
    }
    if (edited->id() && edited->id().asNumber() != 0) edited->clear();
    PrimeFields();
    if (insertsAtOpening && edited->insert()) return refuse(FILEERRORMSG());
    inserted = insertsAtOpening;
    if (inserted) atOpening = edited->record().values();
    return goOn;
}

byte WINDOWMANAGER::storeRecord()
{
    if (!(Request == insertRecord || mayReplaceOthersWork(*edited, atOpening, controls()))) return notifyLevel;
    bool isNew = Request == insertRecord && !inserted;
    if (isNew ? edited->insert() : edited->update()) return refuse(FILEERRORMSG());
    inserted = inserted || isNew;
    atOpening = edited->record().values();
    return goOn;
}

void WINDOWMANAGER::putBuffersBack(byte response)
{
    if (response == completed) return;
    if (inserted && insertsAtOpening) {
        restore(*edited, atOpening);
        edited->keep();
        if (edited->remove()) MSG_OSTRZEZENIE(FILEERRORMSG());
    }
    for (auto& [file, values] : keptBuffers) {
        restore(*file, values);
        file->keep();
    }
}
