// gui_reference <the library's data folder> <layout file> <output file>
// Draws a layout at 1280 x 720 with the GUI library's own OpenGL renderer, and writes the RGB rows from the top.

#include <CEGUI/CEGUI.h>
#include <CEGUI/RendererModules/OpenGL/GL3Renderer.h>
#include <SDL.h>

#include <cstdlib>
#include <fstream>
#include <vector>

namespace {

constexpr int kWidth = 1280;
constexpr int kHeight = 720;
/// At the library's 96 dots an inch, as large as 8 points in the client.
constexpr float kPointSize = 11;

void loadSkin(const std::string& data)
{
    auto* files = static_cast<CEGUI::DefaultResourceProvider*>(CEGUI::System::getSingleton().getResourceProvider());
    for (const char* group : {"schemes", "imagesets", "fonts", "looknfeel"})
        files->setResourceGroupDirectory(group, data + "/" + group);
    CEGUI::ImageManager::setImagesetDefaultResourceGroup("imagesets");
    CEGUI::Font::setDefaultResourceGroup("fonts");
    CEGUI::WidgetLookManager::setDefaultResourceGroup("looknfeel");
    CEGUI::FontManager::getSingleton().createFreeTypeFont("DejaVuSans-12", kPointSize, true, "DejaVuSans.ttf");
    for (const char* scheme : {"TaharezLook.scheme", "Generic.scheme"})
        CEGUI::SchemeManager::getSingleton().createFromFile(scheme, "schemes");
}

void savePicture(const char* file)
{
    std::ofstream out(file, std::ios::binary);
    std::vector<char> row(kWidth * 3);
    for (int y = kHeight - 1; y >= 0; --y) {
        glReadPixels(0, y, kWidth, 1, GL_RGB, GL_UNSIGNED_BYTE, row.data());
        out.write(row.data(), std::ssize(row));
    }
}

} // namespace

int main(int argc, char** argv)
{
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
    SDL_Window* window = SDL_CreateWindow("", 0, 0, kWidth, kHeight, SDL_WINDOW_OPENGL);
    if (argc != 4 || !window || !SDL_GL_CreateContext(window))
        return EXIT_FAILURE;

    CEGUI::OpenGL3Renderer::bootstrapSystem();
    loadSkin(argv[1]);
    CEGUI::System& system = CEGUI::System::getSingleton();
    system.getDefaultGUIContext().setRootWindow(CEGUI::WindowManager::getSingleton().loadLayoutFromFile(argv[2]));
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    system.renderAllGUIContexts();
    savePicture(argv[3]);
    std::_Exit(EXIT_SUCCESS); // what the library and the driver leave behind is not ours to tidy
}
