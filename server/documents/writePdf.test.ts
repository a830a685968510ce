/*
 * Reads a written page back from between two scanned ones, so pages without text must keep their
 * place as empty lists, and the dash must survive its one-byte code.
 */
import { expect, test } from 'vitest';
import { readPdf } from './readPdf.ts';
import { scanPage } from './scanPage.ts';
import { writePdf } from './writePdf.ts';

test('writes pages whose text can be read, and scanned pages without text', async () => {
  const text = 'Kabel VK 9, 96F, M9 – KVz 301';
  const written = { width: 595, height: 842, lines: [{ text, x: 50, y: 100 }] };
  const bytes = writePdf([scanPage({ width: 595, height: 842 }, 100), written, scanPage(written, 50)]);
  const pages = await readPdf(bytes);
  expect(pages.map((lines) => lines.map((line) => line.text))).toEqual([[], [text], []]);
});
