// The board as a player sees it. Run with SHOTS=FOLDER to look at it.
#include <filesystem>
#include <random>

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Time.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Instantiate.h"
#include "game/board/GameplayWaveGenerator.h"
#include "game/board/NumbersFontManager.h"
#include "game/board/Polygon.h"
#include "game/board/PolygonGlare.h"
#include "game/board/PreviewPuzzle.h"
#include "game/board/Puzzle.h"
#include "game/board/Trail.h"
#include "game/board/WireframeMeshBuilder.h"
#include "game/player/statistics/GameStatistics.h"
#include "game/spare/BoardQueries.h"
#include "tests/engine/ui/Interface.h"
#include "tests/game/board/SamplePicture.h"

using namespace Game;
using namespace Engine;

namespace {

struct BoardTest : InterfaceTest {
    BoardTest() {
        camera->SetClearColor({0.97f, 0.97f, 0.985f, 1});
        GameStats().IsPolygonPlaceTutorialCompleted = true;
        board = Instantiate(*Resources::Load<SceneObject>("Prefabs/Board"))->GetComponent<Puzzle>();
    }
    void SetUp(int pieces, int layers = 3) {
        board->SetMesh(MakeSamplePicture(pieces, layers));
        board->Postprocess({Puzzle::RefSize, Puzzle::RefSize});
        progress = std::make_shared<std::vector<float>>(board->Mesh()->VertexCount() / 3);
        board->ApplyProgress(progress);
    }
    static Color32 At(Vector2 place) { return Look()->Pixel(int((540 + place.x) / 2), int((960 + place.y) / 2)); }

    Ref<Puzzle> board;
    Puzzle::ProgressArray progress;
};

}

TEST_F(BoardTest, PlacedPiecesShowTheirColourAndHideTheirNumber) {
    EXPECT_THROW(board->MinFontScale(), InvalidOperationError);
    SetUp(128);
    Step(2);
    Shoot("board-empty");
    EXPECT_FALSE(board->MeshRenderer()->IsEnabled());
    Vector2 place = board->GetWorldIncenter(40) + Vector2(9, 0); // beside the number
    Color32 paper = At(place);
    EXPECT_GT(paper.r, 240);

    for (int i = 0; i < 128; i += 2) (*progress)[i] = 1;
    board->ApplyProgress(progress);
    Step(2);
    Shoot("board-half");
    Color piece = board->GetPolygonsData()[40]->Color;
    EXPECT_NEAR(At(place).r, piece.r * 255, 3);
    EXPECT_EQ(board->FilledPolygonsCount(), 64);

    board->FillPolygon(41);
    EXPECT_EQ((*progress)[41], 1) << "the saved state follows";
    board->FillPolygon(-1);
    board->FillPolygon(128);
    board->Fill();
    Step(2);
    Shoot("board-full");
    EXPECT_TRUE(board->IsFullyPainted());
    EXPECT_EQ(board->GetFilledLayersCount(), 3);

    board->GetTransform().SetLocalScale(4);
    std::fill(progress->begin(), progress->end(), 0.0f);
    board->UpdateProgress();
    board->Scale();
    board->SetCurrentLayerIndex(1);
    Step(2);
    Shoot("board-zoomed");
}

TEST_F(BoardTest, ANewPictureKeepsNothingOfTheOldOne) {
    SetUp(128);
    board->SetMesh(board->Mesh());
    ASSERT_TRUE(board->Mesh());
    EXPECT_EQ(board->Mesh()->VertexCount(), 384);
    board->SetMesh(MakeSamplePicture(32, 3));
    auto numbers = board->Mesh()->Normals();
    board->ApplyProgress(progress); // too early
    EXPECT_EQ(board->Mesh()->Normals(), numbers);
    EXPECT_EQ(board->GetIncenter(5), Vector2(0));
}

TEST_F(BoardTest, WhatIsFilledInANewPictureIsntFilledInTheLastOne) {
    SetUp(32);
    board->SetMesh(MakeSamplePicture(128));
    board->Postprocess({Puzzle::RefSize, Puzzle::RefSize});
    board->Fill();
    EXPECT_EQ(CountPlaced(*progress), 0);
    EXPECT_EQ(board->FilledPolygonsCount(), 128);
}

