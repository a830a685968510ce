import { readPdf } from '../documents/readPdf.ts';
import { Refusal } from '../Refusal.ts';

/** Error codes of the PDF reader for which imports have different ones. */
const ownCodes: Readonly<Record<string, string>> = {
  PDF_PASSWORD_PROTECTED: 'PDF_ENCRYPTED',
  PDF_TOO_MANY_PAGES: 'PDF_NOT_FASERKONZEPT',
};

/** Refuses PDFs that can't be read, contain scripts or launch actions, or have no text. */
export async function checkPdf(bytes: Buffer, signal?: AbortSignal): Promise<void> {
  const pages = await readPdf(bytes, signal).catch((error: unknown) => {
    if (!(error instanceof Refusal)) throw error;
    throw new Refusal(error.status, ownCodes[error.code] ?? error.code);
  });
  if (/\/(JavaScript|Launch)\b/.test(bytes.toString('latin1'))) throw new Refusal(422, 'PDF_UNSAFE_CONTENT');
  if (pages.every((lines) => lines.length === 0)) throw new Refusal(422, 'PDF_NO_TEXT_LAYER');
}
