// Whoever could not do it by hand cannot make a procedure do it.
#include "platform/engine/registry.hpp"
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"
#include <algorithm>
#include <set>

using namespace sample;

namespace {

// A person has every right but one. The administrator prepares what he finds.
struct Missing : CheckedCompany {
    InvoiceClerk biller{db};

    void grantAllBut(text missing)
    {
        db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA = {}", guest);
        for (const Right& right : allRights())
            if (!same(right.code, missing)) db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right.code);
        forgetRights();
    }
    void byGuest(const std::function<void()>& work)
    {
        const WorkingAs person{guest};
        worksAs = biller.worksAs = guest;
        struct Back {
            Missing& test;
            ~Back() { test.worksAs = test.biller.worksAs = administrator; }
        } back{*this};
        work();
    }
    // Undone, whatever it does. Empty = it was done.
    std::string refusalOf(const std::function<void()>& work)
    {
        struct Undo {};
        try {
            db.atomic([&] {
                work();
                throw Undo{};
            });
        } catch (const Undo&) {
            return "";
        } catch (const std::exception& why) {
            return why.what();
        }
        return "";
    }

    // --- What there is to work on. "Open" is open for the guest.
    void markFor(ref user, int kind, ref id, ref second = 0)
    {
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) values ({}, {}, {}, {})", kind, id, std::int64_t(second), user);
    }
    ref openIssue()
    {
        const ref id = open(type::WZ, {.user = guest});
        add(id, {cement});
        return id;
    }
    ref changedIssue()
    {
        const ref id = issue({{cement, 2}});
        change(id, guest);
        return id;
    }
    ref correct(ref document, ref user) { return db.value<ref>("call HX_DodajKorekteDokMag({}, {}, {}, 0)", document, TODAY(), user); }
    void approveCorrection(ref id, ref user) { db.call("HX_ZatwierdzKorekteDokMag", id, TODAY(), "<auto>", "", user); }
    ref correction()
    {
        const ref id = correct(issue({{cement, 2}}), administrator);
        setQuantity(positions(id)[0], 1);
        approveCorrection(id, administrator);
        return id;
    }
    ref invoice() { return biller.invoice({{cement, 2}}); }
    ref changedInvoice()
    {
        const ref id = invoice();
        biller.change(id, guest);
        return id;
    }
    ref invoiceCorrection()
    {
        const ref id = biller.correct(invoice());
        setQuantity(biller.positions(id)[0], 1);
        biller.approve(id);
        return id;
    }
    ref openInvoice() { return biller.open({.user = guest}); }
    ref deferredPurchase() { return biller.invoice({{cement, 5}}, {.type = type::FZ, .registration = warehouse::deferred}); }
    ref inReverse(ref id)
    {
        db.execute("update ARTYKUL set ODWROTNY = 1 where ID_ARTYKULU = {}", cement);
        db.execute("update KONTRAHENT set VAT_CZYNNY = 1 where ID_KONTRAHENTA = {}", customer);
        return id;
    }
    void retype(ref id, const std::function<void(HX_ZmienNaglowekDokHandl&)>& type)
    {
        auto typed = db.records<HX_ZmienNaglowekDokHandl>("select * from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", id).at(0);
        type(typed);
        db.run(call(typed));
    }
    ref transmission(int32 family)
    {
        const ref buffer = db.value<ref>("call HX_DodajNaglowekBufora(1, {}, 0, {}, 1, {})", TODAY(), family, guest);
        markFor(guest, 102, paint);
        db.call("HX_ArtykulyNaPozycjeBufora", buffer, "s", 102, guest);
        db.execute("update BUFOR_POZYCJA set ILOSC = 1, DO_ROZLICZENIA = 1 where ID_BUFORA = {}", buffer);
        return buffer;
    }
    void transmit(ref buffer, ref document, int32 family)
    {
        db.run(call(HX_BuforNaDokument{.company = company,
                                       .warehouse = mainWarehouse,
                                       .contractor = customer,
                                       .buffer = buffer,
                                       .document = document,
                                       .family = family,
                                       .day = TODAY(),
                                       .user = guest}));
    }
    void keepOnClipboard()
    {
        db.call("WU_SCHOWEK_DodajZaznaczonePozycje", "DM", issue({{paint}}), guest, 0, 0);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select {}, ID_POZYCJI_SCHOWKA, {} from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU",
                   MarkKind::clipboardRows, guest);
    }
    void paste(text kind, ref document) { db.call("WU_SCHOWEK_PrzeniesPozycjeNaDokument", kind, document, guest, 0, 0, 0, 0); }
    void approveForCash(ref ro)
    {
        db.run(call(QZ_ZatwierdzZmianyDokumentuMagazynowego{.document = ro,
                                                            .kind = "RO",
                                                            .day = TODAY(),
                                                            .number = number(ro),
                                                            .contractor = customer,
                                                            .mode = "Netto",
                                                            .user = guest,
                                                            .employee = 1,
                                                            .packagingPayment = "gotówka",
                                                            .vatDay = TODAY()}));
    }
};

struct Step {
    text procedure, right;
    std::function<ref()> prepare;
    std::function<void(ref)> work;
};

