#include "parameters/editor/ZySelectParameter.h"

#include "gui/base/ZyFindControl.h"
#include "parameters/ZyParameterFloat.h"
#include "parameters/ZyParameterList.h"
#include "support/TestDesktop.h"

GUI_TEST(SelectParameter, AnswersNothingThatNobodyChose)
{
    ZyParameterFloat gain({.name = "Gain", .qualifier = "Band 1"}, {}),
        width({.name = "Gain", .qualifier = "Band 2"}, {});
    ZyParameterList parameters;
    parameters.Add(gain);
    parameters.Add(width);
    parameters.AssignNumbers(false);

    TestDesktop ui;
    ui.Open();
    const auto select = [&](int current, int stepsDown) {
        ui.WhenModal([&ui, stepsDown](ZyWindow& dialog) {
            for (int step = 0; step < stepsDown; ++step)
                ui.Key(ZyKeyDown);
            ui.Click(ZyFindControl(dialog, "okbutton"));
            if (dialog.IsOpen())
                dialog.Close();
        });
        return ZySelectParameter(parameters, current, &ui.window);
    };
    EXPECT_EQ(select(-1, 0), std::nullopt) << "It opens without any parameter to choose.";
    EXPECT_EQ(select(-1, 2), 1) << "The keys lead through the groups.";
    EXPECT_EQ(select(1, 0), 1);
}
