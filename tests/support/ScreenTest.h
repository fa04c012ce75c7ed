#pragma once

#include <string>

#include "host/Host.h"
#include "support/AppTest.h"

// An AppTest with the whole host: real drawing without a window, touches and keys sent by the test.
class ScreenTest : public AppTest {
protected:
    Host& host = app.add<Host>(app, Host::Options{.display = {.window = false}});
    Display& display = the<Display>();
    Input& input = the<Input>();

    void frame() override { host.frame(); }

    // Places are view pixels.
    void press(double x, double y) { touch(TouchKind::down, x, y); }
    void drag(double x, double y) { touch(TouchKind::move, x, y); }
    void release(double x, double y) { touch(TouchKind::up, x, y); }
    void tap(double x, double y) {
        press(x, y);
        release(x, y);
    }

    // Saves what is on the screen as build/screens/NAME.png, to be looked at.
    void savePicture(const std::string& name) {
        EXPECT_TRUE(display.savePng(std::string(SCREENS_DIR) + "/" + name + ".png"));
    }

private:
    void touch(TouchKind kind, double x, double y) {
        input.touch(kind, x, y);
        frame();
    }
};
