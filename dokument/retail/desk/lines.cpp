#include "dokument/retail/desk/lines.hpp"
#include "dokument/frame.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/retail.hpp"
#include "dokument/retail/desk/receipt.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/runtime/refusals.hpp"
#include "platform/runtime/wholecode.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/values/positionvalue.hpp"
#include "platform/values/wholeunits.hpp"

namespace retail_desk {
namespace {
using namespace position_calls;

std::vector<SortOrder> orders()
{
    auto& p = POZDOKMAGV;
    return {{"Lp", {p.ID_POZ_DOK_MAG}, Locator::None},
            {"Nazwa", {p.NAZWA}, Locator::None},
            {"Ind. katal.", {p.INDEKS_KATALOGOWY}, Locator::None},
            {"Ind. handl.", {p.INDEKS_HANDLOWY}, Locator::None},
            {"PLU", {p.PLU}, Locator::None}};
}

std::string kindName(text letter)
{
    constexpr std::pair<text, text> names[] = {{"P", "Produkt"}, {"M", "Materiał"}, {"T", "Towar"}, {"U", "Usługa"}, {"O", "Opakowanie"}};
    for (auto [known, name] : names)
        if (known == letter) return std::string(name);
    return "";
}

decimal storedDiscount()
{
    return one<decimal>("select NARZUT_RABAT from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", Receipt::id());
}

int signOf(const PozycjaDokumentuMagazynowego& p) { return p.RODZAJ_POZYCJI == "P" ? -1 : 1; }

}

Lines::Lines(WINDOWMANAGER& window, FormSlots& slots, Bill& bill, bool simplified)
    : Component(window), bill(bill), simplified(simplified), List(window, {.family = DocumentFamily::commercial,
                                                                           .mode = mode,
                                                                           .columns = columns(),
                                                                           .row = {this, &Lines::fill},
                                                                           .sum = {this, &Lines::sum},
                                                                           .before = {this, &Lines::before},
                                                                           .added = {this, &Lines::awaitQuantity},
                                                                           .atDesk = true}),
      Reader(window, List, slots), Commands(window, List)
{
    List.Rows.setSorts(orders());
    List.Rows.layoutKey = "Sprzedaz_Detaliczna";
    List.Rows.readAloud = true;
    List.Sort.Order.key = Commands.Operations.Choose.key = 0;
    List.Change.tip = "";
    KeepFocus.accepted = [this] {
        if (focusOnCode == "Tak") focusStart();
    };
    Quantity.everyChange = Price.everyChange = true;  // a scan must find what was typed before it
    for (Control* unused : std::initializer_list<Control*>{&List.Sort.Direction, &List.Sort.Search, &List.KindsShown, &List.Filter.Edit,
                                                           &List.Filter.Clear, &List.Marked.Only, &Commands.Describe, &Commands.Tables})
        unused->hidden = true;
    CollectorBox.hidden = QuickBox.hidden = KeepFocus.hidden = Commands.Operations.Choose.hidden = simplified;
    if (!simplified) Commands.offerOperations();
    for (auto [control, field] : {std::pair<Control*, Entry*>{&List.Rows, &Quantity}, {&Quantity, &Quantity}, {&Price, &Price}})
        control->selected = [this, entry = field] { target = entry; };
    window.remember("czytnik", Reader.Mode.Modes.mode);
    window.remember("szybki_rozchod", Reader.Quick.kind);
    window.remember("szybki_rozchod_focus", focusOnCode);
    bindKeys();
}

// Lists and fields have uses of their own for the keys of the keypad.
void Lines::bindKeys()
{
    using namespace Key;
    Browse& rows = List.Rows;
    for (Control* control : std::initializer_list<Control*>{&rows, &Quantity, &Price})
        for (int key : {Plus, Minus, Multiply, Divide}) control->onKey(key, [this, key] { owner.takeHotKey(key); });
    for (Entry* field : {&Quantity, &Price})
        field->onKey(Enter, [this] {
            if (!owner.acceptTyped()) focusStart();
        });
    for (int key : {Plus, Multiply}) Reader.Quick.Code.onKey(key, [this, key] { owner.takeHotKey(key); });
    for (int key : {Plus, Minus}) rows.onKey(Shift + key, [this, key] { owner.takeHotKey(key); });
    for (int key : {F5, Ctrl + F10}) owner.onKey(key, {&List, &PositionList::refresh});
    for (int key : {Ctrl + 'H', Ctrl + Shift + 'G', Ctrl + Shift + 'M'}) rows.onKey(key, {});
    rows.onKey(Ctrl + Shift + 'O', [this] {
        if (List.onRow()) Commands.describe();
    });
    if (simplified) {
        for (int key : {Ctrl + 'E', Ctrl + 'S', Ctrl + Shift + 'P'}) rows.onKey(key, {});
        return;
    }
    owner.onKey(Ctrl + 'Z', {this, &Lines::changePrices});
    owner.onKey(Alt + 'P', {this, &Lines::showThresholds});
}

std::vector<Column> Lines::columns()
{
    auto& p = POZDOKMAGV;
    return {{"Lp.", p.ID_POZ_DOK_MAG, "@n4", 5},
            {"Nazwa artykułu", p.NAZWA, "", 28},
            {"Ilość", shown.quantity, "@n-14_`4", 9},
            {"j.m.", p.JEDNOSTKA, "", 4},
            {"Cena brutto", p.CENA_BRUTTO, "@n-14_`2", 10},
            {"Rabat/Narzut [%]", shown.discount, "@n-7_`2", 8},
            {"Cena brutto. z rab.", shown.price, "@n-14_`2", 10},
            {"Wartość brutto", shown.value, "@n-14_`2", 11},
            {"VAT", p.KOD_VAT, "", 4},
            {"Kwota VAT", shown.vat, "@n-14_`2", 9},
            {"Rodzaj, nazwa cd.", shown.kind, "", 16},
            {"Indeks katalogowy", p.INDEKS_KATALOGOWY, "", 14},
            {"Indeks handlowy", p.INDEKS_HANDLOWY, "", 14}};
}

Node Lines::tools() { return row(Reader.Barcode, group(CollectorBox, row(Reader.Collector)), Reader.Mode); }

Node Lines::buttons()
{
    return row(List.buttons(), ToQuantity, Quantity, Up, Down, ToPrice, Price, Packaging, Commands.Operations, stretch());
}

void Lines::addItems(POPUPCLASS& menu)
{
    List.addItems(menu);
    menu.separator();
    menu.add("Opis/Nr serii <Ctrl+Shift+O>", {&Commands, &PositionCommands::describe}, "opis_nrserii").name = "OpisNrserii";
    menu.separator();
    if (!simplified) Commands.addInstanceCodesItem(menu);
    Reader.addItems(menu);
    if (!simplified) menu.add("Pola dodatkowe pozycji <Ctrl+Shift+P>", {&Commands, &PositionCommands::editFields}, "pola_dodat");
    menu.separator();
    menu.add(
        "Zaznacz wszystko", [this] { List.Marked.markAll(); }, "_zaznall");
    menu.add(
        "Odznacz wszystko", [this] { List.Marked.clear(); }, "_odznall");
    menu.add(
        "Odwróć zaznaczone", [this] { List.Marked.invert(); }, "_odznacz");
    menu.separator();
    if (simplified) return;
    menu.add("Grupowa zmiana ceny <Ctrl+Z>", {this, &Lines::changePrices}, "cen_grup");
    menu.add("Specyfikacja ilościowa <Ctrl+S>", {&Commands, &PositionCommands::showQuantities}, "specilosc");
    menu.add("Informacja o progach rabatowych <Alt+P>", {this, &Lines::showThresholds}, "progi_rab");
    menu.separator();
}

// --- States

bool Lines::printsLineByLine()
{
    Reader.Mode.lineByLine = false;
    return settingIs("u", "DetalPozPoPoz") && !(Reader.Mode.isLocked() && Reader.Mode.mode() != ReaderMode::addsNew);
}

void Lines::begin()
{
    Reader.Mode.lineByLine = bill.isLineByLine();
    List.next = {};
    Reader.Quick.clear();
    if (bill.isLineByLine()) {
        Reader.Mode.Modes.mode = int(ReaderMode::addsNew);
        List.Rows.SetSort(1);
    }
    List.Marked.clear();
    List.refresh();
    List.changed = List.any();
}

void Lines::focusStart()
{
    if (focusOnCode == "Tak" && Reader.Quick.Code.usable()) owner.select(Reader.Quick.Code);
    else owner.select(List.Rows);
}

void Lines::follow()
{
    const bool printed = bill.isLineByLine();
    List.setAccess({.viewing = false, .open = true, .describe = true, .change = !printed || bill.inStorno(), .add = true});
    List.Rows.emptyText = "Zeskanuj towar albo naciśnij Ins";
    List.Rows.sortsByHeader = !printed;
    List.Rows.Popup.enable("OpisNrserii", List.onRow());
    List.Sort.Order.disabled = CollectorBox.disabled = printed;
    Quantity.disabled = Up.disabled = Down.disabled = printed || !List.onRow();
    Price.disabled = Quantity.disabled;
    Price.forbidden = ToPrice.forbidden = missingRight(missingForPrice({GLO::ID_MAGAZYNU, "WZ", "S", true}));
    ToQuantity.disabled = ToPrice.disabled = !printed && Quantity.disabled;
    Packaging.disabled = bill.isOpen();
    Commands.Tables.hidden = true;
    Reader.Quick.keepsFocus = focusOnCode == "Tak";
    // Codes of instances and series may be scanned into their field; a barcode that comes while it waits for an index is a scan.
    if (Reader.Quick.takesIndexes()) Reader.Quick.Code.alert(Key::WholeCode);
    else std::erase(Reader.Quick.Code.alerts, Key::WholeCode);
    if (currentIsStale || current != List.Rows.id()) takeCurrent();
    if (!printed) return;
    quantity = List.next.quantity;
    price = List.next.price;
    Quantity.picture = pictureOfUnits(true);
}

void Lines::takeCurrent()
{
    const auto& p = POZDOKMAGV;
    currentIsStale = false;
    const bool another = std::exchange(current, List.Rows.id()) != List.Rows.id();
    List.Rows.UpdateViewRecord();
    quantity = current ? signOf(p) * inUnitOfPosition(p.ILOSC) : 0;
    price = current ? decimal(p.CENA_BRUTTO) : 0;
    if (another && current) Quantity.picture = pictureOfUnits(hasDivisibleUnit(p) || !isWhole(quantity));
    article = current ? CLIP(p.NAZWA) + " (" + CLIP(p.INDEKS_KATALOGOWY) + ")" : "";
    pictureIndex = current && p.JEST_ZDJECIE ? CLIP(p.INDEKS_KATALOGOWY) : "";
}

void Lines::fill(Row& row)
{
    const auto& p = POZDOKMAGV;
    const PositionValue worth(p, p.CENA_BRUTTO);
    shown.quantity = signOf(p) * worth.quantity;
    shown.discount = worth.discount;
    shown.price = worth.price;
    shown.value = signOf(p) * worth.value;
    shown.vat = shown.value - OBLICZNETTO(shown.value, p.KOD_VAT, grosz);
    shown.kind = CLIP(kindName(p.RODZAJ_ARTYKULU) + " " + p.NAZWA2);
    row[POZDOKMAGV.NAZWA].shown.reset();
    row[shown.value].bold = true;
}

void Lines::sum()
{
    bool failed = false;
    const auto [newNet, newGross] = totalsOf(Receipt::id(), DOKH.OBLICZANIE_WG_CEN, &failed);
    currentIsStale = true;
    if (failed) return STOP(FILEERRORMSG());
    net = newNet;
    DOKH.WARTOSC_NETTO = newNet;
    gross = newGross;
    DOKH.WARTOSC_BRUTTO = newGross;
    vat = newGross - newNet;
    if (!List.any()) List.changed = false;
    bill.followPositions();
}

// --- Quantity and price

byte Lines::before(byte request)
{
    if (!bill.isLineByLine() || request != changeRecord) return goOn;
    lowerPrinted();
    return notifyLevel;
}

void Lines::awaitQuantity()
{
    Quantity.disabled = bill.isLineByLine() || !List.any();
    if (focusOnCode != "Tak" && Quantity.enabled()) owner.select(Quantity);
    else focusStart();
}

// It belongs to the line before the scanned one. A refusal is told once, and keeps no article away.
void Lines::endTyping()
{
    const auto field = [this] { return dynamic_cast<Entry*>(owner.focused()); };
    const bool told = field() && isRefusalTold(*field());
    if ((told || owner.acceptTyped()) && field()) field()->revert();
}

// What was refused gives way to what is on the receipt. Whoever typed just that is not held up.
byte Lines::typed()
{
    const std::pair entered(quantity, price);
    if (store(quantity, price)) return goOn;
    takeCurrent();
    return std::pair(quantity, price) == entered ? goOn : notifyLevel;
}

void Lines::typeInto(Entry& field, decimal value)
{
    if (!field.enabled()) return;
    owner.select(field);
    const bool whole = &field == &Quantity && Quantity.picture == pictureOfUnits(false);
    if (whole && !isWhole(value)) return MSG_OSTRZEZENIE("Jednostka miary tej pozycji jest niepodzielna!");
    store(&field == &Quantity ? value : decimal(quantity), &field == &Price ? value : decimal(price));
}

void Lines::step(int by)
{
    if (owner.acceptTyped()) return;
    follow();
    store(by < 0 && std::fabs(quantity) < 1 ? 0 : quantity + by, price);
}

// A price is left alone unless it was changed: the field shows fewer places than it may have. False = refused, also by the person.
bool Lines::store(decimal newQuantity, decimal newPrice)
{
    auto& p = POZDMAG;
    currentIsStale = true;
    if (current == 0 || p.read(current)) return false;
    if (p.RODZAJ_ARTYKULU == "O") return refused("Aby zmodyfikować ilość na opakowaniu należy wejść w funkcję F2 Popraw!");
    if (p.FLAGA_STANU == EditState::attached)
        return refused("W podpiętych pozycjach dokumentu magazynowego można zmienić tylko cenę (bez zmiany ilości).");
    if (newQuantity <= 0) return !POZDOKMAGV.read(current) && List.dispatch(deleteRecord, mode);
    const decimal previous = p.ILOSC;
    if (Decimal<4>(newQuantity) != Decimal<4>(previous / p.PRZELICZNIK)) p.ILOSC = prices::storageUnits(newQuantity, p.PRZELICZNIK);
    if (Decimal<2>(newPrice) != Decimal<2>(decimal(p.CENA_BRUTTO))) {
        p.CENA_BRUTTO = newPrice;
        p.CENA_NETTO = OBLICZNETTO(newPrice, p.KOD_VAT, 0.0001, p.CZB_MARZA);
        p.ZNACZNIK_CENY = "m";
    }
    const bool stored = quickChangeAgreed(previous) && (storeChange("Upd", previous) || refused(FILEERRORMSG()));
    List.wereChanged();
    return stored;
}

void Lines::askQuantity()
{
    if (bill.isLineByLine()) presetNext(false);
    else if (!owner.acceptTyped()) owner.select(Quantity);
}

void Lines::askPrice()
{
    if (bill.isLineByLine()) presetNext(true);
    else if (!owner.acceptTyped()) owner.select(Price);
}

// The unit of the next line is not known yet; its form refuses a fraction of a piece.
void Lines::presetNext(bool withPrice)
{
    TypedAhead& next = List.next;
    if (next.quantity == 0) next.quantity = 1;
    if (withPrice && next.price == 0) next.price = 1;
    if (!DlgXPOS_Price_Qty(next.quantity, next.price, withPrice, false, true)) next = {};
}

void Lines::lowerPrinted()
{
    if (POZDMAG.read(current)) return;
    const decimal present = POZDMAG.ILOSC / POZDMAG.PRZELICZNIK;
    decimal lower = present, itsPrice = POZDMAG.CENA_BRUTTO;
    if (!DlgXPOS_Price_Qty(lower, itsPrice, false, true, hasDivisibleUnit(POZDMAG)) || lower >= Decimal<4>(present)) return;
    if (POZDMAG.RODZAJ_ARTYKULU != "O") store(lower, POZDMAG.CENA_BRUTTO);
    else if (!POZDOKMAGV.read(current)) {
        const auto left = ::Quantity::inStorageUnits(signOf(POZDMAG) * lower * POZDMAG.PRZELICZNIK);
        List.dispatch(changeRecord, mode, ArticleSource::retailQuantity, {.article = POZDMAG.ID_ARTYKULU, .quantity = left});
    }
}

// --- All positions

void Lines::holdAgainstLimit(decimal grossBefore)
{
    if (gross != grossBefore && KontrolaLimituKupieckiegoKwoty(DocumentFamily::retail, List.limitLifted, gross, grossBefore))
        PozostalyLimitKupiecki[DocumentFamily::retail] -= gross - grossBefore;
}

void Lines::applyDiscount()
{
    const decimal grossBefore = gross;
    giveDiscount();
    holdAgainstLimit(grossBefore);
}

void Lines::takeOverDiscount()
{
    if (DOKH.NARZUT_RABAT == 0) DOKH.NARZUT_RABAT = storedDiscount();
    giveDiscount();
}

void Lines::giveDiscount()
{
    if (!putOnPositions(DOKH.NARZUT_RABAT)) DOKH.NARZUT_RABAT = storedDiscount();
    Receipt::storeHeader();
}

bool Lines::putOnPositions(decimal discount, decimal threshold)
{
    const bool put = runOrWarn("call HX_RabatDokumentuNaPozycje({},{},{},0,{})", Receipt::id(), ref(), discount, threshold);
    List.wereRepriced();
    return put;
}

void Lines::recalculate()
{
    if (Receipt::storeHeader()) runOrWarn("call HX_PrzeliczPozDokAlgorytmem({},2,{},'')", Receipt::id(), DOKH.OBLICZANIE_WG_CEN);
    List.refresh();
}

void Lines::changePrices()
{
    if (owner.acceptTyped()) return;
    if (!List.any()) return MSG_OSTRZEZENIE("Brak wprowadzonych pozycji!");
    if (bill.isLineByLine()) return MSG_OSTRZEZENIE("W trybie pracy \"Pozycja po pozycji\" nie można zmieniać grupowo ceny!");
    const decimal grossBefore = gross;
    if (Commands.changePrices("s", DOKH.OBLICZANIE_WG_CEN)) holdAgainstLimit(grossBefore);
}

void Lines::showThresholds()
{
    if (settingIs("u", "ProgiRabat")) INFO_PROGIRABATOWE_DOKHANDL();
    else MSG_OSTRZEZENIE("Parametr użytkownika : \"Włącz progi rabatowe na dokumentach sprzedaży\" jest wyłączony!");
}

void Lines::returnPackaging()
{
    if (!mayOrWarned("SpOpakDetal", "Brak uprawnień do funkcji obsługi opakowań zwrotnych przy sprzedaży detalicznej!", GLO::ID_MAGAZYNU))
        return;
    const KeptBuffers kept(DOKH, DOKMAG);
    ZWROTOPAKOWAN(0, DOKH.ID_KONTRAHENTA, DOKH.ID_PRACOWNIKA);
}

}
