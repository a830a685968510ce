// Newer browsers convert by themselves, many times faster; the types don't know it yet.
type NativeEncoder = { toBase64?: () => string };
type NativeDecoder = { fromBase64?: (text: string) => Uint8Array<ArrayBuffer> };

// A multiple of three bytes, so that the texts of the blocks join without fill between them.
const BLOCK_BYTES = 24_576;
const BLOCK_CHARACTERS = (BLOCK_BYTES / 3) * 4;

/** Standard base64 text. A large image is converted in blocks. */
export function encodeBase64(bytes: Uint8Array): string {
  const native = (bytes as NativeEncoder).toBase64;
  if (native) return native.call(bytes);
  const blocks: string[] = [];
  for (let start = 0; start < bytes.length; start += BLOCK_BYTES) {
    blocks.push(btoa(String.fromCharCode(...bytes.subarray(start, start + BLOCK_BYTES))));
  }
  return blocks.join('');
}

/** The bytes of a standard base64 text; fails for any other text. */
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

/** The form for addresses and headers: "-" and "_", no fill. */
export function encodeBase64Url(bytes: Uint8Array): string {
  return encodeBase64(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
}
