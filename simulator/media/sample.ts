import type * as td from "../../protocol/generated/td.ts";
import index from "./samples.json";

/** What `makeSamples.ts` found out about a file. */
export interface SampleFacts {
  readonly size: number;
  readonly width?: number;
  readonly height?: number;
  readonly miniature?: Omit<td.minithumbnail, "@type">;
}

interface Sample extends SampleFacts {
  read(): Promise<Uint8Array>;
}

/** A file of the folder `samples`, by its path there. */
export function sample(name: string): Sample {
  const facts = (index as Readonly<Record<string, SampleFacts>>)[name];
  if (!facts) throw new Error(`There is no sample "${name}"`);
  return { ...facts, read: () => read(name) };
}

/** The files lie beside this one on a disk, or are served with the page. */
async function read(name: string): Promise<Uint8Array> {
  const [folder, file] = name.split("/");
  const address = new URL(`./samples/${folder}/${file}`, import.meta.url);
  if (address.protocol === "file:") {
    const { readFile } = await import("node:fs/promises");
    return readFile(address);
  }
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`${name}: ${answer.status}`);
  return new Uint8Array(await answer.arrayBuffer());
}
