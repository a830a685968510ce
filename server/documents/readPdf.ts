import { Refusal } from '../Refusal.ts';
import type { TextLine } from '../records/documents.ts';
import { UploadReader } from '../UploadReader.ts';
import { layOutText, type TextRun } from './layOutText.ts';

export interface PdfRequest {
  readonly bytes: Uint8Array;
  readonly mostPages: number;
}

export interface PdfPageText {
  readonly runs: readonly TextRun[];
  readonly pageBox: readonly number[];
}

const MOST_PAGES = 500;

const reader = new UploadReader<PdfRequest, PdfPageText>(new URL('./pdfProcess.mjs', import.meta.url), {
  megabytes: 2048,
  milliseconds: 120_000,
  tooLarge: 'PDF_PROCESSING_FAILED',
  tooSlow: 'PDF_PROCESSING_TIMEOUT',
});

/** What stands on each page of an uploaded file. Whatever isn't a readable PDF is refused by name. */
export async function readPdf(bytes: Buffer): Promise<TextLine[][]> {
  if (!bytes.subarray(0, 1024).includes('%PDF-')) throw new Refusal(422, 'PDF_SIGNATURE_INVALID');
  const request = { bytes: new Uint8Array(bytes), mostPages: MOST_PAGES };
  return reader.read(request, ({ runs, pageBox }) => layOutText(runs, pageBox));
}
