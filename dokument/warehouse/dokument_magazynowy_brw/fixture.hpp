// What the tests of the list share.
#pragma once
#include "dokument/warehouse.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/testing/shown.hpp"
#include <fstream>
#include <gmock/gmock.h>

class WarehouseList : public testing::Test, public AtDesk {
protected:
    static constexpr auto documents = "Data VAT";  // a header that only the main list has
    static constexpr auto kinds = "Rodzaje dokumentów";

    // The list shows only what the test makes, which its names tell apart.
    WarehouseList()
    {
        ref newest = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY");
        FILTRYDOSTEPU.DOKUMENTY_MAGAZYNOWE = ownDocuments = sqlText("A.ID_DOK_MAGAZYNOWEGO>{}", newest);
    }
    void TearDown() override
    {
        EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
        delete ownDesk.release();  // here, as it may throw
    }

    ref named(text number, ref document, text columns = "")
    {
        db.execute("update HISTORIA_MAGAZYNU set NUMER={} where ID_DOKUMENTU={}", number, document);
        return update(document, sqlText("NUMER={}", number) + (columns.empty() ? "" : ", " + std::string(columns)));
    }
    ref issue(text number, text columns = "", const sample::Header& header = {})
    {
        return named(number, clerk.issue({{sample::cement, 2}}, header), columns);
    }
    ref receipt(text number, text columns = "") { return named(number, clerk.receipt({{sample::paint, 3}}), columns); }
    ref update(ref document, const std::string& columns)
    {
        db.execute("update DOKUMENT_MAGAZYNOWY set " + columns + " where ID_DOK_MAGAZYNOWEGO={}", document);
        return document;
    }
    std::string stored(ref document, text columns)
    {
        return shown(db.query("select " + std::string(columns) + " from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document));
    }
    // Logs in a user who may open the list and has these rights besides.
    void loginWith(std::initializer_list<text> rights)
    {
        loginWithOnly({"DokMag"});
        AtDesk::loginWith(rights);
        FILTRYDOSTEPU.DOKUMENTY_MAGAZYNOWE = ownDocuments;
    }

    int open(std::string context = "1", byte request = 0)
    {
        return desk.open([=, this] {
            GLOBALREQUEST = request;
            DOKUMENT_MAGAZYNOWY_BRW(context);
            response = GLOBALRESPONSE;
            left = DOKMAG.ID_DOK_MAGAZYNOWEGO;
        });
    }
    void standOn(text number)
    {
        desk.choose(number, documents);
        desk.wait(10);
    }
    void mark(std::initializer_list<text> numbers)
    {
        for (text number : numbers) {
            standOn(number);
            desk.key(Key::Shift + Key::Space);
        }
    }
    // Approves the open form and prints nothing.
    void save()
    {
        desk.key(Key::F10);
        if (desk.title().starts_with("Wydruk")) desk.key(Key::Esc);
    }
    std::string lastOpened() { return (std::stringstream() << std::ifstream(desk.opened.back()).rdbuf()).str(); }
    void menu(text item) { desk.menu(item, documents); }
    std::string numbers() { return CLIP(replaced(desk.rows(documents, {"Numer"}), "\n", " ")); }

    Company& clerk = desk.company;
    std::string ownDocuments;
    byte response = 0;
    ref left;
};
