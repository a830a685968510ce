import { z } from 'zod';
import type { ImportIssue } from '../../core/contracts/importModel.ts';

const detail = z.union([z.string(), z.number()]).transform(String).optional().catch(undefined);

/** What the details of an issue may contain about its place in the workbook. */
const IssueDetails = z.object({
  sheet: detail,
  row: z.int().optional().catch(undefined),
  /** All rows, if several share the issue. */
  rows: z.array(z.int()).optional().catch(undefined),
  /** The other row with the same id. Either of the two may be wrong. */
  rivalRow: z.int().optional().catch(undefined),
  scope: detail,
  field: detail,
  fields: z.array(z.object({ column: detail, value: detail })).catch([]),
  cableSourceId: detail,
  cableDesignation: detail,
});

export function readIssueDetails({ details = {} }: Pick<ImportIssue, 'details'>) {
  return IssueDetails.parse(details);
}
