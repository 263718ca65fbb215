// The user's stored selections of suppliers, articles and warehouses.
#pragma once
#include "dokument/order_generator/generator.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"

namespace order_generator {
// The ways to select suppliers or articles, of which the highlighted one counts.
class SelectionList : public Component {
public:
    enum class Of { Suppliers, Articles };
    SelectionList(Window&, Of, ref& chosen, Handler changed = {});
    Node place() override { return group(Frame, row(Ways, column(Define, Clear, stretch()))); }
    void load();  // and stands on the chosen one, else on the first
    bool defined() const { return !highlighted().condition.empty(); }
    bool isOneChosen() const { return highlighted().name == oneChosen; }
    Panel Frame{owner};
private:
    struct Way {
        ref id;
        std::string name, shown, condition, description;
    };
    const Way& highlighted() const;
    void define();
    void defineByFilter();
    void store(text condition, text description);
    bool ofSuppliers;
    ref& chosen;
    Handler changed;  // another way is highlighted, or this one is defined anew
    std::vector<Way> ways;
    Way current;
    MemoryList Ways;
    Button Define, Clear;
};

class WarehouseSelection : public Component {
public:
    WarehouseSelection(Window&, Settings&);
    Node place() override { return group(Frame, row(Which, Define, Clear, stretch())); }
    void prepare() override;
    void load();
    bool defined() const { return !condition.empty(); }
    Panel Frame{owner, "Uwzględniane magazyny o takim samym wyróżniku synchronizacji"};
    DropList Which;
private:
    void keep(int32 marks);
    Settings& GZC;
    std::string condition;
    Button Define, Clear;
};
}
