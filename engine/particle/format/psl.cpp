/*
 * Turns the text of a particle description into a PSL. readDocument decodes the file and splits it
 * into a version and a map of keys, stopping at the first fault. PSL::parse then starts from the
 * defaults in PSL and lets the key tables overwrite and limit the fields. Steps that depend on the
 * version or on other fields come after the values they look at. Textures, file paths and the
 * blending mode are read separately, because they are not plain numbers.
 */
#include "engine/particle/format/psl.h"

#include "base/utf8.h"
#include "base/wide_string.h"
#include "engine/base/bounded.h"

namespace Lorivane {
namespace {

constexpr int kNewestVersion = 4;
// These limits bound the work for a file of any size: reading stops after this many lines, and the
// number of textures is held to the same limit.
constexpr int kMostLines = 1000;
constexpr size_t kLongestLine = 256;
constexpr int kLargestNumber = 1'000'000;
// Even with rows and columns both at this limit, their product is 16,777,216, which fits into an
// int.
constexpr int kMostCellsInALine = 4096;
constexpr float kShortestLife = 0.001f;

// Ties a key to the field it fills and to the range, ends included, that the field is held to. A
// new number needs a field in PSL and an entry in one of the tables below.
template <class Number>
struct Key {
    std::wstring_view name;
    Number PSL::*field;
    Number lowest = -kLargestNumber;
    Number highest = kLargestNumber;
};

constexpr Key<int> kIntegerKeys[] = {
    {L"nPSConfigReq", &PSL::nPSConfigReq},
    {L"nSkillEffectSpritePoint", &PSL::nSkillEffectSpritePoint},
    {L"rctMaxBoxL", &PSL::rctMaxBoxL},
    {L"rctMaxBoxT", &PSL::rctMaxBoxT},
    {L"rctMaxBoxR", &PSL::rctMaxBoxR},
    {L"rctMaxBoxB", &PSL::rctMaxBoxB},
    {L"nAbsrtactPsl", &PSL::nAbsrtactPsl},
    {L"nDirMotion", &PSL::nDirMotion},
    {L"nSysMaxParticles", &PSL::nSysMaxParticles, 0, PSL::kMostParticles},
    {L"bEmitterType", &PSL::bEmitterType},
    {L"nEmissionRate", &PSL::nEmissionRate},
    {L"nPosType", &PSL::nPosType},
    {L"nMoveType", &PSL::nMoveType},
    {L"nInterfacePsl", &PSL::nInterfacePsl},
    {L"nSysPosRadiusX", &PSL::nSysPosRadiusX},
    {L"nSysPosRadiusY", &PSL::nSysPosRadiusY},
    {L"nRctLeft", &PSL::nRctLeft},
    {L"nRctTop", &PSL::nRctTop},
    {L"nRctRight", &PSL::nRctRight},
    {L"nRctBottom", &PSL::nRctBottom},
    {L"bParFillMode", &PSL::bParFillMode},
    {L"nPathMirrorType", &PSL::nPathMirrorType},
    {L"nNumPointFullPath", &PSL::nNumPointFullPath},
    {L"bPathOrder", &PSL::bPathOrder},
    {L"nEmitterSpeed", &PSL::nEmitterSpeed},
    {L"nParticlePathInitPosType", &PSL::nParticlePathInitPosType},
    {L"nMotionToPath", &PSL::nMotionToPath},
    {L"bTrackFx", &PSL::bTrackFx},
    {L"nAlignToHole", &PSL::nAlignToHole},
    {L"nParticleSizeRandType", &PSL::nParticleSizeRandType},
    {L"nParticleRandAngle", &PSL::nParticleRandAngle},
    {L"nAlignToMotion", &PSL::nAlignToMotion},
    {L"nAlignToPath", &PSL::nAlignToPath},
    {L"nAlignToEmitter", &PSL::nAlignToEmitter},
    {L"nParticleRandAngleSelf", &PSL::nParticleRandAngleSelf},
    {L"bParticleColorChange", &PSL::bParticleColorChange},
    {L"bParticleColorRand", &PSL::bParticleColorRand},
    {L"nParColorStrtR", &PSL::nParColorStrtR},
    {L"nParColorStrtG", &PSL::nParColorStrtG},
    {L"nParColorStrtB", &PSL::nParColorStrtB},
    {L"nParColorEndR", &PSL::nParColorEndR},
    {L"nParColorEndG", &PSL::nParColorEndG},
    {L"nParColorEndB", &PSL::nParColorEndB},
    {L"nParAlphaStrt", &PSL::nParAlphaStrt},
    {L"nParAlphaMid", &PSL::nParAlphaMid},
    {L"nParAlphaEnd", &PSL::nParAlphaEnd},
    {L"bSingleParticleAni", &PSL::bSingleParticleAni},
    {L"bParticleAniTextureIndex1", &PSL::bParticleAniTextureIndex1},
    {L"nAniPlaySpeed", &PSL::nAniPlaySpeed},
    {L"bUVmirrorh", &PSL::bUVmirrorh},
    {L"bUVmirrorv", &PSL::bUVmirrorv},
    {L"nDestBlendMode", &PSL::nDestBlendMode},
};

// A life is at least a thousandth of a second, so it can't be zero or negative after parsing. The
// "Var" values stay between 0 and 1.
constexpr Key<float> kFloatKeys[] = {
    {L"fSysLife", &PSL::fSysLife},
    {L"fParticleLifeMin", &PSL::fParticleLifeMin, kShortestLife},
    {L"fParticleLifeMax", &PSL::fParticleLifeMax, kShortestLife},
    {L"fPSLzoom", &PSL::fPSLzoom},
    {L"fEmitterSpin", &PSL::fEmitterSpin},
    {L"pointEmitterSpinCentX", &PSL::pointEmitterSpinCentX},
    {L"pointEmitterSpinCentY", &PSL::pointEmitterSpinCentY},
    {L"ptInterfacialCenterX", &PSL::ptInterfacialCenterX},
    {L"ptInterfacialCenterY", &PSL::ptInterfacialCenterY},
    {L"fPointX0", &PSL::fPointX0},
    {L"fPointY0", &PSL::fPointY0},
    {L"fPointX1", &PSL::fPointX1},
    {L"fPointY1", &PSL::fPointY1},
    {L"fPathZoom", &PSL::fPathZoom},
    {L"fPathSpin", &PSL::fPathSpin},
    {L"fEmissionDirection", &PSL::fEmissionDirection},
    {L"fEmissionSpread", &PSL::fEmissionSpread},
    {L"fSpeedMin", &PSL::fSpeedMin},
    {L"fSpeedMax", &PSL::fSpeedMax},
    {L"fGravity", &PSL::fGravity},
    {L"fGravityRand", &PSL::fGravityRand},
    {L"fRadialAcc", &PSL::fRadialAcc},
    {L"fRadialAccRand", &PSL::fRadialAccRand},
    {L"fTangAcc", &PSL::fTangAcc},
    {L"fTangAccRand", &PSL::fTangAccRand},
    {L"pointParticleHoleX", &PSL::pointParticleHoleX},
    {L"pointParticleHoleY", &PSL::pointParticleHoleY},
    {L"fParSizeStrtX", &PSL::fParSizeStrtX},
    {L"fParSizeStrtY", &PSL::fParSizeStrtY},
    {L"fParSizeEndX", &PSL::fParSizeEndX},
    {L"fParSizeEndY", &PSL::fParSizeEndY},
    {L"fParSizeVar", &PSL::fParSizeVar, 0, 1},
    {L"fSizeRandom", &PSL::fSizeRandom},
    {L"fParSpinStrt", &PSL::fParSpinStrt},
    {L"fParSpinEnd", &PSL::fParSpinEnd},
    {L"fParSpinVar", &PSL::fParSpinVar, 0, 1},
    {L"fSpinRandom", &PSL::fSpinRandom},
    {L"fRotateCentX", &PSL::fRotateCentX},
    {L"fRotateCentY", &PSL::fRotateCentY},
    {L"fAlignToMotionAngle", &PSL::fAlignToMotionAngle},
    {L"fParAngleStrt", &PSL::fParAngleStrt},
    {L"fParAngleEnd", &PSL::fParAngleEnd},
    {L"fParAngleVar", &PSL::fParAngleVar, 0, 1},
    {L"fAngleRandom", &PSL::fAngleRandom},
    {L"fParColorVar", &PSL::fParColorVar, 0, 1},
    {L"fParAlphaVar", &PSL::fParAlphaVar, 0, 1},
    {L"fParAlphaMidTime", &PSL::fParAlphaMidTime},
    {L"fAniSpeedRand", &PSL::fAniSpeedRand},
};

// Read for version 4 only; in older files these fields keep their default of 1. The lower limit
// rules out a sheet without cells.
constexpr Key<int> kSheetKeys[] = {
    {L"nRowNum", &PSL::nRowNum, 1, kMostCellsInALine},
    {L"nColNum", &PSL::nColNum, 1, kMostCellsInALine},
    {L"nTextureNum", &PSL::nTextureNum, 1},
};

/// Version 1 gave these as the key with "Min" and the key with "Max".
constexpr Key<float> kForceKeys[] = {
    {L"fGravity", &PSL::fGravity},
    {L"fRadialAcc", &PSL::fRadialAcc},
    {L"fTangAcc", &PSL::fTangAcc},
};

constexpr char kNoHeader[] = "doesn't begin with a line like [ParticleSystem 4.00], in UTF-16";

struct Document {
    // Stays 0 until the header has been found.
    int version = 0;
    PropertyMap properties;
    std::string fault; ///< spoils the file
};

std::wstring_view trimmed(std::wstring_view text)
{
    constexpr std::wstring_view kBlanks = L" \r";
    // For text of blanks alone the first search finds nothing and the minimum removes everything;
    // the last one then gives npos, and adding 1 wraps to 0, so the result is empty. Tabs are not
    // blanks here.
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

/// 0 when the line is no header.
int versionIn(std::wstring_view line)
{
    // The header is searched for anywhere in the line, so characters before the bracket do no
    // harm. Any other number, as in "[ParticleSystem 5.00]", gives 0.
    for (int version = 1; version <= kNewestVersion; ++version)
        if (line.find(L"[ParticleSystem " + std::to_wstring(version) + L".00]") != line.npos)
            return version;
    return 0;
}

void takeLine(Document& document, std::wstring_view line)
{
    // Skips empty lines, also those that hold only a carriage return, even ahead of the header.
    if (line.size() < 2)
        return;
    // The first line that isn't skipped has to be the header; otherwise the fault set here ends
    // the reading.
    if (!document.version) {
        document.version = versionIn(line);
        if (!document.version)
            document.fault = kNoHeader;
        return;
    }
    std::wstring_view value = line;
    const std::wstring_view key = trimmed(PluckFirstField(value, L"="));
    // Without "=" PluckFirstField leaves `value` equal to the line, which then becomes a key with
    // an empty value. From "a = b = c" come the key "a" and the value "b = c". emplace refuses a
    // key that is already there, so two such lines with the same text are a fault as well.
    if (!document.properties.emplace(key, value == line ? L"" : trimmed(value)).second)
        document.fault = "has the key '" + base::toUtf8(key) + "' twice";
}

Document readDocument(base::ByteView file)
{
    // The most that the loop below can use: 1000 lines of 256 characters, each with its line feed,
    // or 257,000 units. An odd byte at the end is dropped.
    const size_t units = std::min(file.size() / 2, kMostLines * (kLongestLine + 1));
    const std::wstring text = base::fromUtf16LE(file.data(), units);
    // The views made from here on point into `text`, which ends with this function. The map copies
    // keys and values into strings of its own, so the document may outlive it.
    std::wstring_view rest = text;
    Document document;
    // A line without a line feed, or one that is too long, ends the reading.
    for (int lines = 0; lines < kMostLines && document.fault.empty() && rest.find(L'\n') <= kLongestLine; ++lines)
        takeLine(document, PluckFirstField(rest, L"\n"));
    return document;
}

template <class Number, size_t count>
void readKeys(const PropertyMap& properties, const Key<Number> (&keys)[count], PSL& psl)
{
    // A missing key leaves the field alone, but the limits apply to whatever it holds, be it a
    // default or a value from readForceRanges.
    for (const Key<Number>& key : keys) {
        ReadProperty(properties, key.name, psl.*key.field);
        psl.*key.field = NormalizeParam(key.lowest, psl.*key.field, key.highest);
    }
}

// Puts the middle of the two limits into the field: a "Min" of 10 and a "Max" of 30 give 20. A
// missing one counts as 0, so a "Max" of 30 alone gives 15. The result isn't limited here;
// readKeys does that afterwards.
void readForceRanges(const PropertyMap& properties, PSL& psl)
{
    for (const Key<float>& key : kForceKeys) {
        float least = 0, most = 0;
        ReadProperty(properties, std::wstring(key.name) + L"Min", least);
        ReadProperty(properties, std::wstring(key.name) + L"Max", most);
        psl.*key.field = (least + most) / 2;
    }
}

std::vector<std::wstring> readTextures(const PropertyMap& properties)
{
    int count = 0;
    ReadProperty(properties, L"TextureNum", count);
    std::vector<std::wstring> names(NormalizeParam(0, count, kMostLines));
    // A texture without a key leaves an empty name in its place, so the ones after it keep their
    // numbers.
    for (size_t i = 0; i < names.size(); ++i)
        if (std::wstring name; ReadProperty(properties, L"Texture" + std::to_wstring(i), name))
            names[i] = packageName(std::move(name));
    return names;
}

} // namespace

std::optional<PSL> PSL::parse(base::ByteView file, int* headerVersion, std::string* fault)
{
    const Document document = readDocument(file);
    // Set before the checks, so that a caller learns the version of a file that is then turned
    // down.
    if (headerVersion)
        *headerVersion = document.version;
    // A file without a single usable line has neither a version nor a fault, hence the message is
    // chosen by the version.
    if (!document.version || !document.fault.empty()) {
        if (fault)
            *fault = document.version ? document.fault : kNoHeader;
        return std::nullopt;
    }
    const PropertyMap& properties = document.properties;

    PSL psl;
    psl.version = document.version;
    // Has to come before kFloatKeys is read: a plain "fGravity" in the file then wins over the
    // middle of its limits.
    if (psl.version == 1)
        readForceRanges(properties, psl);
    readKeys(properties, kIntegerKeys, psl);
    readKeys(properties, kFloatKeys, psl);
    if (psl.version == kSheetVersion)
        readKeys(properties, kSheetKeys, psl);
    // Has to follow readKeys, which would otherwise put the file's value back.
    if (psl.version <= 2 && psl.nParticleRandAngle == 1)
        psl.fSpinRandom = 0;
    // The two file names are read only for systems of the kind that uses them and stay empty for
    // others. Both conditions need the integer keys to have been read.
    if (psl.isSpecial())
        ReadProperty(properties, L"strVtxsObjectPath", psl.strVtxsObjectPath);
    if (psl.nPosType == PSLTYPE_CUSTOMPATH)
        ReadProperty(properties, L"strFullPathFile", psl.strFullPathFile);
    // The answer is ignored: with an unknown name the mode remains D3DTOP_MODULATE.
    ReadBlendModeProperty(properties, L"BlendMode", psl.BlendMode);
    // Replaces the default texture even when the file names none; the list is then empty.
    psl.textures = readTextures(properties);
    return psl;
}

ParticleState PSL::drawingState() const
{
    ParticleState state = {.blend = static_cast<PSL_RENDSTATE>(nDestBlendMode)};
    const auto mode = std::ranges::find(g_BlendingModes, BlendMode, &BlendingMode::number);
    // The position in the table is the renderer's number, so the table's order matters. D3DTOP_ADD
    // has the value 7 but stands at index 3, and 3 is what the state gets. A mode that isn't in
    // the table leaves the operation at its default.
    if (mode != std::end(g_BlendingModes))
        state.operation = static_cast<QZTEXCOLORBLEND_TYPE>(mode - g_BlendingModes);
    return state;
}

// Works on its own copy of the name: "Fx\Star.TGA" becomes "fx/star.tga". Only ASCII letters
// change case.
std::wstring packageName(std::wstring name)
{
    std::ranges::replace(name, L'\\', L'/');
    return base::lowerAscii(std::move(name));
}

} // namespace Lorivane
