#include "dokument/warehouse/dokument_magazynowy_brw/fixture.hpp"
#include "platform/sample/invoices.hpp"

namespace {

using testing::HasSubstr;

class WarehouseDispatcher : public WarehouseList {
protected:
    // `pretend` changes the buffer alone: the checks read nothing else of the document.
    void request(
        byte what, ref document, std::function<void()> pretend = [] {})
    {
        response = 0;
        desk.open([=, this] {
            DOKMAG.read(document);
            pretend();
            GLOBALREQUEST = what;
            GLOBALRESPONSE = completed;
            DOKUMENT_MAGAZYNOWY_UPD_PRE();
            response = GLOBALRESPONSE;
        });
    }
    bool exists(ref document) { return !stored(document, "1").empty(); }
    ref otherHalf(ref transfer) { return db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", transfer); }
    std::pair<ref, ref> invoicedIssue()
    {
        auto [document, invoice] = db.select<ref, ref>("select ID_DOK_MAGAZYNOWEGO, ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY"
                                                       " where ID_DOKUMENTU_HANDLOWEGO>0 and ROZCHOD=1 order by 1 desc")
                                       .at(0);
        return {document, invoice};
    }
    bool invoiceExists(ref invoice) { return db.value<bool>("select 1 from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice); }
};

TEST_F(WarehouseDispatcher, ChecksStopARequestAndNeverLeaveItAsDone)
{
    ref document = issue("A");
    set("s", "OstrzPozDokPrzych", "Tak");
    auto kind = [](const char* signature, byte mode = 0) {
        return [=] { DOKMAG.RODZAJ_DOKUMENTU = signature, DOKMAG.TRYBREJESTRACJI = mode; };
    };
    const struct {
        byte request;
        std::function<void()> pretend;
        text told, button;
    } cases[] = {
        {changeRecord, kind("RT"), "remanentu/bilansu roboczego", ""},
        {changeRecord, kind("BO"), "tylko w trybie podglądu", "Nie"},
        {deleteRecord, kind("REM"), "Czy usunąć dokument remanentu?", "Nie"},
        {changeRecord, kind("PZ"), "Modyfikacja dokumentu przychodu", "Nie"},
        {changeRecord, kind("MP"), "MP nie będzie miała wpływu", "Nie"},
        {changeRecord, kind("MP", 10), "tylko zmniejszenie ilości", "Nie"},
        {deleteRecord, kind("MP", 10), "odłożonego w czasie jest niemożliwe", ""},
        {deleteRecord, [] { DOKMAG.DOK_KOREKTY = 1; }, "Usuwanie korekty z tego miejsca", "Nie"},
        {deleteRecord, [] { DOKMAG.ID_OST_KOREKTY = 1; }, "do którego istnieją korekty", "Nie"},
        {deleteRecord, [] { DOKMAG.DOK_KOREKTY = 1, DOKMAG.ID_DOKUMENTU_HANDLOWEGO = 1; }, "tylko od strony dokumentów handlowych", ""},
        {changeRecord, [] { DOKMAG.ID_DOKUMENTU_HANDLOWEGO = 1; }, "Czy kontynuować edycję/usuwanie", "Nie"},
        {deleteRecord, [] { DOKMAG.ID_SADU = 1; }, "poprzez usunięcie dokumentu SAD", ""},
        {deleteRecord, [] { DOKMAG.ID_FZAL_ORG = 1, DOKMAG.NUMERDH = "F1"; }, "A jest powiązany z fakturą zaliczkową F1.", "Nie"},
    };
    for (const auto& one : cases) {
        request(one.request, document, one.pretend);
        desk.answer(one.told, one.button);
        EXPECT_EQ(response, cancelled) << one.told;
    }
    EXPECT_EQ(stored(document, "FLAGA_STANU"), "0");
}

TEST_F(WarehouseDispatcher, RightsGuardReceiptsAlreadyIssuedAndApprovedTransfers)
{
    ref delivery = clerk.receipt({{sample::soldOut, 5}}), transfer = clerk.transfer({{sample::soldOut}});
    set("s", "OstrzPozDokPrzych", "Tak");
    loginWith({"ODokMag", "EDokMag"});
    request(changeRecord, delivery);
    desk.answer("Modyfikacja dokumentu przychodu", "Tak");
    desk.answer("Brak uprawnień na edycję dokumentów przychodu");
    request(changeRecord, transfer);
    desk.answer("gdy MP jest już zatwierdzony");
    request(changeRecord, clerk.transfer({{sample::soldOut}}, {.deferred = true}));
    desk.answer("dokument MP odłożony w czasie w innym magazynie", "Tak");
    EXPECT_THAT(desk.title(), HasSubstr("Edycja"));
    save();

    loginWith({"EDokMagMWZatwMP"});
    const ref posted = otherHalf(transfer);
    update(posted, "DOK_ZAKSIEGOWANY=1");
    request(changeRecord, transfer);
    desk.answer("zatwierdzony dokument MP w innym magazynie", "Tak");
    desk.answer("edycję zaksięgowanych dokumentów magazynowych.");
    EXPECT_EQ(response, cancelled);
}

TEST_F(WarehouseDispatcher, DocumentLeftOpenIsResumedAndOneHeldByAnotherRefused)
{
    ref own = clerk.open(sample::type::WZ), foreign = issue("B"), closed = issue("C");
    clerk.add(own, {sample::cement});
    clerk.change(foreign, sample::storeman);
    for (ref document : {own, closed}) {
        DOKNIEZATWQ.emplace_back().RODZAJ = 1;
        DOKNIEZATWQ.back().ID = document;
    }

    request(changeRecord, own);
    save();
    EXPECT_EQ(stored(own, "FLAGA_STANU"), "0");
    EXPECT_EQ(response, completed);

    request(changeRecord, closed);
    EXPECT_EQ(stored(closed, "FLAGA_STANU"), "2");
    save();
    EXPECT_THAT(DOKNIEZATWQ, testing::IsEmpty());

    request(changeRecord, foreign);
    desk.answer("innego użytkownika");
    EXPECT_EQ(response, cancelled);
}

TEST_F(WarehouseDispatcher, CorrectedDocumentOffersItsRemarks)
{
    ref document = issue("A");
    db.call("HX_DodajKorekteDokMag", document, Company::today(), sample::administrator, 0);
    request(changeRecord, document);
    desk.answer("istnieją korekty");
    desk.answer("Czy chcesz zmienić uwagi dokumentu?", "Tak");
    desk.keys("reklamacja");
    save();
    EXPECT_EQ(stored(document, "UWAGI"), "reklamacja");
}

TEST_F(WarehouseDispatcher, DeletesTheInvoiceTheDocumentOrBoth)
{
    const struct {
        text choice;
        bool documentStays, invoiceStays;
    } cases[] = {
        {" dokument płatności", true, false},
        {" dokument magazynowy + płatności", false, false},
        {" dokument magazynowy", false, true},
    };
    for (const auto& one : cases) {
        auto [document, invoice] = invoicedIssue();
        request(deleteRecord, document);
        desk.answer("Czy kontynuować edycję/usuwanie", "Tak");
        desk.press(one.choice);
        desk.press("Tak");
        EXPECT_EQ(std::tuple(response, exists(document), invoiceExists(invoice)),
                  std::tuple(completed, one.documentStays, one.invoiceStays))
            << one.choice;
    }
}

TEST_F(WarehouseDispatcher, AnInvoiceOverOtherDocumentsAndAFiscalReceiptStay)
{
    sample::InvoiceClerk invoices(db);
    const ref first = issue("A"), collective = invoices.invoiceOf({first, issue("B")});
    const ref receipt = invoices.invoice({{sample::cement}}, {.type = sample::type::PR}), sold = invoices.documents(receipt)[0];
    db.execute("update DOKUMENT_HANDLOWY set FISKALNY_OK=1 where ID_DOKUMENTU_HANDLOWEGO={}", receipt);
    EXPECT_THROW(invoices.remove(receipt), Refusal);
    for (auto [document, invoice] : {std::pair(first, collective), std::pair(sold, receipt)}) {
        request(deleteRecord, document);
        desk.answer("Czy kontynuować edycję/usuwanie", "Tak");
        EXPECT_EQ(desk.enabled(" dokument magazynowy + płatności"), invoice == collective);
        desk.press("Tak");
        EXPECT_EQ(std::pair(exists(document), invoiceExists(invoice)), std::pair(false, true));
    }
}

TEST_F(WarehouseDispatcher, PostedInvoiceIsNotDeletedWithoutItsRight)
{
    auto [document, invoice] = invoicedIssue();
    db.execute("update DOKUMENT_HANDLOWY set DOK_ZAKSIEGOWANY=1 where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    set("s", "OstrzEdycjiDokZafakt", "Nie");
    loginWith({"UDokMag", "UDokHandl"});
    request(deleteRecord, document);
    desk.press("Tak");
    desk.answer("nie pozwalają na usuwanie zaksięgowanych dokumentów handlowych.");
    EXPECT_TRUE(exists(document));
}

TEST_F(WarehouseDispatcher, TransferGoesWithItsOtherHalfUnlessTheCompanySaysOtherwise)
{
    for (bool fromTarget : {false, true}) {
        ref issued = clerk.transfer({{sample::cement}}), received = otherHalf(issued);
        request(deleteRecord, fromTarget ? received : issued);
        desk.answer("spowoduje usunięcie dokumentu", "Tak");
        EXPECT_EQ(std::tuple(response, exists(issued), exists(received)), std::tuple(completed, false, false));
    }
    set("s", "KasowanieMWMP", "Nie");
    ref issued = clerk.transfer({{sample::cement}}), received = otherHalf(issued);
    request(deleteRecord, issued);
    desk.answer("nie będzie miało wpływu", "Tak");
    EXPECT_EQ(std::pair(exists(issued), exists(received)), std::pair(false, true));
}

TEST_F(WarehouseDispatcher, ATransferWhoseReceiptWasDeletedIsSentAnew)
{
    set("s", "KasowanieMWMP", "Nie");
    for (bool waits : {false, true}) {
        const ref issued = clerk.transfer({{sample::cement, 5}});
        request(deleteRecord, otherHalf(issued));
        desk.answer("nie będzie miało wpływu", "Tak");
        request(changeRecord, issued);
        desk.answer("Dokument MP tego przesunięcia został usunięty", "Nie");
        request(changeRecord, issued);
        desk.answer("wystawi w magazynie docelowym nowy", "Tak");
        if (waits) desk.press("Przychód odłożony w czasie");
        save();
        if (waits) desk.answer("Tego towaru nie ma jeszcze na stanie");
        EXPECT_EQ(stored(otherHalf(issued), "TRYBREJESTRACJI"), waits ? "10" : "0");
    }
}

TEST_F(WarehouseDispatcher, TransferWhoseGoodsWereSoldKeepsBothHalves)
{
    ref article = clerk.article("Nowość");
    clerk.receipt({{article, 5}});
    ref issued = clerk.transfer({{article, 5}}), received = otherHalf(issued);
    ref arrived = db.value<ref>("select ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}", received);
    clerk.issue({{arrived, 1, 9}}, {.warehouse = sample::secondWarehouse});

    request(deleteRecord, received);
    desk.answer("spowoduje usunięcie dokumentu", "Tak");
    desk.answer("towar został rozdysponowany");
    request(deleteRecord, issued);
    desk.answer("spowoduje usunięcie dokumentu", "Tak");
    desk.answer("nie został usunięty!");
    EXPECT_EQ(std::tuple(response, exists(issued), exists(received)), std::tuple(cancelled, true, true));
}

TEST_F(WarehouseDispatcher, PackagingOfADeletedDocumentMayFollowIt)
{
    ref document = issue("A"), packaging = update(clerk.document(sample::type::RO, {{sample::pallet}}), sqlText("ID_RO={}", document));
    request(deleteRecord, document);
    desk.press("Tak");
    desk.answer("dokument RO?", "Tak");
    EXPECT_EQ(std::tuple(response, exists(document), exists(packaging)), std::tuple(completed, false, false));
}

TEST_F(WarehouseDispatcher, StockIsZeroedUnlessADocumentIsOpen)
{
    ref unfinished = clerk.open(sample::type::WZ);
    desk.open(ZERUJSTAN);
    desk.answer("Czy zakończyć pracę programu?");
    EXPECT_THAT(desk.hostEvents, testing::IsEmpty());
    EXPECT_EQ(clerk.stock(sample::cement), 150);
    clerk.cancel(unfinished);
    desk.run(ZERUJSTAN);
    EXPECT_EQ(clerk.stock(sample::cement), 0);
}

}
