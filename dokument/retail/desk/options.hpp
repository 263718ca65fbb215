// What the cashier wants to come out of an approval: which printouts, or only the warehouse issue.
#pragma once
#include "platform/kadris/window.hpp"

namespace retail_desk {

class Options : public Component {
public:
    Options(WINDOWMANAGER&, bool simplified, Handler issueOnlyChanged);
    Node place() override { return row(PrintCash, PrintSale, PrintIssues, IssueOnly); }
    void follow(bool lineByLine);  // for the window's Reset

    bool issueOnly() const { return onlyIssue == "Tak" && IssueOnly.visible() && !hasAttached; }
    void setIssueOnly(bool only) { onlyIssue = only ? "Tak" : "Nie"; }
    bool printsCashDocuments() const { return cashDocuments == "Tak" && PrintCash.visible(); }
    bool printsSale() const { return sale == "Tak" && PrintSale.visible(); }
    bool printsIssues() const { return issues == "Tak"; }

    bool hasAttached = false;  // warehouse documents that were issued before
private:
    const bool simplified;
    Text<3> cashDocuments = "Nie", sale = "Nie", issues = "Nie", onlyIssue = "Nie";
    Check PrintCash{owner, "Drukuj KP", cashDocuments,
                    "Tak", "Nie",       {.key = Key::Ctrl + 'K', .skipped = true, .tip = "Ctrl+K Drukuj dokument finansowy po zapisie."}};
    Check PrintSale{owner, "Drukuj dokument",
                    sale,  "Tak",
                    "Nie", {.key = Key::Ctrl + 'H', .skipped = true, .tip = "Ctrl+H Drukuj dokument handlowy po zapisie."}};
    Check PrintIssues{owner,  "Drukuj WZ",
                      issues, "Tak",
                      "Nie",  {.key = Key::Ctrl + 'D', .skipped = true, .tip = "Ctrl+D Drukuj dokument magazynowy po zapisie."}};
    Check IssueOnly{owner,
                    "Tylko WZ",
                    onlyIssue,
                    "Tak",
                    "Nie",
                    {.key = Key::Ctrl + 'W',
                     .skipped = true,
                     .tip = "Ctrl+W Zaznaczenie opcji spowoduję wystawienie dokumentu\nWZ bez dokumentu handlowego."}};
};

}
