#pragma once

#include "base/bytes.h"
#include "engine/particle/format/properties.h"
#include "engine/render/render_types.h"

#include <optional>
#include <vector>

namespace Lorivane {

enum PSLMOVETYPE : int { PSLMOVETYPE_DEFAULT, PSLMOVETYPE_FOLLOWSPRITE, PSLMOVETYPE_FULLSCREEN };
enum PSLTYPE : int { PSLTYPE_POINT, PSLTYPE_LINE, PSLTYPE_CIRCLE, PSLTYPE_RECT, PSLTYPE_CUSTOMPATH };
enum PARTICLEPATHPOS : int { PARTICLEPATHPOS_START, PARTICLEPATHPOS_RANDOM, PARTICLEPATHPOS_PREPOS };
enum PARTICLESIZERAND : int { PARTICLESIZERAND_XY, PARTICLESIZERAND_X, PARTICLESIZERAND_Y, PARTICLESIZERAND_ZOOM };

/// The description of a particle system. Each field is the key of that name in a ".psl" file: UTF-16 text with a
/// header line "[ParticleSystem <version>.00]" and then lines of "key = value".
///
/// Times are in seconds and angles in degrees. What ends in "Var" is a curve (see GetPowfLerpValue); what ends in
/// "Rand" or "Random" is how far a value may fall to either side.
struct PSL {
    static constexpr int kMostParticles = 20'000;
    static constexpr int kSheetVersion = 4;

    /// Nothing for a file without the header or with a key twice. Numbers are brought into ranges that are safe to
    /// compute with. `headerVersion` gets what the header says, also of a file that fails later; 0 without one.
    /// `fault` gets what is wrong, to follow the file's name.
    static std::optional<PSL> parse(base::ByteView file, int* headerVersion = nullptr, std::string* fault = nullptr);

    bool isSpecial() const { return nAbsrtactPsl == 1; }
    bool followsOutline() const { return nMotionToPath == 1; }
    bool followsPath() const { return followsOutline() && nPosType == PSLTYPE_CUSTOMPATH; }
    bool aimsAtTarget() const { return bTrackFx || nAlignToHole; }
    ParticleState drawingState() const;

    int version = 0;
    int nPSConfigReq = 0;
    int nSkillEffectSpritePoint = 0;
    int rctMaxBoxL = -400, rctMaxBoxT = -400, rctMaxBoxR = 400, rctMaxBoxB = 400;

    // A special system breaks a picture into fragments instead of emitting quads.
    int nAbsrtactPsl = 0;
    std::wstring strVtxsObjectPath;
    int nDirMotion = 0; ///< Fragments fly away from the picture's centre.

    // Emission.
    int nSysMaxParticles = 1000;
    float fSysLife = 5;
    int bEmitterType = 1; ///< 0: all particles at once, whenever none is left.
    int nEmissionRate = 100;
    float fParticleLifeMin = 1, fParticleLifeMax = 5;

    // The emitter.
    int nPosType = PSLTYPE_POINT;
    int nMoveType = PSLMOVETYPE_DEFAULT;
    float fPSLzoom = 1;
    float fEmitterSpin = 0;
    float pointEmitterSpinCentX = 0, pointEmitterSpinCentY = 0;
    int nInterfacePsl = 0; ///< The emitter is moved by the next two.
    float ptInterfacialCenterX = 0, ptInterfacialCenterY = 0;
    float fPointX0 = 0, fPointY0 = 0, fPointX1 = 0, fPointY1 = 0;
    int nSysPosRadiusX = 100, nSysPosRadiusY = 100;
    int nRctLeft = -50, nRctTop = -50, nRctRight = 50, nRctBottom = 50;
    int bParFillMode = 0; ///< All of a circle or rectangle emits, not only its outline.

    // Its path.
    std::wstring strFullPathFile;
    float fPathZoom = 1, fPathSpin = 0;
    int nPathMirrorType = 0;
    int nNumPointFullPath = -1; ///< How many points the speeds were chosen for.
    int bPathOrder = 0;         ///< The emitter travels, at `nEmitterSpeed` points a second.
    int nEmitterSpeed = 100;
    int nParticlePathInitPosType = PARTICLEPATHPOS_START;
    int nMotionToPath = 0; ///< The particles travel along the path, or around the rectangle.

    // Motion. The direction counts anticlockwise from the right.
    float fEmissionDirection = 0, fEmissionSpread = 0;
    float fSpeedMin = 0, fSpeedMax = 100;
    float fGravity = 0, fGravityRand = 0;
    float fRadialAcc = 0, fRadialAccRand = 0;
    float fTangAcc = 0, fTangAccRand = 0;
    int bTrackFx = 0;     ///< Particles head for the caller's object point,
    int nAlignToHole = 0; ///< or for this one.
    float pointParticleHoleX = 0, pointParticleHoleY = 0;

    // Size.
    float fParSizeStrtX = 1, fParSizeStrtY = 1, fParSizeEndX = 1, fParSizeEndY = 1;
    float fParSizeVar = 0.5f, fSizeRandom = 0;
    int nParticleSizeRandType = PARTICLESIZERAND_XY;

    // The spin of a quad, about a point that is given in its widths and heights from its centre.
    float fParSpinStrt = 0, fParSpinEnd = 0, fParSpinVar = 0.5f, fSpinRandom = 0;
    int nParticleRandAngle = 0;
    float fRotateCentX = 0, fRotateCentY = 0;
    int nAlignToMotion = 0, nAlignToPath = 0, nAlignToEmitter = 0;
    float fAlignToMotionAngle = 0;

    // The angle of the picture inside the quad.
    float fParAngleStrt = 0, fParAngleEnd = 0, fParAngleVar = 0.5f, fAngleRandom = 0;
    int nParticleRandAngleSelf = 0;

    // Colour.
    int bParticleColorChange = 0; ///< Otherwise a particle keeps one colour: any between the two,
    int bParticleColorRand = 0;   ///< or any at all.
    int nParColorStrtR = 255, nParColorStrtG = 255, nParColorStrtB = 0;
    int nParColorEndR = 255, nParColorEndG = 0, nParColorEndB = 0;
    float fParColorVar = 0.5f;
    int nParAlphaStrt = 255, nParAlphaMid = 128, nParAlphaEnd = 0;
    float fParAlphaVar = 0.5f, fParAlphaMidTime = 0.5f;

    // Frames: a texture each up to version 3; in version 4 the cells of one sheet.
    std::vector<std::wstring> textures = {L"pirerreE.tga"};
    int nRowNum = 1, nColNum = 1, nTextureNum = 1;
    int bSingleParticleAni = 0;        ///< A particle plays the frames.
    int bParticleAniTextureIndex1 = 0; ///< It starts at the first, not at any.
    int nAniPlaySpeed = 10;
    float fAniSpeedRand = 0;
    int bUVmirrorh = 0, bUVmirrorv = 0;
    int BlendMode = D3DTOP_MODULATE;
    int nDestBlendMode = PSLRENDSTATE_ALPHA;
};

/// In lower case and with "/" for "\", as names stand in a package.
std::wstring packageName(std::wstring name);

} // namespace Lorivane