// The others. Of an invoice they change only what is its own, or leave its documents as they are.
constexpr text ofInvoices = R"(
    QZ_DodajParagon_Pre QZ_ZatwierdzDokumentHandlowy QZ_PoprawDokumentHandlowyPre QZ_ZatwierdzZmianyDokumentuHandlowego
    WU_AktualizujDokumentHandlowy QZ_AnulujDokumentPlatnosci QZ_DolaczWZdoDokumentuHandlowego QZ_DolaczWieleWZdoDokumentuHandlowego
    QZ_OdlaczWZdoDokumentuHandlowego WU_PodlaczWZdoFzal WU_OdlaczWZodFzal HX_WyliczCenyBazowe HX_KopiaDataVAT_DokMag WU_UstalMomentyVAT
    HX_UniewaznijMomentyVAT QZ_ObliczVATDokumentuHandlowego WU_PrzywrocVATzkopii_Server WU_DoRejestru_ModyfikacjaVAT
    WU_PrzygotujFzalProporcjeVAT WU_FakturaNieobrotowaDoWieluParagonow HX_ZawiesDokumentHandlowy
    HX_WznowDokumentHandlowy HX_UstawDatyKorekty WU_GenAktRozrach HX_ZmienFormePlatnosci HX_PodlaczZaliczkeDo
    HX_PodlaczZaliczkeZRozbiciemDo HX_OdlaczZaliczkeOd HX_PodlaczZaliczkiZamowien HX_CofnijPlatnosc
)";
// Who gives up or takes up an edit needs no right.
constexpr text givingUp = R"(
    QZ_AnulujZmianyDokumentuMagazynowego QZ_AnulujZmianyDokumentuHandlowego HX_AnulujKorekteDokMag HX_AnulujKorekteDokHandl
    HX_RozpocznijPrace HX_PrzejmijBlokade
)";
// They add to a document what its window enters without a right too.
constexpr text describing = R"(
    WU_WydajBezCeny HX_GenerujKodyEgzDlaPoz HX_GenerujDostaweAkcyzowa HX_GenerujDostaweAkcyzowaDH HX_DodajDomDostaweDlaDok
    HX_WypelnijCenyArtKontrZOstDok HX_BuforNaRemanent
)";
// They only look, or touch neither warehouse documents nor cash.
constexpr text elsewhere = R"(
    HX_ArtykulyNaPozycjeBufora HX_BuforNaZlecenieProdukcyjne HX_CzyWystawicFN HX_CzyWystawicFaktureZWieleDM HX_CzyWystawicRODoWieluWZ
    HX_DodajNaglowekBufora HX_KontrolaRO HX_SumujDokHandl_Progi HX_SumujKorekteDokHandl HX_WalidujOdwrotny
    HX_WeryfikacjaBuforNaDokument_Pozycja HX_ZapiszDoLogu QZ_SumujDokumentHandlowy QZ_SumujDokumentMagazynowy TORVAN_DodajNaglowekBufora
    WU_BuforNaZamowienieWeryfikacja_Koniec WU_BuforNaZamowienieWeryfikacja_Start WU_BuforNaZamowienie_Koniec WU_BuforNaZamowienie_Pozycja
    WU_BuforNaZamowienie_Start WU_DopuscArtykulNaDokument WU_Func_PodajFormyPlatnosciZamowienNaDH WU_Karton_PobierzTowar
    WU_Karton_SumaTowarow WU_Karton_ZaladujBufor WU_Karton_ZapiszTowar WU_KontrolaKwotWZdoFzal WU_KontrolaStawekVATnaDokMagazynowych
    WU_KontrolaVatFakturyZaliczkowej WU_KontrolaZmianyVatFakturyZaliczkowej WU_PobierzOceneWiarygodnosci WU_PodajArtykulyBezCeny
    WU_SCHOWEK_SumujPozycjeZaznaczone WU_SCHOWEK_UsunZaznaczonePozycje WU_SprawdzPozycjePrzedZatwierdzeniem WU_SprawdzWZdoFzal
    WU_SumaFakturyZaliczkowej WU_WeryfikacjaBuforNaZamowienie_Pozycja WU_ZaznaczWZdoFzal
)";
// The subjects whose procedures handle such documents. Others reach them only through these.
constexpr text ofDocuments[] = {"clipboard", "collector", "commercial", "packaging", "settlements", "warehouse"};

}

