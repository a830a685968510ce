/**
 * Returns the file name in a Content-Disposition header. Prefers its encoded form, which can contain every
 * character.
 */
export function readDownloadFileName(header: string | null, fallback: string): string {
  const encoded = /filename\*=UTF-8''([^;]+)/i.exec(header ?? '')?.[1];
  const plain = /filename="([^"]+)"/i.exec(header ?? '')?.[1];
  return decode(encoded) ?? plain ?? fallback;
}

function decode(encoded: string | undefined): string | undefined {
  try {
    return encoded && decodeURIComponent(encoded);
  } catch {
    return undefined; // Truncated, or not UTF-8.
  }
}
