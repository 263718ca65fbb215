#include "dokument/frame/positionreader.hpp"
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

using namespace position_calls;

namespace {

constexpr decimal quantityStep = 0.0001;
constexpr std::size_t codeLength = 30;

}

// A code and what the barcode look-up made of it.
struct PositionReader::Scan : ScannedCode {
    bool unresolved() const { return result == ScanResult::failed || result == ScanResult::unknown; }
    // Slots see the quantity in the unit of the position found, else in that of the code, and 0.0001 for one that must be asked for.
    real forSlots() const
    {
        if (!chosen.quantity.known()) return chosen.measured ? toBeAsked : 0;
        return result == ScanResult::position ? toPlaces(storageUnits / POZDOKMAGV.PRZELICZNIK, 4) : chosen.quantity.amount();
    }
    void take(real quantity)
    {
        if (quantity <= toBeAsked) quantity = 0;
        if (chosen.quantity.known() && forSlots() > 0) chosen.toPay *= quantity / forSlots();
        chosen.quantity = result == ScanResult::position ? Quantity::inStorageUnits(prices::storageUnits(quantity, POZDOKMAGV.PRZELICZNIK))
                                                         : chosen.quantity.with(quantity);
        if (result == ScanResult::position) storageUnits = chosen.quantity.amount();
    }
    static constexpr real toBeAsked = 0.0001;
    std::string code;
};

PositionReader::PositionReader(WINDOWMANAGER& window, PositionList& list, FormSlots& slots)
    : Component(window), Mode(window, list.atDesk()),
      Quick(window, list.family(),
            [&list](const Chosen& chosen) {
                return list.alters([&] { list.dispatch(insertRecord, FormMode::create, ArticleSource::buffer, chosen); });
            },
            {this, &PositionReader::takeScanned}),
      list(list), slots(slots)
{
    window.takesScans({this, &PositionReader::takeScanned});
    list.Rows.onKey(Key::Shift + Key::Plus, [this] { stepQuantity(1); });
    list.Rows.onKey(Key::Shift + Key::Minus, [this] { stepQuantity(-1); });
}

void PositionReader::prepare()
{
    Barcode.disabled = !list.access().add;
    Collector.disabled = Quick.Whole.disabled = !list.access().add || searching;
    Quick.Whole.hidden = !list.issues();
    list.Rows.Popup.set("Kolektor", verifies ? "Weryfikacja z kolektorem <Ctrl+F11>" : "Kolektor <Ctrl+F11>");
}

void PositionReader::searchOnly()
{
    searching = true;
    Mode.Modes.mode = int(ReaderMode::searches);
}

void PositionReader::addItems(POPUPCLASS& menu)
{
    menu.add(Barcode, "Kod kreskowy <F11>");
    menu.add(Collector, "Kolektor <Ctrl+F11>").name = "Kolektor";
}

// On a commercial document that cannot be changed a scan still finds its position.
void PositionReader::takeScanned(text code)
{
    if (list.document() == 0 || (list.access().viewing && list.ofWarehouse()))
        return MSG_OSTRZEZENIE("Proszę utworzyć nagłówek dokumentu!");
    if (list.ofWarehouse() && !list.access().change) return MSG_OSTRZEZENIE("Na tym dokumencie nie można zmieniać pozycji!");
    for (Scan scan = resolve(code); scan.unresolved(); scan = resolve(scan.code))
        if (OKNOKODUKRESKOWEGO(scan.code, 0) != 1) return;
}

void PositionReader::askForCode()
{
    if (owner.acceptTyped()) return;
    if (std::string code; OKNOKODUKRESKOWEGO(code, 1) == 1) {
        const Scan scan = resolve(code);
        if (scan.unresolved()) MSG_OSTRZEZENIE("Artykuł o wprowadzonym kodzie kreskowym " + scan.code + " nie został znaleziony!");
    }
    owner.select(list.Rows);
}

