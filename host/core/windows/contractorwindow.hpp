// A list that shows one contractor's rows, or everybody's, and follows event 1026.
#pragma once
#include "platform/kadris/browse.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include <utility>

class ContractorWindow : public WINDOWMANAGER {
protected:
    ContractorWindow(text procedure, text subject, text key) : WINDOWMANAGER(procedure, subject), subject(subject)
    {
        registeredAs(key);
        takeContractor();
    }

    byte TakeWindowEvent() override
    {
        if (event() != Event::RefreshFor) return WINDOWMANAGER::TakeWindowEvent();
        takeContractor();
        toFront();
        return goOn;
    }

    // Everybody's means of those whom the user may see, and nobody's.
    std::string ofContractor(const std::string& column) const
    {
        if (contractor) return column + sqlText("={}", contractor);
        std::string access = contractorAccess();
        return access.empty() ? ""
                              : column + " is null or " + column + " in (select ID_KONTRAHENTA from KONTRAHENT A where " + access + ")";
    }
    ref contractor;
private:
    void takeContractor()
    {
        contractor = numberOf(toValue(std::exchange(GLO::KONTEKST, "")));
        title =
            contractor ? subject + ": " + one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", contractor) : subject;
    }
    const std::string subject;
};
