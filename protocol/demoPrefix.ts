/** Begins the name of a demo's data directory, which is deleted when it ends. */
export const demoPrefix = "demo-";
