// For tests of procedures: a company that must be sound when the test ends, and short ways to look at it.
#pragma once
#include "platform/testing/company.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

#define EXPECT_SOUND() EXPECT_THAT(inconsistencies(db), testing::IsEmpty())
// The statement is refused with a text that holds the words.
#define EXPECT_REFUSED(STATEMENT, WORDS) EXPECT_THAT([&] { STATEMENT; }, testing::ThrowsMessage<Refusal>(testing::HasSubstr(WORDS)))

class CheckedCompany : public testing::Test, public Company {
protected:
    void TearDown() override { EXPECT_SOUND(); }

    template <class... V> std::string show(text sql, const V&... values) { return shown(db.query(sql, values...)); }
    template <class... V> ref idFrom(text procedure, const V&... values)
    {
        return fromValue<ref>(db.call(procedure, values...).rows.at(0).at(0));
    }
    std::string header(ref document, const std::string& columns)
    {
        return show("select " + columns + " from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", document);
    }
    std::string lines(ref document, const std::string& columns)
    {
        return show("select " + columns + " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} order by ID_POZ_DOK_MAG",
                    document);
    }
    // "quantity|price" of each delivery that the document took from.
    std::string taken(ref document)
    {
        return show("select l.ILOSC, s.CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO r, TABELA_POWIAZAN_POZYCJI l,"
                    " POZYCJA_DOKUMENTU_MAGAZYNOWEGO s where l.ID_POZ_DOK_ROZCH = r.ID_POZ_DOK_MAG"
                    " and s.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH and r.ID_DOK_MAGAZYNOWEGO = {} order by r.ID_POZ_DOK_MAG,"
                    " s.ID_POZ_DOK_MAG",
                    document);
    }
    // "stock|held by edits|reserved"
    std::string levels(ref article)
    {
        return show("select STAN, ILOSC_EDYTOWANA, ZAREZERWOWANO from ARTYKUL where ID_ARTYKULU = {}", article);
    }
    // As the position forms change receipts and services.
    void updatePosition(ref position, const std::string& changes)
    {
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set " + changes + " where ID_POZ_DOK_MAG = {}", position);
    }
    void mark(int kind, ref id, ref second = 0)
    {
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) values ({}, {}, {}, {})", kind, id, second, sample::administrator);
    }
};
