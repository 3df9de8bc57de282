declare module "libheif-js/libheif-wasm/libheif-bundle.mjs" {
  interface HeifImage {
    get_width(): number;
    get_height(): number;
    is_primary(): boolean;
    /** Fills the target; hands over null when it can't. */
    display(target: ImageData, onDone: (target: ImageData | null) => void): void;
    free(): void;
  }

  interface HeifDecoder {
    decode(file: ArrayBuffer): HeifImage[];
  }

  export default function open(): { readonly HeifDecoder: new () => HeifDecoder };
}
