import { chmod, open, symlink } from "node:fs/promises";
import { basename, dirname, extname } from "node:path";
import type { NamedFile } from "../../protocol/NativeChannels.ts";
import type { DataDirectory } from "../DataDirectory.ts";
import { servedFile } from "../server/servedFiles.ts";
import { runOpener } from "./runOpener.ts";

/** What a desktop might run, install or let change its settings, instead of showing it. */
const programs = new Set(
  (
    "desktop kdelnk service sh bash zsh csh ksh fish run bin out appimage so ko elf py pyw pyz pyc pl rb php lua tcl js " +
    "mjs cjs jar jnlp class exe com scr pif cpl dll msi msp msix appx appref-ms bat cmd ps1 psm1 vb vbs vbe jse ws wsf " +
    "wsh hta lnk url scf reg inf application gadget workflow action command app pkg dmg deb rpm apk xapk snap flatpak " +
    "flatpakref flatpakrepo"
  ).split(" "),
);
const programStart = /^(\x7fELF|MZ|#!|\s*\[Desktop Entry\])/;

/**
 * Opens a received file with the desktop's program for its kind. One that is a program itself is never run: its
 * folder is shown. False when there is nothing to open it with.
 */
export async function openDocument(
  data: DataDirectory,
  { path, name }: NamedFile,
  opener = runOpener,
): Promise<boolean> {
  const file = path.startsWith("/") ? await servedFile(data, path) : null;
  if (!file) return false;
  // What somebody writes into it would go with the cache: other programs ask where to keep their work then.
  await chmod(file, 0o400).catch(() => {});
  const shown = await withName(data, file, name);
  // Some desktops follow the link, and go by the name behind it.
  const isRun = (await isProgram(file)) || (await isProgram(shown));
  return opener(isRun ? dirname(file) : shown);
}

/**
 * What the user sent to a secret chat comes back from Telegram without its name, and in all others the library leaves out
 * accents, with them the vowels of Hindi, Tamil or Thai. A link has the name for other programs, and leads nowhere once
 * the file is deleted.
 */
async function withName(data: DataDirectory, file: string, name: string): Promise<string> {
  const isNamed = !/^[\d_-]+$/.test(basename(file)) && !/\p{M}/u.test(name);
  if (isNamed || name === basename(file)) return file;
  try {
    const link = await data.newUpload(name);
    await symlink(file, link);
    return link;
  } catch {
    // It has no name that a file can have, or the disk is full.
    return file;
  }
}

async function isProgram(file: string): Promise<boolean> {
  // A dot or a blank at the end doesn't change what a file is for every desktop.
  const ending = extname(file.replace(/[\s.]+$/, "")).slice(1);
  if (programs.has(ending.toLowerCase())) return true;
  const handle = await open(file);
  try {
    const { buffer, bytesRead } = await handle.read(Buffer.alloc(64), 0, 64, 0);
    return programStart.test(buffer.toString("latin1", 0, bytesRead));
  } finally {
    await handle.close();
  }
}
