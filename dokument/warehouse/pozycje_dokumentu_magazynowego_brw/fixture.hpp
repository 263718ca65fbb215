// What the tests of the form share.
#pragma once
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

class WarehouseForm : public testing::Test, public AtDesk {
protected:
    static constexpr text unsavedQuestion = "Czy chcesz zapisać wprowadzone zmiany?";

    void TearDown() override
    {
        EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
        delete ownDesk.release();  // here, as it may throw
    }

    void open(FormMode mode, ref id = 0, byte descriptiveOnly = 0, const NewDocument& added = {})
    {
        document = id;
        desk.open([=, this] {
            DOKMAG.ID_DOK_MAGAZYNOWEGO = id;
            POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(mode, descriptiveOnly, added);
            response = GLOBALRESPONSE;
            numberLeft = DOKMAG.NUMER;
        });
    }
    void openNew(text signature, ref contractor = 0)
    {
        open(FormMode::create, 0, 0, {.type = std::string(signature), .contractor = contractor});
        findDocument();
    }
    void openChange(ref id, byte descriptiveOnly = 0)
    {
        clerk.change(id);
        open(FormMode::change, id, descriptiveOnly);
    }
    void findDocument()
    {
        document = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where FLAGA_STANU=EditState::added");
    }
    void put(const std::vector<sample::Line>& lines)
    {
        for (const auto& line : lines) clerk.add(document, line);
        desk.key(Key::F5);
    }
    void abandon()
    {
        desk.key(Key::Esc);
        desk.answer(unsavedQuestion, "Nie");
    }

    std::string header(text columns)
    {
        return shown(db.query("select " + std::string(columns) + " from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document));
    }
    std::string quantities() { return desk.rows("Lp", {"Nazwa artykułu", "Ilość"}); }
    std::string totals() { return desk.field("Netto") + " + " + desk.field("VAT") + " = " + desk.field("Brutto"); }
    std::string enabledOf(std::initializer_list<text> names)
    {
        std::string found;
        for (text name : names)
            if (desk.has(name) && desk.enabled(name)) found.append(found.empty() ? "" : ", ").append(name);
        return found;
    }

    Company& clerk = desk.company;
    ref document;
    byte response = 0;
    std::string numberLeft;
};
