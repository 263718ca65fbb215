// What the row gets only with the approval. Until then it is kept beside the row, for a form that resumes the edit after a breakdown.
#pragma once
#include "dokument/commercial_form/payment.hpp"

namespace commercial_form {

class TypedValues : public Component {
public:
    TypedValues(Window& window, Edit& edit, Payment& payment) : Component(window), edit(edit), payment(payment) {}
    void restore();  // into the document that has just been read
    void open() override { kept = values(); }
    void prepare() override;
private:
    std::string values() const;
    Edit& edit;
    Payment& payment;
    std::string kept;
};

}
