import { z } from 'zod';

const QUARTER_TURNS = [0, 90, 180, 270];

/** How the document was last viewed on this device. */
const PdfViewState = z.object({
  page: z.int().min(1).catch(1),
  /** 0 if none is stored. */
  scale: z.number().gt(0).lt(20).catch(0),
  rotation: z
    .number()
    .refine((degrees) => QUARTER_TURNS.includes(degrees))
    .catch(0),
  /** The scroll position in the page area. */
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
    // The document then opens like one that was never viewed.
  }
}

function keyOf(documentId: string): string {
  return `nrv.pdfView.${documentId}`;
}
