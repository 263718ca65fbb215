// Positions without their form: scanned and typed codes, steps by one, the quick issue and the data collector.
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/tables/artykul.hpp"

namespace warehouse_form {
namespace {

constexpr decimal quantityStep = 0.0001;
constexpr byte collectedWarehouseDocument = 2;  // as the collector's buffer counts
constexpr std::size_t codeLength = 30;

struct ModeLook {
    const char* icon;
    const char* tip;
    int32 colour;
    text caption, forSlots;
};
constexpr int32 green = rgb(0, 128, 0);
constexpr ModeLook looks[readerModes] = {
    {"_plus", "Czytnik w trybie dodawania (zmiana trybu - F9).", green, "Tryb dodawania", "dodawanie"},
    {"_minus", "Czytnik w trybie odejmowania (zmiana trybu - F9).", rgb(255, 0, 0), "Tryb odejmowania", "usuwanie"},
    {"kod_kreskowy", "Czytnik w trybie szukania (zmiana trybu - F9).", rgb(0, 0, 0), "Tryb szukania", "szukanie"},
    {"podmien", "Czytnik w trybie nadpisywania (zmiana trybu - F9).", rgb(0, 0, 255), "Tryb nadpisywania", "nadpisanie"},
    {"poz_kol", "Czytnik w trybie nowych pozycji (zmiana trybu - F9).", green, "Tryb nowych poz.", "nadpisanie"},
};

// Into POZDMAG. Packaging has two quantities, which only its form can tell apart.
bool readForQuickChange(ref position)
{
    if (position == 0 || POZDMAG.read(position)) return false;
    if (POZDMAG.RODZAJ_ARTYKULU != "O") return true;
    MSG_OSTRZEZENIE("Aby zmodyfikować ilość na opakowaniu należy wejść w funkcję F2 Popraw!");
    return false;
}

decimal inStorageUnits(decimal quantity) { return ROUND(quantity * POZDMAG.PRZELICZNIK, quantityStep); }

bool deliveryChosenIfNeeded()
{
    if (DOKMAG.ROZCHOD != 1 || ART.WYMUSZAJ_DOSTAWY != 1) return true;
    GLO::WYBORZDOSTAWYOK = 1;
    DOSTAWYARTYKULU();
    if (GLOBALRESPONSE == completed && GLO::IDPOZDOSTAWY) return true;
    GLO::WYBORZDOSTAWYOK = 0;
    return false;
}

}

std::vector<ScannerMode::Mode> Form::modesOfReader()
{
    std::vector<ScannerMode::Mode> modes;
    for (const auto& look : looks) modes.push_back({int(modes.size()), look.icon, look.tip});
    return modes;
}

void Form::showReaderMode()
{
    Reader.Switch.caption = looks[Reader.mode].caption;
    Reader.Switch.style.colour = looks[Reader.mode].colour;
}

void Form::readerSwitched()
{
    if (!readerLocked) return;
    Reader.mode = (Reader.mode + readerModes - 1) % readerModes;
    warnOfReaderLock();
}

void Form::warnOfReaderLock() const
{
    if (readerLocked) MSG_OSTRZEZENIE("Możliwość zmiany trybu pracy czytnika jest zablokowana!");
}

void Form::takeScanned(text code)
{
    if (documentId() == 0 || viewing()) return MSG_OSTRZEZENIE("Proszę utworzyć nagłówek dokumentu!");
    if (!mayChangePositions()) return MSG_OSTRZEZENIE("Na tym dokumencie nie można zmieniać pozycji!");
    for (Scan scan = resolve(code); scan.unresolved(); scan = resolve(scan.code))
        if (OKNOKODUKRESKOWEGO(scan.code, 0) != 1) return;
}

void Form::askForCode()
{
    if (acceptTyped()) return;
    if (std::string code; OKNOKODUKRESKOWEGO(code, 1) == 1) {
        const Scan scan = resolve(code);
        if (scan.unresolved()) MSG_OSTRZEZENIE("Artykuł o wprowadzonym kodzie kreskowym " + scan.code + " nie został znaleziony!");
    }
    select(Positions);
}

Scan Form::resolve(text code)
{
    Scan scan{.code = CLIP(code)};
    lookUp(scan);
    runScanSlots(scan);
    if (scan.result == ScanResult::position) changeScanned(scan);
    if (scan.result == ScanResult::article) addScanned(scan);
    return scan;
}

void Form::lookUp(Scan& scan)
{
    scan = {.code = scan.code};
    scan.result =
        ODBIERZKODKRESKOWY(ScanContext::warehouseDocument, scan.code, scan.info, scan.position, scan.description, Reader.mode == addsNew);
    if (scan.result == ScanResult::position && Reader.mode == addsNew) scan.result = ScanResult::article;
}

void Form::runScanSlots(Scan& scan)
{
    for (const auto& slot : slotCodes("YC2")) {
        Text<codeLength> code = scan.code;
        const real scanned = scan.info.NQUANTITY;
        real quantity = scanned;
        auto variables = [&](SlotVariables& variables) {
            variables.give("$CzyKodKreskowyOK", "tinyint", scan.result == ScanResult::position || scan.result == ScanResult::article);
            variables.share("$Kod_Kreskowy", "varchar(50)", code);
            variables.share("$KodKreskowyIlosc", "numeric(14,4)", quantity);
            variables.give("$TrybCzytnika", "varchar(10)", looks[Reader.mode].forSlots);
        };
        runSlot(ScanSlots, slot, scan.position, documentId(), variables);
        if (CLIP(code) != scan.code) {
            scan.code = CLIP(code);
            lookUp(scan);
        }
        // A slot that only rewrites the code leaves the quantity to the new code.
        if (quantity != scanned) scan.info.NQUANTITY = quantity;
    }
}

// By the id that was found, not by the highlight: a filter may hide the position.
void Form::changeScanned(const Scan& scan)
{
    Positions.locate(scan.position);
    select(Positions);
    if (Reader.mode == searches) return;
    if (DOKMAG.PRZYCHOD == 1 && isDeferred() && Reader.mode != subtracts)
        return MSG_OSTRZEZENIE("Ilość na pozycji dokumentu przychodu odłożonego w czasie może być tylko zmniejszana!");
    if (!readForQuickChange(scan.position) || scan.info.NQUANTITY <= quantityNotGiven) return;
    const decimal amount = inStorageUnits(scan.info.NQUANTITY);
    storeQuantity(Reader.mode == overwrites ? amount : POZDMAG.ILOSC + (Reader.mode == subtracts ? -amount : amount));
}

void Form::addScanned(const Scan& scan)
{
    if (Reader.mode != adds && Reader.mode != addsNew)
        return MSG_OSTRZEZENIE("Nie znaleziono pozycji z artykułem o podanym kodzie kreskowym");
    if (!Add.enabled()) return MSG_OSTRZEZENIE("Do tego dokumentu nie można dodawać pozycji!");
    if (!deliveryChosenIfNeeded()) return;
    const byte source = Reader.mode == addsNew ? ArticleSource::bufferEvenIfRepeated : ArticleSource::buffer;
    POZDMAG.clear();  // a refused article is answered like a stored one, and leaves the buffer alone
    const bool answered = dispatch(insertRecord, FormMode::create, source, scan.info.NQUANTITY, scan.info.NAMOUNT);
    if (!answered || POZDMAG.ID_POZ_DOK_MAG == 0 || scan.description.empty()) return;
    OPISPOZZKODUKRES(POZDMAG.ID_POZ_DOK_MAG, "d", scan.description);
    Positions.reload();
}

void Form::raiseByOne() { stepQuantity(1); }
void Form::lowerByOne() { stepQuantity(-1); }

void Form::stepQuantity(int step)
{
    if (!mayChangePositions() || !readForQuickChange(Positions.id())) return;
    const decimal quantity = ROUND(POZDMAG.ILOSC + inStorageUnits(step), quantityStep);
    if (quantity > 0 || confirmed("Czy usunąć podświetloną pozycję z dokumentu?")) storeQuantity(quantity);
}

// For the position in POZDMAG; nothing left of it deletes it.
void Form::storeQuantity(decimal quantity)
{
    const decimal previous = POZDMAG.ILOSC;
    POZDMAG.ILOSC = std::max(quantity, 0.0);
    const bool failed = !storeChange("Upd", previous);
    const std::string why = FILEERRORMSG();
    if (!failed || contains(why, "Pozycja została")) positionsWereChanged();
    if (failed) MSG_OSTRZEZENIE(why);
    else if (quantity <= 0) Marked.unmark(POZDMAG.ID_POZ_DOK_MAG);
}

void Form::nextQuickKind()
{
    if (!QuickKind.usable()) return;
    QuickKind.choose(QuickKind.choice() % int(QuickKind.choices.size()) + 1);
    quickKindChosen();
}

void Form::quickKindChosen()
{
    QuickCode.update();
    quickCode.clear();
    select(QuickCode);
}

byte Form::quickCodeTyped()
{
    if (quickCode.blank() || !issueQuickly(CLIP(quickCode))) return goOn;
    quickCode.clear();
    return notifyLevel;  // the focus stays for the next code
}

void Form::askForQuickCode()
{
    if (std::string code; OKNOKODUEGZSERII(code, 1, quickKind) == 1) issueQuickly(code);
}

bool Form::issueQuickly(text code)
{
    if (ODBIERZKODEGZSERII(documentId(), 1, quickKind, code) != 1) return false;
    dispatch(insertRecord, FormMode::create, ArticleSource::buffer, 1);
    return true;
}

void Form::openCollector()
{
    if (acceptTyped()) return;
    if (OKNOBUFORA(collectedWarehouseDocument, documentId(), DOKMAG.ID_PRACOWNIKA, isDeferred()) > 0) positionsWereChanged();
    else refreshPositions();
    select(Positions);
}

}
