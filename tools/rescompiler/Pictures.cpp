/*
 * Loads pictures as PNG bytes for the resource script. A PNG is read as it is, while an SVG is
 * drawn by the external program rsvg-convert, whose output comes back through a pipe. Either way
 * the bytes must have a readable PNG size, or a ScriptError names the place in the script. For
 * several resolutions an SVG is drawn anew at each scale, whereas other files give a single
 * picture.
 */
#include "tools/rescompiler/Pictures.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <fstream>
#include <string>

#include "platform/base/resources/IconFile.h"

namespace {

/// What the program writes to its standard output; empty if it fails.
std::vector<std::byte> RunForOutput(std::vector<std::string> arguments) {
    // The pointers lead into the strings of `arguments`, which must not change until the program
    // has started. The closing null marks the end of the list.
    std::vector<char*> pointers;
    for (std::string& argument : arguments) {
        pointers.push_back(argument.data());
    }
    pointers.push_back(nullptr);

    int ends[2];
    // Close-on-exec keeps both ends out of the started program; the copy made as its standard
    // output stays open there.
    if (pipe2(ends, O_CLOEXEC) != 0) {
        return {};
    }
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    pid_t process = 0;
    const bool started = posix_spawnp(&process, pointers[0], &actions, nullptr, pointers.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    // Reading ends only when no writing end is open any more. With this one left open, the loop
    // below would wait forever.
    close(ends[1]);

    std::vector<std::byte> output;
    std::array<std::byte, 65536> buffer;
    // Reads to the end before waiting for the process: a program that fills the pipe would block,
    // and waiting first would then never finish.
    for (ssize_t count = 0; started && (count = read(ends[0], buffer.data(), buffer.size())) > 0;) {
        output.insert(output.end(), buffer.begin(), buffer.begin() + count);
    }
    close(ends[0]);
    int status = 0;
    // A status of 0 means a normal exit with code 0; partial output of a failed run is dropped.
    const bool succeeded = started && waitpid(process, &status, 0) == process && status == 0;
    return succeeded ? output : std::vector<std::byte>();
}

}  // namespace

std::vector<std::byte> ReadPicture(const std::filesystem::path& file, PixelSize size, const Place& place) {
    std::vector<std::byte> png;
    if (file.extension() == ".svg") {
        ReadBytes(file, place);  // a missing file is told as such
        std::vector<std::string> arguments = {"rsvg-convert", "--format=png"};
        // A width of 0 means the drawing's own size, so no size is passed on.
        if (size.width > 0) {
            arguments.push_back("--width=" + std::to_string(size.width));
            arguments.push_back("--height=" + std::to_string(size.height));
        }
        arguments.push_back(file.string());
        png = RunForOutput(std::move(arguments));
    } else {
        png = ReadBytes(file, place);
    }
    // An empty result of a failed run is caught here as well.
    if (!GetPngSize(png)) {
        throw ScriptError(place, file.string() + " is no picture: .png or .svg (drawn by rsvg-convert) is expected");
    }
    return png;
}

std::vector<std::vector<std::byte>> ReadForEachResolution(const std::filesystem::path& file, int largestPercentage,
                                                          const Place& place) {
    std::vector<std::vector<std::byte>> pictures = {ReadPicture(file, {}, place)};
    if (file.extension() == ".svg") {
        // Always has a value, since ReadPicture throws for bytes without a PNG size.
        const PictureSize size = GetPngSize(pictures.front()).value();
        for (const int percent : {125, 150, 175, 200, 250, 300, 350, 400}) {
            if (percent <= largestPercentage) {
                // Sizes are calculated from the first picture and rounded down: at 150 percent, 16
                // becomes 24 and 17 becomes 25.
                pictures.push_back(ReadPicture(file, {size.width * percent / 100, size.height * percent / 100}, place));
            }
        }
    }
    return pictures;
}

std::vector<std::byte> ReadBytes(const std::filesystem::path& file, const Place& place) {
    // Opened at its end, so that the position gives the size; reading then needs the step back to
    // the start.
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    if (!stream) {
        throw ScriptError(place, "cannot read " + file.string());
    }
    std::vector<std::byte> bytes(static_cast<std::size_t>(stream.tellg()));
    stream.seekg(0);
    stream.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    return bytes;
}