// The board scales a picture by what its corners say.
TEST_F(BoardTest, APictureThatNobodyHasMeasuredFitsTheBoard) {
    auto sample = MakeSamplePicture(32), picture = Make<Engine::Mesh>();
    picture->SetVertices(sample->Vertices());
    picture->SetNormals(sample->Normals());
    picture->SetColors(sample->Colors());
    picture->SetTriangles(sample->Triangles());
    board->SetMesh(picture);
    EXPECT_EQ(board->Postprocess({Puzzle::RefSize, Puzzle::RefSize}), 2);
    EXPECT_EQ(board->Mesh()->Vertices()[1], sample->Vertices()[1] * 2.0f);
}

// Or nobody knows where it belongs.
TEST_F(BoardTest, APieceThatIsTakenOutAgainShowsItsNumber) {
    SetUp(32);
    auto layers = [&] { return board->Wireframe->MeshFilter()->SharedMesh()->TexCoords(2); };
    auto allShown = layers();
    board->FillPolygon(3);
    EXPECT_FALSE(layers() == allShown);
    (*progress)[3] = 0;
    board->UpdateProgress();
    EXPECT_TRUE(layers() == allShown);
}

TEST_F(BoardTest, AMeshStaysForWhoeverElseShowsIt) {
    SetUp(8);
    auto copy = Instantiate(*board);
    board->Clear();
    EXPECT_EQ(copy->GetComponent<MeshFilter>()->SharedMesh()->VertexCount(), 24);
}

TEST_F(BoardTest, OnlyTheNumbersOfTheChosenLayerAreShown) {
    SetUp(32, 2);
    auto pieces = board->GetPolygonsData();
    auto hasNumber = [&](int layer) {
        auto piece = std::find_if(pieces.begin(), pieces.end(), [&](auto& data) { return data->LayerIndex == layer; });
        Vector2 middle = board->GetWorldIncenter((*piece)->PolygonId);
        for (float x = -12; x <= 12; x += 2)
            if (At(middle + Vector2(x, 0)).r < 120) return true;
        return false;
    };
    struct Case {
        int chosen;
        bool first, second;
    };
    for (auto [chosen, first, second] :
        {Case{0, true, false}, {1, false, true}, {-1, true, true}, {-2, false, false}}) {
        board->SetCurrentLayerIndex(chosen);
        EXPECT_FALSE(hasNumber(0) || hasNumber(1)) << "they fade in";
        Step(20);
        EXPECT_EQ(hasNumber(0), first) << chosen;
        EXPECT_EQ(hasNumber(1), second) << chosen;
    }
}

TEST_F(BoardTest, NumbersAreLargeEnoughToBeRead) {
    using Numbers = NumbersFontManager;
    auto digit = Numbers::Instance()->GetInfo('1');
    constexpr float GreatestZoom = 0.1f, LaptopHeight = 768;
    EXPECT_GE((digit.maxY - digit.minY) * GreatestZoom * LaptopHeight / 1920, 10);
    // Without zoom, two digits show in a piece whose incircle has a radius of 12 units and a little.
    auto scaleIn = [](float radius) {
        return Numbers::CalculateFontScale(
            {{-100, -radius, 0}, {100, -radius, 0}, {0, 99, 0}}, {0, 0}, PieceNumber(42));
    };
    EXPECT_GE(scaleIn(12.2f), Numbers::SmallestShown / Numbers::FontSize);
    EXPECT_LT(scaleIn(9), Numbers::SmallestShown / Numbers::FontSize);
}

