/** As a browser's storage: methods that aren't among its keys. */
export function browserStorage(): object {
  return Object.create({
    getItem(this: Record<string, string>, key: string) {
      return this[key];
    },
    setItem(this: Record<string, string>, key: string, value: string) {
      this[key] = value;
    },
    removeItem(this: Record<string, string>, key: string) {
      delete this[key];
    },
  });
}
