import { toPlainLine } from '../../src/core/contracts/toPlainText.ts';
import { nameTown } from './nameTown.ts';

/**
 * Joins the lines of an address. Line breaks before and after the town become commas; all others were only made for
 * lack of space.
 */
export function joinLines(address: string, city: string): string {
  const town = nameTown(city);
  const isTown = (line: string) => /^(?:\p{L}{1,2}-)?\d{4,5} \p{L}/u.test(line) || nameTown(line) === town;
  const lines = address.split('\n').map(toPlainLine).filter(Boolean);
  return lines
    .map((line, at) => {
      const next = lines[at + 1];
      if (next === undefined) return line;
      return !line.endsWith(',') && (isTown(line) || isTown(next)) ? `${line}, ` : `${line} `;
    })
    .join('');
}
