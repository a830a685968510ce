import type { ReportPeriod } from './ReportPeriod.ts';

/** The workbook's name, by project and days. */
export function nameReport(projectName: string, { dateFrom, dateTo }: ReportPeriod): string {
  const days = dateFrom === dateTo ? dateFrom : `${dateFrom}_${dateTo}`;
  return `Duderedi_${toFileName(projectName)}_Arbeitsbericht_${days}.xlsx`;
}

// With the rest of the workbook's name, even Cyrillic letters stay within the 255 bytes that a name may have.
const LONGEST_NAME = 60;

/** A name that is one file or folder wherever it is kept, and never leads to another one. */
function toFileName(name: string): string {
  const safe = name
    .replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')
    .slice(0, LONGEST_NAME)
    .toWellFormed()
    .replace(/^[\s.]+|[\s.]+$/g, '');
  return safe || 'Projekt';
}

/** Tells a browser to keep a file under this name; older ones read the form without special letters. */
export function attachmentHeader(fileName: string): string {
  const plain = fileName.replace(/[^\x20-\x7e]|["\\%]/g, '_');
  const encoded = encodeURIComponent(fileName).replace(
    /['()*]/g,
    (letter) => `%${letter.charCodeAt(0).toString(16).toUpperCase()}`,
  );
  return `attachment; filename="${plain}"; filename*=UTF-8''${encoded}`;
}
