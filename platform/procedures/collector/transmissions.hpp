// The lines of a transmission, on their way onto anything that takes goods.
#pragma once
#include "platform/procedures/common/amounts.hpp"

namespace collector {
struct Line : Group {
    COLUMN(ref,         id, "= p.ID_POZYCJI");
    COLUMN(ref,         article, "= a.ID_ARTYKULU");
    COLUMN(ref,         warehouse, "= a.ID_MAGAZYNU");
    COLUMN(std::string, name, "= rtrim(p.NAZWA_ARTYKULU) || iif(a.ID_ARTYKULU is null, ' <' || rtrim(p.KOD_KRESKOWY) || '>', '')");
    COLUMN(decimal,     quantity, "= p.DO_ROZLICZENIA");  // storage units
    COLUMN(std::string, unit, "= p.JEDNOSTKA");
    COLUMN(decimal,     factor, "= case when p.PRZELICZNIK > 0 then p.PRZELICZNIK else 1 end");
    COLUMN(decimal,     net, "= p.CENA_NETTO");  // of one `unit`
    COLUMN(decimal,     gross, "= p.CENA_BRUTTO");
    COLUMN(decimal,     discount, "= p.RABAT");
    COLUMN(std::string, description, "= p.OPIS");
    COLUMN(std::string, series, "= p.NR_SERII");
    COLUMN(date,        expiry, "= p.DATA_WAZNOSCI");
    COLUMN(Text<10>,    kind, "= a.RODZAJ");
    COLUMN(bool,        blocked, "= a.ZABLOKOWANY");
};

ref addTransmission(Server&, ref company, date, timeOfDay, ref employee, ref user, text number = {});
Line readLine(Server&, ref id);
// Marks all open lines when the user has marked none of them. Refuses when there is no open line.
void chooseLines(Server&, ref buffer, ref user);
std::vector<Line> markedLines(Server&, ref buffer, ref user);  // that are still open
void refuseUnfit(Server&, const Line&);                        // without an article, or a part of what cannot be divided
void settle(Server&, ref line, decimal quantity);              // refuses when somebody else has used it meanwhile
void deleteSettled(Server&, ref buffer);
void endWith(const std::string& leftOut);  // `Done` with the names, when there are any

// What is being edited. The lines that go onto it are open again when the edit is given up.
struct Target {
    text column;  // with its id
    ref id;
};
void noteSettled(Server&, const Target&, ref line, decimal quantity);  // before it is settled
void endEdit(Server&, const Target&, bool approved);

struct Transfer {
    ref buffer, user;
    bool deleteSettled = false, skipBlocked = false;
    Target target{};
};
// `take` refuses a line that it cannot use; the others count. Answers the refused ones, for `endWith`.
std::string transfer(Server&, const Transfer&, const std::function<void(const Line&)>& take);
}
