import { z } from 'zod';

const QUARTER_TURNS = [0, 90, 180, 270];

/** What a document was looked at like, on this device. */
const PdfViewState = z.object({
  page: z.int().min(1).catch(1),
  /** 0 for none. */
  scale: z.number().gt(0).lt(20).catch(0),
  rotation: z
    .number()
    .refine((degrees) => QUARTER_TURNS.includes(degrees))
    .catch(0),
  /** Where the page area was scrolled to. */
  left: z.number().catch(0),
  top: z.number().catch(0),
});
export type PdfViewState = z.infer<typeof PdfViewState>;

export function readPdfViewState(documentId: string): PdfViewState {
  try {
    return PdfViewState.parse(JSON.parse(localStorage.getItem(keyOf(documentId)) ?? '{}'));
  } catch {
    return PdfViewState.parse({});
  }
}

export function storePdfViewState(documentId: string, view: PdfViewState): void {
  try {
    localStorage.setItem(keyOf(documentId), JSON.stringify(view));
  } catch {
    // Then the document opens as if for the first time.
  }
}

function keyOf(documentId: string): string {
  return `nrv.pdfView.${documentId}`;
}
