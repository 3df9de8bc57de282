/** The path of a program that is installed. */
export function findProgram(name: string): string | null;
/** The browser that draws the program's window. Fails when there is none. */
export function findBrowser(): string;
/** Where that browser reads and writes, if it can't do so everywhere. */
export function snapFolder(): string | null;
/** Fails when there is nothing to open a window on. */
export function checkDisplay(): void;
