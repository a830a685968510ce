import { createHash } from 'node:crypto';
import { extname } from 'node:path';

/** In bytes. File systems allow 255. */
const longestName = 200;

/** Returns a name that is valid as a single path segment on every system. */
export function toFileName(text: string): string {
  const name = text
    // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what has to be replaced.
    .replace(/[/\\:*?"<>|\u0000-\u001f\u007f]/g, '_')
    .trim();
  if (/^[. ]*$/.test(name)) return '_';
  if (/^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i.test(name)) return `_${name}`;
  return Buffer.byteLength(name) > longestName ? shorten(name) : name;
}

/** Replaces the end of a long name with a hash, so that names which differ only there stay distinct. */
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
