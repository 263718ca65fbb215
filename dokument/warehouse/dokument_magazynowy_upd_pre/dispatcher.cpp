// The checks that every request passes, and the road of a change.
#include "dokument/warehouse/dokument_magazynowy_upd_pre/dispatcher.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/unapproved.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/stocktaking.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/openhere.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/blokada.hpp"
#include <utility>

namespace warehouse_dispatcher {
namespace {

constexpr int16 warehouseDocument = 1;  // for UWAGIDOKUMENTU

bool goesOn(const std::string& warning) { return confirmed(warning + "|Czy kontynuować?"); }

bool openForm(FormMode mode, bool descriptiveOnly = false, const NewDocument& added = {})
{
    GLOBALREQUEST = changeRecord;
    POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(mode, descriptiveOnly, added);
    return GLOBALRESPONSE == completed;
}

// One request. Its steps answer whether it was carried out, its checks whether it may go on.
class Dispatcher {
public:
    explicit Dispatcher(const DocumentRequest& details) : details(details), repricing(details.atPresentPrices) {}
    bool run()
    {
        if (ofKind(DOKMAG, {"RT", "BT"}))
            return refused("Brak możliwości usuwania/modyfikacji dokumentów remanentu/bilansu roboczego!|"
                           "Proszę wejść w funkcję Remanentu/Bilansu.");
        // To the database the user's own lock looks like that of an edit left behind by a closed program.
        if (leftOpenByUser() && ISKOO(DOKMAG.ID_DOK_MAGAZYNOWEGO, openInForm))
            return refused("Dokument jest już otwarty w innym oknie programu!");
        if ((changing || deleting) && isInvoiceOpenInAnotherWindow(DOKMAG.ID_DOKUMENTU_HANDLOWEGO)) return false;
        if (isStocktaking(DOKMAG)) return changing ? viewStocktaking() : deleting && deleteStocktaking();
        if (DOKMAG.DOK_KOREKTY || isCorrected(DOKMAG)) return takeCorrectionChain();
        if (request == insertRecord) return openForm(FormMode::create, false, details.added);
        if (!changing && !deleting) return false;
        if (!invoiceAllows() || !customsAllow() || !issuesAllow() || !deferralAllows() || !advanceAllows()) return false;
        return changing ? transferAllowsChange() && resumeOrChange() : deleteDocument();
    }
private:
    static bool viewStocktaking()
    {
        if (!confirmed("Remanent/Bilans jest dostępny tylko w trybie podglądu!|Czy chcesz podejrzeć dokument?")) return false;
        if (!mayOrWarned(Action::view, DocumentFamily::warehouse, DOKMAG.ID_DOK_MAGAZYNOWEGO)) return false;
        ARTYKUL_REMANENTU_BRW(DOKMAG.ID_DOK_MAGAZYNOWEGO);
        return false;
    }

    static bool deleteStocktaking()
    {
        if (!confirmedFor("Czy usunąć dokument remanentu?", subjectOf(DOKMAG))) return false;
        if (!mayOrWarned(Action::remove, DocumentFamily::warehouse, DOKMAG.ID_DOK_MAGAZYNOWEGO)) return false;
        return runOrWarn("call HX_UsunRemanent({},{},{})", GLO::ID_FIRMY, DOKMAG.ID_DOK_MAGAZYNOWEGO, GLO::ID_UZYTKOWNIKA);
    }

    bool takeCorrectionChain()
    {
        repricing = false;
        bool invoiced = DOKMAG.ID_DOKUMENTU_HANDLOWEGO;
        if (!invoiced && !mayOrWarned("KorDokMag", "Brak uprawnień na dostęp do korekt dokumentów magazynowych!")) return false;
        if (changing) return DOKMAG.DOK_KOREKTY ? changeCorrection() : change();
        if (!deleting) return false;
        if (invoiced)
            return refused("Usuwanie korekt powiązanych z dokumentem handlowym jest możliwe tylko od strony dokumentów handlowych!");
        std::string what = DOKMAG.DOK_KOREKTY ? "korekty" : "dokumentu, do którego istnieją korekty";
        if (confirmed("Usuwanie " + what + " z tego miejsca jest niemożliwe.|Czy chcesz wejść w edycję korekt?")) KOREKTADOKMAG_PRE();
        return false;
    }

    static bool changeCorrection()
    {
        KOREKTADOKMAG_PRE(changeRecord);
        return GLOBALRESPONSE == completed;
    }

