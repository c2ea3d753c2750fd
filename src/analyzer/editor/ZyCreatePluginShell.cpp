/*
 * Builds the plug-in's shell from this product's identity and the function that creates the
 * analyzer's editor.
 */
#include "analyzer/editor/ZyCreatePluginShell.h"

#include "analyzer/ZyCreateAnalyzerShell.h"
#include "analyzer/editor/ZyCreateAnalyzerEditor.h"

constinit const ZyProductIdentity zyProductIdentity{"ZyQuorlith", "ZyQr"};

std::unique_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    return ZyCreateAnalyzerShell(zyProductIdentity.name, ZyCreateAnalyzerEditor);
}