TEST_F(Missing, ARightIsDemandedByEachProcedureThatTouchesADocument)
{
    const auto none = [] { return ref(); };
    const auto deferredTransfer = [&] {
        return db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}",
                             transfer({{paint}}, {.deferred = true}));
    };
    const Step steps[] = {
        {"QZ_DodajDokumentMagazynowy", "DDokMag", none, [&](ref) { open(type::WZ, {.user = guest}); }},
        {"QZ_ZatwierdzPozycje", "DDokMag", [&] { return openIssue(); }, [&](ref id) { add(id, {paint}); }},
        {"QZ_ZatwierdzPozycje", "EDokMag", [&] { return changedIssue(); }, [&](ref id) { add(id, {paint}); }},
        {"QZ_ZatwierdzZmianePozycji", "EDokMag", [&] { return changedIssue(); }, [&](ref id) { setQuantity(positions(id)[0], 1); }},
        {"QZ_AnulujPozycje", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("QZ_AnulujPozycje", positions(id)[0], "R", "T", ""); }},
        {"HX_ZmienNaglowekDokMag", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) {
             db.run(call(HX_ZmienNaglowekDokMag{.ID_DOK_MAGAZYNOWEGO = id, .ID_KONTRAHENTA = regularCustomer, .DATA = TODAY()}));
         }},
        {"QZ_PoprawDokumentMagazynowyPre", "EDokMag", [&] { return issue({{cement}}); }, [&](ref id) { change(id, guest); }},
        {"QZ_ZatwierdzDokumentMagazynowy", "DDokMag", [&] { return openIssue(); }, [&](ref id) { approve(id); }},
        {"QZ_ZatwierdzZmianyDokumentuMagazynowego", "EDokMag", [&] { return changedIssue(); }, [&](ref id) { approve(id); }},
        {"QZ_ZatwierdzZmianyDokumentuMagazynowego", "DDokFinKas",
         [&] {
             const ref id = document(type::RO, {{pallet, 5}});
             change(id, guest);
             return id;
         },
         [&](ref id) { approveForCash(id); }},
        {"QZ_AnulujDokumentMagazynowy", "UDokMag", [&] { return issue({{cement}}); }, [&](ref id) { remove(id, guest); }},
        {"HX_DodajKorekteDokMag", "DDokMag", [&] { return issue({{cement}}); }, [&](ref id) { correct(id, guest); }},
        {"HX_DodajKorekteDokMag", "KorDokMag", [&] { return issue({{cement}}); }, [&](ref id) { correct(id, guest); }},
        {"QZ_ZatwierdzZmianePozycji", "KorDokHandlIlosc",
         [&] {
             return correct(issue({{cement, 2}}), guest);
         },
         [&](ref id) { setQuantity(positions(id)[0], 1); }},
        {"HX_PoprawKorekteDokMag", "EDokMag", [&] { return correction(); }, [&](ref id) { db.call("HX_PoprawKorekteDokMag", id, guest); }},
        {"HX_ZatwierdzKorekteDokMag", "DDokMag",
         [&] {
             const ref id = correct(issue({{cement, 2}}), guest);
             setQuantity(positions(id)[0], 1);
             return id;
         },
         [&](ref id) { approveCorrection(id, guest); }},
        {"HX_UsunKorekteDokMag", "UDokMag", [&] { return correction(); }, [&](ref id) { db.call("HX_UsunKorekteDokMag", id, guest); }},
        {"HX_PowielDokMagazynowy", "DDokMag", [&] { return issue({{cement}}); },
         [&](ref id) { db.call("HX_PowielDokMagazynowy", company, id, TODAY(), guest); }},
        {"HX_RealizujPZnaMM", "DDokMag",
         [&] {
             const ref id = receipt({{cement}});
             markFor(guest, 1, id);
             return id;
         },
         [&](ref) { db.call("HX_RealizujPZnaMM", company, mainWarehouse, type::WZ, TODAY(), 1, guest, customer); }},
        {"HX_ZatwierdzOdlozonyMP", "DDokMag", deferredTransfer,
         [&](ref id) { db.call("HX_ZatwierdzOdlozonyMP", company, id, guest, 0, 0, 1); }},
        {"HX_ZatwierdzOdlozonyMP", "DokMagEdytDaty", deferredTransfer,
         [&](ref id) { db.call("HX_ZatwierdzOdlozonyMP", company, id, guest, 0, TODAY() + 1, 1); }},
        {"HX_ZatwierdzOdlozonyMP", "DokHandlEdytDaty", [&] { return deferredPurchase(); },
         [&](ref id) { db.call("HX_ZatwierdzOdlozonyMP", company, id, guest, 0, TODAY() + 1, 2); }},
        {"HX_ZatwierdzOdlozonyMP", "DDokMag", [&] { return deferredPurchase(); },
         [&](ref id) { db.call("HX_ZatwierdzOdlozonyMP", company, id, guest, 0, 0, 2); }},
        {"HX_ZatwierdzOdlozonyMP", "DDokHandl", [&] { return deferredPurchase(); },
         [&](ref id) { db.call("HX_ZatwierdzOdlozonyMP", company, id, guest, 0, 0, 2); }},
        {"HX_PrzeliczRozchodyWcenachZakupu", "EDokMag",
         [&] {
             const ref id = receipt({{soldOut, 1, 80}});
             document(type::RW, {{soldOut}});
             return id;
         },
         [&](ref id) {
             try {
                 db.call("HX_PrzeliczRozchodyWcenachZakupu", 1, id, guest);
             } catch (const Done&) {}  // tells how many
         }},
        {"HX_UsunRemanent", "UDokMag",
         [&] {
             const ref id = receipt({{soldOut}});
             db.execute("update DOKUMENT_MAGAZYNOWY set RODZAJ_DOKUMENTU = 'REM' where ID_DOK_MAGAZYNOWEGO = {}", id);
             return id;
         },
         [&](ref id) { db.call("HX_UsunRemanent", company, id, guest); }},
        {"HX_NadajNumerDokMag", "EDokMag",
         [&] {
             const ref id = issue({{cement}});
             db.execute("update DOKUMENT_MAGAZYNOWY set NUMER = {} where ID_DOK_MAGAZYNOWEGO = {}", numbering::pending, id);
             return id;
         },
         [&](ref id) { db.call("HX_NadajNumerDokMag", id, "X/1"); }},
        {"QZ_ZerujStan", "Konfig", none, [&](ref) { db.call("QZ_ZerujStan", 1); }},
        {"HX_PrzeliczPozDokAlgorytmem", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("HX_PrzeliczPozDokAlgorytmem", id, 1, "Brutto", ""); }},
        {"HX_GrupowaZmianaCenyDomPZ", "EDokMag",
         [&] {
             const ref id = receipt({{cement}});
             change(id, guest);
             return id;
         },
         [&](ref id) { db.call("HX_GrupowaZmianaCenyDomPZ", id, 11, guest); }},

        {"HX_ZmienCeneDomPZ", "EDokMag",
         [&] {
             const ref id = receipt({{cement}});
             change(id, guest);
             return id;
         },
         [&](ref id) { db.call("HX_ZmienCeneDomPZ", positions(id)[0]); }},
        {"HX_PowiazKodEgzRozch", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("HX_PowiazKodEgzRozch", 1, positions(id)[0], "A1"); }},

        // --- Through an invoice
        {"QZ_DodajWTleDokumentMagazynowy", "DDokMag", [&] { return openInvoice(); },
         [&](ref id) {
             db.run(call(QZ_DodajWTleDokumentMagazynowy{.company = company,
                                                        .invoice = id,
                                                        .warehouse = mainWarehouse,
                                                        .day = TODAY(),
                                                        .type = type::WZ,
                                                        .contractor = customer,
                                                        .issue = true,
                                                        .kind = "WZ",
                                                        .valuation = "S",
                                                        .mode = "Netto",
                                                        .user = guest}));
         }},
        {"QZ_AnulujDokumentHandlowy", "UDokMag", [&] { return invoice(); }, [&](ref id) { biller.remove(id, false, guest); }},
        {"HX_DodajKorekteDokHandl", "DDokHandl", [&] { return invoice(); }, [&](ref id) { biller.correct(id, guest); }},
        {"HX_DodajKorekteDokHandl", "KorDokHandl", [&] { return invoice(); }, [&](ref id) { biller.correct(id, guest); }},
        {"QZ_ZatwierdzZmianePozycji", "KorDokHandlIlosc",
         [&] {
             return biller.correct(biller.invoice({{cement, 2}}, {.type = type::FZ}), guest);
         },
         [&](ref id) { setQuantity(biller.positions(id)[0], 1); }},
        {"HX_ZmniejszZaliczke", "KorDokHandlCena",
         [&] {
             return biller.correct(biller.advance({{paint, 1, 123}}, 123), guest);
         },
         [&](ref id) { db.call("HX_ZmniejszZaliczke", id, guest, 100); }},
        {"HX_PoprawKorekteDokHandl", "EDokHandl", [&] { return invoiceCorrection(); }, [&](ref id) { biller.change(id, guest); }},
        {"HX_UsunKorekteDokHandl", "UDokHandl", [&] { return invoiceCorrection(); }, [&](ref id) { biller.remove(id, false, guest); }},
        {"HX_UsunKorekteDokHandl", "KorDokHandlIlosc", [&] { return invoiceCorrection(); },
         [&](ref id) { biller.remove(id, false, guest); }},
        {"HX_ZmienNaglowekDokHandl", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) { retype(id, [](auto& typed) { typed.ID_KONTRAHENTA = regularCustomer; }); }},
        {"HX_ZmienNaglowekDokHandl", "EDokMag",
         [&] {
             const ref id = inReverse(changedInvoice());
             retype(id, [](auto& typed) { typed.ODWROTNY = 1; });
             db.call("HX_UstawOdwrotneObciazenie", id, 0);
             return id;
         },
         [&](ref id) { retype(id, [](auto& typed) { typed.ODWROTNY = 0; }); }},
        {"HX_UstawOdwrotneObciazenie", "EDokMag", [&] { return inReverse(changedInvoice()); },
         [&](ref id) { db.call("HX_UstawOdwrotneObciazenie", id, 0); }},
        {"HX_RabatDokumentuNaPozycje", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) { db.call("HX_RabatDokumentuNaPozycje", id, 0, -5); }},
        {"HX_GrupowaZmianaCeny", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) {
             db.run(call(
                 HX_GrupowaZmianaCeny{.positions = 24, .invoice = id, .mode = "Netto", .operation = "rabat", .user = guest, .value = 5}));
         }},
        {"HX_PrzeliczCenyWalutoweDokHan", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) { db.call("HX_PrzeliczCenyWalutoweDokHan", id, "Netto", 4, 5, 2); }},
        {"HX_PrzeliczPozDokAlgorytmem", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) { db.call("HX_PrzeliczPozDokAlgorytmem", id, 2, "Brutto", ""); }},
        {"WU_UstawCenyAktualneDM_DH", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) { db.call("WU_UstawCenyAktualneDM_DH", id, guest, 2, 0); }},
        {"WU_UstawCenyAktualneDM_DH", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("WU_UstawCenyAktualneDM_DH", id, guest, 1, 0); }},
        {"HX_GrupowaZmianaCenyPozycji", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) { db.call("HX_GrupowaZmianaCenyPozycji", "kwota", 2, guest, id, 24, "Netto"); }},
        {"QZ_ZatwierdzZmianePozycji", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) { setQuantity(biller.positions(id)[0], 1); }},
        {"HX_PowielDokHandl", "DDokMag", [&] { return invoice(); },
         [&](ref id) { db.call("HX_PowielDokHandl", mainWarehouse, guest, id, TODAY()); }},
        {"WU_UtworzWZdoFzal", "DDokMag",
         [&] {
             return biller.advance({{paint, 1, 123}}, 123);
         },
         [&](ref id) { db.call("WU_UtworzWZdoFzal", company, customer, id, TODAY(), guest, 1, "", 0, 0); }},

        {"HX_ZatwierdzKorekteDokHandl", "DDokFinKas",
         [&] {
             const ref id = biller.correct(biller.invoice({{cement, 2}}, {.paymentForm = "gotówka"}), guest);
             setQuantity(biller.positions(id)[0], 1);
             return id;
         },
         [&](ref id) { biller.approve(id); }},
        {"WU_PowielDokHandlowy", "DDokMag", [&] { return biller.invoice({{paint}}, {.registration = invoices::pattern}); },
         [&](ref id) {
             db.run(call(WU_PowielDokHandlowy{
                 .company = company, .contractor = customer, .invoice = openInvoice(), .first = id, .day = TODAY(), .user = guest}));
         }},
        {"QZ_DodajDokumentHandlowy", "DDokMag", [&] { return openIssue(); },
         [&](ref id) {
             db.run(call(QZ_DodajDokumentHandlowy{.type = type::FV,
                                                  .number = "F/1",
                                                  .company = company,
                                                  .warehouse = mainWarehouse,
                                                  .issueDay = TODAY(),
                                                  .saleDay = TODAY(),
                                                  .contractor = customer,
                                                  .mode = "Netto",
                                                  .document = id,
                                                  .user = guest}));
         }},
        {"HX_ZatwierdzDetalTylkoWZ", "DDokMag",
         [&] {
             const ref id = openInvoice();
             biller.add(id, {transport});
             return id;
         },
         [&](ref id) {
             db.run(call(HX_ZatwierdzDetalTylkoWZ{.invoice = id,
                                                  .company = company,
                                                  .issueDay = TODAY(),
                                                  .saleDay = TODAY(),
                                                  .contractor = customer,
                                                  .mode = "Netto",
                                                  .user = guest}));
         }},
        {"HX_CofnijOdwrotneObciazenie", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("HX_CofnijOdwrotneObciazenie", id); }},
        {"HX_ZmienVatDlaTypuDokHandl", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("HX_ZmienVatDlaTypuDokHandl", id, "", "FV", TODAY()); }},

        // --- Other ways in
        {"WU_SCHOWEK_DodajZaznaczonePozycje", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("WU_SCHOWEK_DodajZaznaczonePozycje", "DM", id, guest, 1, 0); }},
        {"WU_SCHOWEK_DodajZaznaczonePozycje", "EDokMag", [&] { return changedInvoice(); },
         [&](ref id) { db.call("WU_SCHOWEK_DodajZaznaczonePozycje", "DH", id, guest, 1, 0); }},
        {"WU_SCHOWEK_PrzeniesPozycjeNaDokument", "EDokMag",
         [&] {
             keepOnClipboard();
             return changedIssue();
         },
         [&](ref id) { paste("DM", id); }},
        {"WU_SCHOWEK_PrzeniesPozycjeNaDokument", "DDokMag",
         [&] {
             keepOnClipboard();
             return openInvoice();
         },
         [&](ref id) { paste("DH", id); }},
        {"HX_BuforNaDokument", "EDokMag", [&] { return changedIssue(); }, [&](ref id) { transmit(transmission(1), id, 1); }},
        {"HX_BuforNaDokument", "DDokMag", [&] { return openInvoice(); }, [&](ref id) { transmit(transmission(4), id, 4); }},
        {"HX_BuforNaDokumentWeryfikacja_Start", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("HX_BuforNaDokumentWeryfikacja_Start", transmission(1), id, guest); }},
        {"HX_BuforNaDokumentWeryfikacja_Koniec", "EDokMag",
         [&] {
             const ref id = changedIssue(), buffer = transmission(1);
             db.call("HX_BuforNaDokumentWeryfikacja_Start", buffer, id, guest);
             return buffer;
         },
         [&](ref buffer) { db.call("HX_BuforNaDokumentWeryfikacja_Koniec", 0, buffer, guest, 0); }},
        {"HX_OpakowaniaNaDokumenty", "DDokMag",
         [&] {
             const ref id = issue({{bricks, 900}});
             markFor(guest, 103, pallet, id);
             return id;
         },
         [&](ref id) { db.call("HX_OpakowaniaNaDokumenty", company, 1, id, TODAY(), guest); }},
        {"HX_PZdlaRO", "DDokMag",
         [&] {
             const ref id = document(type::RO, {{pallet, 5}});
             markFor(guest, 1, id);
             return id;
         },
         [&](ref) {
             db.run(call(HX_PZdlaRO{.company = company,
                                    .warehouse = mainWarehouse,
                                    .user = guest,
                                    .marks = 1,
                                    .day = TODAY(),
                                    .quantity = 1,
                                    .mode = "Netto"}));
         }},
        {"HX_FakturadlaRO", "DDokMag",
         [&] {
             receipt({{palletGoods, 5}});
             markFor(guest, 1, document(type::RO, {{pallet, 5}}));
             return ref();
         },
         [&](ref) {
             db.run(call(HX_FakturadlaRO{.company = company, .warehouse = mainWarehouse, .user = guest, .marks = 1, .day = TODAY()}));
         }},
        {"HX_ArtykulyWiazaneNaDokument", "DDokMag",
         [&] {
             db.execute("insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_WIAZ, RODZAJ) values ({}, {}, 1, 1, 'T')",
                        cement, paint);
             markFor(guest, 103, paint);
             return openIssue();
         },
         [&](ref id) {
             db.run(call(HX_ArtykulyWiazaneNaDokument{.company = company,
                                                      .warehouse = mainWarehouse,
                                                      .family = 1,
                                                      .document = id,
                                                      .contractor = customer,
                                                      .day = TODAY(),
                                                      .user = guest}));
         }},
        {"WU_DodajPozycjeZamowieniaNaDok", "EDokMag", [&] { return changedIssue(); },
         [&](ref id) { db.call("WU_DodajPozycjeZamowieniaNaDok", order({{paint}}), id, TODAY(), 1, 1, guest); }},
        {"QZ_RealizacjaZamowien", "DDokMag",
         [&] {
             const ref id = order({{paint}});
             for (const auto& [position] :
                  db.select<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", id))
                 markFor(guest, MarkKind::positionsToRealize, position);
             db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI = 1 where ID_ZAMOWIENIA = {}", id);
             return id;
         },
         [&](ref id) {
             db.call("QZ_RealizacjaZamowien", openInvoice(), id, "w", TODAY(), customer, "Netto", company, mainWarehouse, guest);
         }},
        {"WU_RealizacjaZamowieniawCalosci", "DDokMag", [&] { return order({{paint}}); },
         [&](ref id) {
             db.call("WU_RealizacjaZamowieniawCalosci", db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA = {}", id),
                     openInvoice(), company, mainWarehouse, guest);
         }},

        // --- Cash
        {"HX_GenerujRozliczenieDokumentuHandlowego", "DDokFinKas",
         [&] {
             const ref id = invoice();
             db.execute("update DOKUMENT_HANDLOWY set FORMA_PLATNOSCI = 'gotówka' where ID_DOKUMENTU_HANDLOWEGO = {}", id);
             return id;
         },
         [&](ref id) { db.run(call(HX_GenerujRozliczenieDokumentuHandlowego{.invoice = id, .amount = 10, .till = till, .user = guest})); }},
        {"HX_DodajZaliczke", "DDokFinKas", [&] { return order({{paint}}); }, [&](ref id) { biller.payInAdvance(id, 10, guest); }},
        {"HX_ZwrocNadplate", "DDokFinKas", [&] { return biller.prepayment(100); },
         [&](ref id) { db.call("HX_ZwrocNadplate", id, 50, 0, "gotówka", TODAY(), till, guest); }},
        {"HX_RozliczZaplatyRozrachunku", "DDokFinKas",
         [&] {
             const auto id = db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", invoice());
             db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, ID_UZYTKOWNIKA, FORMA_PLAT, KWOTA, SYM_WAL, PRZELICZNIK_WAL)"
                        " values ({}, {}, 'gotówka', 10, '', 1)",
                        id, guest);
             return id;
         },
         [&](ref id) { db.call("HX_RozliczZaplatyRozrachunku", id, TODAY(), till, guest, 0); }},
    };
    std::set<std::string> watched;
    for (const Step& step : steps) {
        watched.insert(std::string(step.procedure));
        for (const bool lacks : {true, false}) {
            grantAllBut(lacks ? step.right : "");
            const std::string why = refusalOf([&] {
                const ref id = step.prepare();
                byGuest([&] { step.work(id); });
            });
            if (lacks) EXPECT_THAT(why, testing::HasSubstr(nameOfRight(step.right))) << step.procedure;
            else EXPECT_EQ(why, "") << step.procedure << " with every right";
        }
    }
    watched.insert("WU_GenerujDokSeryjne");  // below
    for (const text group : {ofInvoices, givingUp, describing, elsewhere})
        for (const std::string& name : split(replaced(std::string(group), "\n", " "), ' '))
            if (!name.empty()) watched.insert(name);
    std::string unwatched;
    for (const auto& [name, subject] : registeredProcedures())
        if (std::ranges::count(ofDocuments, subject)
            && std::ranges::none_of(watched, [&](const std::string& known) { return same(known, name); }))
            unwatched += name + "\n";
    EXPECT_EQ(unwatched, "") << "A procedure that touches a warehouse or a cash document is a line in `steps`, any other one a word above.";
}

