import { writePdf } from './writePdf.ts';

/** For tests: a PDF that takes minutes to read, since its page contains millions of redundant drawing commands. */
export function endlessPdf(): Buffer {
  const text = 'a'.repeat(4_000_000);
  const written = writePdf([{ width: 800, height: 600, lines: [{ text, x: 0, y: 0 }] }]).toString('latin1');
  return Buffer.from(written.replace(text, `)${' q'.repeat(text.length / 2 - 1)}(`), 'latin1');
}
