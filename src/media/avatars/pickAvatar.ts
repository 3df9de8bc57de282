import { Reader } from "../../base/Reader.ts";
import type { PictureEdits } from "../../imageEditor/PictureEdits.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { ExplainedError } from "../../l10n/ExplainedError.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { deleteTemporary } from "../../platform/deleteTemporary.ts";
import { platform } from "../../platform/Platform.ts";
import { pickFiles, pictures } from "../../platform/pickFiles.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { Unfinished } from "../../tdlib/Unfinished.ts";
import { fileFormat } from "../files/fileFormat.ts";

interface HalfCropped {
  readonly path: string;
  readonly edits: PictureEdits;
}

const halfCropped = Unfinished.kind(
  "avatar",
  Reader.fields<HalfCropped>({ path: Reader.text, edits: Reader.object as unknown as Reader<PictureEdits> }),
);

/**
 * Lets the user choose a picture and crop it to a square, or go on with the one that they were led away from. Gives the path
 * of a temporary file; undefined when they left it, an error when the file can't be read.
 */
export async function pickAvatar(
  navigator: Navigator,
  td: TdAccount,
  whose: "own" | "group" | "channel",
): Promise<string | undefined> {
  const kept = halfCropped(td, whose);
  const { path = await takeIn(), edits } = kept.content ?? {};
  if (path === undefined) return undefined;
  const onEdit = (next?: PictureEdits) => kept.keep(next && { path, edits: next });
  const cropped = await navigator.push(
    "imageEditor",
    { path, isSquareAvatar: true, edits, onEdit },
    "dialog",
  );
  if (!kept.content) void deleteTemporary(path);
  return cropped;
}

async function takeIn(): Promise<string | undefined> {
  const [file] = await pickFiles({ accept: pictures });
  if (!file) return undefined;
  const { kind } = (await fileFormat(file)) ?? {};
  // Of a moving picture, the editor shows the first one.
  if (kind !== "photo" && kind !== "animation")
    throw new ExplainedError(AppStrings.t("editProfileInvalidAvatarFile"));
  return platform().files.takeIn(file, file.name);
}
