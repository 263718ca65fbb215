#include "dokument/commercial_form/totals.hpp"
#include "dokument/frame/discounts.hpp"
#include "dokument/invoicelinks.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"

namespace commercial_form {

Totals::Totals(Window& window, const Edit& edit, PositionList& list) : Component(window), edit(edit), list(list) {}

struct Totals::Sums {
    static std::optional<Sums> read(const std::string& sql)
    {
        const auto found = tryRows<decimal, decimal, decimal, decimal>(sql);
        if (found.failed) MSG_OSTRZEZENIE("Błąd sumowania dokumentu: " + FILEERRORMSG());
        if (found.empty()) return {};
        return std::make_from_tuple<Sums>(found[0]);
    }
    void intoHeader() const
    {
        DOKH.WARTOSC_NETTO = net;
        DOKH.WARTOSC_BRUTTO = gross;
        DOKH.WARTOSC_NETTO_WAL = currencyNet;
        DOKH.WARTOSC_BRUTTO_WAL = currencyGross;
    }
    decimal net, gross, currencyNet, currencyGross;
};

void Totals::prepare()
{
    Whole.hidden = !maySeePrices(DOKH);
    Title.caption = inCurrency() ? "RAZEM " + CLIP(DOKH.SYM_WAL) : "RAZEM";
    Vat.caption = DOKH.MARZOWY ? "VAT marża" : "VAT";
}

std::optional<Totals::Sums> Totals::ofPositions(int kinds) const
{
    if (edit.overDocument())
        return Sums::read(sqlText("call QZ_SumujDokumentMagazynowy({},{},{},{})", DOKMAG.ID_DOK_MAGAZYNOWEGO, isSale() ? "WZ" : "PZ", kinds,
                                  DOKH.OBLICZANIE_WG_CEN));
    return Sums::read(
        sqlText("call QZ_SumujDokumentHandlowy({},{},{},{})", documentId(), DOKH.TYP_DOKUMENTU, DOKH.OBLICZANIE_WG_CEN, kinds));
}

bool Totals::setByCustoms() const
{
    return one<bool>("select 1 from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={} and +ID_SADU is not null", documentId());
}

// An approved document that is only shown keeps its own sums: its VAT may have been typed.
void Totals::SumujDokument()
{
    if (documentId() == 0 && !edit.overDocument()) return;
    if (edit.viewing()) DOKH.read(documentId());  // somebody may have changed it meanwhile
    const Sums stored{DOKH.WARTOSC_NETTO, DOKH.WARTOSC_BRUTTO, DOKH.WARTOSC_NETTO_WAL, DOKH.WARTOSC_BRUTTO_WAL};
    const bool whole = list.kinds() == PositionList::allKinds;
    const bool asStored = edit.viewing() && ((whole && DOKH.ID_FZAL_ORG == 0) || setByCustoms());
    const auto shown = asStored ? stored : ofPositions(list.kinds());
    if (!shown) return;
    WAR_DOK_NETTO = inCurrency() ? shown->currencyNet : shown->net;
    WAR_DOK_BRUTTO = inCurrency() ? shown->currencyGross : shown->gross;
    WAR_DOK_VAT = WAR_DOK_BRUTTO - WAR_DOK_NETTO;
    if (!firstVat) firstVat = WAR_DOK_VAT;

    const bool partOfChain = continuesChain() || (isAdvance() && !edit.adding());
    const auto all = edit.viewing() ? stored
                     : partOfChain  ? Sums::read(sqlText("call WU_SumaFakturyZaliczkowej({})", documentId()))
                     : whole        ? shown
                                    : ofPositions(PositionList::allKinds);
    if (all) all->intoHeader();
    KwotaDoZaplaty();
    summed(owner);
}

void Totals::KwotaDoZaplaty()
{
    if (issuedByUs()) DO_ZAPLATY = ownGross();
    else if (edit.overDocument())
        DO_ZAPLATY = one<decimal>("select dbo.HX_Func_PodajDoZaplatyRozniceDokMag({},{},'z',{})", DOKMAG.ID_DOK_MAGAZYNOWEGO, DOKH.DOK_WAL,
                                  DOKH.ODWROTNY);
    else DO_ZAPLATY = one<decimal>("select dbo.HX_Func_PodajDoZaplatyRoznice({},{},'z',{})", documentId(), DOKH.DOK_WAL, DOKH.ODWROTNY);
}

void Totals::takeFromVatTable()
{
    if (const auto sums = Sums::read(sqlText("select * from dbo.HX_Func_PodajVatDokHandl({})", documentId()))) sums->intoHeader();
}

// A later member of a chain has the discount of the first; an invoice for receipts has theirs in its positions.
bool Discount::fixed() const
{
    return edit.frozen() || continuesChain() || DOKH.ID_FZAL_ORG != DOKH.ID_FZAL_OST || inState(Registration::nonTurnover);
}

// Of an approval that was cut off the threshold's percent may still stand on the positions.
void Discount::open()
{
    reachFromAnyTab(ByAmount);
    firstNew = one<ref>("select coalesce(max(ID_POZ_DOK_MAG), 0) + 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={}",
                        documentId());
    thresholdGiven = ((edit.resumed && edit.adding()) || edit.overDocument())
                     && one<bool>("select top 1 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={} and RABAT2 not in (0, {})"
                                  " and FLAGA_STANU <> EditState::attached",
                                  documentId(), DOKH.NARZUT_RABAT);
}

void Discount::prepare()
{
    Percent.disabled = fixed();
    ByAmount.hidden = !Percent.enabled() || !maySeePrices(DOKH);
}

bool Discount::offerContractors()
{
    if (!isSale() || fixed() || DOKH.NARZUT_RABAT == KON.DOMYSLNY_RABAT) return false;
    if (!contractorsHaveDiscounts()) return false;
    const bool silently = (edit.adding() && !edit.overDocument() && DOKH.NARZUT_RABAT == 0) || !mayType(DOKH.NARZUT_RABAT);
    if (!silently && !prefersContractorsDiscount(DOKH.NARZUT_RABAT)) return false;
    DOKH.NARZUT_RABAT = KON.DOMYSLNY_RABAT;
    return true;
}

bool Discount::write(decimal percent, ref from, decimal more) const
{
    if (documentId() == 0 && !edit.overDocument()) return false;
    const auto changed = tryOne<int>("call HX_RabatDokumentuNaPozycje({},{},{},{},{})", edit.overDocument() ? ref() : documentId(),
                                     edit.overDocument() ? DOKMAG.ID_DOK_MAGAZYNOWEGO : ref(), percent, from, more);
    if (!changed) MSG_OSTRZEZENIE(FILEERRORMSG());
    return changed > 0;
}

void Discount::RabatDokumentuNaPozycje()
{
    if (DOKH.NARZUT_RABAT < -100) {
        Percent.revert();
        return WALIDACJA("Rabat nie może być większy niż 100%!", &Percent);
    }
    if (!edit.mayChangePositions()) {
        DOKH.NARZUT_RABAT = one<decimal>("select NARZUT_RABAT from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", documentId());
        return;
    }
    const decimal before = DOKH.WARTOSC_BRUTTO;
    edit.store();
    write(DOKH.NARZUT_RABAT);
    if (DOKH.NARZUT_RABAT != 0 && documentId() > 0) warnOfCorrections();
    sumAnew();
    if (!edit.overDocument()) chargeCreditLimit(list, before);
}

void Discount::coverNewPositions()
{
    if (DOKH.NARZUT_RABAT != 0 && !fixed() && write(DOKH.NARZUT_RABAT, firstNew)) list.wereRepriced();
}

void Discount::takeOverAttached()
{
    if (DOKH.NARZUT_RABAT == 0)
        DOKH.NARZUT_RABAT = one<decimal>("select NARZUT_RABAT from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", documentId());
}

void Discount::warnOfAttached() const
{
    if (DOKH.NARZUT_RABAT != 0
        && one<bool>("select 1 from DOKUMENT_MAGAZYNOWY d cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                     " on p.ID_DOK_MAGAZYNOWEGO=d.ID_DOK_MAGAZYNOWEGO where d.ID_DOKUMENTU_HANDLOWEGO={} and +d.DOK_KOREKTY=1"
                     " and +p.ID_DOK_HANDLOWEGO=d.ID_DOKUMENTU_HANDLOWEGO and p.ILOSC>0 and p.RABAT2<>{}",
                     documentId(), DOKH.NARZUT_RABAT))
        warnOfCorrections();
}

void Discount::takeBack(decimal former) const
{
    if (thresholdGiven || DOKH.NARZUT_RABAT != former) write(former);
}

void Discount::warnOfCorrections() const
{
    const std::string word = DOKH.NARZUT_RABAT < 0 ? "Rabat" : "Narzut";
    if (isSale() && one<bool>("select 1 from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={} and +DOK_KOREKTY=1", documentId()))
        MSG_OSTRZEZENIE(word + " nie będzie dotyczył dokumentów magazynowych korekt podłączonych do tego dokumentu handlowego!");
    if (one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={} and ID_POZ_DOK_MAG <> ID_OST_KOREKTY"
                  " and (POZ_KOREKTY is null or not {})",
                  documentId(), isSale()))
        MSG_OSTRZEZENIE(word + " nie będzie dotyczył pozycji dokumentów magazynowych, do których istnieją korekty!");
}

