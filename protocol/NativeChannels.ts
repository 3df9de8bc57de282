/**
 * What the machine can do for the page: for each channel its methods. The host answers most of them
 * (`channelServices`); a call that nobody answers fails.
 */
export interface NativeChannels {
  "zelk/app_badge": { setBadge(badge: { readonly count: number }): Promise<void> };
  "zelk/app_icon": {
    isSupported(): Promise<boolean>;
    /** The key of the icon that is shown. */
    currentIcon(): Promise<string>;
    setIcon(icon: { readonly name: string }): Promise<void>;
  };
  "zelk/app_info": { info(): Promise<{ readonly sdkInt: number }> };
  /** Makes a video fit for a profile. */
  "zelk/avatars": { convert(path: string): Promise<ConvertedAvatar> };
  /** Copies of the files on the clipboard, else of its picture. */
  "zelk/clipboard": { read(): Promise<readonly CopiedFile[]> };
  /** Shows a file in another program; false when there is none for it. */
  "zelk/documents": { open(file: NamedFile): Promise<boolean> };
  /** A small picture of a film; null without ffmpeg, or when there is none. */
  "zelk/films": { picture(path: string): Promise<string | null> };
  /** The names of the installed families. */
  "zelk/fonts": { listFonts(): Promise<readonly string[]> };
  /** Copies a picture into the user's own. */
  "zelk/gallery": { add(path: string): Promise<GalleryAnswer> };
  "zelk/mini_apps": { check(address: string): Promise<FrameAnswer> };
  "zelk/native_translation": {
    translate(request: {
      readonly text: string;
      readonly sourceLanguageCode: string;
      readonly targetLanguageCode: string;
    }): Promise<string>;
    /** The keys of the translators that the machine has. */
    capabilities(): Promise<readonly string[]>;
  };
  "zelk/network": { isMobile(): Promise<boolean> };
  /** Makes a sound that every browser plays; null when it can't be done. */
  "zelk/sounds": { convert(path: string): Promise<string | null> };
  /** Answers once the user has gone from a dialog of the window to another program, or once that can't be told any more. */
  "zelk/window": { leavesDialog(): Promise<boolean> };
}

/** On the disk it may be called otherwise. */
export interface NamedFile {
  readonly path: string;
  readonly name: string;
}

export interface CopiedFile {
  readonly path: string;
  readonly size: number;
}

/** A video as Telegram takes it for a profile, or why there is none. */
export type ConvertedAvatar = { readonly path: string } | { readonly failure: "noConverter" | "unreadable" };

export type GalleryAnswer = "saved" | "missing" | "accessDenied" | "notEnoughSpace" | "unsupportedFormat";

/** "refused" is a page that may not stand in another one. */
export type FrameAnswer = "shown" | "refused" | "unreachable";