    // Only the form of the commercial document can finish both. A suspended receipt is refused in its own words.
    bool invoiceIsFinished() const
    {
        const auto holders = rows<ref>("select SEMAFOR from DOKUMENT_HANDLOWY r where ID_DOKUMENTU_HANDLOWEGO={}"
                                       " and FLAGA_STANU=EditState::added and not "
                                           + isSuspendedReceipt("r.ID_DOKUMENTU_HANDLOWEGO"),
                                       DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
        if (holders.empty()) return true;
        const auto [holder] = holders[0];
        const std::string why = "Dokument należy do niedokończonego dokumentu handlowego";
        if (holder && holder != GLO::ID_UZYTKOWNIKA) return refused(why + heldBy(database(), holder) + "!");
        return !changing || refused(why + ". Proszę dokończyć go na liście dokumentów handlowych!");
    }

    bool invoiceAllows()
    {
        if (!DOKMAG.ID_DOKUMENTU_HANDLOWEGO) return true;
        if (!invoiceIsFinished()) return false;
        const std::string invoiced = "Do dok. magazynowego wystawiono już dokument handlowy.|";
        if (settingIs("s", "OstrzEdycjiDokZafakt", "Blokuj")) return refused(invoiced + "Brak możliwości edycji/usunięcia dokumentu!");
        if (settingIs("s", "OstrzEdycjiDokZafakt", "Ostrzegaj") && !confirmed(invoiced + "Czy kontynuować edycję/usuwanie dokumentu?"))
            return false;
        if (deleting) return true;
        if (!KontrolaEdycjiDokHandl(true)) return false;
        descriptiveOnly = !mayChangeAmounts();
        return true;
    }

    bool customsAllow()
    {
        if (!DOKMAG.ID_SADU) return true;
        if (deleting)
            return refused("Usuwanie dokumentu magazynowego powiązanego z dokumentem SAD jest możliwe tylko poprzez usunięcie "
                           "dokumentu SAD.");
        MSG_OSTRZEZENIE("Na dokumencie magazynowym powiązanym z dokumentem SAD jest możliwa zmiana tylko danych opisowych "
                        "(bez zmiany ilości i ceny).");
        descriptiveOnly = true;
        return true;
    }

    bool issuesAllow() const
    {
        if (!changing || DOKMAG.RODZAJ_DOKUMENTU != "PZ" || !settingIs("s", "OstrzPozDokPrzych")) return true;
        if (!goesOn("Modyfikacja dokumentu przychodu nie będzie miała wpływu na dokumenty rozchodowe wyceniane w cenach zakupu."
                    "Przeliczenie dokumentów rozchodu będzie można wykonać operacją dodatkową po zatwierdzeniu zmian na danym dokumencie."))
            return false;
        return mayChangeIssuedReceipt(WarehouseOrCommercial::warehouse, DOKMAG.ID_DOK_MAGAZYNOWEGO, DOKMAG.ID_MAGAZYNU);
    }

    bool deferralAllows() const
    {
        if (!deleting || DOKMAG.RODZAJ_DOKUMENTU != "MP" || DOKMAG.TRYBREJESTRACJI != Registration::deferred || hasLostItsSender(DOKMAG))
            return true;
        return refused("Usuwanie dokumentu MM odłożonego w czasie jest niemożliwe.|"
                       "Proszę uruchomić opcję Operacje->Zatwierdzanie MM odłożonego w czasie.");
    }

    bool advanceAllows() const
    {
        return !DOKMAG.ID_FZAL_ORG
               || confirmed("UWAGA! Dokument " + CLIP(DOKMAG.NUMER) + " jest powiązany z fakturą zaliczkową " + CLIP(DOKMAG.NUMERDH)
                            + ".|Czy kontynuować " + (changing ? "poprawianie" : "usuwanie") + " ?");
    }

    static bool transferAllowsChange()
    {
        if (DOKMAG.RODZAJ_DOKUMENTU == "MW") return transferIssueAllowsChange() && otherHalfIsFree();
        if (DOKMAG.RODZAJ_DOKUMENTU != "MP") return true;
        if (DOKMAG.TRYBREJESTRACJI != Registration::deferred)
            return goesOn("Modyfikacja dokumentu MP nie będzie miała wpływu na powiązany dokument MW w innym magazynie.");
        if (!goesOn("Modyfikacja dokumentu MP odłożonego w czasie będzie miała wpływ na powiązany dokument MW w innym magazynie.|"
                    "Na tym dokumencie będzie możliwe tylko zmniejszenie ilości na pozycjach."))
            return false;
        return mayOrWarned("EDokMagMPOdlozony", "Brak uprawnień na edycję dokumentów MP odłożonych w czasie!", DOKMAG.ID_MAGAZYNU)
               && otherHalfIsFree();
    }

    static bool transferIssueAllowsChange()
    {
        if (!DOKMAG.ID_MM)
            return DOKMAG.FLAGA_STANU == EditState::added
                   || goesOn("Dokument MP tego przesunięcia został usunięty.|Zapisanie zmian wystawi w magazynie docelowym nowy, "
                             "na cały przesłany towar.");
        if (one<byte>("select TRYBREJESTRACJI from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", DOKMAG.ID_MM)
            == Registration::deferred)
            return goesOn("Modyfikacja dokumentu MW będzie miała wpływ na powiązany dokument MP odłożony w czasie w innym magazynie.");
        if (!mayOrWarned("EDokMagMWZatwMP", "Twoje uprawnienia nie zezwalają na edycję dok. MW gdy MP jest już zatwierdzony!",
                         DOKMAG.ID_MAGAZYNU))
            return false;
        return goesOn("Modyfikacja dokumentu MW będzie miała wpływ na powiązany zatwierdzony dokument MP w innym magazynie.");
    }

    // The change reaches into it, whoever made it, but not where it is blocked or posted.
    static bool otherHalfIsFree()
    {
        for (const auto& [number, warehouse, type, blocked, posted] :
             rows<std::string, ref, ref, bool, bool>("select NUMER, ID_MAGAZYNU, ID_TYPU, DOK_ZABLOKOWANY=1, DOK_ZAKSIEGOWANY=1"
                                                     " from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}",
                                                     DOKMAG.ID_MM)) {
            const std::string why = objection(Action::handle, Governed{.family = DocumentFamily::warehouse,
                                                                       .id = DOKMAG.ID_MM,
                                                                       .warehouse = warehouse,
                                                                       .type = type,
                                                                       .author = GLO::ID_UZYTKOWNIKA,
                                                                       .blocked = blocked,
                                                                       .posted = posted});
            if (!why.empty()) return refused(why + "|Dotyczy: " + CLIP(number) + ".");
        }
        return true;
    }

    // An entry whose document has been closed meanwhile is only forgotten: resuming would edit it without a lock.
    bool resumeOrChange()
    {
        const ref document = DOKMAG.ID_DOK_MAGAZYNOWEGO;
        bool resumed = isUnapproved(Unapproved::warehouseDocument, document) && leftOpenByUser();
        if (resumed) openForm(FormMode::resume, descriptiveOnly);
        forgetUnapproved(Unapproved::warehouseDocument, document);
        return resumed || change();
    }

    static bool leftOpenByUser()
    {
        return DOKMAG.SEMAFOR == GLO::ID_UZYTKOWNIKA
               && (DOKMAG.FLAGA_STANU == EditState::added || DOKMAG.FLAGA_STANU == EditState::changed);
    }

    bool change() const
    {
        const ref document = DOKMAG.ID_DOK_MAGAZYNOWEGO;
        const bool reprices = repricing && !descriptiveOnly;
        if (reprices && !repricingConfirmed()) return false;
        if (EXECSQL("call QZ_PoprawDokumentMagazynowyPre({},{},{})", document, DOKMAG.ID_DOKUMENTU_HANDLOWEGO, GLO::ID_UZYTKOWNIKA))
            return offerRemarks();
        if (reprices) runOrWarn("call WU_UstawCenyAktualneDM_DH({},{},1,0)", document, GLO::ID_UZYTKOWNIKA);
        return openForm(leftOpenByUser() ? FormMode::resume : FormMode::change, descriptiveOnly);
    }

    static bool repricingConfirmed()
    {
        return !DOKMAG.DOK_ZAKSIEGOWANY && !DOKMAG.DOK_ZABLOKOWANY
               && confirmed("Czy zmienić ceny na pozycjach dokumentu nr " + CLIP(DOKMAG.NUMER) + " na aktualne z cennika?");
    }

    static bool offerRemarks()
    {
        const bool forGood = refusalKind() == refusals::descriptive;
        MSG_OSTRZEZENIE(FILEERRORMSG());
        if (forGood && confirmed("Czy chcesz zmienić uwagi dokumentu?"))
            UWAGIDOKUMENTU(warehouseDocument, DOKMAG.ID_TYPU, DOKMAG.ID_DOK_MAGAZYNOWEGO);
        return false;
    }

    const byte request = std::exchange(GLOBALREQUEST, 0);
    const bool changing = request == changeRecord, deleting = request == deleteRecord;
    const DocumentRequest& details;
    bool repricing;
    bool descriptiveOnly = false;
};

}

}

void DOKUMENT_MAGAZYNOWY_UPD_PRE(const DocumentRequest& details)
{
    GLOBALRESPONSE = warehouse_dispatcher::Dispatcher{details}.run() ? completed : cancelled;
}
