import { createHash } from 'node:crypto';
import { extname } from 'node:path';

/** In bytes; file systems take 255. */
const longestName = 200;

/** A name that is one part of a path on every system, and leads nowhere else. */
export function toFileName(text: string): string {
  const name = text
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what must not come through.
    .replace(/[/\\:*?"<>|\u0000-\u001f\u007f]/g, '_')
    .trim();
  if (/^[. ]*$/.test(name)) return '_';
  if (/^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i.test(name)) return `_${name}`;
  return Buffer.byteLength(name) > longestName ? shorten(name) : name;
}

/** What is cut off tells long names apart, so its hash takes its place. */
function shorten(name: string): string {
  const hash = createHash('sha256').update(name).digest('hex').slice(0, 12);
  const extension = /^\.\w{1,8}$/.test(extname(name)) ? extname(name) : '';
  let start = '';
  for (const letter of name) {
    if (Buffer.byteLength(start + letter + hash + extension) >= longestName) break;
    start += letter;
  }
  return `${start.trimEnd()}~${hash}${extension}`;
}
