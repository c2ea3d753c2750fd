// The example of docs/toolkit.md does what that page says.

#include "gallery/Pages.h"
#include "support/TestDesktop.h"

GUI_TEST(Example, RatingIsGivenOnThePageAndInTheDialog)
{
    TestDesktop ui;
    std::string log;
    GetGalleryPage("Example").fill(ui.window, [&log](const ZyString& line) { log += line.ToUTF8() + "; "; });
    ui.Open();
    // The controls are found by their position, so the page has to keep the rating second and the
    // button third.
    const ZyControl &rating = *ui.window.GetChildren()[1], &ask = *ui.window.GetChildren()[2];
    ui.Click(rating);
    // Both rounds raise the 3 to 4 in the dialog, but only Enter lets the page know, so the log
    // holds a single 4.
    for (const std::uint32_t answer : {ZyKeyEscape, ZyKeyEnter})
    {
        // Has to be set before the click, which comes back only after the dialog has been
        // answered.
        ui.WhenModal([&](ZyWindow&) {
            ui.Key(ZyKeyRight);
            ui.Key(answer);
        });
        ui.Click(ask);
    }
    EXPECT_EQ(log, "Rating has 3; Rating has 4; ");
}
