/*
 * Lets the host serve files whose bytes the page can read. `open` registers a file under a counted
 * name and puts that into an address; the host then asks for ranges by name, which `give` reads
 * and answers unless `forget` aborts it. `convert` passes a registered file on to the host's
 * converter and returns the address of the resulting film.
 */
import type { GivenPart, WantedPart } from "../../../protocol/HostServices.ts";
import type { FileAddress, FileStreams, StreamedFile } from "../FileStreams.ts";
import type { HostConnection } from "./HostConnection.ts";

/** Tells the host, which serves the files, where their bytes lie. */
export class HostStreams implements FileStreams {
  private readonly files = new Map<string, StreamedFile>();
  /**
   * Reads under way, by the host's number for the question.
   */
  private readonly questions = new Map<number, AbortController>();
  private lastName = 0;

  constructor(
    private readonly answer: (part: GivenPart) => void,
    private readonly host: Pick<HostConnection, "call">,
  ) {}

  open(file: StreamedFile, size: number): FileAddress {
    this.lastName += 1;
    const name = String(this.lastName);
    this.files.set(name, file);
    // The third file, of 1000 bytes, gets an address ending in `stream/3/1000`; `convert` takes
    // name and size from there again.
    const address = new URL(`stream/${name}/${size}`, document.baseURI).pathname;
    // Questions for a disposed name are answered with null.
    return { address, dispose: () => this.files.delete(name) };
  }

  async convert(
    { address }: FileAddress,
    onlyWithSound: boolean,
  ): Promise<FileAddress | "noConverter" | "unreadable"> {
    // Works with addresses from `open` alone, as their last two parts are name and size.
    const [name = "", size] = address.split("/").slice(-2);
    const film = await this.host.call("films.convert", name, Number(size), onlyWithSound);
    if ("failure" in film) return film.failure;
    return {
      address: new URL(`film/${film.name}/index.m3u8`, document.baseURI).pathname,
      // `call` rejects when the connection is lost, and nobody awaits this one.
      dispose: () => void this.host.call("films.close", film.name).catch(() => {}),
    };
  }

  async give({ id, stream, start, end }: WantedPart): Promise<void> {
    const question = new AbortController();
    this.questions.set(id, question);
    const part = await this.files
      .get(stream)
      ?.read(start, end, question.signal)
      .catch(() => null);
    this.questions.delete(id);
    // Null tells the host that the file is gone or couldn't be read. A question that it withdrew
    // gets no answer at all.
    if (!question.signal.aborted) this.answer({ given: id, part: part ?? null });
  }

  forget(id: number): void {
    this.questions.get(id)?.abort();
  }
}
