// The contractor's form. A new contractor has its row from the start, so from there on it is edited like any other.
#include "kontrahent/prices.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/answers.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/unsavedrows.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/addresses/history.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/kontrahent_upd/checks.hpp"
#include "zelkorin/contractors/kontrahent_upd/lists.hpp"
#include "zelkorin/contractors/kontrahent_upd/record.hpp"
#include <algorithm>

namespace contractor_form {
namespace {

constexpr text fieldsOf = "Kontrahent", keyColumn = "id_kontrahenta";

class KontrahentUpd final : public WINDOWMANAGER {
public:
    KontrahentUpd() : WINDOWMANAGER("Kontrahent_Upd", "Dane kontrahenta")
    {
        title = titleFor(isCopy ? insertRecord : mode, "Dodawanie kontrahenta", "Edycja kontrahenta", "Podgląd kontrahenta");
        if (mode != viewRecord) Request = changeRecord;
        edits(KON);
        help("kar_kon.htm");
        takesScans({&Other, &Codes::takeScanned});
        onKey(Key::Ctrl + Key::Shift + Key::F12, [this] { EDYTUJSLOTY("KONTR_BRW", Slots.prefix); });
        Where.Main.countryChanged = {&Tax, &TaxNumbers::followCountry};
        layout(column(row(ShownName, stretch(), ShownNumber),
                      tabs(Pages, tab(BasicPage, row(column(Who, Tax), column(Where, Reach)), People),
                           tab(TradePage, row(column(Terms, Other, stretch()), column(Defaults, Personal, stretch()))),
                           tab(LoyaltyPage, Points), tab(RemarksPage, Notes), tab(BooksPage, form(RaksAccount))),
                      row(Author, Editor, stretch()), row(Prices, AdditionalFields, Buttons)));
    }
private:
    byte Init() override
    {
        if (!mayViewContractors()) return notifyLevel;
        if (mode == insertRecord && !addContractor()) return notifyLevel;
        contractor = KON.ID_KONTRAHENTA;
        if (WINDOWMANAGER::Init()) return notifyLevel;
        if (mode == changeRecord && !isCopy) unsaved.begin("KONTRAHENT", contractor);
        nameAtOpening = CLIP(KON.NAZWA);
        atOpening = presentVersion();
        if (mode == changeRecord) KON.ID_UZYTKOWNIKA_POPRAWIL = GLO::ID_UZYTKOWNIKA;
        if (!KON.ID_PLATNIKA) KON.ID_PLATNIKA = contractor;
        if (!KON.PRIORYTET) KON.PRIORYTET = usualPriority;
        KLASYFIKATORY_INITUSE(fieldsOf, keyColumn, contractor, additional, mode);
        return runSlotsBefore("O1") ? goOn : notifyLevel;
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        Author.hidden = KON.KTO_WPISAL.blank();
        Editor.hidden = KON.KTO_POPRAWIL.blank();
        if (mode == viewRecord) return keepOnlyLookingButtons();
        if (nameAtOpening == retailContractor)  // it is found by its name, which the register's data would replace
            Who.Name.disabled = Who.FullName.disabled = Tax.Gus.disabled = Other.Account.disabled = Terms.Accounts.disabled = true;
        post([this] { Slots.run(Hooks::actionOf(mode), "O2", contractor); });
    }

    void keepOnlyLookingButtons()
    {
        std::vector<Control*> kept = Where.mapButtons();
        kept.insert(kept.end(), {&Reach.Send, &Reach.Dial, &Other.OpenWeb, &Terms.Accounts, &Prices, &AdditionalFields, &Buttons.Cancel});
        for (Control* control : controls())
            if (control->look == screen::Look::Button && !std::ranges::count(kept, control)) control->disabled = true;
        Buttons.Cancel.caption = "Z&amknij";
        FirstField = &Buttons.Cancel;
    }

    void fromRegister()
    {
        if (takeFromRegister()) {
            Where.Main.fitPostcodeToCountry();
            Tax.followCountry();
            Tax.nipGiven();
        }
        select(Who.Name);
    }

    void showPrices()
    {
        GLOBALREQUEST = mode == viewRecord ? viewRecord : 0;
        const short typed = KON.saveBuffer();  // the list of articles opens from there, with pickers of contractors behind it
        CENNIK_ARTYKULU_BRW();
        KON.restoreBuffer(typed);
    }

    void editAdditionalFields() { KLASYFIKATORY_OKNO(fieldsOf, keyColumn, contractor, additional, mode); }

    byte check()
    {
        if (Rules.ofFields(isCopy || KON.NAZWA != nameAtOpening)) return notifyLevel;
        if (KON.NAZWA.blank()) {
            KON.NAZWA = KON.PLATNIK_VAT == 1 ? text(KON.NIP) : text(KON.PESEL);
            if (Rules.ofName()) return notifyLevel;
        }
        if (!isCopy && !nameAtOpening.empty() && !KON.NAZWA.blank() && CLIP(KON.NAZWA) != nameAtOpening) {
            const auto renames = answered("Czy zmienić dla artykułów nazwę producenta z|" + nameAtOpening + " na " + CLIP(KON.NAZWA) + "?");
            if (!renames) return notifyLevel;
            renamesProducer = *renames;
        }
        if (Rules.ofShop()) return notifyLevel;
        if (KLASYFIKATORY_WALIDUJ(fieldsOf, additional) == 1) {
            editAdditionalFields();
            return notifyLevel;
        }
        if (!runSlotsBefore("Z1")) return notifyLevel;
        KON.UWAGI = CLIP(KON.UWAGI);
        if (mode == insertRecord || isCopy) KON.KTO_WPISAL = authorStamp();
        if (mode != insertRecord) KON.KTO_POPRAWIL = authorStamp();
        if (KON.SEMAFOR) KON.FLAGA_STANU = EditState::changed;  // no longer unfinished, should the program end before the lock is given up
        return unsaved.save(KON, [] { return KON.update() == 0; }) ? goOn : refuse(FILEERRORMSG());
    }