PositionReader::Scan PositionReader::resolve(text code)
{
    Scan scan{.code = CLIP(code)};
    lookUp(scan);
    const bool allowed = slotsAllow(scan);
    if (scan.chosen.article && addsAnew()) list.next = {};
    if (!allowed) return scan;
    if (scan.result == ScanResult::position) changeScanned(scan);
    if (scan.result == ScanResult::article) addScanned(scan);
    const bool awaitsCode = scan.result == ScanResult::ignored && scan.chosen.quantity.known() && Mode.mode() == ReaderMode::addsNew;
    if (awaitsCode && list.atDesk()) owner.press(Barcode.key);
    return scan;
}

bool PositionReader::addsAnew() { return Mode.mode() == ReaderMode::addsNew && (list.access().change || list.atDesk()); }

void PositionReader::lookUp(Scan& scan)
{
    const bool anew = addsAnew();
    const ScanContext context = list.ofWarehouse() ? ScanContext::warehouseDocument : ScanContext::commercialDocument;
    static_cast<ScannedCode&>(scan) = ODBIERZKODKRESKOWY(context, scan.code, anew ? list.next.quantity : 0);
    if (scan.result == ScanResult::position && (anew || (Mode.mode() != ReaderMode::addsNew && takesAnew(Mode.mode(), scan))))
        scan.result = ScanResult::article;
    if (anew) scan.chosen.price = list.next.price;
}

// A warehouse document's slots get the position first and cannot refuse a scan; a commercial one's get it second and can.
// The retail desk's get it first and can.
bool PositionReader::slotsAllow(Scan& scan)
{
    for (const auto& slot : slots.codes("YC2")) {
        Text<codeLength> code = scan.code;
        const real scanned = scan.forSlots();
        real quantity = scanned;
        auto variables = [&](SlotVariables& variables) {
            variables.give("$CzyKodKreskowyOK", "tinyint", scan.result == ScanResult::position || scan.result == ScanResult::article);
            variables.share("$Kod_Kreskowy", "varchar(50)", code);
            variables.share("$KodKreskowyIlosc", "numeric(14,4)", quantity);
            variables.give("$TrybCzytnika", "varchar(10)", Mode.modeForSlots());
        };
        if (list.ofWarehouse()) slots.runForPosition(slot, scan.position, list.document(), variables);
        else if (list.atDesk() ? !slots.runForPosition(slot, scan.position, list.document(), variables)
                               : !slots.runForPosition(slot, list.document(), scan.position, variables)) {
            if (list.atDesk()) scan.result = ScanResult::ignored;
            return false;
        }
        if (CLIP(code) != scan.code) {
            scan.code = CLIP(code);
            lookUp(scan);
        }
        // A slot that only rewrites the code leaves the quantity to the new code.
        if (quantity != scanned) scan.take(quantity);
    }
    return true;
}

// By the id that was found, not by the highlight: a filter may hide the position.
void PositionReader::changeScanned(const Scan& scan)
{
    const ReaderMode mode = Mode.mode();
    list.Rows.locate(scan.position);
    owner.select(list.Rows);
    if (mode == ReaderMode::searches || !list.access().change) return;
    if (verifies && !list.issues() && mode != ReaderMode::subtracts)
        return MSG_OSTRZEZENIE("Ilość na pozycji dokumentu przychodu odłożonego w czasie może być tylko zmniejszana!");
    const decimal amount = scan.storageUnits;
    if (!readForQuickChange(scan.position) || amount <= 0) return;
    if (list.atDesk() && mode == ReaderMode::subtracts && amount > POZDMAG.ILOSC && POZDMAG.ILOSC >= POZDMAG.PRZELICZNIK) return;
    storeQuantity(mode == ReaderMode::overwrites ? amount : POZDMAG.ILOSC + (mode == ReaderMode::subtracts ? -amount : amount));
}