// One that is refused is logged with the reason, and the next goes on.
TEST_F(Missing, ASerialDocumentIsMadeOnlyByWhoMayAddItsGoodsAndTakeItsCash)
{
    const ref pattern = biller.invoice({{cement}}, {.paymentForm = "gotówka", .registration = invoices::pattern});
    const auto generate = [&] {
        ref made;
        byGuest([&] { made = db.value<ref>(call(WU_GenerujDokSeryjne{.user = guest, .pattern = pattern, .day = TODAY(), .pay = true})); });
        return made ? "made" : db.value<std::string>("select OPIS from LOG_WYKONANIA order by ID_LOGU desc");
    };
    for (const text missing : {"DDokMag", "DDokFinKas"}) {
        grantAllBut(missing);
        EXPECT_THAT(generate(), testing::HasSubstr(nameOfRight(missing)));
    }
    grantAllBut("");
    EXPECT_EQ(generate(), "made");
}

// Each half of a transfer lies in a warehouse of its own.
TEST_F(Missing, ATransferTakesTheRightToItsReceiptToo)
{
    const auto send = [&](bool deferred) {
        return refusalOf([&] {
            const ref id = open(type::MW, {.user = guest});
            add(id, {cement});
            byGuest([&] { approve(id, deferred); });
        });
    };
    grantAllBut("DDokMag");
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, 'DDokMag', {})", guest, mainWarehouse);
    forgetRights();
    EXPECT_THAT(send(false), AllOf(testing::HasSubstr("w magazynie docelowym"), testing::HasSubstr("Masz je tylko dla: Magazyn główny")));
    EXPECT_EQ(send(true), "") << "who may defer it leaves it to the others";
    db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA = {} and KOD = 'DokMagMMOdlozony'", guest);
    forgetRights();
    EXPECT_THAT(send(true), testing::HasSubstr("w magazynie docelowym"));
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA, ID_TYPU) select {}, 'DDokMag', {}, ID_TYPU"
               " from TYP_DOKUMENTU_MAGAZYNOWEGO",
               guest, mainWarehouse);
    forgetRights();
    EXPECT_THAT(send(false), testing::ContainsRegex("Masz je tylko dla: Magazyn główny, .* i jeszcze [0-9]+$"));
}

