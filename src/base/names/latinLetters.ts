const table = `
а=a б=b в=v г=g д=d е=e ж=zh з=z и=i к=k л=l м=m н=n о=o п=p р=r с=s т=t у=u ф=f х=kh ц=ts ч=ch ш=sh щ=shch ы=y э=e ю=yu
я=ya ь= ъ= ў=u ђ=d љ=lj њ=nj ћ=c џ=dz
α=a β=v γ=g δ=d ε=e ζ=z η=i θ=th ι=i κ=k λ=l μ=m ν=n ξ=x ο=o π=p ρ=r σ=s τ=t υ=y φ=f χ=ch ψ=ps ω=o
ա=a բ=b գ=g դ=d ե=e զ=z է=e ը=y թ=t ժ=zh ի=i լ=l խ=kh ծ=ts կ=k հ=h ձ=dz ղ=gh ճ=ch մ=m յ=y ն=n շ=sh ո=o չ=ch պ=p ջ=j
ռ=r ս=s վ=v տ=t ր=r ց=ts ւ=v փ=p ք=k օ=o ֆ=f
ა=a ბ=b გ=g დ=d ე=e ვ=v ზ=z თ=t ი=i კ=k ლ=l მ=m ნ=n ო=o პ=p ჟ=zh რ=r ს=s ტ=t უ=u ფ=p ქ=k ღ=gh ყ=q შ=sh ჩ=ch
ც=ts ძ=dz წ=ts ჭ=ch ხ=kh ჯ=j ჰ=h
`;
const letters = new Map(
  table
    .trim()
    .split(/\s+/)
    .map((pair) => pair.split("=") as [string, string]),
);

/** Greek, Cyrillic, Armenian and Georgian. */
const known = /[\u0370-\u058f\u10a0-\u10ff]/g;

export const hasLatinSpelling = (text: string): boolean => text.search(known) >= 0;

/**
 * How a name sounds in Latin letters: so people look for "Пётр" without another keyboard. It takes plain letters, and makes
 * one of the several ways to write a sound ("Sergey", "Sergei"; "Sasha", "Saša").
 */
export function latinLetters(text: string): string {
  return (
    text
      .replace(/ου/g, "ou")
      .replace(/(?<=[αε])υ/g, "v")
      .replace(/γγ/g, "ng")
      .replace(/ու/g, "u")
      .replace(known, (letter) => letters.get(letter) ?? letter)
      // "Artyom", "Djordje", "Victor", "Qairat"
      .replace(/(?<=[b-df-hk-np-tvxz])yo/g, "e")
      .replace(/([dg])[hj]/g, "$1")
      .replace(/c(?=t)|q/g, "k")
      .replace(/[yj]/g, "i")
      .replace(/kh|ch(?=[rl])/g, "h")
      .replace(/ph/g, "f")
      .replace(/ts/g, "c")
      .replace(/([csz])h/g, "$1")
      .replace(/x/g, "ks")
      .replace(/i{2,}/g, "i")
      // "Yelena", "Mpotsaris"
      .replace(/\bie/g, "e")
      .replace(/\bmp/g, "b")
      .replace(/\bnt/g, "d")
      .replace(/\bgk/g, "g")
  );
}