void PositionReader::addScanned(const Scan& scan)
{
    const ReaderMode mode = Mode.mode();
    if (beforeAdding(owner)) return;
    if (mode != ReaderMode::adds && mode != ReaderMode::addsNew && !(mode == ReaderMode::overwrites && list.atDesk()))
        return MSG_OSTRZEZENIE(list.ofWarehouse() ? "Nie znaleziono pozycji z artykułem o podanym kodzie kreskowym"
                                                  : "Nie znaleziono pozycji z artykułem o podanym kodzie kreskowym.");
    if (!list.Add.enabled()) return MSG_OSTRZEZENIE("Do tego dokumentu nie można dodawać pozycji!");
    const ArticleSource source = (mode == ReaderMode::addsNew || scan.chosen.toPay > 0) && list.ofWarehouse()
                                     ? ArticleSource::bufferEvenIfRepeated
                                     : ArticleSource::buffer;
    list.dispatch(insertRecord, FormMode::create, source, scan.chosen);
}

// Into POZDMAG. Packaging has two quantities, which only its form can tell apart.
bool PositionReader::readForQuickChange(ref position) const
{
    if (position == 0 || POZDMAG.read(position)) return false;
    if (!list.ofWarehouse() && (POZDOKMAGV.read(position) || KONTROLAZMIANYPOZDOKHAN())) return false;
    if (POZDMAG.RODZAJ_ARTYKULU == "O") return refused("Aby zmodyfikować ilość na opakowaniu należy wejść w funkcję F2 Popraw!");
    return POZDMAG.FLAGA_STANU != EditState::attached
           || refused("Nie można zmieniać ilości/usuwać pozycji dokumentu magazynowego zaraz po jego podpięciu!");
}

void PositionReader::stepQuantity(int step)
{
    if (!stepsByKey || !list.access().change || !readForQuickChange(list.Rows.id())) return;
    const decimal quantity = ROUND(POZDMAG.ILOSC + prices::storageUnits(step, POZDMAG.PRZELICZNIK), quantityStep);
    if (quantity > 0 || confirmedFor("Czy usunąć podświetloną pozycję z dokumentu?", subjectOf(POZDOKMAGV))) storeQuantity(quantity);
}

// Only the user knows which of the items with codes of their own have left the position.
void PositionReader::dropSurplusCodes(decimal quantity) const
{
    const ref position = POZDMAG.ID_POZ_DOK_MAG;
    if (quantity >= POZDMAG.ILOSC
        || one<int>("select count(*) from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG={} and FLAGA_STANU<>KodEgzemplarza::deleted", position)
               <= quantity)
        return;
    KODY_EGZEMPLARZOWE_BRW(position, list.ofWarehouse() ? CodesOf::warehousePosition : CodesOf::commercialPosition, byte(list.mode()),
                           int32(std::lround(quantity - POZDMAG.ILOSC)));
}

// For the position in POZDMAG; nothing left of it deletes it.
void PositionReader::storeQuantity(decimal quantity)
{
    const decimal previous = POZDMAG.ILOSC;
    if (quantity > 0) dropSurplusCodes(quantity);
    POZDMAG.ILOSC = std::max(quantity, 0.0);
    if (!quickChangeAgreed(previous)) return;
    const bool failed = !storeChange("Upd", previous);
    const std::string why = FILEERRORMSG();
    if (!failed || refusalKind() == refusals::done) list.wereChanged();
    if (failed) MSG_OSTRZEZENIE(why);
    else if (quantity <= 0) list.Marked.unmark(POZDMAG.ID_POZ_DOK_MAG);
}

void PositionReader::openCollector()
{
    if (owner.acceptTyped() || beforeCollecting(owner)) return;
    if (OKNOBUFORA(list.ofWarehouse() ? GoodsFor::warehouse : GoodsFor::commercial, list.document(), list.employee(), verifies) > 0) {
        if (!list.ofWarehouse()) LADUJDMFAKTURY(list.document());
        list.wereAdded();
    } else list.refresh();
    owner.select(list.Rows);
}
