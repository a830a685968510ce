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

/** One version of a plan in PDF. A new one takes the place of its predecessor, which stays with its regions. */
export const ProjectDocument = z.object({
  id: z.string(),
  title: stringOrEmpty,
  /** What the plan itself calls its version. */
  documentVersion: stringOrEmpty,
  description: looseNullable(z.string()),
  originalName: stringOrEmpty,
  status: anyCode<DocumentState>().catch('UPLOADED'),
  /** The last of its chain. */
  isCurrent: flagOrFalse,
  /** The one that the project is built by. */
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

/** Tells another document of the project with the same content. */
export const UploadedDocument = ProjectDocument.extend({ identicalToId: z.string().nullish() });
export type UploadedDocument = z.infer<typeof UploadedDocument>;

export const DocumentInput = z.strictObject({
  version: Version,
  title: lineText(1, 200),
  description: trimmedText(0, 4000),
  /** Only of a current version. */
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

/** What is typed of an upload. It goes out as it stands; the server takes the spaces around it away. */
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
    /** The document that this one replaces, with the version it was seen in. */
    previousId: uuid.optional(),
    previousVersion: Version.optional(),
  })
  .refine((input) => (input.previousId === undefined) === (input.previousVersion === undefined));
export type DocumentUploadInput = z.infer<typeof DocumentUploadInput>;

/** A file name alone: no path, nothing that a file system or a header could take for more. */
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

/** A paper that splices were read from: only its name and version, never its content. */
export const SourceDocument = z.object({ id: uuid, title: z.string(), documentVersion: z.string() });
export type SourceDocument = z.infer<typeof SourceDocument>;

export const SourceDocumentInput = z.strictObject({
  title: lineText(1, 200),
  documentVersion: lineText(1, 100),
});
export type SourceDocumentInput = z.infer<typeof SourceDocumentInput>;
