// <BOX><PRODUCT><BOXEAN>carton</BOXEAN><INDEX>article</INDEX><COUNT>quantity</COUNT></PRODUCT>…</BOX>
#include "kontrahent/buffer/cartons.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/xml.hpp"
#include <algorithm>

namespace goods_buffer {
namespace {

struct Product : Group {
    COLUMN(Text<20>,   BOXEAN);
    COLUMN(Text<40>,   INDEX);
    COLUMN(Decimal<4>, COUNT);
};

std::vector<Product> productsOf(const std::string& path)
{
    const Xml box = Xml::parse(readFile(path));
    if (!box.is("BOX") || (!box.child("PRODUCT") && !box.children().empty())) throw box.fault("to nie jest plik kartonów");
    std::vector<Product> QP;
    for (const Xml& element : box.children("PRODUCT")) {
        Product& product = QP.emplace_back();
        product.BOXEAN = element.value("BOXEAN");
        product.INDEX = element.value("INDEX");
        element.read("COUNT", product.COUNT);
        if (product.BOXEAN.blank() || product.COUNT <= 0) throw element.fault("brak kodu kartonu albo ilości");
    }
    std::ranges::stable_sort(QP, {}, [](const Product& product) { return std::pair(folded(product.BOXEAN), folded(product.INDEX)); });
    return QP;
}

void tellFailure(const std::string& what, const std::exception& why) { MESSAGE(what + "|" + why.what(), "Błąd!", ICON::STOP); }

}

bool importCartons(const std::string& path, ref warehouse)
{
    std::vector<Product> QP;
    try {
        QP = productsOf(path);
    } catch (const std::runtime_error& failure) {
        tellFailure("Nie mogę wczytać pliku XML.", failure);
        return false;
    }
    const bool stored = inTransaction([&] {
        ODZNACZALLSQL(MarkKind::cartons);
        for (const Product* before = nullptr; const Product& product : QP) {
            const bool first = !before || before->BOXEAN != product.BOXEAN;
            const ref carton = one<ref>("call WU_Karton_ZapiszTowar({},{},{},{},{},{},{})", GLO::ID_FIRMY, warehouse, GLO::ID_UZYTKOWNIKA,
                                        product.BOXEAN, product.INDEX, product.COUNT, first);
            if (!carton) return false;
            if (first) ZAZNACZSQL(MarkKind::cartons, carton);
            before = &product;
        }
        return true;
    });
    if (!stored) MSG_OSTRZEZENIE(FILEERRORMSG());
    return stored;
}

void exportCarton(ref carton, text barcode)
{
    const auto goods = tryRows<std::string, std::string, decimal>("call WU_Karton_PobierzTowar({})", carton);
    if (goods.failed) return MSG_OSTRZEZENIE(FILEERRORMSG());
    const Xml box("BOX");
    for (const auto& [code, article, quantity] : goods) {
        const Product product{.BOXEAN = code, .INDEX = article, .COUNT = quantity};
        box.add("PRODUCT", product);
    }
    const std::string path = chooseFile("Zapisz plik XML", FileChoice::Save,
                                        CLIP(GLO::CUDOCUMENTS) + "/" + safeFileName("BOX" + CLIP(barcode)) + ".xml", "XML (*.xml *.XML)");
    if (path.empty()) return;
    try {
        writeFile(path, box.asFile());
    } catch (const std::runtime_error& failure) {
        return tellFailure("Nie mogę zapisać do pliku XML!", failure);
    }
    runOrWarn("update TORVAN_KARTON set DATA_EKSPORTU=getdate(), ID_UZYTKOWNIKA_E={} where ID_KARTONU={}", GLO::ID_UZYTKOWNIKA, carton);
    MSG_INFORMACJA("Eksport wykonany poprawnie do pliku " + path);
}

}
