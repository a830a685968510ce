import { writePdf } from './writePdf.ts';

/** For tests: a file that takes minutes to read, since its one page saves the way it is drawn again and again. */
export function endlessPdf(): Buffer {
  const text = 'a'.repeat(4_000_000);
  const written = writePdf([{ width: 800, height: 600, lines: [{ text, x: 0, y: 0 }] }]).toString('latin1');
  return Buffer.from(written.replace(text, `)${' q'.repeat(text.length / 2 - 1)}(`), 'latin1');
}
