const encoder = new TextEncoder();
const comma = encoder.encode(',');
const writtenEntries = new WeakMap<object, Uint8Array>();

/**
 * A record's JSON in UTF-8. Caches the text of frozen list entries, so a small change in a large record is cheap.
 */
export function writeJson(value: object): Uint8Array<ArrayBuffer> {
  const parts = writeParts(value);
  const whole = new Uint8Array(sumBytes(parts));
  let at = 0;
  for (const part of parts) {
    whole.set(part, at);
    at += part.length;
  }
  return whole;
}

/** The number of bytes that `writeJson` returns. */
export function measureJson(value: object): number {
  return sumBytes(writeParts(value));
}

function sumBytes(parts: readonly Uint8Array[]): number {
  return parts.reduce((sum, { length }) => sum + length, 0);
}

function writeParts(value: object): readonly Uint8Array[] {
  const members = Object.entries(value).filter(([, member]) => member !== undefined);
  const parts = members.flatMap(([name, member], index) => {
    const start = encoder.encode(`${index === 0 ? '' : ','}${JSON.stringify(name)}:`);
    return Array.isArray(member)
      ? [start, encoder.encode('['), ...writeEntries(member), encoder.encode(']')]
      : [start, encoder.encode(JSON.stringify(member))];
  });
  return [encoder.encode('{'), ...parts, encoder.encode('}')];
}

function writeEntries(entries: readonly unknown[]): Uint8Array[] {
  return entries.flatMap((entry, index) => (index === 0 ? writeEntry(entry) : [comma, writeEntry(entry)]));
}

function writeEntry(entry: unknown): Uint8Array {
  const isFixed = typeof entry === 'object' && entry !== null && Object.isFrozen(entry);
  const known = isFixed ? writtenEntries.get(entry) : undefined;
  const written = known ?? encoder.encode(JSON.stringify(entry) ?? 'null');
  if (isFixed) writtenEntries.set(entry, written);
  return written;
}
