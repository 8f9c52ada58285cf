// The program with its editors, and how long they take for a piece of work together with the frame that shows
// it. A frame of 60 a second has 16 ms.
#pragma once

#include <benchmark/benchmark.h>

#include "bench/ThreadTime.h"
#include "engine/object/Runtime.h"
#include "src/App.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Screens.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

template <class Screen>
struct EditorProgram {
    EditorProgram() {
        LocalData::Load();
        LocalData::Instance().settings.general.languageSet = true;
        LocalData::Instance().tutorialSkipped = LocalData::Instance().termsAccepted = true;
        AddMainScene(runtime);
        while (!Screens::Instance().CurrentScreen()) runtime.RunFrame(0.001);
        editor = runtime.Scenes().front()->Root().template GetInTree<Screen>();
    }

    template <class Work>
    void Measure(benchmark::State& state, Work&& work) {
        for (auto _ : state) {
            const double start = ThreadSeconds();
            work(*editor);
            runtime.RunFrame(0.001);
            state.SetIterationTime(ThreadSeconds() - start);
        }
    }

    TemporaryFolders folders;
    Runtime runtime;
    Screen* editor = nullptr;
};

}
