/** The name in a Content-Disposition header; its encoded form, which has every letter, goes before the plain one. */
export function readDownloadFileName(header: string | null, fallback: string): string {
  const encoded = /filename\*=UTF-8''([^;]+)/i.exec(header ?? '')?.[1];
  const plain = /filename="([^"]+)"/i.exec(header ?? '')?.[1];
  return decode(encoded) ?? plain ?? fallback;
}

function decode(encoded: string | undefined): string | undefined {
  try {
    return encoded && decodeURIComponent(encoded);
  } catch {
    return undefined; // Cut off, or not UTF-8.
  }
}
