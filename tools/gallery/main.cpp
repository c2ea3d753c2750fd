// Opens a window of test controls on the user's desktop and prints what happens to them:
//
//     gallery [--state FOLDER]     keeps the window's place and size in a folder
//     gallery --picture FILE       paints the window into a PNG file instead, without a desktop

#include "gallery/Gallery.h"

#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"
#include "io/ZyStdFileStream.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"

#include <iostream>

namespace
{
void Print(const ZyString& line) { std::cout << line.ToUTF8() << std::endl; }

void SavePicture(ZyWindow& window, const ZyString& path)
{
    ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
    window.ShowModeless(nullptr);
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Create);
    window.CaptureImage().SavePNG(file);
    file.Close();
}

void Open(const std::string& option, const ZyString& value)
{
    ZyWindow window("Gallery");
    window.SetCaption("Gallery");
    window.SetSize({800, 450});
    FillGallery(window, Print);
    if (option == "--picture")
        return SavePicture(window, value);
    ZyWindowSystem::Get().SetStateFolder(value);
    window.ShowModal(nullptr);
}
} // namespace

int main(int argumentCount, char** arguments)
{
    const std::string option = argumentCount > 1 ? arguments[1] : "";
    if (argumentCount != 1 && (argumentCount != 3 || (option != "--state" && option != "--picture")))
    {
        std::cerr << "usage: gallery [--state FOLDER | --picture FILE]\n";
        return 2;
    }
    int result = 0;
    try
    {
        ZyGuiThread::Call([&] { Open(option, argumentCount == 3 ? arguments[2] : ""); });
    }
    catch (const std::exception& exception)
    {
        std::cerr << exception.what() << '\n';
        result = 1;
    }
    ZyGuiThread::Join();
    return result;
}
