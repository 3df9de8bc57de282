export type StringParams = Readonly<Record<string, string | number>>;

/** Texts of the program's own views, looked up by key in the current language. */
export const AppStrings = {
  t(key: string, _params: StringParams = {}): string {
    return key;
  },
};
