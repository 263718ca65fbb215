// A cashier at the retail desk.
#pragma once
#include "dokument/retail.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/services/settings.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

struct Cashier : AtDesk {
    using Devices = simulation::Devices;
    static constexpr text reminder = "W systemie istnieją zawieszone dokumenty użytkownika!";

    void sitDown() { desk.open(SPRZEDAZDETALICZNA); }
    void enter(text typed)
    {
        desk.keys(typed);
        desk.key(Key::Enter);
    }
    void pick(int key, text row)
    {
        desk.key(key);
        desk.choose(row);
        desk.key(Key::Enter);
    }
    // All that the payments propose, in the receipt's form.
    void pay(int key = Key::F10)
    {
        desk.key(key);
        desk.key(Key::Enter);
        desk.key(Key::F10);
    }
    std::string due() { return desk.field("Do zapłaty"); }
    std::string lines() { return desk.rows("Nazwa artykułu", {"Nazwa artykułu", "Ilość", "Wartość brutto"}); }
    template <class... V> std::string show(text sql, const V&... values) { return shown(db.query(sql, values...)); }
    std::string sold()
    {
        return show("select NUMER, WARTOSC_BRUTTO, FORMA_PLATNOSCI, FISKALNY_OK, POZOSTALO from DOKUMENT_HANDLOWY_V"
                    " where ID_DOKUMENTU_HANDLOWEGO > {} and FLAGA_STANU=EditState::atRest order by ID_DOKUMENTU_HANDLOWEGO",
                    lastBefore);
    }
    std::string ofLastSale(const std::string& columns)
    {
        return show("select " + columns
                    + " from DOKUMENT_HANDLOWY where FLAGA_STANU=EditState::atRest order by ID_DOKUMENTU_HANDLOWEGO desc limit 1");
    }
    int openReceipts() { return db.value<int>("select count(*) from DOKUMENT_HANDLOWY where FLAGA_STANU<>EditState::atRest"); }

    const ref lastBefore = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY");
};

class RetailDesk : public testing::Test, public Cashier {
protected:
    void TearDown() override
    {
        EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
        EXPECT_EQ(desk.question(), "");
        desk.restart([] {});
    }
};
