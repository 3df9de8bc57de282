/** The path of a program that is installed. */
export function findProgram(name: string): string | null;
/** The browser that draws the program's window. Fails when there is none. */
export function findBrowser(): string;
/** Fails when there is nothing to open a window on. */
export function checkDisplay(): void;
