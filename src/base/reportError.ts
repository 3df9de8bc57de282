type ErrorReporter = (error: unknown) => void;

let reporter: ErrorReporter = (error) => console.error(error);

/** What happens to an error that nobody can handle: the crash reports take it over at start. */
export function setErrorReporter(next: ErrorReporter): void {
  reporter = next;
}

/** Hands an error that has no caller left to the program's uncaught-error handling. */
export function reportError(error: unknown): void {
  reporter(error);
}
