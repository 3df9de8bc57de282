/** What stands for a set without a picture. */
export function firstCharacter(title: string): string {
  const [first] = new Intl.Segmenter().segment(title);
  return first?.segment ?? "";
}
