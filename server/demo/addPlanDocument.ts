/*
 * Writes a PDF from page descriptions, records it as a document and stores its bytes under the new
 * document's id. The text lines given to `addDocument` are placed from the same pages, so they
 * match the PDF.
 */
import { addDocument } from '../changes/changeDocument.ts';
import { type PdfPage, placeLines, writePdf } from '../documents/writePdf.ts';
import type { DocumentRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Demo } from './Demo.ts';

interface Plan {
  readonly title: string;
  readonly documentVersion: string;
  readonly pages: readonly PdfPage[];
  /**
   * The document that this one succeeds. Its id and current version go into the input together;
   * without it, neither key is present.
   */
  readonly previous?: DocumentRecord;
  readonly daysAgo?: number;
}

/** Adds a plan with a real PDF, so that it can be opened, downloaded and uploaded again. */
export function addPlanDocument(
  { files, by, office }: Demo,
  project: ProjectRecord,
  { title, documentVersion, pages, previous, daysAgo = 58 }: Plan,
): DocumentRecord {
  const bytes = writePdf(pages);
  const input = {
    title,
    documentVersion,
    originalName: `${title} ${documentVersion}.pdf`,
    ...(previous && { previousId: previous.id, previousVersion: previous.version }),
  };
  const document = addDocument(project, by(office, daysAgo), input, { bytes, pages: pages.map(placeLines) });
  files.write(project.id, document.id, bytes);
  return document;
}