TEST_F(BoardTest, SmallNumbersGrowUntilTheyMeet) {
    std::mt19937 chance(7);
    std::uniform_real_distribution<float> place(-400, 400), size(0.01f, 0.03f);
    WireframeMeshBuilder builder(0);
    for (int i = 1; i <= 60; i++)
        builder.AddNumber({place(chance), place(chance), 0}, PieceNumber(i), Color::White, size(chance), 0);
    auto mesh = builder.BuildMesh();
    struct Number {
        Vector2 low, high, middle, way;
        float scale, room;
    };
    std::vector<Number> numbers;
    for (int corner = 0, number = 1; number <= 60; number++) {
        Vector4 tangent = mesh->Tangents()[corner];
        Vector3 way = mesh->Normals()[corner];
        Number next{Vector2(1e9f), Vector2(-1e9f), tangent, {way.y, way.z}, mesh->TexCoords(1)[corner].x, tangent.z};
        for (int end = corner + (number < 10 ? 4 : 8); corner < end; corner++) {
            next.low = glm::min(next.low, Vector2(mesh->Vertices()[corner]));
            next.high = glm::max(next.high, Vector2(mesh->Vertices()[corner]));
        }
        numbers.push_back(next);
    }
    auto overlap = [&](const Number& a, const Number& b, float wanted) {
        auto grown = [&](const Number& n) {
            float grown = std::max(n.scale, std::min(n.room, wanted)), growth = grown / n.scale;
            Vector2 middle = n.middle + n.way * (n.room > n.scale ? (grown - n.scale) / (n.room - n.scale) : 0);
            return std::pair(middle + (n.low - n.middle) * growth, middle + (n.high - n.middle) * growth);
        };
        auto [lowA, highA] = grown(a);
        auto [lowB, highB] = grown(b);
        Vector2 common = glm::min(highA, highB) - glm::max(lowA, lowB);
        return std::min(common.x, common.y);
    };
    int met = 0;
    for (const Number& a : numbers) {
        float nearest = -1e9f;
        for (const Number& b : numbers) {
            if (&a == &b) continue;
            float own = overlap(a, b, 0);
            for (float wanted : {0.02f, 0.04f, 0.08f, 1.0f})
                EXPECT_LE(overlap(a, b, wanted), std::max(own, 0.0f) + 0.05f);
            nearest = std::max(nearest, overlap(a, b, a.room));
        }
        met += nearest > -2;
    }
    EXPECT_GT(met, 5) << "there was room left";
}

TEST_F(BoardTest, SmallNumbersStepAsideForEachOtherWithinTheirPieces) {
    constexpr float Scale = 0.02f, Apart = 12;
    WireframeMeshBuilder builder(0);
    for (int i : {0, 1}) builder.AddNumber({i * Apart, 0, 0}, PieceNumber(42 + i), Color::White, Scale, 0);
    auto mesh = builder.BuildMesh();
    Vector4 first = mesh->Tangents().front(), second = mesh->Tangents().back();
    auto digit = NumbersFontManager::Instance()->GetInfo('4');
    float stepped = mesh->Normals().back().y - mesh->Normals().front().y, height = (digit.maxY - digit.minY) * Scale;
    EXPECT_GT(stepped, height * 0.4f);
    EXPECT_LT(stepped, height * 0.9f);
    EXPECT_GT(first.z * first.w + second.z * second.w, Apart) << "they have grown into the room that this gave";
    EXPECT_NEAR((mesh->Vertices()[0].x + mesh->Vertices()[5].x) / 2, first.x, 0.1f) << "only as they grow";
}

// Where the board is small, numbers are as large as the others let them be.
TEST_F(BoardTest, SmallNumbersOfEveryPictureAreReadAndNoTwoAsOne) {
    constexpr float LaptopBoard = 476, Readable = 11; // pixels
    auto digit = NumbersFontManager::Instance()->GetInfo('0');
    int all = 0, tooSmall = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/Resources/Pictures")) {
        std::filesystem::path file = entry.path();
        if (file.extension() != ".mesh") continue;
        board->SetMesh(Resources::Load<Mesh>(("Pictures" / file.parent_path().filename() / file.stem()).string()));
        board->Postprocess(Vector2(Puzzle::RefSize));
        auto mesh = board->Wireframe->MeshFilter()->SharedMesh();
        auto normals = mesh->Normals();
        auto tangents = mesh->Tangents();
        auto layers = mesh->TexCoords(2);
        struct Number {
            Vector4 tangent;
            float number, layer;
            Vector2 middle, size;
        };
        std::vector<Number> numbers;
        for (std::size_t i = 0; i < normals.size(); i++) {
            Vector4 tangent = tangents[i];
            if (tangent.z == 0 || (!numbers.empty() && numbers.back().tangent == tangent)) continue;
            numbers.push_back(
                {tangent, normals[i].x, layers[i].x, Vector2(tangent) + Vector2(normals[i].y, normals[i].z),
                    Vector2(tangent.w * 2, digit.maxY - digit.minY) * tangent.z});
        }
        for (const Number& a : numbers) {
            all++;
            tooSmall += a.size.y * LaptopBoard / Puzzle::RefSize < Readable;
            for (const Number& b : numbers) {
                Vector2 way = b.middle - a.middle, gap = way - (a.size + b.size) / 2.0f;
                float height = std::min(a.size.y, b.size.y);
                if (a.layer != b.layer || way.x <= 0 || std::abs(way.y) >= height * 0.3f) continue;
                EXPECT_GT(gap.x, height * 0.3f) << file.stem() << " " << a.layer << ": " << a.number << b.number;
            }
        }
    }
    EXPECT_GT(all, 20000);
    EXPECT_LT(tooSmall, all / 100);
}

