#include "platform/procedures/commercial/intake.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/vatcode.hpp"

namespace invoices {
Intake::Intake(Server& db, ref invoice, ref user)
    : db(db), h(openInvoice(db, invoice, user)), header(db.records<DokumentHandlowy>("select * from DOKUMENT_HANDLOWY" + h.where()).at(0)),
      buyerPaysVat(db.value<bool>("select VAT_CZYNNY = 1 from KONTRAHENT where ID_KONTRAHENTA = {}", h.ID_KONTRAHENTA))
{}

Artykul Intake::admitted(ref articleId) const
{
    const auto article =
        db.records<Artykul>(
              "select ID_ARTYKULU, ID_MAGAZYNU, RODZAJ, MARZOWY, ODWROTNY, DOMYSLNY_VAT_ZA_GRANICA, VAT_SPRZEDAZY, VAT_ZAKUPU,"
              " CENA_ZAKUPU_BRUTTO from ARTYKUL where ID_ARTYKULU = {}",
              articleId)
            .at(0);
    if (h.sells() && (article.MARZOWY == 1) != (h.MARZOWY == 1))
        throw Refusal("Artykuł jest rozliczany w innej procedurze VAT niż dokument!");
    return article;
}

std::string Intake::vatCodeInsteadOf(text agreed, ref articleId) const
{
    const Artykul article = admitted(articleId);
    const std::string code = vatCodeFor(header, h.signature, article, buyerPaysVat);
    return same(code, h.sells() ? article.VAT_SPRZEDAZY : article.VAT_ZAKUPU) ? std::string(agreed) : code;
}

ref Intake::add(ref articleId, const Pricing& priced)
{
    const Artykul article = admitted(articleId);
    warehouse::Document document = documentFor(db, h, article.ID_MAGAZYNU, article.RODZAJ == "Usługa");
    document.BRUTTO_NETTO = h.OBLICZANIE_WG_CEN;
    warehouse::NewPosition p = priced(document);
    const std::string code = vatCodeFor(header, h.signature, article, buyerPaysVat);
    const decimal rate = vatRate(db, code);
    if (!same(code, p.vatCode)) p.price = fromNet(p.price.net, rate);
    p.vatCode = code;
    if (h.DOK_WAL) exchange(p, rate);
    if (h.sells() && h.MARZOWY) {
        p.marginPrice = money(article.CENA_ZAKUPU_BRUTTO * p.factor);
        p.price.net = money(p.price.gross - std::max(0.0, p.price.gross - p.marginPrice) * rate / (100 + rate));
    }
    const ref id = warehouse::addPosition(db, document, p);
    if (header.NARZUT_RABAT != 0) giveDiscount(db, h.ID_FIRMY, sqlText("p.ID_POZ_DOK_MAG = {}", id), header.NARZUT_RABAT);
    return id;
}

void Intake::exchange(warehouse::NewPosition& p, decimal vat) const
{
    if (h.costRate <= 0) throw Refusal("Kurs waluty musi być większy od zera!");
    const int places = h.sells() ? 2 : 4;
    const auto [net, gross] = p.currencyPrice.net != 0
                                  ? p.currencyPrice
                                  : Amount{toPlaces(p.price.net / h.costRate, places), toPlaces(p.price.gross / h.costRate, places)};
    p.currencyPrice = isGross(h.OBLICZANIE_WG_CEN) ? Amount{toPlaces(gross / (1 + vat / 100), places), gross}
                                                   : Amount{net, toPlaces(net * (1 + vat / 100), places)};
    p.price = {toPlaces(p.currencyPrice.net * h.costRate, places), toPlaces(p.currencyPrice.gross * h.costRate, places)};
}
}
