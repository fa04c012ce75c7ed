#include "support/ToolkitTest.h"
#include "toolkit/display/Stages.h"
#include "toolkit/effects/ParticleEmitter.h"

struct ParticleTest : ToolkitTest {
    Stage2DPtr stage = the<Stages>().newStage2D();

    std::shared_ptr<ParticleEmitter> emit(std::vector<std::pair<std::string, Record>> document,
                                          const ParticleOptions& options = {}) {
        return stage->add<ParticleEmitter>(std::make_shared<Record>(Record::table(std::move(document))),
                                           agent, options);
    }
    // The one square that is on the screen: its middle.
    Point seen() {
        frame();
        Bitmap picture = display.readPixels();
        double sumx = 0, sumy = 0, count = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) {
                if (picture.pixels[(size_t(y) * picture.width + x) * 4] == 0) continue;
                sumx += x + 0.5, sumy += y + 0.5, ++count;
            }
        return count ? Point{sumx / count, sumy / count} : Point{};
    }
};

TEST_F(ParticleTest, birthsKeepTheirRate) {
    auto emitter = emit({{"maxParticles", 100}, {"particleLifespan", 2}, {"particleLifespanVariance", 1}});
    EXPECT_EQ(emitter->maxLife(), 3);
    loop.advance(0.05);
    EXPECT_EQ(emitter->count(), 0u);
    loop.advance(0.05);
    EXPECT_EQ(emitter->count(), 2u);
    play(10);
    EXPECT_NEAR(emitter->count(), 100, 15);
    EXPECT_FALSE(emitter->setDensity(0.05));
    EXPECT_TRUE(emitter->setDensity(2));
}

TEST_F(ParticleTest, withoutALifeThereIsNoParticle) {
    auto emitter = emit({{"maxParticles", 100}});
    play(1);
    EXPECT_EQ(emitter->count(), 0u);
}

TEST_F(ParticleTest, aParticleFliesAsItsDocumentSays) {
    // One a second, a white square that keeps its look, thrown upwards.
    std::vector<std::pair<std::string, Record>> document{{"maxParticles", 1},
                                                         {"particleLifespan", 1},
                                                         {"speed", 100},
                                                         {"angle", 90},
                                                         {"startParticleSize", 40}};
    for (const char* name : {"startParticleSizeVariance", "blendFuncDestination"})
        document.emplace_back(name, 0);
    for (const char* name : {"Red", "Green", "Blue", "Alpha"})
        document.emplace_back(std::string("finishColor") + name, 1);
    document.emplace_back("finishParticleSize", -1);
    document.emplace_back("blendFuncSource", 1);

    auto emitter = emit(document);
    emitter->setPosition(300, 300);
    play(1.5);
    Point at = seen();
    EXPECT_NEAR(at.x, 300, 0.5);
    EXPECT_NEAR(at.y, 250, 2.5);

    emitter->remove();
    play(0.2);
    EXPECT_NE(seen().y, 0) << "it flies on without its emitter";
    play(0.5);
    EXPECT_EQ(seen().y, 0);
    EXPECT_EQ(stage->root().children().size(), 0u);

    auto held = emit(document, {.inEmitter = true});
    held->setPosition(300, 300);
    play(1.5);
    EXPECT_NEAR(seen().x, 300, 0.5) << "also those that move with their emitter";
    held->remove();

    showNodes(R"({Style="group",Name="place",Position={200,340}})");
    document.emplace_back("sourcePositionx", 50);
    gameui::PssData data;
    data.type = gameui::PssData::Type::particle;
    data.file.path = "none.png";
    data.particles = std::make_shared<Record>(Record::table(document));
    symbols["place"].createPresentation(data);
    play(1.5);
    EXPECT_NEAR(seen().x, 200, 0.5) << "a layout's shower begins at its node";
}

TEST_F(ParticleTest, removeEmitWaitsForTheLast) {
    auto emitter = emit({{"maxParticles", 100}, {"particleLifespan", 1}});
    play(1);
    emitter->removeEmit();
    play(0.9);
    EXPECT_FALSE(emitter->removed());
    EXPECT_GT(emitter->count(), 0u);
    play(0.2);
    EXPECT_TRUE(emitter->removed());
    EXPECT_EQ(stage->root().children().size(), 0u);

    emitter = emit({{"maxParticles", 100}, {"particleLifespan", 1}});
    play(0.5);
    emitter->removeEmit();
    emitter->remove(); // its screen goes first
    emitter.reset();
    play(1.1);
    EXPECT_EQ(stage->root().children().size(), 0u);
}
