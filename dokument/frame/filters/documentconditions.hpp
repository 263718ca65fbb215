// The criteria that warehouse and commercial documents have in common, as conditions.
#pragma once
#include "dokument/frame/filters/criteria.hpp"
#include "platform/services/conditions.hpp"

namespace document_filter {

// Where a kind of documents stands in the database.
struct Documents {
    text owner;  // of additional fields
    text key, linkOfPositions;
    text types, kindOfType;
    text postingMark;  // by which the accounting program tells them apart
};

class DocumentConditions : public Conditions {
public:
    DocumentConditions(const Documents& documents, const DocumentCriteria& criteria) : documents(documents), criteria(criteria) {}

    void addType();
    void addArticle();
    // Changes no result: `select` gives the ids of all documents that the other conditions may let through. It counts while they are few.
    void ledBy(text select);
    // Documents with a position, pdm, that meets `wanted`.
    void addPositions(const Conditions& wanted);
    // Documents with a position that one of its `links` ties to an order, z, that meets `wanted`.
    void addOrders(const Conditions& wanted, std::initializer_list<text> links);
    void addRest();  // all that the two kinds ask in the same way
private:
    void addContents();
    void addPosting();
    void addAdditional();
    const Documents& documents;
    const DocumentCriteria& criteria;
};

bool limits(text period);

}
