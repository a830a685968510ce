import type { ImportSource } from '../records/projectImports.ts';
import { hashFile } from './hashFile.ts';
import { draftPlan } from './samples/draftPlan.ts';
import { planBytes, planSheets } from './samples/samplePlan.ts';

type PdfSource = Exclude<ImportSource, { kind: 'EXCEL' }>;
type OwnMembers<Source> = Source extends PdfSource
  ? Omit<Source, 'fileName' | 'sha256' | 'byteCount'>
  : never;

/** What was recognised in a plan. */
export type PdfContents = OwnMembers<PdfSource>;

/** The sample plans by the hashes of their files. No other plan is recognised. */
const samples: ReadonlyMap<string, PdfContents> = new Map([
  [hashFile(planBytes), { kind: 'PDF', sample: 'concept', sheets: planSheets }],
  [hashFile(draftPlan), { kind: 'PARTIAL_PDF', sample: 'draft' }],
]);

export function recognisePdf(sha256: string): PdfContents | undefined {
  return samples.get(sha256);
}
