#include "platform/procedures/common/keptnames.hpp"
#include "platform/testing/fixture.hpp"

namespace {

struct KeptNames : CheckedCompany {
    // More of each kind than a batch holds; the test takes them away again, as they are only headers.
    KeptNames()
    {
        const std::string many = "with recursive n(i) as (select 1 union all select i + 1 from n where i < 200) insert into ";
        db.execute(many + "DOKUMENT_MAGAZYNOWY (NUMER, ID_KONTRAHENTA, ID_KONTRAHENTA2) select 'T', iif(i > 9, {}, null), {} from n", party,
                   party);
        db.execute(
            many + "DOKUMENT_HANDLOWY (NUMER, ID_KONTRAHENTA, ID_PLATNIKA, ID_PRACOWNIKA) select 'T', iif(i > 9, {}, {}), {}, {} from n",
            party, sample::supplier, party, sample::administratorEmployee);
        db.execute(many + "ZAMOWIENIE (NUMER, ID_KONTRAHENTA) select 'T', {} from n", party);
    }
    void TearDown() override
    {
        for (std::string table : {"DOKUMENT_MAGAZYNOWY", "DOKUMENT_HANDLOWY", "ZAMOWIENIE"})
            db.execute("delete from " + table + " where NUMER = 'T'");
        CheckedCompany::TearDown();
    }
    void rename(ref contractor, text name) { db.execute("update KONTRAHENT set NAZWA = {} where ID_KONTRAHENTA = {}", name, contractor); }
    std::string names()
    {
        return show("select KONTRAHENT collate binary from DOKUMENT_MAGAZYNOWY where NUMER = 'T' union select KONTRAHENT from ZAMOWIENIE"
                    " where NUMER = 'T' union select PLATNIK from DOKUMENT_HANDLOWY where NUMER = 'T'");
    }

    const ref party = contractor("Stara");
};

TEST_F(KeptNames, FewDocumentsFollowWithTheCommit)
{
    db.execute("insert into PROGRAM_LOJAL (ID_KONTRAHENTA) values ({})", sample::customer);
    rename(sample::customer, "BUDOMEX");
    EXPECT_EQ(show("select distinct KONTRAHENT from PROGRAM_LOJAL where ID_KONTRAHENTA = {}", sample::customer), "BUDOMEX");
    EXPECT_EQ(show("select distinct KONTRAHENT from DOKUMENT_MAGAZYNOWY where ID_KONTRAHENTA = {}", sample::customer), "BUDOMEX");
    EXPECT_FALSE(carryNamesOn(db));
}

TEST_F(KeptNames, ManyFollowInBatchesFromAnyProgramAndASecondNameStartsOver)
{
    rename(party, "Druga");
    EXPECT_TRUE(carryNamesOn(db));
    EXPECT_THAT(names(), testing::HasSubstr("Stara"));
    rename(party, "Trzecia");
    Server other(file());
    db.atomic([&] {
        const std::string before = names();
        EXPECT_TRUE(carryNamesOn(other));  // without waiting for the lock
        EXPECT_EQ(names(), before);
    });
    while (carryNamesOn(other)) {}
    EXPECT_EQ(names(), "Trzecia");
    EXPECT_EQ(show("select count(*) from DOKUMENT_HANDLOWY where KONTRAHENT = 'Trzecia'"), "191");
}

TEST_F(KeptNames, TheNamesOfAnEmployeeAndOfAWarehouseFollowToo)
{
    db.execute("update PRACOWNIK set NAZWISKO = 'Nowa', IMIE_1 = 'Ewa' where ID_PRACOWNIKA = {}", sample::administratorEmployee);
    db.execute("insert into DOKUMENT_MAGAZYNOWY (NUMER, ID_MAGAZYNU_DOCELOWEGO) values ('T', {})", sample::mainWarehouse);
    db.execute("update MAGAZYN set NAZWA = 'Hurt' where ID_MAGAZYNU = {}", sample::mainWarehouse);
    while (carryNamesOn(db)) {}
    EXPECT_EQ(names(), "Hurt; Stara");
    EXPECT_EQ(show("select distinct PRACOWNIK from DOKUMENT_HANDLOWY where ID_PRACOWNIKA = {}", sample::administratorEmployee), "Nowa Ewa");
}

}
