#include "platform/common/exchange/partner.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/foreign.hpp"
#include <fmt/format.h>

namespace {
decimal numberIn(text field, std::size_t line)
{
    const auto number = foreignPrice(field);
    if (!number || CLIP(field).empty()) throw Refusal(fmt::format("Wiersz {} nie ma postaci kod;ilość;cena netto!", line));
    return *number;
}

// A line each, as the collector's file has them: code;quantity;net price;name. The code is a barcode or a catalogue index.
std::vector<ForeignPosition> positionsIn(text file)
{
    std::vector<ForeignPosition> positions;
    for (auto& [line, fields] : csvRecords(file)) {
        fields.resize(3);
        ForeignPosition& position = positions.emplace_back();
        position.INDEKS_KATALOGOWY = position.KOD_KRESKOWY = fields[0];
        position.ILOSC = numberIn(fields[1], line);
        position.CENA_NETTO = numberIn(fields[2], line);
        position.BEZPLATNA = position.CENA_NETTO == 0;
    }
    return positions;
}
}

void IMPORTFCNAPZ()
{
    const std::string path = chooseFile("Import faktury dostawcy", FileChoice::Open, GLO::CUDOCUMENTS, "Pliki tekstowe (*.csv *.txt)");
    if (path.empty()) return;
    doneOrWarned([&] {
        const auto positions = positionsIn(readFile(path));
        MSG_INFORMACJA(addPositions(DOKMAG.ID_DOK_MAGAZYNOWEGO, positions).told());
    });
}
