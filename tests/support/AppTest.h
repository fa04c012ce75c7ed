#pragma once

#include <gtest/gtest.h>

#include "host/App.h"
#include "host/Files.h"
#include "host/Loop.h"
#include "support/TemporaryFolder.h"

// A fresh App for each test, its clock driven by hand and its `data://` empty. The test fails when a callback
// reported an error.
//     using ToastTest = AppTest;
//     TEST_F(ToastTest, showsOneAfterTheOther) { ... play(0.5); ... }
class AppTest : public testing::Test {
protected:
    TemporaryFolder dataFolder;
    App app;
    Loop& loop = app.add<Loop>();
    Files& files = app.add<Files>(RESOURCE_DIR, dataFolder.path());

    virtual void frame() { loop.advance(); }
    void play(double seconds) {
        for (int frames = static_cast<int>(seconds / Loop::step + 0.5); frames > 0; --frames) frame();
    }
    // For a test that provokes errors: how many there were since the last call.
    int takeErrors() {
        int count = loop.errors() - seen_;
        seen_ = loop.errors();
        return count;
    }

    void TearDown() override { EXPECT_EQ(takeErrors(), 0) << "a callback failed: see the output above"; }

private:
    int seen_ = 0;
};
