/**
 * Somebody's name for a sentence of the program's own. It stays apart from the words around it, whatever it says and in
 * whatever direction it is written: `sentenceParts` finds it again. No name holds these signs itself.
 */
export const named = (name: string) => `\u2068${name}\u2069`;
