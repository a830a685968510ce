import { expect, it } from 'vitest';
import { checkImportFile } from './checkImportFile.ts';

const mebibyte = 1024 * 1024;

it.each([
  ['excel', ' report.XLSX ', 1, undefined],
  ['excel', 'report.xls', 1, 'invalidExtension'],
  ['excel', 'report.xlsx', 0, 'fileTooLarge'],
  ['excel', 'report.xlsx', 15 * mebibyte, undefined],
  ['excel', 'report.xlsx', 15 * mebibyte + 1, 'fileTooLarge'],
  ['pdf', 'plan.PDF', 50 * mebibyte, undefined],
  ['pdf', 'plan.pdf', 50 * mebibyte + 1, 'pdfTooLarge'],
  ['pdf', 'plan.xlsx', 1, 'invalidPdfExtension'],
] as const)('checks, for the format %s, a file named "%s" with %i bytes', (format, name, size, problem) => {
  expect(checkImportFile({ name, size }, format)).toBe(problem);
});

it('reports a missing file', () => expect(checkImportFile(undefined, 'pdf')).toBe('noFile'));