void Discount::convertAmount()
{
    if (owner.acceptTyped()) return;
    edit.store();
    decimal percent = DOKH.NARZUT_RABAT, amount = 0;
    if (documentId() || edit.overDocument())
        amount =
            one<decimal>("select dbo.HX_Func_WartoscDoRabatu({},{},{})", documentId(), DOKMAG.ID_DOK_MAGAZYNOWEGO, DOKH.OBLICZANIE_WG_CEN);
    PRZELICZNIKRABATU(percent, amount, "wartość", DOKH.OBLICZANIE_WG_CEN);
    if (GLOBALRESPONSE != completed) return;
    DOKH.NARZUT_RABAT = percent;
    RabatDokumentuNaPozycje();
}

// The threshold's percent comes on top of the document's discount, and is taken back if the approval was stopped after it.
void Discount::ZastosujProgiRabatowe()
{
    if (!edit.unbooked() || !isSale() || fixed() || !settingIs("u", "ProgiRabat")) return;
    if (std::exchange(thresholdGiven, false) && write(DOKH.NARZUT_RABAT)) sumAnew();
    threshold = invoices::thresholdDiscount(database(), GLO::ID_FIRMY, DOKH.WARTOSC_BRUTTO);
    if (threshold == 0) return;
    thresholdGiven = write(DOKH.NARZUT_RABAT, {}, threshold);
    sumAnew();
}

