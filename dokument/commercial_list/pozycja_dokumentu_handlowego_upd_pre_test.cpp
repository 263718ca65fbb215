#include "dokument/commercial.hpp"
#include "dokument/frame/positioncommands.hpp"
#include "dokument/frame/positionreader.hpp"
#include "dokument/warehouse/fixture.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_handlowy.hpp"

using namespace sample;

namespace {

// As little as a commercial form needs around the shared components.
class PositionsOfInvoice final : public WINDOWMANAGER {
public:
    explicit PositionsOfInvoice(bool locked) : WINDOWMANAGER("PositionsOfInvoice", "Faktura"), locked(locked)
    {
        layout(column(Positions.searchRow(), Reader, Positions.Rows, row(Positions.buttons(), Commands)));
        FirstField = &Positions.Rows;
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        Positions.refresh();
    }
    void Reset() override { Positions.setAccess({.viewing = false, .open = true, .describe = true, .change = !locked, .add = !locked}); }
    const bool locked;
    const FormMode mode = FormMode::create;
    FormSlots Slots{*this, {"XGHO", MarkKind::commercialDocuments, MarkKind::commercialPositions, DOKH.ID_DOKUMENTU_HANDLOWEGO, mode}};
    PositionList Positions{
        *this,
        {.family = DocumentFamily::commercial, .mode = mode, .columns = {{"Lp", POZDOKMAGV.ID_POZ_DOK_MAG}, {"Nazwa", POZDOKMAGV.NAZWA}}}};
    PositionCommands Commands{*this, Positions};
    PositionReader Reader{*this, Positions, Slots};
};

class InvoicePositions : public PositionTest {
protected:
    void TearDown() override
    {
        cancelInvoice();
        PositionTest::TearDown();
    }
    void beginInvoice(text signature, text columns = "")
    {
        cancelInvoice();
        db.execute(
            "insert into DOKUMENT_HANDLOWY (ID_FIRMY, ID_MAGAZYNU, ID_TYPU, TYP_DOKUMENTU, NUMER, DATA_WYSTAWIENIA, DATA_SPRZEDAZY, DATA_WPLYWU,"
            " ID_KONTRAHENTA, ID_PLATNIKA, OBLICZANIE_WG_CEN, FLAGA_STANU, SEMAFOR, ID_UZYTKOWNIKA) select ID_FIRMY, {}, ID_TYPU, TYP_DOKUMENTU, '<auto>',"
            " {}, {}, {}, {}, {}, 'Netto', 1, {}, {} from TYP_DOKUMENTU_HANDLOWEGO where SYGNATURA={}",
            mainWarehouse, today, today - 1, today - 2, customer, customer, administrator, administrator, signature);
        invoice = db.lastId();
        if (!columns.empty())
            db.execute("update DOKUMENT_HANDLOWY set " + std::string(columns) + " where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    }
    void cancelInvoice()
    {
        if (!invoice) return;
        db.run(::call(QZ_AnulujDokumentHandlowy{.invoice = invoice, .action = "Upd", .user = administrator}));
        CZYSCDMFAKTURY(std::exchange(invoice, 0));
    }
    void addType(text signature, text kind)
    {
        db.execute("insert into TYP_DOKUMENTU_HANDLOWEGO (ID_FIRMY, SYGNATURA, TYP_DOKUMENTU) select {}, {}, {}"
                   " where not exists (select 1 from TYP_DOKUMENTU_HANDLOWEGO where SYGNATURA={})",
                   company, signature, kind, signature);
    }
    void onInvoice(byte request, ArticleSource source, ref article = 0, decimal quantity = 0, byte retail = 0)
    {
        call(request, [=, this] {
            DOKH.read(invoice);
            PozostalyLimitKupiecki.amounts.fill(unlimitedCredit);
            KontekstPozycjiDokumentu = {DocumentFamily::commercial, 0};
            POZYCJA_DOKUMENTU_HANDLOWEGO_UPD_PRE(FormMode::create, source,
                                                 {.article = article, .quantity = Quantity::inUsualUnits(quantity)}, retail);
        });
    }
    void add(ref article, decimal quantity = 1, byte retail = 0)
    {
        onInvoice(insertRecord, ArticleSource::buffer, article, quantity, retail);
    }
    void choose(text article, byte retail = 0)
    {
        onInvoice(insertRecord, ArticleSource::list, 0, 0, retail);
        desk.keys(article);
        desk.key(Key::Enter);
    }
    void openList(bool locked = false)
    {
        desk.open([=, this] {
            DOKH.read(invoice);
            PozostalyLimitKupiecki.amounts.fill(unlimitedCredit);
            PositionsOfInvoice{locked}.Run();
        });
    }
    std::string positions(text columns)
    {
        return shown(db.query("select " + std::string(columns)
                                  + " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={} order by ID_POZ_DOK_MAG",
                              invoice));
    }
    std::string documents()
    {
        return shown(db.query(
            "select t.SYGNATURA, d.RODZAJ_DOKUMENTU, d.ID_MAGAZYNU, {} - d.DATA, (select count(*) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
            " where p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY d join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU = d.ID_TYPU"
            " where d.ID_DOKUMENTU_HANDLOWEGO={} order by d.ID_DOK_MAGAZYNOWEGO",
            today, invoice));
    }

    const date today = Company::today();
    ref invoice;
};

}

TEST_F(InvoicePositions, EachWarehouseHasOneDocumentForGoodsAndOneForServices)
{
    const ref elsewhere = clerk.article("Klej", "Towar", secondWarehouse);
    clerk.receipt({{elsewhere, 5}}, {.warehouse = secondWarehouse});
    beginInvoice("FV");
    for (ref article : {cement, transport, pallet, elsewhere, paint}) add(article, 2);
    EXPECT_EQ(documents(), "WZ|WZ|1|1|3; SU|WZ|1|1|1; WZ|WZ|2|1|1");
    EXPECT_EQ(clerk.available(cement), 148);
    beginInvoice("FZ");
    EXPECT_EQ(clerk.available(cement), 150);
    for (ref article : {paint, cable}) add(article);
    EXPECT_EQ(documents() + " " + positions("RODZAJ_POZYCJI, CENA_NETTO"), "PZ|PZ|1|2|2 P|60; P|2");
}

TEST_F(InvoicePositions, NoDocumentIsMadeWithoutItsTypeOrTheRight)
{
    beginInvoice("FV");
    db.execute("update TYP_DOKUMENTU_MAGAZYNOWEGO set SYGNATURA='XX' where SYGNATURA='SU'");
    add(transport);
    desk.answer("Brak zdefiniowanego typu dokumentu magazynowego WZ/SU!");
    loginWith({"DDokHandl"});
    add(cement);
    desk.answer("Brak uprawnień na dodawanie dokumentów wybranego typu!");
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(documents(), "");
}

TEST_F(InvoicePositions, DocumentDecidesVatAndPrices)
{
    addType("FR", "z");
    addType("FZUE", "z");
    changeArticle(paint, "ODWROTNY=1, VAT_ZAKUPU='8', DOMYSLNY_VAT_ZA_GRANICA=0");
    db.execute("update KONTRAHENT set VAT_CZYNNY=1");
    const std::string euro = "DOK_WAL=1, SYM_WAL='EUR', PRZELICZNIK_WAL=4, PRZELICZNIK_WAL_PZ=4";
    const struct {
        text type;
        std::string header;
        text expected;
    } cases[] = {
        {"FV", "", "23|100|123|0|0"},    {"FV", "ODWROTNY=1", "--|100|100|0|0"},
        {"FV", euro, "0|100|100|25|25"}, {"FV", euro + ", DOK_WAL_KRAJOWY=1", "23|100|123|25|30.75"},
        {"FZ", "", "8|60|64.8|0|0"},     {"FZUE", euro + ", TROJSTRONNY_UE=1", "0|60|60|15|15"},
        {"FR", "", "7|60|64.2|0|0"},     {"FR", sqlText("DATA_WYSTAWIENIA={}", dateOf(2010, 12, 31)), "6|60|63.6|0|0"},
    };
    for (const auto& c : cases) {
        beginInvoice(c.type, c.header);
        add(paint);
        EXPECT_EQ(positions("KOD_VAT, CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL"), c.expected) << c.type << c.header;
    }
}

TEST_F(InvoicePositions, RepeatedArticleIsAskedAboutOnlyWhenChosenFromTheList)
{
    beginInvoice("FV");
    add(cement, 1);
    add(cement, 2);
    choose("Cement portlandzki 25");
    desk.answer("Towar/Usługa występuje już na dokumencie.", "Popraw");
    desk.fill("Ilość", "7");
    desk.key(Key::F10);
    EXPECT_EQ(positions("ILOSC"), "1; 7");
    set("u", "DetalPozPoPoz", "Tak");
    choose("Cement portlandzki 25", 1);
    desk.key(Key::F10);
    EXPECT_EQ(positions("ILOSC"), "1; 7; 1");
}

TEST_F(InvoicePositions, PositionJustAttachedIsNotDeletedAndChangedOnlyAfterAQuestion)
{
    beginInvoice("FV");
    add(cement, 3);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set FLAGA_STANU=10 where ID_POZ_DOK_MAG={}", position);
    onInvoice(deleteRecord, ArticleSource::list);
    desk.answer("Nie można usuwać pozycji dokumentu magazynowego zaraz jego podpięciu!");
    onInvoice(changeRecord, ArticleSource::list);
    desk.answer("można zmienić tylko cenę", "Nie");
    EXPECT_EQ(response, cancelled);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set FLAGA_STANU=1 where ID_POZ_DOK_MAG={}", position);
    onInvoice(deleteRecord, ArticleSource::buffer);
    EXPECT_EQ(positions("ILOSC"), "");
}

TEST_F(InvoicePositions, SlotsOfTheFormAndOfTheRetailDeskRunApart)
{
    db.execute("create table TRACE (LINE text)");
    for (text code : {"XGHODYD1", "XGHODYD2", "XGHOAYA2", "XGHSDYD2", "XGHSAYD2"})
        slot(code, sqlText("insert into TRACE values ({} || ' ' || $RodzajDokHan || $IdArtykulu)", code));
    slot("XGHSDYD1", sqlText("select $IdArtykulu <> {}", paint));
    beginInvoice("FV");
    add(cement);
    add(paint, 1, 1);
    add(cable, 1, 1);
    EXPECT_EQ(shown(db.query("select LINE from TRACE order by rowid")), "XGHODYD2 FV1; XGHOAYA2 FV1; XGHSDYD2 FV3");
    EXPECT_EQ(positions("ID_ARTYKULU"), "1; 3");
}

TEST_F(InvoicePositions, ListAndReaderServeAnInvoiceInACurrency)
{
    beginInvoice("FV", "DOK_WAL=1, DOK_WAL_KRAJOWY=1, SYM_WAL='EUR', PRZELICZNIK_WAL=4, PRZELICZNIK_WAL_PZ=4");
    add(transport);
    openList();
    desk.scan(cementBarcode);
    desk.scan(cementBarcode);
    desk.key(Key::Shift + Key::Plus);
    EXPECT_EQ(positions("ILOSC, CENA_NETTO_WAL, CENA_BRUTTO_WAL"), "1|37.5|46.13; 3|5|6.15");
    desk.choose("Transport");
    desk.key(Key::Space);
    desk.key(Key::Delete);
    desk.answer("Czy usunąć zaznaczone pozycje dokumentu?", "Tak");
    EXPECT_EQ(desk.rows("Lp", {"Lp", "Nazwa"}), "1 | Cement portlandzki 25 kg\n");
    desk.key(Key::Esc);
    openList(true);
    desk.scan(cementBarcode);
    EXPECT_EQ(positions("ILOSC"), "3");
    desk.key(Key::Esc);
}

// With packs as the usual unit. The label says what the whole of it costs, in złoty; the reader finds it again.
TEST_F(InvoicePositions, ALabelledPackCostsWhatItsLabelSays)
{
    set("s", "FormKodWagowy", "2?PPPPPWWWWW?");
    changeArticle(screws, "PLU=7043, ID_JEDNOSTKI_SPRZ=(select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU=2 and SKROT='op')");
    const text at20 = "2007043020000", at25 = "2007043025000", columns = "ILOSC, JEDNOSTKA, CENA_BRUTTO, CENA_BRUTTO_WAL";
    beginInvoice("FV", "DOK_WAL=1, DOK_WAL_KRAJOWY=1, SYM_WAL='EUR', PRZELICZNIK_WAL=4, PRZELICZNIK_WAL_PZ=4, OBLICZANIE_WG_CEN='Brutto'");
    openList();
    for (text label : {at25, at20}) desk.scan(label);
    EXPECT_EQ(positions(columns), "100|op|25|6.25; 100|op|20|5");
    desk.press("Tryb dodawania");
    desk.scan(at20);
    EXPECT_EQ(positions(columns), "100|op|25|6.25");
    desk.scan(at20);
    desk.answer("Nie znaleziono pozycji z artykułem o podanym kodzie kreskowym");
    desk.press("Tryb odejmowania");
    desk.scan(at20);
    EXPECT_EQ(positions(columns), "100|op|25|6.25");
    desk.key(Key::Esc);
}
