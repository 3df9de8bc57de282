import { AppStrings } from "../../l10n/AppStrings.ts";
import { ExplainedError } from "../../l10n/ExplainedError.ts";
import { deleteTemporary } from "../../platform/deleteTemporary.ts";
import { platform } from "../../platform/Platform.ts";
import { pageWork } from "../../platform/pageWork.ts";
import { pickFiles } from "../../platform/pickFiles.ts";

/**
 * Lets the user choose a video and makes a profile video of it. Gives the path of a temporary file; undefined when
 * they chose none, an error that can be shown when it can't be done.
 */
export async function pickMovingAvatar(): Promise<string | undefined> {
  const [file] = await pickFiles({ accept: "video/*" });
  if (!file) return undefined;
  const film = makeFilm(file);
  pageWork.add(film);
  return film;
}

async function makeFilm(file: File): Promise<string> {
  const { files, channels } = platform();
  const path = await files.takeIn(file, file.name);
  try {
    const answer = await channels["zelk/avatars"].convert(path);
    if ("path" in answer) return answer.path;
    const isMissing = answer.failure === "noConverter";
    const reason = isMissing ? "editProfileAnimatedAvatarNeedsFfmpeg" : "editProfileInvalidAvatarFile";
    throw new ExplainedError(AppStrings.t(reason));
  } finally {
    void deleteTemporary(path);
  }
}
