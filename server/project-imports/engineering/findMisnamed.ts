import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { SheetRow, Sheets } from '../../records/sheets.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { keyOf, type RecordSheet } from '../recordKeys.ts';
import { findLostId } from '../workbook/findLostId.ts';
import { findMeant } from '../workbook/findMeant.ts';
import type { NamedIds } from '../workbook/listNamedIds.ts';
import { toPlainId } from '../workbook/toPlainId.ts';

/** A record whose own row has the wrong id: no other row refers to this id. */
export interface Misnamed extends RowPlace {
  readonly sheet: RecordSheet;
  readonly key: string;
  readonly written: string;
  /** The id that the other rows use. */
  readonly id: string;
}

export type MisnamedIn = (issue: ImportIssue) => Misnamed | undefined;

/** Sheets whose records are always referred to. Manholes and EVS can exist without any reference. */
const alwaysNamed: readonly RecordSheet[] = ['Cables', 'KVz', 'Muffe'];

/** Finds the record that rows mean if they refer to an id that the sheet lacks. */
export function findMisnamed(sheets: Sheets, named: NamedIds): MisnamedIn {
  const recordsIn = new Map<RecordSheet, readonly WrittenRecord[]>();
  return (issue) => {
    const lost = findLostId(sheets, issue);
    if (lost === undefined) return undefined;
    const { sheet, id } = lost;
    const records = recordsIn.get(sheet) ?? listRecords(sheets[sheet], named[sheet]);
    recordsIn.set(sheet, records);
    const plain = toPlainId(id);
    const alike = records.filter((record) => record.plain === plain);
    const canSlip = alike.length === 0 && alwaysNamed.includes(sheet);
    const isSlip = ({ written, isNamed }: WrittenRecord) =>
      !isNamed && findMeant(id, { kind: 'WORD', known: [written] }) !== undefined;
    const [meant, ...others] = canSlip ? records.filter(isSlip) : alike;
    // If other rows refer to the record by its own id, the reference is wrong and not the record.
    if (meant === undefined || others.length > 0 || meant.isNamed) return undefined;
    const { row, written } = meant;
    return { sheet, row, key: keyOf(sheet, written), written, id };
  };
}

interface WrittenRecord {
  readonly row: number;
  readonly written: string;
  readonly plain: string;
  readonly isNamed: boolean;
}

function listRecords(rows: readonly SheetRow[], named: ReadonlySet<string>): WrittenRecord[] {
  return rows.flatMap(({ row, cells: { A = '' } }) => {
    const written = A.trim();
    return written === '' ? [] : { row, written, plain: toPlainId(written), isNamed: named.has(written) };
  });
}
