/** Its message is for the user, in their language. */
export class ExplainedError extends Error {}
