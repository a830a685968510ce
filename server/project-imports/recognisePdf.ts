import type { ImportSource } from './ImportRecord.ts';

type PdfSource = Exclude<ImportSource, { kind: 'EXCEL' }>;
type OwnMembers<Source> = Source extends PdfSource
  ? Omit<Source, 'fileName' | 'sha256' | 'byteCount'>
  : never;

/** What a plan was read into. */
export type PdfContents = OwnMembers<PdfSource>;

/** The sample plans are known by their bytes (SHA-256 in upper case). Nothing is recognised in any other file. */
const samples: Readonly<Record<string, () => PdfContents>> = {};

export function recognisePdf(sha256: string): PdfContents | undefined {
  return samples[sha256]?.();
}
