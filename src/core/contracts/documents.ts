import { z } from 'zod';
import {
  anyCode,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  numberOrZero,
  partOrEmpty,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import { DOCUMENT_STATES, type DocumentState } from './enumerations.ts';
import { lineText, note, text, trimmedText, uuid, Version } from './fields.ts';

/**
 * One version of a PDF plan. A newer version replaces it, but the old one is kept, with the regions marked on its
 * pages.
 */
export const ProjectDocument = z.object({
  id: z.string(),
  title: stringOrEmpty,
  /** The plan's own version name, as entered with the upload. */
  documentVersion: stringOrEmpty,
  description: looseNullable(z.string()),
  originalName: stringOrEmpty,
  status: anyCode<DocumentState>().catch('UPLOADED'),
  /** Whether no newer version has replaced this one. */
  isCurrent: flagOrFalse,
  /** Whether this is the main document of the project. */
  isPrimary: flagOrFalse,
  version: numberOrZero,
  pageCount: numberOrZero,
  byteSize: numberOrZero,
  sha256: stringOrEmpty,
  createdAt: stringOrEmpty,
  uploadedBy: partOrEmpty({ name: stringOrEmpty }),
  linkedObjects: numberOrZero,
  entryCount: numberOrZero,
  conflictCount: numberOrZero,
});
export type ProjectDocument = z.infer<typeof ProjectDocument>;
export const ProjectDocumentPage = shownPageOf(ProjectDocument);

/** `identicalToId` is another document of the project with the same content, if there is one. */
export const UploadedDocument = ProjectDocument.extend({ identicalToId: z.string().nullish() });
export type UploadedDocument = z.infer<typeof UploadedDocument>;

export const DocumentInput = z.strictObject({
  version: Version,
  title: lineText(1, 200),
  description: trimmedText(0, 4000),
  /** Can only be changed for the current version of a document. */
  status: z.enum(DOCUMENT_STATES).exclude(['REPLACED']).optional(),
});
export type DocumentInput = z.infer<typeof DocumentInput>;

export const DocumentComparison = z.object({
  identical: flagOrFalse,
  documents: listOrEmpty(
    ProjectDocument.pick({
      id: true,
      title: true,
      documentVersion: true,
      createdAt: true,
      pageCount: true,
      byteSize: true,
      sha256: true,
      linkedObjects: true,
      entryCount: true,
    }),
  ),
});
export type DocumentComparison = z.infer<typeof DocumentComparison>;

/** Input of the upload form. It is sent as typed, since the server trims it. */
export const DocumentUploadForm = z.object({
  title: text(1, 200),
  documentVersion: text(1, 100),
  description: text(0, 2000),
});
export type DocumentUploadForm = z.infer<typeof DocumentUploadForm>;

export const DocumentUploadInput = z
  .strictObject({
    title: lineText(1, 200),
    documentVersion: lineText(1, 100),
    description: note.optional(),
    originalName: text(1, 255).refine(isPdfName),
    /** The document that the upload replaces, with the document's version as the user last saw it. */
    previousId: uuid.optional(),
    previousVersion: Version.optional(),
  })
  .refine((input) => (input.previousId === undefined) === (input.previousVersion === undefined));
export type DocumentUploadInput = z.infer<typeof DocumentUploadInput>;

/**
 * Whether the name is a plain PDF file name, without path separators or control characters. A file system or an
 * HTTP header could misinterpret those.
 */
function isPdfName(name: string): boolean {
  const hasControlCharacter = Array.from(name).some((character) => character < ' ');
  return !hasControlCharacter && /^[^\\/:]+\.pdf$/i.test(name);
}

export const SourceReferenceInput = z
  .strictObject({
    documentId: uuid.nullable().default(null),
    page: z.int().min(1).max(1_000_000).nullable().default(null),
    reference: trimmedText(0, 1000).nullable().default(null),
    revisionId: uuid.nullable().default(null),
  })
  .refine((source) => source.page === null || source.documentId !== null);
export type SourceReferenceInput = z.infer<typeof SourceReferenceInput>;

/** A document that splices were read from. Only its title and version are stored, not its content. */
export const SourceDocument = z.object({ id: uuid, title: z.string(), documentVersion: z.string() });
export type SourceDocument = z.infer<typeof SourceDocument>;

export const SourceDocumentInput = z.strictObject({
  title: lineText(1, 200),
  documentVersion: lineText(1, 100),
});
export type SourceDocumentInput = z.infer<typeof SourceDocumentInput>;
