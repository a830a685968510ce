import { toFileName } from '../cloud/toFileName.ts';
import type { ReportPeriod } from './ReportPeriod.ts';

// Long file names are cut off at the end, so a longer project name would remove the days.
const LONGEST_PROJECT = 60;

/** Returns the file name of the workbook, with the project's name and the days. */
export function nameReport(projectName: string, { dateFrom, dateTo }: ReportPeriod): string {
  const project = toFileName(projectName.slice(0, LONGEST_PROJECT).toWellFormed());
  const days = dateFrom === dateTo ? dateFrom : `${dateFrom}_${dateTo}`;
  return `Duderedi_${project}_Arbeitsbericht_${days}.xlsx`;
}

/**
 * Makes browsers save a file under this name. Older browsers only read the first form, without special characters.
 */
export function attachmentHeader(fileName: string): string {
  const plain = fileName.replace(/[^\x20-\x7e]|["\\%]/g, '_');
  const encoded = encodeURIComponent(fileName).replace(
    /['()*]/g,
    (letter) => `%${letter.charCodeAt(0).toString(16).toUpperCase()}`,
  );
  return `attachment; filename="${plain}"; filename*=UTF-8''${encoded}`;
}
