// Barcodes in the company's format.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/locks.hpp"

namespace {

constexpr int warehousePositions = 11, commercialPositions = 14;

struct Generation : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   article);
    COLUMN(int32, kind);  // of the marks: articles or positions; 0 = the one article
    COLUMN(ref,   user);
};

std::string withCheckDigit(const std::string& digits)
{
    int sum = 0, weight = 3;
    for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit, weight = 4 - weight) sum += (*digit - '0') * weight;
    return digits + char('0' + (10 - sum % 10) % 10);
}

// The counter stays.
articles::Numbered nextCode(Server& db, ref company)
{
    std::string format = companySetting(db, company, "FormKodKres");
    bool checked = format.ends_with('K');
    if (checked) format.pop_back();
    auto complete = [&](const std::string& digits) { return checked ? withCheckDigit(digits) : digits; };
    articles::Numbered next = articles::peekByMask(db, {articles::barcode, company}, format, [&](const std::string& digits) {
        return anyRow(db,
                      "from KOD_KRESKOWY where ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN where ID_FIRMY = {})"
                      " and KOD_KRESKOWY = {}",
                      company, complete(digits));
    });
    return {complete(next.shown), next.number};
}

// It becomes the default one of an article that has none.
articles::Numbered addCode(Server& db, ref company, ref warehouse, ref article)
{
    articles::Numbered code = nextCode(db, company);
    articles::setLastNumber(db, {articles::barcode, company}, code.number);
    insertRow(db, "KOD_KRESKOWY", {{"KOD_KRESKOWY", code.shown}, {"ID_MAGAZYNU", warehouse}, {"ID_ARTYKULU", article}, {"DOM_ILOSC", 1}});
    db.execute("update ARTYKUL set KOD_KRESKOWY = {} where ID_ARTYKULU = {} and KOD_KRESKOWY = ''", code.shown, article);
    return code;
}

// For each of the articles that has none.
Rows generate(Server& db, const Generation& a)
{
    std::string chosen = articles::chosen(a.article, a.kind, a.user);
    if (a.kind == warehousePositions || a.kind == commercialPositions)
        chosen = "(select ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG in " + chosen + ")";
    for (auto [article, warehouse] : db.select<ref, ref>(
             "select ID_ARTYKULU, ID_MAGAZYNU from ARTYKUL where KOD_KRESKOWY = '' and ID_ARTYKULU in " + chosen + " order by 1")) {
        articleLocks.requireNoForm(db, article, a.user);
        addCode(db, a.company, warehouse, article);
    }
    return {};
}

struct OneMore : Group {
    COLUMN(ref,      company);
    COLUMN(ref,      warehouse);
    COLUMN(ref,      article);
    COLUMN(int32,    unused);
    COLUMN(Text<20>, code, "optional out");
};

// Answers the code and its number.
Rows generateOne(Server& db, OneMore& a)
{
    articles::Numbered code = addCode(db, a.company, a.warehouse, a.article);
    a.code = code.shown;
    return Rows::of(code.shown, code.number);
}

struct OfCompany : Group {
    COLUMN(ref, company);
};

Rows propose(Server& db, const OfCompany& a) { return Rows::of(nextCode(db, a.company).shown); }

const Procedure registered[] = {
    {"HX_GenerujKodKreskowy", generate},
    {"HX_GenerujKodKreskowy_Server", generateOne},
    {"HX_GenerujMaskeKodKres", propose},
};

}