// Both on pieces that wait and on those of the picture.
TEST_F(BoardTest, AGlintIsSeenOnAPlacedPiece) {
    SetUp(32);
    board->Fill();
    Step(2);
    auto piece = board->GetPolygonsData()[12];
    Vector2 middle = board->GetWorldIncenter(12);
    Color32 before = At(middle);
    auto glint = Instantiate(*Resources::Load<SceneObject>("Prefabs/PolygonGlare"))->GetComponent<PolygonGlare>();
    glint->GetTransform().SetPosition({middle, 100});
    glint->Initialize(*piece);
    int brightest = 0;
    for (int i = 0; i < 30; i++) {
        Step();
        brightest = std::max(brightest, At(middle).g - before.g);
    }
    EXPECT_GT(brightest, 30);
}

TEST_F(BoardTest, HoweverManyPiecesOneDrawForLinesAndOneForColours) {
    Graphics::SetDrawsFrames(true);
    SetUp(2000, 5);
    board->Fill();
    Step(3);
    int draws = Graphics::LastFrame().drawCalls;
    board->Owner().SetActive(false);
    Step();
    EXPECT_EQ(draws - Graphics::LastFrame().drawCalls, 2);
    EXPECT_EQ(Graphics::LastFrame().meshUploads, 0);
}

TEST_F(BoardTest, ARingOfLightRunsFromAPiece) {
    SetUp(400);
    board->Fill();
    board->InvokeWave(150, 1, 0);
    Step(30);
    Shoot("board-ring");
    EXPECT_GT(board->Material()->GetFloat("_Progress"), 300);
    board->InvokeWave(10, 1, 0);
    Step();
    EXPECT_EQ(board->Material()->GetFloat("_Progress"), 0);
    Step(90);
    EXPECT_EQ(board->Material()->GetFloat("_Progress"), 0); // it is gone, for every board
}

TEST_F(BoardTest, AWaveTearsNoHolesAndLeavesThePictureAsItWas) {
    const Color32 paper{255, 0, 255, 255};
    camera->SetClearColor(ToColor(paper));
    for (bool isWhole : {true, false}) {
        SetUp(400);
        board->Wireframe->MeshRenderer()->SetEnabled(false);
        for (const auto& piece : board->GetPolygonsData())
            if (isWhole || piece->LayerIndex == 1) board->FillPolygon(piece->PolygonId);
        board->MeshRenderer()->SetEnabled(true);
        auto rest = Look();
        auto generator = board->GetComponent<GameplayWaveGenerator>();
        int ends = 0, changed = 0, holes = 0, outside = 0;
        auto play = [&] {
            generator->Initialize(board->GetPolygonsData());
            generator->PlayResultAnimation();
            generator->PlayWave(Vector2(board->Mesh()->GetBounds().Size()), [&] { ends++; });
        };
        play();
        Step(35);
        play(); // before the first one has ended
        for (int frame = 0; frame < 240 && ends == 0; frame += 6) {
            Step(6);
            if (frame == 36) Shoot(isWhole ? "board-wave" : "board-wave-layer");
            auto now = Look();
            for (int y = 0; y < now->Height(); y++)
                for (int x = 0; x < now->Width(); x++) {
                    bool isPaper = now->Pixel(x, y) == paper;
                    changed += now->Pixel(x, y) != rest->Pixel(x, y);
                    holes += isPaper && rest->Pixel(x, y) != paper;
                    outside += !isPaper && (x < 70 || x >= 470 || y < 280 || y >= 680);
                }
        }
        EXPECT_EQ(ends, 1);
        EXPECT_GT(changed, 10000);
        EXPECT_EQ(holes, 0);
        EXPECT_EQ(outside, 0);
        EXPECT_EQ(Look()->EncodePng(), rest->EncodePng());
    }
}

