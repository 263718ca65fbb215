#include "platform/common/dialogs/filterwindow.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/torvan_definicja_filtra.hpp"
#include <utility>

namespace {

bool isSet(const Field& field) { return field.type().kind == Kind::Text ? !CLIP(field.asText()).empty() : field.asNumber() != 0; }

std::vector<Choice> numbered(text captions)
{
    std::vector<Choice> choices;
    for (const std::string& caption : split(captions, '|')) choices.push_back({caption, choices.size()});
    return choices;
}

}

// --- FilterFrame

FilterFrame::FilterFrame(WINDOWMANAGER& window, text listKey, const Record& kept, const Record& working)
    : Component(window), window(window), Title(window, "", {.bold = true}),
      Load(window, "Lista zapisanych filtrów", [this] { load(); }, {.icon = "filtry_lista", .key = Key::F8, .skipped = true}),
      SaveAs(window, "Zapisz jako nowy filtr", [this] { save(insertRecord); },
             {.icon = "filtr_zapisz_jako", .key = Key::Insert, .skipped = true}),
      Save(window, "Zapisz lub edytuj ustawienia filtra", [this] { save(changeRecord); },
           {.icon = "filtr_zapisz", .key = Key::F2, .skipped = true}),
      Clear(window, "Czyść ustawienia", [this] { clear(); }, {.icon = "czysc", .key = Key::Ctrl + 'K', .skipped = true}),
      Ok(window, "Zatwierdź", [this] { confirm(); }, {.icon = "wybierz", .key = Key::F10}),
      Cancel(window, "Zamknij", &WINDOWMANAGER::cancels, {.icon = "zamknij", .key = Key::Esc}), listKey(listKey), kept(kept),
      working(working), savedId(working.field("ID_FILTRAF8"))
{
    Ok.standard = true;
    Load.abandons = Clear.abandons = Cancel.abandons = true;
    working.copyFrom(kept);
}

Node FilterFrame::around(Node criteria, Node extras)
{
    return column(row(Title, stretch(), Load, SaveAs, Save), criteria, row(Clear, extras, stretch(), Ok, Cancel));
}

void FilterFrame::open() { takeValues(); }
void FilterFrame::prepare() { Save.disabled = savedId.asNumber() < 1; }

void FilterFrame::takeValues()
{
    ++replacements;
    showTitle();
    replaced(window);
}

void FilterFrame::showTitle()
{
    std::string name = CLIP(one<std::string>("select NAZWA from TORVAN_DEFINICJA_FILTRA where ID_FILTRA={}", ref(savedId.asNumber())));
    Title.caption = name.empty() ? "( filtr bez nazwy )" : name.find("filtr") == std::string::npos ? "Filtr " + name : name;
}

void FilterFrame::load()
{
    window.Update();
    if (MDF.read(savedId.asNumber())) MDF.clear();
    if (picked(LISTAFILTROWAPLIKACJI_BRW, listKey, working)) takeValues();
    else showTitle();  // it may have been renamed there
}

void FilterFrame::save(byte request)
{
    window.Update();
    if (check(window)) return;
    GLOBALREQUEST = request;
    FILTRAPLIKACJI_UPD(listKey, working);
    showTitle();
}

void FilterFrame::clear()
{
    window.Update();
    working.clear();
    cleared(window);
    takeValues();
}

void FilterFrame::confirm()
{
    window.Update();
    if (check(window)) return;
    kept.copyFrom(working);
    window.finish(completed);
}

// --- Additional fields and tables

FieldsCriterion::FieldsCriterion(Window& window, text table, Texts10& values, Texts10& operators, text caption, int key)
    : Component(window), Box(window, caption, on, {.key = key, .skipped = true}), table(table), values(values)
{
    Box.accepted = [this, &operators] { KLASYFIKATORY_OKNO(this->table, "", 0, this->values, FieldsMode::filter, &operators); };
}

void FieldsCriterion::prepare() { on = KLASYFIKATORY_INITUSE(table, "", 0, values); }

TablesCriterion::TablesCriterion(Window& window, text table, ref& tableId, Field condition)
    : Component(window), Box(window, "Tabele dodatkowe", on, {.accepted = [this] { edit(); }, .key = Key::Ctrl + 'T', .skipped = true}),
      table(table), tableId(tableId), condition(condition)
{}

