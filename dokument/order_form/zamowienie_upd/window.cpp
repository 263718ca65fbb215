// The window itself: its layout, how it opens in each mode, and which controls may be used when.
#include "dokument/order_form/zamowienie_upd/form.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/tables/kontrahent.hpp"
#include <fmt/format.h>
#include <utility>

namespace order_form {

Form::Form(const Opening& opening) : WINDOWMANAGER("Zamowienie_Upd", "Edycja zamówienia"), opening(opening)
{
    layout(column(
        form(row(Direction, Number, Day, Basis, InBuffer, stretch(), State.Manual), row(Party, Due, Reservation, Money.On, stretch())),
        tabs(Pages, Goods.page(PositionsPage, Tools), headerPage(), State,
             tab(RemarksPage, Remarks, row(StandardRemark, stretch()), Information)),
        row(Print, PrintAfterSaving, Fields, Delivery, stretch(), Save, Cancel)));
    help("mag_zam.htm");
    Employee.Has.caption = "Prac&ownik";
    StandardRemark.accepted = [this] {
        addStandardText(ZAM.UWAGI);
        select(Remarks);
    };
    onKey(Key::Ctrl + Key::Shift + 'S', OPENDRAWER);
    onKey(Key::Ctrl + Key::Shift + Key::F12, [] { EDYTUJSLOTY("ZAM_BRW", "XGZO"); });
}

Node Form::headerPage()
{
    return tab(HeaderPage,
               row(column(Paid, Money, stretch()),
                   column(group("Parametry zamówienia", Agreed), group("Obsługa", form(Priority, Rebate, OwnBarcode, Employee)), stretch()),
                   stretch()));
}

byte Form::Init()
{
    edit.mode = opening.mode;
    edit.writable = edit.adding() || (!edit.viewing() && may("EZam"));
    edit.modified = opening.resumed || opening.repriced;
    KON.clear();
    if (edit.adding() && !opening.resumed) beginNew();
    else KLASYFIKATORY_INITUSE(orderTable, orderKey, orderId(), fields, edit.request());
    edit.contractor = ZAM.ID_KONTRAHENTA;
    edit.day = ZAM.DATA;
    edit.otherWarehouse = opening.resumed && ZAM.ID_MAGAZYNU != GLO::ID_MAGAZYNU;
    if (!edit.viewing() && orderId() > 0) ADDKOO(heldOpen = orderId(), openInForm);
    if (ZAM.ID_KONTRAHENTA > 0) KON.read(ZAM.ID_KONTRAHENTA);
    setUpSide();
    Tools.offerOperations();
    if (Slots.allow("O1")) return WINDOWMANAGER::Init();
    if (!opening.resumed) rollBack();
    return notifyLevel;
}

void Form::beginNew()
{
    constexpr int32 middlePriority = 2;
    ZAM.clear();
    ZAM.ID_FIRMY = GLO::ID_FIRMY;
    ZAM.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    ZAM.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
    ZAM.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
    ZAM.DATA = ZAM.DATA_REALIZACJI = TODAY();
    ZAM.STAN_REALIZ = Zamowienie::unrealized;
    ZAM.PRZELICZNIK_WAL = 1;
    ZAM.PRIORYTET_ZAMOWIENIA = middlePriority;
    ZAM.AUTO_REZERWACJA = settingIs("s", "DomTrybRez", "automatyczny") && may("RezTowZam");
    ZAM.TRYBREJESTRACJI = opening.added.inBuffer && may("BuforZamRej") ? Zamowienie::buffer : Zamowienie::mainRegister;
    using enum Zamowienie::Side;
    const auto [preset, other] =
        opening.added.side == toSupplier ? std::pair{toSupplier, fromCustomer} : std::pair{fromCustomer, toSupplier};
    ZAM.TYP = may("DZam", 0, orderType(preset)) ? preset : other;
}

void Form::Open()
{
    WINDOWMANAGER::Open();
    title = edit.adding() ? "Dodawanie zamówienia" : edit.viewing() ? "Podgląd zamówienia" : "Edycja zamówienia";
    if (orderId() > 0 && ZAM.ID_UZYTKOWNIKA > 0)
        title += " (" + CLIP(one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", ZAM.ID_UZYTKOWNIKA)) + ")";
    if (edit.viewing()) Cancel.caption = "Zamknij";
    if (!edit.adding()) InBuffer.caption = "zarejestrowane w buforze";
    Tools.buildMenu();
    if (orderId() > 0) edit.refresh();
    FirstField = orderId() > 0 ? static_cast<Control*>(&Goods.Rows) : &Direction;  // also where the list gave the side
    headerAtStart = Edit::header();
    numberAtStart = ZAM.NUMER;
    fieldsAtStart = fields;
}

// All that may ask or warn waits until the window stands behind the box.
void Form::opened()
{
    if (edit.otherWarehouse) {
        const auto name = one<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", ZAM.ID_MAGAZYNU);
        MSG_OSTRZEZENIE("Edytujesz zamówienie niezatwierdzone pochodzące z magazynu " + name
                        + "|W celu wprowadzenia nowych pozycji proszę je zatwierdzić i przełączyc się na magazyn " + name + ".");
    }
    if (edit.writable) PozostalyLimitKupiecki[DocumentFamily::order] = unlimitedCredit;
    if (orderId() > 0) Goods.showPointedArticle();
    else {
        if (opening.added.side) Slots.tell("T2");
        takePresetContractor();
        headerAtStart = Edit::header();
    }
    if (Slots.allow("O2")) return;
    if (!opening.resumed) rollBack();
    finish(cancelled);
}

byte Form::TakeWindowEvent()
{
    const Event taken = event();
    const byte answer = WINDOWMANAGER::TakeWindowEvent();
    if (taken == Event::Opened) opened();
    return answer;
}

byte Form::Kill()
{
    releaseArticleList();
    DELKOO(heldOpen, openInForm);
    return WINDOWMANAGER::Kill();
}

void Form::Reset()
{
    const bool frozen = !edit.writable;
    const bool realized = !ZAM.STAN_REALIZ.blank() && ZAM.STAN_REALIZ != "N";
    headerSeen = headerSeen || Pages.front() == 2;
    Direction.disabled = !edit.adding() || edit.hasPositions || ZAM.ZALICZKA != 0;
    Number.disabled = frozen || numbering.automatic();
    Day.Value.disabled = frozen;
    Basis.disabled = frozen || realized;
    InBuffer.hidden = !edit.adding() && !inBuffer();
    InBuffer.disabled = orderId() > 0 && !bufferForced;  // else its tip tells why
    Party.Name.Value.disabled = frozen || sideRefused;
    Reservation.hidden = Priority.hidden = !fromCustomer();
    Reservation.disabled = frozen;
    Reservation.forbidden = lacking("RezTowZam");
    Due.Value.disabled = Priority.disabled = Employee.Has.disabled = StandardRemark.disabled = frozen;
    Remarks.readOnly = Information.readOnly = frozen;
    Print.disabled = Delivery.disabled = orderId() == 0;
    PrintAfterSaving.hidden = !edit.adding();
    Save.hidden = edit.viewing();
    Save.disabled = frozen || !edit.hasPositions;
    keepTyped();
}

// Not what positions or advances follow: that is stored together with them.
void Form::keepTyped()
{
    if (!edit.writable || orderId() == 0) return;
    std::string update = sqlText("update ZAMOWIENIE set DATA_REALIZACJI={}, PRIORYTET_ZAMOWIENIA={}, NR_ZAMOWIENIA_KLIENTA={},"
                                 " ID_PRACOWNIKA={}, ID_RACHUNKU={}, ID_KONTAKTU={}, OSOBA_ZAMAWIAJACA={}, FORMA_PLATNOSCI={},"
                                 " DNI_PLATNOSCI={}, FAKTURA_DO_ZAMOWIENIA={}, UWAGI={}, INFORMACJE_DODATKOWE={}",
                                 ZAM.DATA_REALIZACJI, ZAM.PRIORYTET_ZAMOWIENIA, CLIP(ZAM.NR_ZAMOWIENIA_KLIENTA), ZAM.ID_PRACOWNIKA,
                                 ZAM.ID_RACHUNKU, ZAM.ID_KONTAKTU, CLIP(ZAM.OSOBA_ZAMAWIAJACA), CLIP(ZAM.FORMA_PLATNOSCI),
                                 ZAM.DNI_PLATNOSCI, ZAM.FAKTURA_DO_ZAMOWIENIA, CLIP(ZAM.UWAGI), CLIP(ZAM.INFORMACJE_DODATKOWE));
    for (std::size_t i = 0; i < fields.size(); ++i) update += fmt::format(", POLE{}=", i + 1) + sqlText("{}", CLIP(fields[i]));
    if (!edit.hasPositions) update += sqlText(", RABAT_NARZUT={}, AUTO_REZERWACJA={}", ZAM.RABAT_NARZUT, ZAM.AUTO_REZERWACJA);
    typed.keep(update
               + sqlText(" where ID_ZAMOWIENIA={} and FLAGA_STANU in (EditState::added, EditState::changed) and SEMAFOR={}", orderId(),
                         GLO::ID_UZYTKOWNIKA));
}

void Form::publish(SlotVariables& slot)
{
    constexpr text amount = "decimal(14,4)";
    const std::string& code = Slots.running();
    slot.give("$RodzajZamowienia", "tinyint", ZAM.TYP);
    slot.give("$Brutto_Netto", "varchar(10)", ZAM.OBLICZANIE_WG_CEN);
    slot.give("$RodzajZdarzenia", "tinyint", opening.asked);
    slot.give("$TrybRejestracji", "tinyint", ZAM.TRYBREJESTRACJI);
    slot.give("$WartoscNettoPLN", amount, ZAM.WARTOSC_NETTO);
    slot.give("$WartoscBruttoPLN", amount, ZAM.WARTOSC_BRUTTO);
    slot.give("$WartoscNettoWal", amount, ZAM.WARTOSC_NETTO_WAL);
    slot.give("$WartoscBruttoWal", amount, ZAM.WARTOSC_BRUTTO_WAL);
    slot.give("$IdKontrahenta", "numeric", ZAM.ID_KONTRAHENTA);
    slot.give("$WyborIdKontrahenta", "numeric", KON.ID_KONTRAHENTA);
    slot.give("$IdMagazynu", "numeric", ZAM.ID_MAGAZYNU);
    slot.give("$IdPracownika", "numeric", ZAM.ID_PRACOWNIKA);
    slot.give("$PoPowieleniu", "tinyint", opening.duplicated);
    slot.share("$DataZamowienia", "int", ZAM.DATA);
    slot.share("$TerminRealizacji", "int", ZAM.DATA_REALIZACJI);
    for (std::size_t i = 0; i < fields.size(); ++i) slot.share(fmt::format("$ZamPole{:02}", i + 1), "varchar(100)", fields[i]);
    if (!code.ends_with("O1")) State.publish(slot);
    Agreed.publish(slot, code);
    Goods.publish(slot, code);
}

void Form::takeBack()
{
    State.takeBack();
    Agreed.takeBack();
}

}