void Discount::sumAnew() { edit.overDocument() ? totals.SumujDokument() : list.wereRepriced(); }

void Discount::PokazProgiRabatowe()
{
    if (edit.frozen()) return;
    if (!isSale()) return MSG_OSTRZEZENIE("Informacje o progach rabatowych tylko dla dokumentów sprzedaży!");
    if (!settingIs("u", "ProgiRabat"))
        return MSG_OSTRZEZENIE("Parametr użytkownika : \"Włącz progi rabatowe na dokumentach sprzedaży\" jest wyłączony!");
    totals.SumujDokument();
    if (documentId() == 0 || DOKH.WARTOSC_BRUTTO == 0) return MSG_OSTRZEZENIE("Wartość dokumentu musi być różna od 0!");
    INFO_PROGIRABATOWE_DOKHANDL();
}

void chargeCreditLimit(PositionList& list, decimal grossBefore)
{
    if (!isSale() || list.limitLifted || inState(Registration::pattern)) return;
    if (KontrolaLimituKupieckiegoKwoty(DocumentFamily::commercial, list.limitLifted, DOKH.WARTOSC_BRUTTO, grossBefore))
        PozostalyLimitKupiecki[DocumentFamily::commercial] -= DOKH.WARTOSC_BRUTTO - grossBefore;
}

}
