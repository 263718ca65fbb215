#include "zelkorin/contractors/formparts.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pracownik.hpp"

RowButtons::RowButtons(Window& window, Browse& list, text noun, int deleteKey)
    : Component(window), Insert(window, "Dodaj", [this] { ask(insertRecord); }, {.icon = "dodaj2", .skipped = true}),
      Change(window, "Popraw", [this] { ask(changeRecord); }, {.icon = "popraw2", .skipped = true}),
      Delete(window, "Usuń", [this] { ask(deleteRecord); }, {.icon = "usun2", .skipped = true}), list(list)
{
    for (auto [button, key] : {std::pair(&Insert, Key::Insert), {&Change, Key::F2}, {&Delete, deleteKey}}) {
        button->tip = button->caption + " " + std::string(noun);
        button->keyHint = keyName(key);
        list.Popup.add(*button).key = button->keyHint;
        list.onKey(key, [button = button] {
            if (button->usable()) button->press();
        });
    }
    list.Popup.separator();
    list.chosen = [this] {
        if (Change.usable()) Change.press();
    };
}

void RowButtons::ask(byte request)
{
    owner.select(list);
    list.Ask(request);
}

void RowButtons::prepare()
{
    if (!list.inSight()) return;
    Insert.disabled = readOnly;
    Change.disabled = Delete.disabled = readOnly || list.empty();
}

void clearsWithDelete(PickEntry& field, Button& clear)
{
    for (Control* control : {static_cast<Control*>(&field.Value), static_cast<Control*>(&field.Pick)})
        control->onKey(Key::Delete, [&clear] {
            if (clear.usable()) clear.press();
        });
}

void moveOnFrom(PickEntry& field)
{
    if (field.Pick.hasFocus()) field.Pick.window().selectNext();
}

void PaymentTerms::open() { known = contractor.FORMA_PLATNOSCI; }

void PaymentTerms::pick()
{
    if (choose()) take();
}

byte PaymentTerms::typed()
{
    if (contractor.FORMA_PLATNOSCI.blank()) return goOn;
    if (!takeTypedPaymentForm(
            contractor.FORMA_PLATNOSCI, known, [this] { return choose(); }, [this] { take(); }))
        return notifyLevel;
    contractor.FORMA_PLATNOSCI = known;  // as the dictionary spells it
    return goOn;
}

bool PaymentTerms::choose()
{
    constexpr byte allForms = 0;
    FORP.NAZWA = known;
    return picked(FORMA_PLATNOSCI_BRW, allForms);
}

void PaymentTerms::take()
{
    known = contractor.FORMA_PLATNOSCI = FORP.NAZWA;
    contractor.TERMIN_NALEZNOSCI = FORP.DNI_NALEZNOSCI;
    contractor.TERMIN_ZOBOWIAZAN = FORP.DNI_ZOBOWIAZAN;
}

void pickSalesman(Kontrahent& contractor, std::string& name)
{
    PRA.ID_PRACOWNIKA = contractor.ID_HANDLOWCA;
    if (!picked(PRACOWNIK_BRW)) return;
    contractor.ID_HANDLOWCA = PRA.ID_PRACOWNIKA;
    name = CLIP(PRA.NAZWISKO) + " " + CLIP(PRA.IMIE_1);
}

std::string titleFor(byte request, text adding, text changing, text viewing)
{
    return std::string(request == insertRecord ? adding : request == viewRecord ? viewing : changing);
}

byte askOrStay(text question, Control& field)
{
    if (confirmed(question)) return goOn;
    field.window().select(field);
    return notifyLevel;
}

bool emailPasses(text address) { return runOrWarn("call WU_KontrolaPoprawnosciEmail({})", CLIP(address)); }

std::string emptyDistinguisher()
{
    return one<std::string>("select dbo.HX_Func_ReplaceAll(dbo.HX_Func_ReplaceAll({}, '#', '0'), '?', ' ')", distinguisherMask());
}

void explainDistinguisherMask()
{
    MSG_INFORMACJA("Maska wyróżnika " + distinguisherMask() + "|Format maski ustalany jest w parametrach systemu.");
}
