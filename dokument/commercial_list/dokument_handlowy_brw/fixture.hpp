// What the tests of the list share.
#pragma once
#include "dokument/commercial.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

class CommercialList : public testing::Test, public AtDesk {
protected:
    static constexpr auto documents = "Pozostało";  // a header that only the main list has
    static constexpr auto types = "Typy dokumentów";

    // The list shows only what the test makes.
    CommercialList()
    {
        const ref newest = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY");
        FILTRYDOSTEPU.DOKUMENTY_HANDLOWE = ownDocuments = sqlText("A.ID_DOKUMENTU_HANDLOWEGO>{}", newest);
    }

    // Only a header: enough for whatever only looks at the rows.
    ref header(text number, text signature = "FV", const std::string& columns = "")
    {
        db.execute("insert into DOKUMENT_HANDLOWY (ID_FIRMY, ID_MAGAZYNU, ID_TYPU, TYP_DOKUMENTU, NUMER, DATA_WYSTAWIENIA, ID_KONTRAHENTA,"
                   " ID_UZYTKOWNIKA) select ID_FIRMY, {}, ID_TYPU, substr(TYP_DOKUMENTU, -1), {}, {}, {}, {} from TYP_DOKUMENTU_HANDLOWEGO"
                   " where SYGNATURA={}",
                   sample::mainWarehouse, number, TODAY(), sample::customer, sample::administrator, signature);
        const ref id = db.lastId();
        update(id, "ID_DOK_ORYGINALNEGO=ID_DOKUMENTU_HANDLOWEGO, ID_OST_KOREKTY=ID_DOKUMENTU_HANDLOWEGO");
        return columns.empty() ? id : update(id, columns);
    }
    ref update(ref document, const std::string& columns)
    {
        db.execute("update DOKUMENT_HANDLOWY set " + columns + " where ID_DOKUMENTU_HANDLOWEGO={}", document);
        return document;
    }
    std::string stored(ref document, text columns)
    {
        return shown(db.query("select " + std::string(columns) + " from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", document));
    }
    void loginWith(std::initializer_list<text> rights)
    {
        loginWithOnly(rights);
        FILTRYDOSTEPU.DOKUMENTY_HANDLOWE = ownDocuments;
    }

    void open(byte request = 0)
    {
        desk.open([=, this] {
            GLOBALREQUEST = request;
            DOKUMENT_HANDLOWY_BRW();
            picked = GLOBALRESPONSE == completed ? ref(DOKH.ID_DOKUMENTU_HANDLOWEGO) : ref();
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
    void menu(text item) { desk.menu(item, documents); }
    std::string numbers() { return CLIP(replaced(desk.rows(documents, {"Numer"}), "\n", " ")); }

    std::string ownDocuments;
    ref picked;
};
