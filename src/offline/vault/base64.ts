// Newer browsers have a native conversion, which is many times faster but still missing in TypeScript's types.
type NativeEncoder = { toBase64?: () => string };
type NativeDecoder = { fromBase64?: (text: string) => Uint8Array<ArrayBuffer> };

// Blocks, since a function call takes only a limited number of arguments. A multiple of three bytes, so that the
// encoded blocks can be joined without padding in between.
const BLOCK_BYTES = 24_576;
const BLOCK_CHARACTERS = (BLOCK_BYTES / 3) * 4;

/** Encodes standard base64. */
export function encodeBase64(bytes: Uint8Array): string {
  const native = (bytes as NativeEncoder).toBase64;
  if (native) return native.call(bytes);
  const blocks: string[] = [];
  for (let start = 0; start < bytes.length; start += BLOCK_BYTES) {
    blocks.push(btoa(String.fromCharCode(...bytes.subarray(start, start + BLOCK_BYTES))));
  }
  return blocks.join('');
}

/** Decodes standard base64; throws if the text contains invalid characters. */
export function decodeBase64(text: string): Uint8Array<ArrayBuffer> {
  const native = (Uint8Array as NativeDecoder).fromBase64;
  if (native) return native.call(Uint8Array, text);
  const fill = text.endsWith('==') ? 2 : Number(text.endsWith('='));
  const bytes = new Uint8Array((text.length / 4) * 3 - fill);
  for (let start = 0, at = 0; start < text.length; start += BLOCK_CHARACTERS) {
    const block = atob(text.slice(start, start + BLOCK_CHARACTERS));
    for (let index = 0; index < block.length; index += 1) bytes[at++] = block.charCodeAt(index);
  }
  return bytes;
}

/** The variant for URLs and headers: "-" and "_", without padding. */
export function encodeBase64Url(bytes: Uint8Array): string {
  return encodeBase64(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
}
