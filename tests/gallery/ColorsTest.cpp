// Picking colours, and configuring the style.

#include "gallery/Scene.h"
#include "gui/base/ZyStyle.h"
#include "support/TemporarySettings.h"

// "Button0" in the caption of a colour editor copies, and "Button1" pastes.
SCENES_OF_PAGE(Colors);

TEST_P(ColorsScene, ColorGoesBySwatchFieldSliderAndText)
{
    const ZyRect field = GetPlace("field");
    Click({field.x1 + 10, field.y1 - 14}); // The first swatch of the lower row.
    ExpectNext("Editor is 000000FF");
    Click({field.x1, field.y1});
    ExpectNext("Editor is FFFFFFFF");
    // Only the second pair of digits, which is green, may change: FFFFFFFF becomes FF00FFFF.
    Drag(Find("Green"), Find("field"));
    Expect("Editor is FF00FFFF");
    Click("hex");
    // Six digits are typed for a colour of eight, and the last pair stays FF.
    Type({"ctrl+a", "1", "2", "a", "b", "3", "4", "Return"});
    Expect("Editor is 12AB34FF");
}

TEST_P(ColorsScene, ButtonFollowsItsDialogUntilCancelled)
{
    // Puts the editor's 20BCB2FF on the clipboard, for the dialog to paste in both rounds.
    Click("Editor/Button0");
    // Cancelling has to come first: it shows that 5B7DF0FF returns, which could not be seen once
    // the button had taken the pasted colour for good.
    for (const auto& [answer, result] : {std::pair("buttoncancel", "5B7DF0FF"), std::pair("buttonok", "20BCB2FF")})
    {
        Click("Select");
        WaitForWindow("SelectEditor");
        Click("SelectEditor/Button1");
        // The button changes while its dialog is still open, before any answer.
        ExpectNext("Select is 20BCB2FF");
        Click(answer);
        ExpectNext(std::string("Select is ") + result);
        WaitForWindow("Gallery");
    }
}

TEST_P(ColorsScene, VectorFollowsADrag)
{
    const ZyPoint center = Find("Vector");
    // The drag ends far beyond the left edge, at the height of the centre, so x is held at -1 and
    // y comes to 0.
    Drag(center + ZyPoint{0, 20}, center - ZyPoint{500, 0});
    Expect("Vector is -1 0");
}

// Has a name of its own so that its tests can be given the real display alone. The tests of
// ColorsScene are not run again for it.
struct ColorsOnDisplay : ColorsScene
{};
INSTANTIATE_TEST_SUITE_P(On, ColorsOnDisplay, testing::Values("Xvfb"));

TEST_P(ColorsOnDisplay, ExchangesColorsWithOtherPrograms)
{
    // Gives 0 once the text is on the clipboard, and something else when 15 seconds pass without
    // it. It asks again and again because another program sees a copy only after a moment.
    const auto waitForClipboard = [](const std::string& text) {
        const std::string read = "xclip -selection clipboard -t TarvelonColor -o 2>/dev/null";
        return std::system(
            ("timeout 15 sh -c 'until " + read + " | grep -q " + text + "; do sleep 0.05; done'").c_str());
    };
    Click("Editor/Button0");
    EXPECT_EQ(waitForClipboard("20BCB2FF"), 0);

    // xclip stays behind to serve the clipboard, so its output is sent away and doesn't keep that
    // of the test open.
    ASSERT_EQ(std::system("printf '<ZyColor>11223344</ZyColor>' | xclip -selection clipboard -t TarvelonColor -i "
                          ">/dev/null 2>&1"),
              0);
    // Pasting before xclip has taken over the clipboard would bring back the 20BCB2FF copied
    // above.
    ASSERT_EQ(waitForClipboard("11223344"), 0);
    Click("Editor/Button1");
    ExpectNext("Editor is 11223344");
}

SCENES_OF_PAGE(Style);

TEST_P(StyleScene, SizeChangesAtOnceAndEscapeTakesItBack)
{
    const TemporarySettings settings;
    Click("Style");
    WaitForWindow("ZyBaseStyleConfiguration");
    const ZyRect slider = GetPlace("resizex");
    Drag({slider.x1 + 30, slider.y1 + 8}, {slider.x2, slider.y1 + 8});
    // At its right end the slider doubles all widths, so 100 becomes 200. The default style is
    // asked, which shows that the change holds before the dialog is answered.
    WaitUntil([] { return ZyStyle::GetDefault().ScaleX(100) == 200; });
    Type({"Escape"});
    ExpectNext("Style changed, cancelled");
    WaitUntil([] { return ZyStyle::GetDefault().ScaleX(100) == 100; });
}

TEST_P(StyleScene, DefinitionWindowOpensTheFileDialog)
{
    Click("Definition");
    WaitForWindow("ZyBaseStyleConfiguration");
    Click("loaddef");
    WaitForWindow("BaseStyleLoadDialog");
    // Cancelling the file dialog leads back to the style window and leaves the definition alone,
    // so even "ok" reports it as unchanged.
    Click("BaseStyleLoadDialog/cancel");
    WaitForWindow("ZyBaseStyleConfiguration");
    Click("ok");
    ExpectNext("Definition unchanged, accepted");
}
