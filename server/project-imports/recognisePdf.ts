import type { ImportSource } from '../records/projectImports.ts';
import { hashFile } from './hashFile.ts';
import { draftPlan } from './samples/draftPlan.ts';
import { planBytes, planSheets } from './samples/samplePlan.ts';

type PdfSource = Exclude<ImportSource, { kind: 'EXCEL' }>;
type OwnMembers<Source> = Source extends PdfSource
  ? Omit<Source, 'fileName' | 'sha256' | 'byteCount'>
  : never;

/** What a plan was read into. */
export type PdfContents = OwnMembers<PdfSource>;

/** The sample plans are known by their bytes. Nothing is recognised in any other file. */
const samples: ReadonlyMap<string, PdfContents> = new Map([
  [hashFile(planBytes), { kind: 'PDF', sample: 'concept', sheets: planSheets }],
  [hashFile(draftPlan), { kind: 'PARTIAL_PDF', sample: 'draft' }],
]);

export function recognisePdf(sha256: string): PdfContents | undefined {
  return samples.get(sha256);
}