    byte TakeCloseEvent() override
    {
        if (Response == completed || mode == viewRecord) return goOn;
        if (unsaved.any()) return unsaved.givenUp() && runSlotsBefore("A1") ? goOn : notifyLevel;
        if (!runSlotsBefore("A1")) return notifyLevel;
        if (!isCopy) return WINDOWMANAGER::TakeCloseEvent();
        const int32 answer =
            MESSAGE("Czy chcesz zapisać zmiany?", "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO + BUTTON::CANCEL);
        if (answer == BUTTON::YES) post([this] { Buttons.Ok.press(); });
        return answer == BUTTON::NO ? goOn : notifyLevel;
    }

    byte Kill() override
    {
        const bool saved = Response == completed;
        unsaved.takeBack();
        if (saved) {
            KLASYFIKATORY_ZAPISZ(fieldsOf, keyColumn, contractor, additional);
            if (renamesProducer) renameProducer(nameAtOpening);
            Terms.addVirtualAccount();
            Notes.storeProfile();
            if (mode == changeRecord && !isCopy) keepVersions(atOpening);
        } else if (mode == insertRecord && contractor) deleteContractor(contractor);
        if (Opened && mode != viewRecord) runSlotsAfter(saved);
        if (saved) KON.read(contractor);
        return WINDOWMANAGER::Kill();
    }

    bool runSlotsBefore(text event)
    {
        if (mode == viewRecord) return true;
        const std::string country = KON.SYM_KRAJU;
        slotsMayWrite = true;
        const bool allowed = Slots.run(Hooks::actionOf(mode), event, contractor);
        slotsMayWrite = false;
        if (KON.SYM_KRAJU != country) Where.Main.fitPostcodeToCountry();
        return allowed;
    }

    void runSlotsAfter(bool saved)
    {
        for (char action : {Hooks::actionOf(mode), 'A'})
            Slots.runSlot(Slots.prefix + action + (saved ? "Z2" : "A2"), contractor, 0, [&](SlotVariables& slot) {
                if (action != 'P') slot.give("$CzyDodano", "tinyint", saved && mode == insertRecord);
                if (action != 'D') slot.give("$CzyPoprawiono", "tinyint", saved && mode == changeRecord);
            });
    }

    const bool isCopy = Request == copyRecord;
    const byte mode = Request == insertRecord || Request == viewRecord ? Request : changeRecord;
    const bool listsEditable = mode == insertRecord || (mode == changeRecord && may("EKontr"));
    ref contractor;
    UnsavedRows unsaved;
    std::string nameAtOpening;
    AdresyKontrahenta atOpening;
    Texts10 additional;
    bool renamesProducer = false, slotsMayWrite = false;
    Hooks Slots{*this, "XGKO", MarkKind::contractors, [this](SlotVariables& slot) { publish(slot, additional, slotsMayWrite); }};

    Label ShownName{*this, "Nazwa kontrahenta:", KON.NAZWA, {.bold = true}};
    Label ShownNumber{*this, "Nr kontrahenta:", KON.ID_KONTRAHENTA, {.picture = "@n10"}};
    Sheet Pages{*this};
    Tab BasicPage{*this, "&1) Informacje podstawowe"}, TradePage{*this, "&2) Dane handlowe"};
    Tab LoyaltyPage{*this, "&3) Dane handlowe c.d. - program lojalnościowy"}, RemarksPage{*this, "&4) Uwagi, inne"};
    Tab BooksPage{*this, "&5) Dane finansowo-księgowe", {.hidden = GLO::WSPOLPRACAZRAKSEM != 1}};
    Names Who{*this};
    TaxNumbers Tax{*this, mode, &KontrahentUpd::fromRegister};
    Addresses Where{*this, listsEditable};
    Communication Reach{*this, Tax.Nip};
    Contacts People{*this, listsEditable};
    Credit Terms{*this, mode};
    Codes Other{*this};
    DocumentDefaults Defaults{*this};
    PersonalData Personal{*this};
    Loyalty Points{*this};
    Remarks Notes{*this};
    Entry RaksAccount{*this, "Nr konta księgowego w systemie RAKS", KON.RAKS_KOD_KONTRAHENTA, {.width = 30}};
    Label Author{*this, "Wprowadził:", KON.KTO_WPISAL}, Editor{*this, "Zmodyfikował:", KON.KTO_POPRAWIL};
    Button Prices{*this,
                  "Indywidualne ceny dla artykułów",
                  &KontrahentUpd::showPrices,
                  {.column = KON.ID_KLASYFIKACJI, .icon = "cen_grup", .key = Key::Ctrl + 'A', .skipped = true}};
    Button AdditionalFields{*this, command::additionalFields, &KontrahentUpd::editAdditionalFields, {.skipped = true}};
    FieldHistory Recalled{*this};
    FormButtons Buttons{*this, &KontrahentUpd::check};
    const Checks Rules{*this, Who, Tax, Reach, Other, Terms, Defaults};
};

}
}

void KONTRAHENT_UPD() { contractor_form::KontrahentUpd{}.Run(); }
