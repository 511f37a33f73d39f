/*
 * Checks how the engine keeps its sprites by id, updates them and attaches one to another. The
 * fixture is itself the EngineSprites under test and hands it mock sprites, so that expectations
 * on a mock show which calls reach it.
 */
#include "engine/world/sprite/sprite.h"
#include "tests/fixture/engine_fixture.h"

#include <gmock/gmock.h>

using namespace Lorivane;
using testing::_;
using testing::Return;

namespace {

using Name = const std::wstring&;

struct MockSprite : Sprite {
    explicit MockSprite(EngineBase& engine) : Sprite(&engine, L"") {}

    MOCK_METHOD(int, GetType, (), (const));
    MOCK_METHOD(void, Update, (unsigned));
    MOCK_METHOD(void, UpdateAction, (unsigned));
    MOCK_METHOD(void, SetLocation, (const CPOINT&));
    MOCK_METHOD(void, SetScale, (float));
    MOCK_METHOD(bool, AttachSprite, (Name, Name, ISprite*, const QZVECTOR3&));
    MOCK_METHOD(bool, DetachSprite, (ISprite*));
};

struct SpritesOnScreen : testing::Test, EngineSprites {
    SpritesOnScreen()
    {
        game.start();
        for (EngineSprites::Id id : {1, 2, 3})
            EXPECT_EQ(CreateEngineSprite(L"hero"), id);
    }

    // Releases the sprites while the game still exists: members are destroyed before the base
    // class that owns the sprites.
    ~SpritesOnScreen() override { releaseEngineSprites(); }

    void afterSpriteDrawn() override {}
    std::unique_ptr<ISprite> newSprite(Name) override
    {
        auto sprite = std::make_unique<testing::NiceMock<MockSprite>>(game.engine());
        ON_CALL(*sprite, GetType).WillByDefault(Return(ISprite::kSkeletalType));
        sprites.push_back(sprite.get());
        return sprite;
    }

    // The empty first entry shifts the index, as ids start at 1. The pointers don't own the
    // sprites and dangle after a release.
    std::vector<MockSprite*> sprites = {nullptr}; ///< By id.
    test::EngineFixture game;
};

TEST_F(SpritesOnScreen, MayBeReleasedFromTheirOwnUpdate)
{
    // The first sprite's object has to last until its own Update returns, even though its id is
    // gone by then.
    EXPECT_CALL(*sprites[1], Update(33)).WillOnce([&] {
        ReleaseEngineSprite(1);
        ReleaseEngineSprite(2);
    });
    EXPECT_CALL(*sprites[2], Update).Times(0);
    EXPECT_CALL(*sprites[3], UpdateAction(33)).Times(2);
    updateEngineSprites(33);
    updateEngineSprites(33);

    // A released id is ignored, and the next new sprite gets 4 rather than a freed number.
    SetEngineSpriteAction(1, L"run");
    EXPECT_EQ(engineSpriteCount(), 1);
    EXPECT_EQ(CreateEngineSprite(L"hero"), 4u);
}

TEST_F(SpritesOnScreen, ARiderIsDressedByItsIdButMovedByItsHost)
{
    // Refuses once and then agrees, so the host's answer must be passed on both ways.
    EXPECT_CALL(*sprites[1], AttachSprite(_, _, sprites[2], _)).WillOnce(Return(false)).WillOnce(Return(true));
    EXPECT_FALSE(AttachSprite(1, 2, L"saddle", L"seat", {}));
    EXPECT_TRUE(AttachSprite(1, 2, L"saddle", L"seat", {}));

    EXPECT_CALL(*sprites[2], SetScale(2));
    EXPECT_CALL(*sprites[2], SetLocation(CPOINT(7, 7)));
    SetEngineSpriteScale(2, 2);
    // Must not reach the rider while it is attached: (5, 5) would fail the expectation above,
    // which allows only the (7, 7) set after detaching.
    SetEngineSpriteLoc(2, {5, 5});

    EXPECT_CALL(*sprites[1], DetachSprite(sprites[2])).WillOnce(Return(true));
    // Sprite 3 doesn't ride on 1, so this fails without asking the host.
    EXPECT_FALSE(DetachSprite(1, 3));
    EXPECT_TRUE(DetachSprite(1, 2));
    SetEngineSpriteLoc(2, {7, 7});
}

} // namespace
