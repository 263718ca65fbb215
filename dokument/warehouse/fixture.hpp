// What the tests of the position dispatcher and of the two position forms share.
#pragma once
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

class PositionTest : public WarehouseForm {
protected:
    void begin(ref type, const std::vector<sample::Line>& lines = {}, const sample::Header& header = {})
    {
        document = clerk.open(type, header);
        mode = FormMode::create;
        for (const auto& line : lines) position = clerk.add(document, line);
    }
    void reopen(ref approved)
    {
        clerk.change(document = approved);
        mode = FormMode::change;
        position = clerk.positions(document).at(0);
    }

    // On a thread of its own, with the buffers as a document form leaves them.
    void call(byte request, std::function<void()> procedure)
    {
        response = 0;
        desk.open([=, this] {
            DOKMAG.read(document);
            KON.read(DOKMAG.ID_KONTRAHENTA);
            POZDOKMAGV.read(position);
            POZDMAG.read(position);
            KontekstPozycjiDokumentu = {DocumentFamily::warehouse, 0};
            PozostalyLimitKupiecki[DocumentFamily::warehouse] = limit;
            GLOBALREQUEST = request;
            procedure();
            response = GLOBALRESPONSE;
            limit = PozostalyLimitKupiecki[DocumentFamily::warehouse];
            if (request == insertRecord && response == completed) position = POZDOKMAGV.ID_POZ_DOK_MAG;
        });
    }
    void dispatch(byte request)
    {
        call(request, [this] { POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(mode); });
    }
    // Through the article list, as a person does it.
    void pick(text article)
    {
        dispatch(insertRecord);
        desk.keys(article);
        desk.key(Key::Enter);
    }
    void take(const Chosen& chosen, ArticleSource source = ArticleSource::buffer)
    {
        call(insertRecord, [=, this] { POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(mode, source, chosen); });
    }
    void scan(ref article, decimal quantity, ArticleSource source = ArticleSource::buffer)
    {
        take({.article = article, .quantity = Quantity::inUsualUnits(quantity)}, source);
    }

    std::string lines(text columns = "ILOSC, CENA_NETTO")
    {
        return shown(db.query("select " + std::string(columns)
                                  + " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}"
                                    " order by ID_POZ_DOK_MAG",
                              document));
    }
    std::string fields(std::initializer_list<text> names)
    {
        std::string all;
        for (text name : names) all.append(all.empty() ? "" : " | ").append(desk.field(name));
        return all;
    }
    void changeArticle(ref article, text columns)
    {
        db.execute("update ARTYKUL set " + std::string(columns) + " where ID_ARTYKULU={}", article);
    }
    void refusedWith(text warning)
    {
        desk.key(Key::F10);
        desk.answer(warning);
        EXPECT_EQ(response, 0) << warning;
    }

    FormMode mode = FormMode::create;
    ref position;
    decimal limit = 100'000;
};
