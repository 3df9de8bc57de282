/*
 * Starts the program inside a browser page with a simulated library and a platform made for tests,
 * and puts it within reach of tests that drive the page from outside. Loading it connects the back
 * navigation once and sets two functions on window. startProgram ends the previous run, builds
 * platform, client, models and services in that order, and renders them; holdCode replaces the
 * page's camera.
 */
import { createRoot, type Root } from "react-dom/client";
import { encode } from "uqr";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import { storeOnFiles } from "../../simulator/testing/storeOnFiles.ts";
import { createModels } from "../../src/app/createModels.ts";
import { ZelkApp } from "../../src/app/ZelkApp.tsx";
import "../../src/app/pageLoaders.ts";
import { startServices } from "../../src/app/startServices.ts";
import { backDispatcher } from "../../src/navigation/BackDispatcher.ts";
import { connectBackRoads } from "../../src/navigation/connectBackRoads.ts";
import { appNavigator } from "../../src/navigation/Navigator.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";

export type ProgramOptions = SimulatorOptions & { readonly apiId?: number };

// Done at load and not in startProgram, so that a second start doesn't add a second handler.
backDispatcher.add(() => appNavigator.back());
connectBackRoads(backDispatcher);

let root: Root | null = null;
let ending = () => {};

/** The whole program, on a library and a machine that live in the page too. Ends the one before. */
async function startProgram({ apiId = 1, ...options }: ProgramOptions = {}) {
  // The screen goes before the library under it is disposed of, so nothing rendered is left
  // talking to an ended library. On the first start there is no root and ending does nothing.
  root?.unmount();
  ending();
  appNavigator.popToRoot();

  const platform = createTestPlatform({
    preferences: { "zelk.terms.accepted.v2": true, "growthFeatures.promptSeen": true },
    settings: { apiId, allowBuiltInCredentials: true },
  });
  // The options come last, so whatever a test passes wins over the file store given here.
  const library = new SimulatedBindings({ files: storeOnFiles(platform.files), ...options });
  // Set at once, so that the next start can dispose of this library even if a step below fails.
  ending = () => library.dispose();
  installPlatform(platform);
  const client = new TdClient(library, platform);
  const models = createModels(platform, client);
  startServices(models);
  // The language is in place before the first render, as tests find things by their text.
  await models.locale.apply();
  root = createRoot(document.getElementById("root")!);
  root.render(<ZelkApp models={models} />);
  const program = { library, models, navigator: appNavigator };
  Object.assign(window, { program });
  return program;
}

/** A camera before which somebody holds this code; without one there is no camera. */
function holdCode(content: string | null): void {
  // Being async, it turns the exception into a rejected promise, which is how a browser reports a
  // missing camera.
  navigator.mediaDevices.getUserMedia = async () => {
    if (content === null) throw new DOMException("Requested device not found", "NotFoundError");
    const canvas = document.createElement("canvas");
    canvas.width = canvas.height = 600;
    const context = canvas.getContext("2d")!;
    const { data, size } = encode(content, { border: 4 });
    const draw = () => {
      for (const [y, row] of data.entries())
        for (const [x, isDark] of row.entries()) {
          context.fillStyle = isDark ? "#222" : "#ddd";
          // Cells rarely have a whole number of pixels: with a size of 33 one is about 18.2 wide.
          // The extra pixel closes the seams between them.
          context.fillRect((x * 600) / size, (y * 600) / size, 600 / size + 1, 600 / size + 1);
        }
    };
    // A captured canvas gives a new frame only when something is painted, so the same picture is
    // drawn again and again.
    setInterval(draw, 100);
    return canvas.captureStream(10);
  };
}

Object.assign(window, { startProgram, holdCode });

/**
 * Only the types are for import; the tests call the functions through window.
 */
export type HoldCode = typeof holdCode;

export type StartProgram = typeof startProgram;
export type Program = Awaited<ReturnType<StartProgram>>;
