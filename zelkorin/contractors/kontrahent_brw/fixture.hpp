// What the tests of the contractor list share.
#pragma once
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"
#include <gmock/gmock.h>

struct ContractorListFixture : testing::Test, AtDesk {
    static constexpr auto name = "Nazwa kontrahenta", roles = "Rodzaje kontrahentów";
    ContractorListFixture() { USTAWFK(""); }

    void browse()
    {
        desk.open([] { KONTRAHENT_BRW(); });
    }
    // `answer` becomes the name chosen, the condition on the marked, or "anulowano".
    void pick(std::string purpose = "", std::string sort = "", std::string sought = "")
    {
        answer = "";
        desk.open([=, this] {
            GLOBALREQUEST = selectRecord;
            GLO::KONTEKST = purpose;
            KONTRAHENT_BRW(sort, sought);
            answer = GLOBALRESPONSE == completed ? CLIP(GLO::KONTRAHENT_RESPONSE) : "anulowano";
            if (answer.empty()) answer = KON.NAZWA;
        });
    }
    void standOn(text contractor)
    {
        desk.choose(contractor, name);
        desk.wait(10);
    }
    void mark(text contractor)
    {
        standOn(contractor);
        desk.key(Key::Shift + Key::Space);
    }
    std::string names() { return desk.rows(name, {name}); }
    void change(ref contractor, text assignments)
    {
        db.run("update KONTRAHENT set " + std::string(assignments) + sqlText(" where ID_KONTRAHENTA={}", contractor));
    }
    int count(text from) { return db.value<int>("select count(*) from " + std::string(from)); }

    std::string answer;
};