TEST_F(Missing, AnInvoiceOfServicesNeedsNoRightToGoods)
{
    grantAllBut("");
    db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA = {} and KOD in ('DDokMag', 'EDokMag', 'UDokMag')", guest);
    forgetRights();
    const auto sold = [&](ref article) { return refusalOf([&] { byGuest([&] { biller.invoice({{article}}, {.user = guest}); }); }); };
    EXPECT_EQ(sold(transport), "");
    EXPECT_THAT(sold(cement), testing::HasSubstr(nameOfRight("DDokMag")));

    const ref service = biller.invoice({{transport, 2}}), done = biller.documents(service)[0];
    const auto changed = [&] {
        return refusalOf([&] {
            byGuest([&] {
                biller.change(service, guest);
                setQuantity(biller.positions(service)[0], 1);
                biller.approve(service);
                biller.remove(service, false, guest);
            });
        });
    };
    EXPECT_EQ(changed(), "");
    db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZABLOKOWANY = 1 where ID_DOK_MAGAZYNOWEGO = {}", done);
    EXPECT_THAT(changed(), testing::HasSubstr(nameOfRight("EDokMag")));
}

TEST_F(Missing, TheCorrectionOfAnInvoiceNeedsNoRightToGoodsUntilSomebodyBlocksThem)
{
    grantAllBut("");
    db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA = {} and KOD in ('DDokMag', 'EDokMag', 'UDokMag')", guest);
    forgetRights();
    const ref sold = invoice();
    db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZAKSIEGOWANY = 1 where ID_DOKUMENTU_HANDLOWEGO = {}", sold);
    const auto corrected = [&](bool blocked) {
        return refusalOf([&] {
            byGuest([&] {
                const ref id = biller.correct(sold, guest);
                setQuantity(biller.positions(id)[0], 1);
                biller.approve(id);
                if (blocked) db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZABLOKOWANY = 1 where ID_DOKUMENTU_HANDLOWEGO = {}", id);
                biller.change(id, guest);
                biller.approve(id);
                biller.remove(id, false, guest);
            });
        });
    };
    EXPECT_EQ(corrected(false), "");
    EXPECT_THAT(corrected(true), testing::HasSubstr(nameOfRight("EDokMag")));
    const ref others = invoiceCorrection();
    db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA = {} and KOD = 'KorDokHandl'", guest);
    forgetRights();
    EXPECT_THAT(refusalOf([&] { byGuest([&] { biller.remove(others, false, guest); }); }), testing::HasSubstr(nameOfRight("UDokMag")));
}

