import { Refusal } from '../Refusal.ts';
import type { TextLine } from '../records/documents.ts';
import { UploadReader } from '../UploadReader.ts';

export interface PdfRequest {
  readonly bytes: Uint8Array;
  readonly mostPages: number;
}

const MOST_PAGES = 500;

const reader = new UploadReader<PdfRequest, TextLine[]>(new URL('./pdfProcess.mjs', import.meta.url), {
  megabytes: 1024,
  milliseconds: 60_000,
  tooLarge: 'PDF_PROCESSING_FAILED',
  tooSlow: 'PDF_PROCESSING_TIMEOUT',
});

/** Reads the lines of text on each page of an uploaded file. Throws if it isn't a readable PDF. */
export async function readPdf(bytes: Buffer, signal?: AbortSignal): Promise<TextLine[][]> {
  if (!bytes.subarray(0, 1024).includes('%PDF-')) throw new Refusal(422, 'PDF_SIGNATURE_INVALID');
  const request = { bytes: new Uint8Array(bytes), mostPages: MOST_PAGES };
  return reader.read(request, signal);
}
