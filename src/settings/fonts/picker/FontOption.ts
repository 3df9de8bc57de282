import type { ReactNode } from "react";

/** A font that can be chosen. */
export interface FontOption {
  readonly id: string;
  /** Key or text, as `status` is. */
  readonly title: string;
  readonly detail: string;
  readonly status?: string;
  readonly leading?: ReactNode;
  /** The family in stored form, in which the texts are drawn; without it they are drawn as any others. */
  readonly font?: string;
  /** Drawing with the font asks no server. */
  readonly isHere?: boolean;
}
