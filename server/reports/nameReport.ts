import { toFileName } from '../cloud/toFileName.ts';
import type { ReportPeriod } from './ReportPeriod.ts';

// A longer one would push the days out of the name.
const LONGEST_PROJECT = 60;

/** The workbook's name, by project and days. */
export function nameReport(projectName: string, { dateFrom, dateTo }: ReportPeriod): string {
  const project = toFileName(projectName.slice(0, LONGEST_PROJECT).toWellFormed());
  const days = dateFrom === dateTo ? dateFrom : `${dateFrom}_${dateTo}`;
  return `Duderedi_${project}_Arbeitsbericht_${days}.xlsx`;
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