// The pieces are all that a wave asks for: the picture needn't have been scaled for play.
TEST_F(BoardTest, AWaveRunsOverAPictureThatIsOnlyShown) {
    board->SetMesh(MakeSamplePicture(32));
    auto wave = board->GetComponent<GameplayWaveGenerator>();
    wave->Initialize(board->GetPolygonsData());
    board->Fill();
    wave->PlayResultAnimation();
    int completed = 0;
    wave->PlayWave(board->Mesh()->GetBounds().Size(), [&] { completed++; });
    Step(300);
    EXPECT_EQ(completed, 1);

    auto sleeper = SceneObject::Create("sleeper");
    sleeper->SetActive(false);
    wave = Instantiate(*Resources::Load<SceneObject>("Prefabs/Board"), sleeper)->GetComponent<GameplayWaveGenerator>();
    wave->PlayResultAnimation();
    wave->PlayWave({1, 1}, [&] { completed++; });
    EXPECT_EQ(completed, 2);
}

TEST_F(BoardTest, InAWaveALargePieceComesOutAboveTheOneThatHasRisenBeforeItsTip) {
    // The wave runs to the upper left, and the large piece reaches far that way. Two more stand at the picture's edges,
    // where nothing moves.
    const std::vector<Vector3> corners{{247, -106, 0}, {-389, 35, 0}, {-283, -71, 0}, {247, -106, 0}, {120, -78, 0},
        {148, 7, 0}, {-500, -500, 0}, {-500, -490, 0}, {-490, -500, 0}, {500, 500, 0}, {500, 490, 0}, {490, 500, 0}};
    auto picture = Make<Mesh>();
    std::vector<Vector3> normals;
    std::vector<int> triangles;
    for (int i = 0; i < 12; i++) {
        normals.emplace_back(i / 3 + 1, 0, 0);
        triangles.push_back(i);
    }
    picture->SetVertices(corners);
    picture->SetNormals(normals);
    picture->SetColors(std::vector<Color>(12, Color::White));
    picture->SetTriangles(triangles);
    picture->RecalculateBounds();
    board->SetMesh(picture);
    board->Postprocess({1000, 1000});
    progress = std::make_shared<std::vector<float>>(4, 1.0f);
    board->ApplyProgress(progress);
    auto generator = board->GetComponent<GameplayWaveGenerator>();
    generator->Initialize(board->GetPolygonsData());
    generator->PlayResultAnimation();
    int frames = 0;
    for (generator->PlayWave({1000, 1000}, [] {}); generator->IsWaveStarted(); Step()) {
        const auto& risen = generator->Risen()->Vertices();
        int count = static_cast<int>(risen.size()) / 2; // after as many shadows
        float lifts[2]{};                               // of the small one and of the large one
        int places[2]{};
        for (int corner = 0; corner < count; corner += 3) {
            if (std::abs(risen[corner].x) > 450) continue;
            bool isLarge = glm::distance(risen[corner], risen[corner + 1]) > 400;
            for (int i = corner; i < corner + 3; i++)
                lifts[isLarge] = std::max(lifts[isLarge], glm::distance(risen[i], risen[i + count]));
            places[isLarge] = corner;
        }
        if (lifts[0] == 0 || lifts[1] <= lifts[0]) continue;
        frames++;
        EXPECT_GT(places[1], places[0]) << frames;
    }
    EXPECT_GT(frames, 3);
}

TEST_F(BoardTest, ALargePieceGlittersMore) {
    int counts[2];
    for (int i = 0; i < 2; i++) {
        SetUp(i == 0 ? 400 : 8);
        auto piece = Instantiate(*Resources::Load<SceneObject>("Prefabs/Polygon"))->GetComponent<Polygon>();
        piece->Init(board->GetPolygonsData()[2]);
        auto effect = piece->PlayInsertEffect();
        Step(3);
        counts[i] = effect->GetComponentsBelow<ParticleSystem>(true).at(0)->Count();
    }
    EXPECT_GT(counts[1], counts[0] * 2);
}

// Two edges that meet at a sharp tip are near far beyond it, too.
TEST_F(BoardTest, TheShadowOfASlenderPieceEndsAtItsTip) {
    Polygon::SetGlobalShadow(true);
    board->Owner().SetActive(false);
    auto piece = Instantiate(*Resources::Load<SceneObject>("Prefabs/Polygon"))->GetComponent<Polygon>();
    piece->Init(PolygonData::Create(PieceNumber(1), 0, 0, {{-7.7f, -8, 0}, {-7.7f, 8, 0}, {192.3f, 0, 0}}, {0, 0},
        Color{0.5f, 0.2f, 0.6f, 1}, 0.02f));
    Step(2);
    Color32 paper = At({300, 300});
    EXPECT_LT(At({50, -10}).g, paper.g) << "it has one";
    for (float beyond : {20, 30, 45}) EXPECT_NEAR(At({192 + beyond, -4}).g, paper.g, 1) << beyond;
}

