#include "dokument/commercial_form/taxes.hpp"
#include "dokument/commercial_form/rows.hpp"
#include "dokument/vat.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/values/pictures.hpp"

namespace commercial_form {
namespace {

date newVatAct() { return dateOf(2013, 1, 1); }

text saleDayCaption()
{
    if (!isSale()) return typeIs("FR") ? "Data zakupu / PZ" : "Data zakupu";
    if (isAdvance()) return "Data przyjęcia należ.";
    return DOKH.DATA_WYSTAWIENIA < newVatAct() ? "Data sprzedaży" : "Data dostawy / wykonania usługi";
}

bool anyOutside(date month, date before)
{
    const auto days = rows<date>(
        "select distinct DATA from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={} and FLAGA_STANU <> EditState::added", documentId());
    return std::ranges::any_of(days, [&](const auto& found) {
        const date day = std::get<0>(found);
        return calendarOf(day).month != calendarOf(month).month && (before == 0 || day < before);
    });
}

// A farmer gets his flat refund whatever is marked.
bool assessesItself() { return !isSale() && !typeIs("FR") && DOKH.ODWROTNY; }
bool issuerIsSmall() { return isSale() ? GLO::MP == 1 : !typeIs("FR") && DOKH.ID_KONTRAHENTA > 0 && KON.MP == 1; }
bool takesReverseCharge() { return isSale() && (!inCurrency() || DOKH.DOK_WAL_KRAJOWY); }

}

// --- Dates

Dates::Dates(Window& window, Edit& edit, PositionList& list, Payment& payment, Currency& currency)
    : Component(window), edit(edit), list(list), payment(payment), currency(currency)
{}

void Dates::prepare()
{
    IssueDay.Value.disabled = ReceivedDay.Value.disabled = SaleDay.Value.disabled = GoodsDay.Value.disabled = edit.frozen();
    ReceivedDay.Value.hidden = GoodsDay.Value.hidden = isSale();
    SaleDay.Value.hidden = isAdvance() && DOKH.ZALICZKA_ODROCZONA && DOKH.ZALICZKA == 0;
    SaleDay.Value.caption = saleDayCaption();
    SaleDay.Value.tip = isSale() ? "Data ostatniego momentu podatkowego." : "";
    TaxPoints.hidden = documentId() == 0 || DOKH.FISKALNY_OK || !hasTaxPoints();
}

void Dates::followIssueDay()
{
    if (edit.frozen()) return;
    DOKH.DATA_OTRZYMANIA = isSale() ? DOKH.DATA_WYSTAWIENIA : std::max(DOKH.DATA_OTRZYMANIA, DOKH.DATA_WYSTAWIENIA);
    if (isSale() && inState(Registration::ordinary) && !typeIs("FUE") && !edit.overDocument())
        DOKH.DATA_SPRZEDAZY = DOKH.DATA_WYSTAWIENIA + settingNumber("s", "UstawDateVATDHan");
}

void Dates::issueDayTyped()
{
    if (DOKH.DATA_WYSTAWIENIA == 0) return;
    followIssueDay();
    const bool otherRates = currency.proposeRates();
    if (!holds()) return;
    WypelnijOstatnieCeny(list);
    if (otherRates) currency.ZapiszKursWaluty();
    saleDayTyped();
}

void Dates::receivedDayTyped()
{
    followIssueDay();
    if (!typeIs("FZUE")) saleDayTyped();
}

void Dates::saleDayTyped()
{
    edit.unsettleTaxPoints();
    if (holds()) payment.OdswiezPlatnosci();
}

// Goods and prices of a new document go by its days. One on which they were not there yet is taken back.
bool Dates::holds()
{
    if (!edit.stored()) return true;
    const bool stored = edit.store();
    if (!stored)
        for (auto before : rows<date, date, date, date, date, decimal, date, decimal>(
                 "select DATA_WYSTAWIENIA, DATA_SPRZEDAZY, DATA_WPLYWU, DATA_OTRZYMANIA, DATA_KURS_WAL, PRZELICZNIK_WAL, DATA_KURS_WAL_PZ,"
                 " PRZELICZNIK_WAL_PZ from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                 documentId()))
            std::tie(DOKH.DATA_WYSTAWIENIA, DOKH.DATA_SPRZEDAZY, DOKH.DATA_WPLYWU, DOKH.DATA_OTRZYMANIA, DOKH.DATA_KURS_WAL,
                     DOKH.PRZELICZNIK_WAL, DOKH.DATA_KURS_WAL_PZ, DOKH.PRZELICZNIK_WAL_PZ) = before;
    list.refresh();
    return stored;
}

void Dates::goodsDayTyped()
{
    if (DOKH.DATA_WPLYWU == 0) DOKH.DATA_WPLYWU = TODAY();
    edit.unsettleTaxPoints();
    holds();
}

bool Dates::valid()
{
    if (DOKH.DATA_WYSTAWIENIA == 0) return invalid("Proszę wprowadzić datę wystawienia dokumentu!", &IssueDay.Value);
    if (DOKH.DATA_SPRZEDAZY == 0 && !DOKH.ZALICZKA_ODROCZONA)
        return invalid("Proszę wprowadzić datę sprzedaży/zakupu dokumentu!", &SaleDay.Value);
    if (!continuesChain()) return true;
    const auto earliest =
        one<date>("select max(DATA_WYSTAWIENIA) from DOKUMENT_HANDLOWY where ID_FZAL_ORG={} and +ID_DOKUMENTU_HANDLOWEGO < {}",
                  DOKH.ID_FZAL_ORG, documentId());
    return DOKH.DATA_WYSTAWIENIA >= earliest
           || invalid("Data wystawienia nie może być wcześniejsza niż data poprzedniej faktury zaliczkowej!", &IssueDay.Value);
}

bool Dates::documentsAgree()
{
    const bool blocks = settingIs("s", "KontrDatDokMag", "Blokuj");
    if ((blocks || settingIs("s", "KontrDatDokMag", "Ostrzegaj"))
        && one<bool>(
            "select 1 from DOKUMENT_MAGAZYNOWY d where ID_DOKUMENTU_HANDLOWEGO={} and +TRYBREJESTRACJI=Registration::ordinary and DATA <>"
            " {} and NUMER <> '<auto>' and not exists (select 1 from T_DOKUMENT_HANDLOWY t where"
            " t.ID_DOKUMENTU_HANDLOWEGO=d.ID_DOKUMENTU_HANDLOWEGO and t.DATA_SPRZEDAZY={} and not exists (select 1 from"
            " T_DOKUMENT_MAGAZYNOWY a where a.ID_DOK_MAGAZYNOWEGO=d.ID_DOK_MAGAZYNOWEGO"
            " and (a.DATA<>d.DATA or a.ID_DOKUMENTU_HANDLOWEGO is not d.ID_DOKUMENTU_HANDLOWEGO)))",
            documentId(), DOKH.DATA_SPRZEDAZY, DOKH.DATA_SPRZEDAZY)) {
        if (blocks)
            return refused("Istnieje dokument magazynowy o dacie różnej od daty sprzedaży.|Brak możliwości zatwierdzenia dokumentu.",
                           &SaleDay.Value);
        if (!confirmed("Istnieje dokument magazynowy o dacie różnej od daty sprzedaży.|Czy kontynuować?")) {
            owner.select(SaleDay.Value);
            return false;
        }
    }
    return monthsAgree();
}

bool Dates::monthsAgree() const
{
    constexpr int lastDayForUnion = 15;
    const bool toUnion = typeIs("FUE");
    const date day = toUnion ? DOKH.DATA_WYSTAWIENIA : DOKH.DATA_SPRZEDAZY;
    if (documentId() == 0 || DOKH.DATA_SPRZEDAZY < newVatAct() || (toUnion && calendarOf(day).day <= lastDayForUnion)) return true;
    if (!anyOutside(day, toUnion ? day : date())) return true;
    const std::string month(GLO::TABLICAMIESIECY[std::size_t(calendarOf(day).month)]);
    return confirmed("Wykryto podłączone dokumenty magazynowe z innych miesięcy niż " + month
                     + (toUnion ? ".|Dokument FUE powinien być wystawiony do 15-tego miesiąca " + month : "") + ".|Czy kontynuować?");
}

bool Dates::settleTaxPoints()
{
    if (edit.taxPointsSettled || !edit.stored() || !hasTaxPoints() || edit.frozen()) return true;
    const auto& d = DOKH;
    if (one<bool>("select dbo.WU_Func_CzyKontrolowacMomentyVAT({},{},{},{},{},{},{},{},{},{})", GLO::ID_FIRMY, documentId(),
                  d.DATA_WYSTAWIENIA, d.DATA_WPLYWU, TYPDH.SYGNATURA, d.TYP_DOKUMENTU, d.SYM_WAL, GLO::WAL_BAZOWA, d.DATA_SPRZEDAZY,
                  d.DATA_OTRZYMANIA))
        return editTaxPoints();
    const auto latest = tryOne<date>(call(WU_UstalMomentyVAT{.company = GLO::ID_FIRMY,
                                                             .invoice = documentId(),
                                                             .issueDay = d.DATA_WYSTAWIENIA,
                                                             .receiptDay = d.DATA_WPLYWU,
                                                             .signature = TYPDH.SYGNATURA,
                                                             .kind = text(d.TYP_DOKUMENTU),
                                                             .currency = d.SYM_WAL,
                                                             .baseCurrency = GLO::WAL_BAZOWA,
                                                             .saleDay = d.DATA_SPRZEDAZY,
                                                             .receivedDay = d.DATA_OTRZYMANIA}));
    if (!latest) return refused(FILEERRORMSG());
    UstawDateSprzedazy(*latest);
    return true;
}

bool Dates::editTaxPoints()
{
    if (owner.acceptTyped()) return false;
    date latest = DOKH.DATA_SPRZEDAZY;
    const TaxedDocument document{.id = documentId(),
                                 .issued = DOKH.DATA_WYSTAWIENIA,
                                 .arrived = DOKH.DATA_WPLYWU,
                                 .received = DOKH.DATA_OTRZYMANIA,
                                 .currency = CLIP(DOKH.SYM_WAL),
                                 .kind = CLIP(DOKH.TYP_DOKUMENTU),
                                 .signature = CLIP(TYPDH.SYGNATURA)};
    if (!LISTADATVATDLAFAKTURY(edit.frozen() ? viewRecord : edit.request(), document, latest) || edit.frozen()) return false;
    edit.changed = edit.taxPointsByHand = true;
    UstawDateSprzedazy(latest);
    list.refresh();
    return true;
}

void Dates::UstawDateSprzedazy(date latest)
{
    edit.taxPointsSettled = true;
    if (!isSale() || typeIs("FUE") || latest == 0 || latest == DOKH.DATA_SPRZEDAZY) return;
    MSG_INFORMACJA(std::string(saleDayCaption()) + " musi być równa dacie najpóźniejszego momentu podatkowego.|Data zostanie ustawiona na "
                   + format(latest, "@d17") + ".");
    DOKH.DATA_SPRZEDAZY = latest;
    payment.OdswiezPlatnosci();
}

// --- Marks

TaxMarks::TaxMarks(Window& window, Edit& edit, PositionList& list, Totals& totals, Currency& currency)
    : Component(window), edit(edit), list(list), totals(totals), currency(currency)
{}

Node TaxMarks::place() { return column(row(SmallTaxpayer, CashMethod, stretch()), form(MarginText)); }

void TaxMarks::prepare()
{
    Reverse.disabled = edit.frozen() || typeIs("FZUE") || DOKH.TROJSTRONNY_UE;
    Internal.hidden = !DOKH.WEWNETRZNY;
    Simplified.hidden = !isSale();
    Simplified.disabled = edit.viewing() || !typeIs("FV", "FW");
    SmallTaxpayer.hidden = CashMethod.hidden = typeIs("FR");
    SmallTaxpayer.disabled = CashMethod.disabled = edit.viewing() || (edit.adding() && (isSale() || edit.purpose == Purpose::duplicate));
    Union.hidden = !typeIs("FUE", "FZUE");
    Confirmed.disabled = edit.viewing() || DOKH.ID_FZAL_ORG > 0;
    Triangular.disabled = edit.frozen();
    MarginText.hidden = !DOKH.MARZOWY;
    MarginText.readOnly = edit.viewing();
}

void TaxMarks::followType()
{
    DOKH.MARZOWY = typeIs("FM", "PM");
    if (!DOKH.MARZOWY) DOKH.MARZOWY_OPIS.clear();
    else if (DOKH.MARZOWY_OPIS.blank()) DOKH.MARZOWY_OPIS = POBIERZPARAMKONF("s", "DomOpisFaktMarza");
    if (!typeIs("FV", "FW")) DOKH.UPROSZCZONY = 0;
    if (!typeIs("FUE", "FZUE")) DOKH.TROJSTRONNY_UE = 0;
    if (typeIs("FZUE")) DOKH.ODWROTNY = 1;
    if (!isSale() || DOKH.ID_KONTRAHENTA == 0) DOKH.WEWNETRZNY = assessesItself();
    DOKH.POTWIERDZONY_UE = 1;
    taxGoodsAs(TYPDH.SYGNATURA);
    followTaxpayer();
}

// The positions under a warehouse document are taxed as the chosen type demands, and anew when the invoice is given up.
void TaxMarks::taxGoodsAs(text signature)
{
    if (!edit.overDocument() || !edit.adding() || same(goodsTaxedAs, signature)) return;
    if (runOrWarn("call HX_ZmienVatDlaTypuDokHandl({},{},{},{})", DOKMAG.ID_DOK_MAGAZYNOWEGO, goodsTaxedAs, signature,
                  DOKH.DATA_WYSTAWIENIA))
        goodsTaxedAs = signature;
}

void TaxMarks::followTaxpayer()
{
    if (!edit.adding() || (!isSale() && edit.purpose == Purpose::duplicate)) return;
    DOKH.MP = issuerIsSmall();
    DOKH.METODA_KASOWA = GLO::METODA_KASOWA == 1 && (isSale() || typeIs("FZ"));
}

// A contractor who is known only by his tax number gets a simplified invoice.
void TaxMarks::followContractor()
{
    if (isSale()) DOKH.WEWNETRZNY = KON.WEWNETRZNY;
    const bool nameless = typeIs("FV", "FW") && CLIP(KON.NAZWA).find_first_not_of("0123456789-") == std::string::npos;
    if (!nameless && simplifiedForNameless) DOKH.UPROSZCZONY = 0;
    simplifiedForNameless = nameless && (simplifiedForNameless || !DOKH.UPROSZCZONY);
    if (nameless) DOKH.UPROSZCZONY = 1;
    followTaxpayer();
}

// False = the goods are not his to tax otherwise, which was told, and the mark is as it was.
bool TaxMarks::chargeInReverse()
{
    const auto before = std::exchange(DOKH.ODWROTNY, 1);
    if (!edit.store()
        || !runOrWarn("call HX_UstawOdwrotneObciazenie({},{})", edit.overDocument() ? ref() : documentId(),
                      edit.overDocument() ? DOKMAG.ID_DOK_MAGAZYNOWEGO : ref())) {
        DOKH.ODWROTNY = before;
        edit.store();
        return false;
    }
    if (edit.overDocument()) totals.SumujDokument();
    else list.wereRepriced();
    return true;
}

bool TaxMarks::SprawdzOdwrotneObciazenie()
{
    if (!takesReverseCharge() || edit.frozen()) return false;
    if (runSql(sqlText("call HX_WalidujOdwrotny({},{},{},{},{},{})", edit.overDocument() ? DOKMAG.ID_DOK_MAGAZYNOWEGO : documentId(),
                       DOKH.DOK_WAL, DOKH.SYM_WAL, DOKH.DATA_SPRZEDAZY, DOKH.ID_KONTRAHENTA, edit.overDocument())))
        return false;
    if (confirmed(FILEERRORMSG() + "|Czy zmienić kod vat w pozycjach dokumentów na '--'?")) chargeInReverse();
    return true;
}

void TaxMarks::toggleBack()
{
    DOKH.ODWROTNY = !DOKH.ODWROTNY;
    if (!isSale()) DOKH.WEWNETRZNY = assessesItself();
    edit.store();
}

void TaxMarks::reverseToggled()
{
    if (!isSale()) DOKH.WEWNETRZNY = assessesItself();
    if (!edit.store()) return toggleBack();
    if (!DOKH.ODWROTNY) endReverseCharge();
    else if (takesReverseCharge() && list.any() && confirmed("Czy automatycznie ustawić stawki vat dla artykułów odwrotnych na '--'?")
             && !chargeInReverse())
        return toggleBack();
    totals.SumujDokument();
}

// The stored document has given its positions their own rates back; one that is only begun over a warehouse document could not.
void TaxMarks::endReverseCharge()
{
    if (edit.overDocument()) runOrWarn("call HX_CofnijOdwrotneObciazenie({})", DOKMAG.ID_DOK_MAGAZYNOWEGO);
    else list.wereRepriced();
}

void TaxMarks::triangularToggled()
{
    if (DOKH.TROJSTRONNY_UE) reverseBefore = std::exchange(DOKH.ODWROTNY, 0);
    else DOKH.ODWROTNY = std::exchange(reverseBefore, 0);
    if (typeIs("FZUE")) DOKH.ODWROTNY = 1;
    edit.store();
    list.wereRepriced();
    currency.ZapiszKursWaluty();
}

void TaxMarks::cashMethodToggled()
{
    if (DOKH.METODA_KASOWA) smallBefore = std::exchange(DOKH.MP, 1);
    else DOKH.MP = smallBefore.value_or(issuerIsSmall());
}

}
