/*
 * Builds the Excel workbook for a period report and resolves to it as a buffer. Each object first
 * becomes a row of plain strings keyed by column, worded by the shared report lines and the German
 * texts. makeSheet then picks the columns to show, puts a bold header above the rows and turns
 * each string into a cell. The column table is the single source of titles, widths and permitted
 * row keys.
 */
import writeExcelFile from 'write-excel-file/node';
import {
  describeKvz,
  describeMuffe,
  describePop,
  type ReportLine,
  type ReportTexts,
  writeLine,
} from '../../src/admin/report/reportLines.ts';
import type { PeriodReport } from '../../src/core/contracts/periodReport.ts';
import { REPORT_TIME_ZONE } from '../../src/core/display/berlinDay.ts';
import { cleanLabel } from '../../src/core/display/cleanLabel.ts';
import { formatDateTime } from '../../src/core/display/formatDateTime.ts';
import { texts } from '../../src/translations/texts.ts';

const lookUp = texts.getFixedT('de');

/** Workbooks are always in German, whatever the language of the screen. */
const german: ReportTexts = {
  locale: 'de',
  // Uses the first key that has a German text and returns undefined if none has, so callers can
  // supply a fallback. The values also go into the check, because i18next can choose a plural form
  // by them.
  tFirst: (keys, values) => {
    const key = keys.find((candidate) => texts.exists(candidate, { lng: 'de', ...values }));
    return key && lookUp(key, values);
  },
};

const columns = {
  name: { title: 'Objekt', width: 18 },
  address: { title: lookUp('address'), width: 28 },
  status: { title: lookUp('status'), width: 24 },
  done: { title: lookUp('periodReport.doneInPeriod'), width: 60 },
  remaining: { title: lookUp('periodReport.remainingWork'), width: 60 },
  lastActivity: { title: 'Letzte Aktivität', width: 18 },
};
type Column = keyof typeof columns;

/** Writes a workbook with a sheet for each kind of object and a row for each object. */
export function writeReport({ kvz, muffen, pops }: PeriodReport): Promise<Buffer> {
  const kvzRows = kvz.map((cabinet) => ({
    ...describeObject(cabinet, cabinet.number, 'KVz'),
    ...describeWork(cabinet.status, describeKvz(cabinet, german)),
  }));
  const muffeRows = muffen.map((muffe) => ({
    ...describeObject(muffe, muffe.designation, 'Muffe'),
    ...describeWork(muffe.status, describeMuffe(muffe, german)),
  }));
  // The joined label always contains the parentheses, so only the inner cleanLabel call can notice
  // an empty designation.
  const popRows = pops.map((pop) => ({
    ...describeObject(pop, `${cleanLabel(pop.designation, 'PoP')} (${pop.physicalType})`, 'PoP'),
    done: writeLines(describePop(pop, german)),
  }));
  const all: readonly Column[] = ['name', 'address', 'status', 'done', 'remaining', 'lastActivity'];
  return writeExcelFile([
    makeSheet('KVz', all, kvzRows),
    makeSheet('Muffen', all, muffeRows),
    // The report contains neither the status of a POP nor its remaining work.
    makeSheet('PoP', ['name', 'address', 'done', 'lastActivity'], popRows),
  ]).toBuffer();
}

interface ReportedObject {
  readonly address: string;
  readonly lastActivityAt: string;
}

function describeObject({ address, lastActivityAt }: ReportedObject, label: string, kind: string) {
  const lastActivity = formatDateTime(lastActivityAt, german.locale, REPORT_TIME_ZONE);
  return { name: cleanLabel(label, kind), address, lastActivity };
}

/**
 * A status without a German text appears as its raw code. An empty list of remaining work gets a
 * text of its own, whereas an empty list of finished work leaves the cell blank.
 */
function describeWork(status: string, { done, remaining }: ReturnType<typeof describeKvz>) {
  return {
    status: german.tFirst([`statuses.${status}`]) ?? status,
    done: writeLines(done),
    remaining: remaining.length > 0 ? writeLines(remaining) : lookUp('periodReport.noRemaining'),
  };
}

function writeLines(lines: readonly ReportLine[]): string {
  return lines.map(writeLine).join('\n');
}

function makeSheet(
  sheet: string,
  shown: readonly Column[],
  rows: readonly Partial<Record<Column, string>>[],
) {
  // Header, cells and widths all follow the order of `shown`, which keeps them aligned. A row
  // without a value for a shown column gets an empty cell.
  return {
    sheet,
    data: [
      shown.map((column) => ({
        value: columns[column].title,
        fontWeight: 'bold' as const,
        backgroundColor: '#dfe9e3',
      })),
      ...rows.map((row) => shown.map((column) => toCell(row[column] ?? ''))),
    ],
    columns: shown.map((column) => ({ width: columns[column].width })),
    stickyRowsCount: 1,
  };
}

// A longer text makes the whole workbook unreadable.
const LONGEST_CELL = 32_767;

/** Always writes text, so that user input is never interpreted as a formula. */
function toCell(text: string) {
  // The ellipsis counts towards the limit: a text of 40,000 characters keeps its first 32,766 and
  // ends up with exactly 32,767.
  const value = text.length > LONGEST_CELL ? `${text.slice(0, LONGEST_CELL - 1)}…` : text;
  return { type: String, value, wrap: true, alignVertical: 'top' as const };
}
