#include "dokument/commercial.hpp"
#include "dokument/warehouse/fixture.hpp"

using namespace sample;

namespace {

class PositionSlots : public PositionTest {
protected:
    void SetUp() override
    {
        set("s", "AutomatArtykHan", "Nie");
        set("s", "AutomatArtykMag", "Nie");
        db.execute("create table TRACE (LINE text)");
        for (std::string family : {"XGMP", "XGHP"})
            for (std::string action : {"D", "P", "A"})
                for (std::string event : {"O1", "O2", "ILZ2", "Z1", "Z2", "A1", "A2"})
                    slot(family + action + event, sqlText("insert into TRACE values ({})", family + action + event));
    }

    // In the form in front a position is given up, added, given up while being changed, and changed.
    void runsAllOf(const std::string& family)
    {
        for (bool adding : {true, false})
            for (bool saving : {false, true}) {
                db.execute("delete from TRACE");
                desk.key(adding ? Key::Insert : Key::F2);
                if (adding) {
                    desk.keys("Cement portlandzki 25");
                    desk.key(Key::Enter);
                }
                if (saving) desk.type("Ilość", adding ? "2" : "3");
                desk.key(saving ? Key::F10 : Key::Esc);
                std::string expected;
                for (text event : saving ? std::vector<text>{"O1", "O2", "ILZ2", "Z1", "Z2"} : std::vector<text>{"O1", "O2", "A1", "A2"})
                    for (char action : {adding ? 'D' : 'P', 'A'})
                        expected += (expected.empty() ? "" : "; ") + family + action + std::string(event);
                EXPECT_EQ(shown(db.query("select LINE from TRACE order by rowid")), expected);
            }
    }
};

}

TEST_F(PositionSlots, OfAWarehouseDocumentRunInOrder)
{
    openNew("WZ", customer);
    runsAllOf("XGMP");
    abandon();
}

TEST_F(PositionSlots, OfACommercialDocumentRunInOrder)
{
    desk.open([] { DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, "", {.type = "FV", .contractor = customer}); });
    runsAllOf("XGHP");
    abandon();
}
