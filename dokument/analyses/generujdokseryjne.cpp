// The options of the generator of serial documents.
#include "dokument/analyses.hpp"
#include "dokument/analyses/serial.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"

namespace serial {
namespace {

class OptionsWindow final : public WINDOWMANAGER {
public:
    explicit OptionsWindow(Options& options) : WINDOWMANAGER("GenerujDokSeryjne", "Generator dokumentów seryjnych"), SDS(options)
    {
        Cancel.abandons = true;
        Day.Pick.icon = "kalendarz";
        Day.Value.forbidden = lackingEverywhere("DOKUMENT_HANDLOWY", "DATA_WYSTAWIENIA");
        layout(column(row(Day, stretch()), Pay, Skip, group("Ceny i rabaty na dokumentach", TemplatePrices, ListPrices),
                      group("Dla kontrahentów", OfLists, OfTemplate, One, Marked, row(Chosen, Choose)),
                      row(Lists, stretch(), Generate, Cancel)));
    }
private:
    void Reset() override
    {
        if (SDS.recipients != chosenFor) forgetChoice();
        chosenFor = SDS.recipients;
        Chosen.disabled = Choose.disabled = SDS.recipients != chosenOne && SDS.recipients != markedOnes;
    }

    void forgetChoice()
    {
        chosen.clear();
        SDS.contractors.clear();
    }

    void pickDay()
    {
        if (acceptTyped()) return;
        if (const date day = KALENDARZ(Day.Pick, SDS.day); day != SDS.day) SDS.day = std::max(day, TODAY());
        select(Day.Value);
    }

    void choose()
    {
        if (acceptTyped()) return;
        const MarkSet marked(MarkKind::contractors);
        const bool completed = SDS.recipients == markedOnes ? picked([] { KONTRAHENT_BRW(); }) : pickOneContractor();
        if (completed && SDS.recipients == markedOnes) {
            SDS.contractors = markedIds(MarkKind::contractors);
            chosen = SDS.contractors.empty() ? "" : "Kontrahenci zostali zaznaczeni";
        } else if (completed) {
            SDS.contractors = {KON.ID_KONTRAHENTA};
            chosen = "Wybrany kontrahent: " + CLIP(KON.NAZWA);
        }
        if (!chosen.empty()) select(Generate);
        else refuse(SDS.recipients == markedOnes ? "Proszę zaznaczyć kontrahentów!" : "Proszę wskazać jednego kontrahenta!", Choose);
    }

    void showLists()
    {
        if (acceptTyped()) return;
        GLOBALREQUEST = 0;
        ListyKontrahentowDokSer();
    }

    void generate()
    {
        if (!acceptTyped() && !acceptAll()) finish(completed);
    }

    Options& SDS;
    byte chosenFor = ofTemplate;
    std::string chosen;

    PickEntry Day{*this, "&Data wystawienia", SDS.day, &OptionsWindow::pickDay, {.required = true}};
    Check Pay{*this, "generuj dok. finansowe dla form płatności ze znacznikiem autogeneracji", SDS.pay};
    Check Skip{*this, "pomiń generację jeśli już jest dokument z szablonu z taką samą datą wystawienia", SDS.skipIssued};
    Radio TemplatePrices{*this, "zgodnie z szablonem", SDS.currentPrices, 0};
    Radio ListPrices{*this, "wg aktualnego cennika", SDS.currentPrices, 1};
    Radio OfLists{*this, "zgodnie z listami kontrahentów szablonów", SDS.recipients, +ofLists};
    Radio OfTemplate{*this, "zgodnie z szablonem", SDS.recipients, +ofTemplate};
    Radio One{*this, "jednego wybranego", SDS.recipients, +chosenOne};
    Radio Marked{*this, "zaznaczonych", SDS.recipients, +markedOnes};
    Entry Chosen{*this, "", chosen, {.readOnly = true, .skipped = true, .tip = "Wybór kontrahentów", .width = 50}};
    Button Choose{*this, "&Kontrahenci", &OptionsWindow::choose, {.key = Key::F7}};
    Button Lists{*this, "&Listy kontrahentów", &OptionsWindow::showLists, {.key = Key::Ctrl + 'L'}};
    Button Generate{*this, "&Generuj dokumenty", &OptionsWindow::generate, {.icon = "powiel", .key = Key::F10}};
    Button Cancel{*this, command::cancel, &OptionsWindow::cancels};
};

}
}

bool GENERUJDOKSERYJNE()
{
    serial::Options options{.day = TODAY()};
    GLOBALREQUEST = 0;
    if (serial::OptionsWindow(options).Run() != completed) return false;
    GENERUJDOKSERYJNE_SRC(options);
    return true;
}
