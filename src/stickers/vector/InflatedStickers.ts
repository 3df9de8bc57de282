const maxStickers = 32;
/** Real ones hold far less; a small file can be made to inflate without end. */
const maxBytes = 8 * 1024 * 1024;

/** The animation documents inside sticker files, the latest ones kept. Lives in the worker that draws them. */
export class InflatedStickers {
  private readonly documents = new Map<string, Promise<string>>();

  constructor(private readonly load = fetchFile) {}

  /** Shared by everybody who asks for the same address; a failure is forgotten, so that the next one tries again. */
  document(address: string): Promise<string> {
    const document = this.documents.get(address) ?? this.inflate(address);
    // Moves it to the end: the first are the first to go.
    this.documents.delete(address);
    this.documents.set(address, document);
    for (const oldest of this.documents.keys()) {
      if (this.documents.size <= maxStickers) break;
      this.documents.delete(oldest);
    }
    return document;
  }

  private inflate(address: string): Promise<string> {
    const document = this.load(address).then(inflated);
    document.catch(() => {
      if (this.documents.get(address) === document) this.documents.delete(address);
    });
    return document;
  }
}

async function fetchFile(address: string): Promise<Blob> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`There is no sticker file: ${response.status}`);
  return response.blob();
}

async function inflated(file: Blob): Promise<string> {
  const reader = file.stream().pipeThrough(new DecompressionStream("gzip")).getReader();
  const decoder = new TextDecoder();
  let text = "";
  let size = 0;
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return text + decoder.decode();
    size += value.length;
    if (size > maxBytes) {
      void reader.cancel();
      throw new Error("The sticker is too large");
    }
    text += decoder.decode(value, { stream: true });
  }
}
