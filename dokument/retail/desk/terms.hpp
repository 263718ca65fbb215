// How and when the receipt is paid, by whom, and whether the payer's credit limit allows it.
#pragma once
#include "dokument/frame/formslots.hpp"
#include "dokument/retail/desk/options.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace retail_desk {

class Terms : public Component {
public:
    Terms(Window& window, FormSlots& slots, const Options& options, byte& limitLifted)
        : Component(window), slots(slots), options(options), limitLifted(limitLifted)
    {
        Form.typing = false;
        Form.Pick.skipped = true;
    }
    Node place() override { return group(Whole, row(Form, Usual, Days, Due)); }

    void forgetLimit();                     // for another receipt or contractor
    void followContractor(bool keepTerms);  // payer; unless they are kept also form and term
    void takeDiscount();                    // of the buyer in KON
    bool cameWithBuyer() const;             // the one in KON: nobody has chosen form or term
    void followHeader();                    // the due day in DOKH was changed from outside
    bool withinLimit();                     // false = told
    bool changed();                         // the same for terms that have just been changed, which it stores
    void publish(SlotVariables&);
    void takeBack();

    Handler chosen;
private:
    void chooseForm();
    void takeForm(text form, int32 itsDays, date from);
    void takeUsual();
    void daysTyped();
    void dueTyped();
    bool isCash() const;
    static int32 usualDays(ref agent);

    FormSlots& slots;
    const Options& options;
    byte& limitLifted;
    int32 days = 0;
    byte limitChecked = 1;
    bool forcedToCash = false;
public:
    Panel Whole{owner};
private:
    PickEntry Form{owner,
                   "Płatność (F6)",
                   DOKH.FORMA_PLATNOSCI,
                   {this, &Terms::chooseForm},
                   {.key = Key::F6, .skipped = true, .tip = "F6 Forma płatności.", .width = 16}};
    Button Usual{owner,
                 "",
                 {this, &Terms::takeUsual},
                 {.icon = "refresh2", .skipped = true, .tip = "Ustaw domyślne warunki płatności dla kontrahenta"}};
    Entry Days{owner,
               "&Termin płat.[dni]",
               days,
               {.accepted = {this, &Terms::daysTyped}, .column = DOKH.TERMIN_PLAT, .picture = "@n4", .width = 4}};
    DateEntry Due{owner, "D&ata płat.", DOKH.TERMIN_PLAT, {.accepted = {this, &Terms::dueTyped}}};
};

}