TEST_F(Missing, ACorrectionIsDeletedByWhoMayCorrectTheQuantitiesThatItHasChanged)
{
    grantAllBut("KorDokHandlIlosc");
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, 'KorDokHandlIlosc', {})", guest, mainWarehouse);
    forgetRights();
    const ref elsewhere = article("Klej", "Towar", secondWarehouse);
    receipt({{elsewhere, 9}}, {.warehouse = secondWarehouse});
    const auto deleted = [&](std::size_t line, text changes) {
        const ref id = biller.correct(biller.invoice({{cement, 2}, {elsewhere, 2}}));
        updatePosition(biller.positions(id).at(line), std::string(changes));
        biller.approve(id);
        return refusalOf([&] { byGuest([&] { biller.remove(id, false, guest); }); });
    };
    EXPECT_EQ(deleted(0, "ILOSC = 1"), "");
    EXPECT_EQ(deleted(1, "CENA_NETTO = 1, CENA_BRUTTO = 1.23"), "") << "where it has changed prices alone";
    EXPECT_THAT(deleted(1, "ILOSC = 1"), testing::HasSubstr(nameOfRight("KorDokHandlIlosc")));
}

// What somebody else has blocked or posted stays so, whichever way leads there; prices of goods that an invoice takes up are its own.
TEST_F(Missing, AnInvoiceIsNoWayAroundABlockButPricesWhatItTakesUp)
{
    const ref owned = invoice(), goods = biller.documents(owned)[0];
    db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZAKSIEGOWANY = 1 where ID_DOK_MAGAZYNOWEGO = {}", goods);
    grantAllBut("EDokMagKsieg");
    const auto byInvoice = [&](const std::function<void()>& work) {
        return refusalOf([&] {
            biller.change(owned, guest);
            byGuest(work);
        });
    };
    EXPECT_THAT(byInvoice([&] { setQuantity(positions(goods)[0], 1); }), testing::HasSubstr("zaksięgowanych"));
    EXPECT_THAT(byInvoice([&] { db.call("WU_UstawCenyAktualneDM_DH", owned, guest, 2, 0); }), testing::HasSubstr("zaksięgowanych"));
    EXPECT_EQ(byInvoice([&] { retype(owned, [](auto& typed) { typed.UWAGI = "Pilne"; }); }), "");
    EXPECT_EQ(byInvoice([&] { biller.add(owned, {paint}); }), "") << "new goods have a document of their own";

    const ref posted = issue({{paint, 2}});
    db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZAKSIEGOWANY = 1 where ID_DOK_MAGAZYNOWEGO = {}", posted);
    const auto onNew = [&](const std::function<void(ref)>& work) {
        return refusalOf([&] {
            const ref id = openInvoice();
            byGuest([&] {
                db.call("QZ_DolaczWZdoDokumentuHandlowego", id, posted, guest);
                work(id);
            });
        });
    };
    EXPECT_EQ(onNew([&](ref id) { db.call("HX_RabatDokumentuNaPozycje", id, 0, -5); }), "");
    EXPECT_THAT(onNew([&](ref) { setQuantity(positions(posted)[0], 1); }), testing::HasSubstr("zaksięgowanych"));
}

