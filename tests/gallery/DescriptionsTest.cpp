// The pages that are descriptions.

#include "gallery/Scene.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyTabSet.h"
#include "gui/values/ZyControlValue.h"
#include "gui/xml/ZyXmlElements.h"
#include "io/ZyXML.h"

#include <filesystem>
#include <set>

SCENES_OF_PAGE(Form);
SCENES_OF_PAGE(Types);

TEST_P(FormScene, WorksAndReturnsWithItsState)
{
    Click("Name");
    // End puts the cursor behind the text, so the letter turns "Lead vocal" into "Lead vocals".
    Type({"End", "s"});
    Expect("Name is Lead vocals");
    Click("Comped");
    Expect("Comped is 0");
    Click("Tabs");
    Expect("Tabs is 1");
    Click("Done");
    Expect("Done clicked");
    const ZyRect list = GetPlace("Effects");
    // Starts on the splitter, 2 pixels left of the list, and goes 60 to the right, which takes 60
    // from the width of the list.
    Drag({list.x1 - 2, list.y2}, {list.x1 + 58, list.y2});
    WaitUntil([&] { return Get("Effects").GetSize().x == list.GetWidth() - 60; });

    Reopen();
    EXPECT_EQ(GetPlace("Effects").GetWidth(), list.GetWidth() - 60);
    // A new page would start with the old text, the first tab and the box ticked, so each of these
    // can only come from the stored state.
    WaitUntil([] {
        return Get<ZyEdit>("Name").GetText() == "Lead vocals" && Get<ZyTabSet>("Tabs").GetSelection() == 1 &&
               Get<ZyCheckBox>("Comped").GetState() == ZyCheckBoxState::Off;
    });
}

TEST_P(TypesScene, ValuesReturnWithTheirWindow)
{
    m_hands->Move(Find("country"));
    m_hands->TurnWheel(1);
    WaitUntil([] { return Get<ZyControlValue>("country").GetValue()->GetText() != "Iceland"; });
    Reopen();
    // A new page shows "Iceland" again, so any other country must have come from the stored state.
    WaitUntil([] { return Get<ZyControlValue>("country").GetValue()->GetText() != "Iceland"; });
    // This number is too large for a signed 32-bit integer, so a value cut down on its way through
    // the state would show.
    WaitUntil([] { return Get<ZyControlValue>("int64").GetValue()->GetText() == "4000000000"; });
}

namespace
{
// Goes through the whole tree and gathers the name of each element, but a type only from those
// called "value". Names that come more than once count once.
void CollectNames(const ZyXMLItem& element, std::set<std::string>& elements, std::set<std::string>& types)
{
    elements.insert(element.GetName().ToUTF8());
    if (element.IsNamed("value"))
        types.insert(element.GetAttribute("type").ToUTF8());
    for (const auto& inner : element.GetSubItems())
        CollectNames(*inner, elements, types);
}
} // namespace

TEST(DescribedPages, UseEveryElementAndTypeOfValue)
{
    std::set<std::string> elements, types;
    // Each entry of the folder is read as a document, so nothing else may lie there.
    for (const auto& file : std::filesystem::directory_iterator(ZY_GALLERY_DESCRIPTIONS))
        CollectNames(ZyXML::ReadFile(file.path().string()), elements, types);
    // The lists come from the toolkit itself, so a control or layout that is added there fails
    // here until some page uses it.
    for (const ZyXmlControl& control : ZyGetXmlControls())
        EXPECT_TRUE(elements.contains(control.name)) << control.name;
    for (const ZyXmlLayout& layout : ZyGetXmlLayouts())
        EXPECT_TRUE(elements.contains(layout.name)) << layout.name;
    // Types are only counted, not compared with a list. A page that brings in a new one has to
    // raise this number.
    EXPECT_EQ(types.size(), 30u);
}
