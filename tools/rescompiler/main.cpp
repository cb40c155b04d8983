// Packs a resource script into a source file and the data that it takes in:
//
//     rescompiler --include FOLDER --module NAME --output BASE SCRIPT.rc
//
// writes BASE.bin, BASE.cpp, which puts it into the program and makes it known, and BASE.d, the list of all files read,
// for the build. With the name "program" the resources are the program's own, else those of a library module.

#include <fstream>
#include <iostream>
#include <map>

#include "tools/Usage.h"
#include "tools/rescompiler/Preprocessor.h"
#include "tools/rescompiler/ScriptParser.h"

namespace {

namespace fs = std::filesystem;

void WriteFile(const fs::path& path, const std::string& content) {
    std::ofstream stream(path, std::ios::binary);
    stream << content;
    if (!stream.flush()) {
        throw std::runtime_error("cannot write " + path.string());
    }
}

std::string SourceText(const std::string& module, const fs::path& data) {
    const std::string symbol = module + "_resources";
    const std::string name = module == "program" ? "nullptr" : "u\"" + module + '"';
    return "#include \"platform/base/resources/ResourceModule.h\"\n\n"
           "asm(\".section .rodata\\n.balign 16\\n.globl " +
           symbol + "\\n.hidden " + symbol + "\\n" + symbol + ":\\n.incbin \\\"" + data.string() +
           "\\\"\\n.previous\\n\");\n"
           "extern \"C\" const unsigned char " +
           symbol +
           "[];\n\n"
           "static const ResourceRegistration registration(" +
           name + ", " + symbol + ");\n";
}

std::string DependencyText(const fs::path& source, const std::set<fs::path>& read, const std::set<fs::path>& packed) {
    std::string text = source.string() + ':';
    for (const std::set<fs::path>* files : {&read, &packed}) {
        for (const fs::path& file : *files) {
            text += " \\\n ";
            for (const char character : file.string()) {
                text += character == ' ' ? "\\ " : std::string(1, character);
            }
        }
    }
    return text + '\n';
}

void Compile(const std::map<std::string, std::string>& options, const std::string& script) {
    Preprocessor preprocessor({options.at("--include")});
    const std::vector<Token> tokens = preprocessor.Read(script);
    ResourceSet resources;
    ScriptParser parser(tokens, resources);
    parser.Run();

    const std::vector<std::byte> packed = resources.Pack();
    const std::string& base = options.at("--output");
    const fs::path data = base + ".bin";
    const fs::path source = base + ".cpp";
    const std::string bytes(reinterpret_cast<const char*>(packed.data()), packed.size());
    WriteFile(data, bytes);
    WriteFile(base + ".d", DependencyText(source, preprocessor.Files(), parser.Files()));
    // A compiler cache doesn't see the bytes that the assembler includes, so the source has to change with them.
    WriteFile(source, SourceText(options.at("--module"), data) +
                          "// Contents: " + std::to_string(std::hash<std::string>()(bytes)) + '\n');
}

}  // namespace

int main(int count, char** arguments) {
    constexpr int kArguments = 8;
    if (count != kArguments) {
        return TellUsage(count, arguments,
                         "usage: rescompiler --include FOLDER --module NAME --output BASE SCRIPT.rc\n");
    }
    std::map<std::string, std::string> options;
    for (int i = 1; i + 1 < count; i += 2) {
        options[arguments[i]] = arguments[i + 1];
    }
    try {
        Compile(options, arguments[count - 1]);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
