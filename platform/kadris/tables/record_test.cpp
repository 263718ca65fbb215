#include "platform/kadris/tables/record.hpp"
#include <gtest/gtest.h>

TEST(Dictionary, EveryTableAndViewCanBeReadAndEveryTriggerPrepares)
{
    Server db(":memory:");
    ASSERT_GT(tables().size(), 150u);
    for (const TableInfo* table : tables()) {
        std::string name(table->name), assignments;
        EXPECT_NO_THROW(EXPECT_EQ(db.run("select * from " + name).names.size(), table->layout->columns.size())) << name;
        if (table->isView()) continue;
        for (const ColumnInfo& column : table->layout->columns) assignments += "," + std::string(column.name) + "=1";
        for (const std::string& sql : {"insert into " + name + " default values", "update " + name + " set " + assignments.substr(1),
                                       "delete from " + name})
            EXPECT_NO_THROW(db.check(sql)) << name;
    }
}
