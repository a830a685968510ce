export type ImportFormat = 'excel' | 'pdf';

/** Why a file can't be uploaded. Also the last part of the text's key. */
export type FileProblem =
  'noFile' | 'invalidExtension' | 'fileTooLarge' | 'invalidPdfExtension' | 'pdfTooLarge';

const mebibyte = 1024 * 1024;
const rules = {
  excel: { ending: '.xlsx', limit: 15 * mebibyte, wrongName: 'invalidExtension', wrongSize: 'fileTooLarge' },
  pdf: { ending: '.pdf', limit: 50 * mebibyte, wrongName: 'invalidPdfExtension', wrongSize: 'pdfTooLarge' },
} as const;

export function checkImportFile(
  file: Pick<File, 'name' | 'size'> | undefined,
  format: ImportFormat,
): FileProblem | undefined {
  if (!file) return 'noFile';
  const { ending, limit, wrongName, wrongSize } = rules[format];
  if (!file.name.trim().toLowerCase().endsWith(ending)) return wrongName;
  return file.size > 0 && file.size <= limit ? undefined : wrongSize;
}