TEST_F(BoardTest, NoLineCrossesANumber) {
    WireframeMeshBuilder builder(6);
    for (float x : {0, 30}) {
        builder.AddPolygon({{x, 0, 0}, {x, 40, 0}, {x + 30, 0, 0}}, {}, 0);
        builder.AddNumber({x + 10, 10, 0}, PieceNumber(12), Color::White, 0.02f, 0);
    }
    auto mesh = builder.BuildMesh();
    bool hasNumber = false;
    for (int corner : mesh->Triangles()) {
        bool isLine = mesh->TexCoords(0)[corner].x > 1.5f;
        EXPECT_FALSE(isLine && hasNumber) << "it is drawn above one";
        hasNumber |= !isLine;
    }
}

// White on a white tray would be no number.
TEST_F(BoardTest, ADarkPieceSwellsBelowANumberThatIsLargerThanIt) {
    board->Owner().SetActive(false);
    for (auto [color, swells] : {std::pair(Color{0.3f, 0.1f, 0.4f, 1}, true), {Color{1, 0.8f, 0.4f, 1}, false}}) {
        auto piece = Instantiate(*Resources::Load<SceneObject>("Prefabs/Polygon"))->GetComponent<Polygon>();
        piece->Init(PolygonData::Create(
            PieceNumber(42), 0, 0, {{-7.7f, -8, 0}, {-7.7f, 8, 0}, {192.3f, 0, 0}}, {0, 0}, color, 0.02f));
        Step(2);
        Shoot(swells ? "dark-sliver" : "light-sliver");
        EXPECT_EQ(At({0, 21}).b < 150, swells);
        EXPECT_EQ(At({0, 60}), At({300, 300}));
        DestroyNow(&piece->Owner());
    }
}

TEST_F(BoardTest, APalePieceIsSeenOnAWhiteGroundByTheLineAlongItsEdges) {
    Polygon::SetGlobalShadow(true);
    board->Owner().SetActive(false);
    for (auto [color, hasLine] : {std::pair(Color::White, true), {Color{0.5f, 0.2f, 0.6f, 1}, false}}) {
        auto piece = Instantiate(*Resources::Load<SceneObject>("Prefabs/Polygon"))->GetComponent<Polygon>();
        piece->Init(PolygonData::Create(
            PieceNumber(1), 0, 0, {{-100, -173.2f, 0}, {-100, 173.2f, 0}, {200, 0, 0}}, {0, 0}, color, 0.02f));
        Step(2);
        EXPECT_EQ(At({-98, 0}).g + 90 < At({-70, 0}).g, hasLine);
        DestroyNow(&piece->Owner());
    }
}

