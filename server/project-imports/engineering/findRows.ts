import type { SheetName } from '../../records/sheets.ts';
import { placesOf } from '../findings.ts';
import type { Row } from '../Reading.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import type { IssueCode } from '../writeIssue.ts';

/** Returns the rows of a sheet in which a certain issue of an object was found. */
export function findRows<Sheet extends SheetName>(
  bench: Workbench,
  sheet: Sheet,
  code: IssueCode,
  objectKey: string,
): Row<Sheet>[] {
  return bench.model.issues
    .filter((issue) => issue.code === code && issue.objectKey === objectKey)
    .flatMap(placesOf)
    .flatMap((place) => (place.sheet === sheet ? bench.row(sheet, place.row) : []));
}