void TablesCriterion::prepare() { on = tableId > 0 && isSet(condition); }

void TablesCriterion::edit()
{
    GLOBALREQUEST = 0;
    condition.set(TABELA_DODATKOWA_UPD(tableId, table));
    if (GLOBALRESPONSE != completed || !isSet(condition)) tableId = 0;
}

// --- ChosenCriterion

ChosenCriterion::ChosenCriterion(FilterFrame& frame, text caption, Field value, Handler pick, text nameQuery)
    : Component(frame.window), Box(frame.window, caption, on, {.accepted = [this] { toggle(); }}),
      Name(frame.window, "", name, [this] { choose(); }, {.readOnly = true, .skipped = true, .width = 30}), frame(frame), value(value),
      pick(std::move(pick)), nameQuery(nameQuery)
{
    Name.Value.tip = "Wybrano: " + replaced(caption, "&", "");
    Name.Pick.tip = "Wybierz: " + replaced(caption, "&", "");
}

void ChosenCriterion::prepare()
{
    if (std::exchange(version, frame.version()) != frame.version() || isSet(value)) on = isSet(value);
    if (std::exchange(named, value.value()) != value.value())
        name = !isSet(value) ? "" : nameQuery.empty() ? value.asText() : one<std::string>(nameQuery, value.value());
    Name.Value.disabled = !on;
    Name.prepare();  // it has had its turn already
}

void ChosenCriterion::toggle()
{
    if (!on) value.clear();
    else if (picksWhenTicked) choose();
}

void ChosenCriterion::choose()
{
    if (picked(pick, owner) && Name.Pick.hasFocus()) owner.selectNext();
}

// --- RangeCriterion

RangeCriterion::RangeCriterion(WINDOWMANAGER& window, text caption, Field on, Field from, Field to, const char* picture, text complaint)
    : Component(window), Box(window, caption, on, {.accepted = [this] { toggle(); }}),
      From(window, "od", from, {.picture = picture, .width = 12}),
      To(window, "do", to, {.accepted = [this] { return checkBounds(); }, .picture = picture, .width = 12}), window(window),
      complaint(complaint)
{
    From.tip = replaced(caption, "&", "") + " od";
    To.tip = replaced(caption, "&", "") + " do";
}

void RangeCriterion::prepare() { From.disabled = To.disabled = !isSet(Box.variable); }

void RangeCriterion::keepsOrder()
{
    const Field from = From.variable, to = To.variable;
    From.accepted = [=] {
        if (to.asNumber() == 0 || to.asNumber() < from.asNumber()) to.set(from.value());
    };
    To.accepted = [=] {
        if (to.asNumber() < from.asNumber()) from.set(to.value());
    };
}

void RangeCriterion::toggle()
{
    if (isSet(Box.variable)) return;
    From.variable.clear();
    To.variable.clear();
}

byte RangeCriterion::checkBounds()
{
    return !complaint.empty() && To.variable.asNumber() < From.variable.asNumber() ? window.refuse(complaint, To) : goOn;
}

void takeScanInto(WINDOWMANAGER& window, Entry& criterion, text code)
{
    if (code.empty()) return;
    window.Update();
    criterion.variable.set(std::string(code));
    window.select(criterion);
    display().beep(150, 16);
}

// --- Options

Options::Options(Window& window, text title, Field field, const std::vector<Choice>& choices, const Setup& setup)
    : Component(window), Frame(window, title, Buttons)
{
    for (const Choice& choice : choices) Buttons.emplace_back(window, choice.shown, field, choice.value, setup);
}

Options::Options(Window& window, text title, Field field, text captions, const Setup& setup)
    : Options(window, title, field, numbered(captions), setup)
{}

void Options::Titled::use()
{
    auto chosen = std::ranges::find_if(buttons, &Radio::on);
    if (chosen != buttons.end() && !window().acceptTyped()) window().select(*chosen);
}

Node Options::across(Node more)
{
    Node all = arranged(Node::Kind::Row);
    all.parts.insert(all.parts.end() - 1, std::move(more));
    return group(Frame, all);
}

Node Options::arranged(Node::Kind kind)
{
    Node all{kind, {Buttons.begin(), Buttons.end()}};
    all.parts.push_back(stretch());
    return all;
}
