import { expect, it } from 'vitest';
import { readDownloadFileName } from './readDownloadFileName.ts';

it.each([
  [null, 'Bericht.xlsx'],
  ['attachment', 'Bericht.xlsx'],
  ['attachment; filename=""', 'Bericht.xlsx'],
  ['attachment; filename="a b.xlsx"', 'a b.xlsx'],
  [`attachment; filename="Stra_e.xlsx"; filename*=UTF-8''Stra%C3%9Fe%201.xlsx`, 'Straße 1.xlsx'],
  [`attachment; FILENAME*=utf-8''a.xlsx; filename="b.xlsx"`, 'a.xlsx'],
  [`attachment; filename*=UTF-8''%E4.xlsx; filename="b.xlsx"`, 'b.xlsx'],
  [`attachment; filename*=UTF-8''%E4.xlsx`, 'Bericht.xlsx'],
])('the header %s results in the file name %s', (header, name) => {
  expect(readDownloadFileName(header, 'Bericht.xlsx')).toBe(name);
});
