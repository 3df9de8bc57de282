const table = `
а=a б=b в=v г=g д=d е=e ж=zh з=z и=i к=k л=l м=m н=n о=o п=p р=r с=s т=t у=u ф=f х=kh ц=ts ч=ch ш=sh щ=shch ы=y э=e ю=yu
я=ya ь= ъ= ў=u ђ=d љ=lj њ=nj ћ=c џ=dz
α=a β=v γ=g δ=d ε=e ζ=z η=i θ=th ι=i κ=k λ=l μ=m ν=n ξ=x ο=o π=p ρ=r σ=s τ=t υ=y φ=f χ=ch ψ=ps ω=o
`;
const letters = new Map(
  table
    .trim()
    .split(/\s+/)
    .map((pair) => pair.split("=") as [string, string]),
);

export const isCyrillicOrGreek = (text: string): boolean => /[\u0370-\u03ff\u0400-\u052f]/.test(text);

/**
 * How a name sounds in Latin letters: so people look for "Пётр" without another keyboard. It takes plain letters, and makes
 * one of the several ways to write a sound ("Sergey", "Sergei"; "Sasha", "Saša").
 */
export function latinLetters(text: string): string {
  return text
    .replace(/ου/g, "ou")
    .replace(/(?<=[αε])υ/g, "v")
    .replace(/γγ/g, "ng")
    .replace(/[\u0370-\u03ff\u0400-\u052f]/g, (letter) => letters.get(letter) ?? letter)
    .replace(/[yj]/g, "i")
    .replace(/kh|ch(?=[rl])/g, "h")
    .replace(/ph/g, "f")
    .replace(/ts/g, "c")
    .replace(/([csz])h/g, "$1")
    .replace(/x/g, "ks")
    .replace(/i{2,}/g, "i");
}
