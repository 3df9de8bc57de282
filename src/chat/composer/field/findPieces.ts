/** So many letters in a row may be in only one of the two, such as a picture's words. */
const mostSkipped = 80;
/** So many letters that follow are no accident. */
const surelySame = 8;
const bullets = "•·◦▪‣";

/**
 * The positions of each piece's letters in a text that says the same, though blanks and marks of lists may differ; nothing
 * when it says something else.
 */
export function findPieces(text: string, pieces: readonly string[]): readonly (readonly number[])[] {
  const positions = [...text.matchAll(/\S/g)].map(({ index }) => index);
  const letters = pieces.map((piece) => piece.replace(/\s+/g, ""));
  const places = findLetters(letters.join(""), text.replace(/\s+/g, ""));
  let at = 0;
  return letters.map(({ length }) => {
    at += length;
    return places.slice(at - length, at).flatMap((place) => positions[place] ?? []);
  });
}

/** Where each letter of the first text is in the second one, or -1. */
function findLetters(wanted: string, letters: string): readonly number[] {
  const places = new Array<number>(wanted.length).fill(-1);
  let same = 0;
  for (let from = 0, to = 0; from < wanted.length && to < letters.length; ) {
    if (isSame(wanted[from]!, letters[to]!)) {
      places[from++] = to++;
      same += 1;
      continue;
    }
    const skipped = findNext(wanted.slice(from), letters.slice(to));
    if (!skipped) return [];
    from += skipped[0];
    to += skipped[1];
  }
  return same * 2 >= Math.max(wanted.length, letters.length) ? places : [];
}

/** How much to leave out of each so that they go on alike. */
function findNext(wanted: string, letters: string): [number, number] | undefined {
  for (let total = 1; total <= mostSkipped; total += 1)
    for (let first = 0; first <= total; first += 1)
      if (goOnAlike(wanted, first, letters, total - first, Math.min(surelySame, total + 1)))
        return [first, total - first];
  return undefined;
}

function goOnAlike(wanted: string, from: number, letters: string, to: number, length: number): boolean {
  for (let index = 0; index < length; index += 1) {
    const one = wanted[from + index];
    const other = letters[to + index];
    if (one === undefined || other === undefined) return one === other;
    if (!isSame(one, other)) return false;
  }
  return true;
}

/** A page may show small letters as capitals. */
const isSame = (one: string, other: string): boolean =>
  one === other ||
  one.toLowerCase() === other.toLowerCase() ||
  (bullets.includes(one) && bullets.includes(other));
