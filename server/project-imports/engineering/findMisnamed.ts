import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { SheetRow, Sheets } from '../../records/sheets.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { keyOf, type RecordSheet } from '../recordKeys.ts';
import { findLostId } from '../workbook/findLostId.ts';
import { findMeant } from '../workbook/findMeant.ts';
import type { NamedIds } from '../workbook/listNamedIds.ts';

/** A record whose own row has its id wrong: no other row names it so. */
export interface Misnamed extends RowPlace {
  readonly sheet: RecordSheet;
  readonly key: string;
  readonly written: string;
  /** As the others name it. */
  readonly id: string;
}

export type MisnamedIn = (issue: ImportIssue) => Misnamed | undefined;

/** Manholes and EVS may well stand in a workbook without being named. */
const alwaysNamed: readonly RecordSheet[] = ['Cables', 'KVz', 'Muffe'];

/** Finds what rows mean that name a record by an id which its sheet lacks. */
export function findMisnamed(sheets: Sheets, named: NamedIds): MisnamedIn {
  const unnamedIn = new Map<RecordSheet, readonly Unnamed[]>();
  return (issue) => {
    const lost = findLostId(sheets, issue);
    if (lost === undefined) return undefined;
    const { sheet, id } = lost;
    const unnamed = unnamedIn.get(sheet) ?? listUnnamed(sheets[sheet], named[sheet]);
    unnamedIn.set(sheet, unnamed);
    const plain = toPlainId(id);
    const alike = unnamed.filter((record) => record.plain === plain);
    const canSlip = alike.length === 0 && alwaysNamed.includes(sheet);
    const isSlip = ({ written }: Unnamed) => findMeant(id, { kind: 'WORD', known: [written] }) !== undefined;
    const [meant, ...others] = canSlip ? unnamed.filter(isSlip) : alike;
    if (meant === undefined || others.length > 0) return undefined;
    const { row, written } = meant;
    return { sheet, row, key: keyOf(sheet, written), written, id };
  };
}

interface Unnamed {
  readonly row: number;
  readonly written: string;
  readonly plain: string;
}

function listUnnamed(rows: readonly SheetRow[], named: ReadonlySet<string>): Unnamed[] {
  return rows.flatMap(({ row, cells: { A = '' } }) => {
    const written = A.trim();
    return written === '' || named.has(written) ? [] : { row, written, plain: toPlainId(written) };
  });
}

/** "K-2", "k 02" and "K2" read the same. */
function toPlainId(id: string): string {
  return id
    .toLowerCase()
    .replace(/[^\p{L}\d]/gu, '')
    .replace(/(?<!\d)0+(?=\d)/g, '');
}