// The other side of it: what belongs to adding asks for nothing but the right to add.
TEST_F(Missing, WhoMayOnlyAddDocumentsIsNotHeldUpAtIt)
{
    db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA = {}", guest);
    for (const text right : {"DDokMag", "DDokHandl"})
        db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
    forgetRights();
    const auto byAdministrator = [&](const std::function<ref()>& work) {
        const WorkingAs other{administrator};
        worksAs = biller.worksAs = administrator;
        const ref made = work();
        worksAs = biller.worksAs = guest;
        return made;
    };
    const auto takeOver = [&](text table, const std::function<ref()>& begin) {
        const ref id = byAdministrator(begin);
        db.execute("delete from BLOKADA");  // the program that held it is gone
        db.call("HX_PrzejmijBlokade", table, id, guest);
        return id;
    };
    const std::pair<text, std::function<void()>> works[] = {
        {"an issue is corrected while it is entered",
         [&] {
             const ref id = openIssue();
             add(id, {paint, 2});
             setQuantity(positions(id)[0], 1);
             db.call("QZ_AnulujPozycje", positions(id)[1], "R", "T", "");
             approve(id);
         }},
        {"an issue is given up", [&] { remove(openIssue(), guest); }},
        {"an invoice is corrected while it is entered",
         [&] {
             const ref id = openInvoice();
             biller.add(id, {cement, 2});
             biller.add(id, {transport});
             setQuantity(biller.positions(id)[0], 1);
             retype(id, [](auto& typed) { typed.ID_KONTRAHENTA = regularCustomer; });
             db.call("HX_RabatDokumentuNaPozycje", id, 0, -5);
             db.call("QZ_AnulujPozycje", biller.positions(id)[1], "R", "T", "");
             biller.approve(id);
         }},
        {"an invoice takes up somebody else's issue",
         [&] {
             const ref goods = byAdministrator([&] { return issue({{cement, 2}}); });
             biller.invoiceOf({goods}, {.user = guest});
         }},
        {"an invoice with somebody else's issue is given up",
         [&] {
             const ref goods = byAdministrator([&] { return issue({{cement, 2}}); });
             const ref id = openInvoice();
             biller.add(id, {paint});
             db.call("QZ_DolaczWZdoDokumentuHandlowego", id, goods, guest);
             biller.cancel(id);
         }},
        {"a deferred transfer is received",
         [&] {
             const ref sent = byAdministrator([&] { return transfer({{paint}}, {.deferred = true}); });
             db.call("HX_ZatwierdzOdlozonyMP", company,
                     db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", sent), guest, 0, 0, 1);
         }},
        {"somebody's new issue is finished after a crash",
         [&] {
             const ref left = takeOver("DOKUMENT_MAGAZYNOWY", [&] {
                 const ref id = open(type::WZ);
                 add(id, {cement});
                 return id;
             });
             add(left, {paint});
             approve(left);
         }},
        {"somebody's new invoice is given up after a crash",
         [&] {
             const ref left = takeOver("DOKUMENT_HANDLOWY", [&] {
                 const ref id = biller.open();
                 biller.add(id, {cement});
                 return id;
             });
             biller.cancel(left);
         }},
        {"somebody's change is given up after a crash",
         [&] {
             const ref left = takeOver("DOKUMENT_MAGAZYNOWY", [&] {
                 const ref id = issue({{cement, 2}});
                 change(id);
                 return id;
             });
             cancel(left);
         }},
    };
    for (const auto& [name, work] : works) EXPECT_EQ(refusalOf([&] { byGuest(work); }), "") << name;
}