TEST_F(BoardTest, PiecesLieInTheirCellsWithNumberAndShadow) {
    SetUp(128);
    Polygon::SetGlobalShadow(true);
    board->Owner().SetActive(false);
    auto prefab = Resources::Load<SceneObject>("Prefabs/Polygon");
    std::vector<Ref<Polygon>> pieces;
    auto data = board->GetPolygonsData();
    data[3]->Color = {0.98f, 0.98f, 0.99f, 1};
    data[50]->Color = {0.1f, 0.05f, 0.2f, 1};
    for (int i = 0; i < 12; i++) {
        auto piece = Instantiate(*prefab)->GetComponent<Polygon>();
        piece->Init(data[i == 0 ? 3 : i == 1 ? 50 : i * 9 + 4]);
        piece->GetTransform().SetLocalPosition({(i % 4 - 1.5f) * 250, (1 - i / 4) * 250.0f, 0});
        piece->ScaleAnimationRoot().SetLocalScale(piece->Scale());
        piece->ScaleAnimationRoot().SetLocalPosition({-piece->CenterPosition(), 0});
        pieces.push_back(piece);
    }
    Step(2);
    Shoot("pieces");
    EXPECT_EQ(pieces[0]->Mesh()->VertexCount(), 9 + int(Digits(data[3]->Idx).size()) * 4)
        << "a light piece has a border";

    pieces[5]->Take();
    ASSERT_TRUE(pieces[5]->GetTrail());
    EXPECT_FALSE(pieces[6]->GetTrail());
    for (int i = 0; i < 12; i++) {
        pieces[5]->GetTransform().SetLocalPosition(pieces[5]->GetTransform().LocalPosition() + Vector3(18, 34, 0));
        Step();
    }
    auto ribbon = pieces[5]->GetTrail()->Owner().GetComponentsBelow<RibbonRenderer>().at(0);
    Vector2 behind = Vector2(pieces[5]->GetTransform().Position()) - Vector2(90, 170);
    Color32 before = At(behind);
    ribbon->SetEnabled(false);
    Step();
    EXPECT_NE(At(behind), before) << "the ribbon isn't seen";
    ribbon->SetEnabled(true);
    Transform& flying = pieces[5]->GetTransform();
    Tween::Move(&flying, flying.LocalPosition() - Vector3(0, 400, 0), 0.3f);
    Step(9);
    EXPECT_NEAR(ribbon->GetTransform().Position().y, flying.Position().y, 0.1f) << "the ribbon lags behind";
    pieces[1]->PlayInsertEffect();
    pieces[2]->InitializeGlare();
    Step(12);
    Shoot("pieces-moving");
    pieces[5]->LetGo();
    EXPECT_FALSE(pieces[5]->GetTrail());
    pieces[2]->InitializeGlare();
    EXPECT_FALSE(pieces[2]->Owner().GetComponentsBelow<PolygonGlare>().empty());
    pieces[2]->OnReturnToPool();
    EXPECT_TRUE(pieces[2]->Owner().GetComponentsBelow<PolygonGlare>().empty()) << "the next piece would carry it";
    pieces[1]->Owner().SetActive(false);
    pieces[1]->InitializeGlare();
    EXPECT_TRUE(pieces[1]->Owner().GetComponentsBelow<PolygonGlare>(true).empty()) << "nobody would take it away";
}

TEST_F(BoardTest, APieceThatLiesOnTheBoardAsAPlainTriangleServesAgain) {
    SetUp(128);
    auto piece = Instantiate(*Resources::Load<SceneObject>("Prefabs/Polygon"))->GetComponent<Polygon>();
    auto data = board->GetPolygonsData();
    piece->Init(data[3]);
    float shadow = piece->PolygonMaterial()->GetFloat("_ShadowOpacity");
    EXPECT_GT(shadow, 0);
    piece->PolygonMaterial()->SetFloat("_ShadowOpacity", 0);
    auto triangle = Make<Mesh>();
    triangle->SetVertices({piece->Mesh()->Vertices().begin(), piece->Mesh()->Vertices().begin() + 3});
    triangle->SetTexCoords(0, {{1, 2}, {3, 4}, {5, 6}});
    triangle->SetTriangles({0, 1, 2});
    piece->SetMesh(triangle);
    piece->Owner().SetActive(false);
    piece->Owner().SetActive(true);
    EXPECT_EQ(triangle->TexCoords(), (std::vector<Vector2>{{1, 2}, {3, 4}, {5, 6}}));
    piece->OnReturnToPool();
    piece->Init(data[4]);
    EXPECT_EQ(piece->PolygonMaterial()->GetFloat("_ShadowOpacity"), shadow);
}

TEST_F(BoardTest, APieceThatServesAgainWritesItsNumberAsLargeAsANewOne) {
    SetUp(32, 1);
    auto prefab = Resources::Load<SceneObject>("Prefabs/Polygon");
    auto fresh = Instantiate(*prefab)->GetComponent<Polygon>(), used = Instantiate(*prefab)->GetComponent<Polygon>();
    fresh->Init(board->GetPolygonsData()[9]);
    used->Init(board->GetPolygonsData()[3]);
    used->Init(board->GetPolygonsData()[9]);
    EXPECT_TRUE(used->Mesh()->Vertices() == fresh->Mesh()->Vertices());
}

TEST_F(BoardTest, DustFliesOnlyBehindAFastPiece) {
    SetUp(32);
    auto piece = Instantiate(*Resources::Load<SceneObject>("Prefabs/Polygon"))->GetComponent<Polygon>();
    piece->Init(board->GetPolygonsData()[3]);
    auto trail = piece->CreateTrail();
    auto dust = trail->Owner().GetComponentsBelow<ParticleSystem>().at(0);
    for (int time = 0; time < 2; time++) {
        trail->SetShouldEmit(true);
        Step(300);
        EXPECT_FALSE(dust->IsPlaying()) << time;
        trail->SetShouldEmit(false);
        Step(2);
    }
}

