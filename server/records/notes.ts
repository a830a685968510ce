import type {
  EntityKind,
  KvzChecklistCode,
  MuffeChecklistCode,
} from '../../src/core/contracts/enumerations.ts';
import type { ActivityEntry } from '../../src/core/contracts/history.ts';
import type { PhotoStorageProvider } from '../../src/core/contracts/photoStorage.ts';
import type { PhotoMetadata } from '../../src/core/contracts/photos.ts';
import type { WorkObjectKind } from '../../src/core/contracts/work.ts';
import type { ActivityAction } from './activityActions.ts';

/** At most one of the four scopes is set. Without a scope the comment is about the whole object. */
export interface CommentRecord {
  readonly id: string;
  readonly kind: WorkObjectKind;
  readonly objectId: string;
  readonly authorId: string;
  readonly createdAt: string;
  readonly itemCode: KvzChecklistCode | null;
  readonly checklistCode: MuffeChecklistCode | null;
  readonly workId: string | null;
  readonly assignmentId: string | null;
  text: string;
  updatedAt: string;
  version: number;
}

/** The image is in the stored files, under the ids of project and photo. */
export interface PhotoRecord extends PhotoMetadata {
  readonly id: string;
  readonly kind: WorkObjectKind;
  readonly objectId: string;
  readonly authorId: string;
  readonly uploadedAt: string;
  /** Where the photo was uploaded. It stays there when the company chooses another storage. */
  readonly storageProvider: PhotoStorageProvider;
  version: number;
  /** A removed photo keeps its record, so that removing it again succeeds. */
  removedAt: string | null;
}

/** Kinds of history entries about documents. All other entries have an `EntityKind`. */
export type DocumentPartKind = 'SourceDocument' | 'DocumentRegion' | 'ImportEntry';

/** One entry of the history. */
export interface ActivityRecord {
  readonly id: string;
  readonly action: ActivityAction;
  readonly createdAt: string;
  readonly actorId: string;
  readonly kind: EntityKind | DocumentPartKind;
  readonly objectId: string;
  readonly changes: Readonly<Record<string, unknown>> | null;
  /** The place in a document that the change was taken from. */
  readonly source?: ActivityEntry['source'];
}