TEST_F(BoardTest, APieceThatRestedWhileTheFontGrewShowsItsNumber) {
    SetUp(128);
    auto piece = Instantiate(*Resources::Load<SceneObject>("Prefabs/Polygon"))->GetComponent<Polygon>();
    piece->Init(board->GetPolygonsData()[3]);
    piece->Owner().SetActive(false);
    piece->OnReturnToPool();
    auto numbers = NumbersFontManager::Instance();
    for (auto before = numbers->NumbersTexture(); before == numbers->NumbersTexture();) {
        static char32_t letter = 0xC0;
        numbers->NumbersFont()->GetGlyph(letter++, 40);
    }
    piece->Owner().SetActive(true);
    piece->Init(board->GetPolygonsData()[4]);
    EXPECT_EQ(piece->PolygonMaterial()->MainTexture(), numbers->NumbersTexture());
}

TEST_F(BoardTest, APreviewShinesAloneThoughManyShowTheSameMesh) {
    board->Owner().SetActive(false);
    auto mesh = MakeSamplePicture(200);
    auto state = std::make_shared<std::vector<float>>(200);
    for (int i = 0; i < 100; i++) (*state)[i] = 1;
    auto prefab = Resources::Load<SceneObject>("Prefabs/Preview");
    auto first = Instantiate(*prefab)->GetComponent<PreviewPuzzle>(),
         second = Instantiate(*prefab)->GetComponent<PreviewPuzzle>();
    first->SetMesh(mesh);
    second->SetMesh(mesh);
    first->GetTransform().SetLocalPosition({-240, 300, 0});
    second->GetTransform().SetLocalPosition({240, 300, 0});
    second->Rescale({200, 200});
    second->ApplyProgressPreview(state);
    EXPECT_EQ(mesh->GetBounds().Size().x, 400);
    first->PlayShineEffect();
    Step(25);
    Shoot("previews");
    EXPECT_TRUE(first->IsPlayingShineEffect());
    EXPECT_EQ(mesh->TexCoords(1), std::vector<Vector2>(mesh->VertexCount()));
    Step(50);
    EXPECT_FALSE(first->IsPlayingShineEffect());
    EXPECT_EQ(first->Mesh(), mesh);
    int version = mesh->Version();
    Instantiate(*prefab)->GetComponent<PreviewPuzzle>()->SetMesh(mesh);
    EXPECT_EQ(mesh->Version(), version) << "one more card has all of them drawn anew";
    // Hidden in the middle of it, it shows the common mesh again when it comes back.
    first->PlayShineEffect();
    Step(5);
    first->Owner().SetActive(false);
    Step(2);
    first->Owner().SetActive(true);
    EXPECT_FALSE(first->IsPlayingShineEffect());
    EXPECT_EQ(first->Mesh(), mesh);
    Destroy(&first->Owner());
    Step(2);
    EXPECT_TRUE(mesh) << "others still show it";
}

TEST_F(BoardTest, AShineMayBeBegunAnew) {
    auto preview = Instantiate(*Resources::Load<SceneObject>("Prefabs/Preview"))->GetComponent<PreviewPuzzle>();
    preview->SetMesh(MakeSamplePicture(200));
    preview->PlayShineEffect();
    Step(40);
    // It runs its whole way, over no more pieces than any other.
    auto count = [&] {
        const auto& all = preview->Mesh()->TexCoords(1);
        return std::count_if(all.begin(), all.end(), [](Vector2 flag) { return flag.x == 1; }) / 3;
    };
    preview->PlayShineEffect();
    EXPECT_LE(count(), 30);
    Step(40);
    EXPECT_TRUE(preview->IsPlayingShineEffect());
    EXPECT_GE(count(), 20);
    Step(30);
    EXPECT_FALSE(preview->IsPlayingShineEffect());
}

TEST_F(BoardTest, NumbersThatWereHiddenStayHiddenWhenTheBoardIsShown) {
    BoardQueries::HideNumbers(*board->Wireframe); // there are none yet
    Step(2);
    board->Owner().SetActive(false);
    SetUp(8);
    auto shown = [&] {
        int count = 0;
        for (Vector2 place : board->Wireframe->MeshFilter()->SharedMesh()->TexCoords(0))
            count += place.x >= 0 && place.x <= 1;
        return count;
    };
    EXPECT_GT(shown(), 0);
    BoardQueries::HideNumbers(*board->Wireframe);
    board->Owner().SetActive(true);
    Step(2);
    EXPECT_EQ(shown(), 0);
}
