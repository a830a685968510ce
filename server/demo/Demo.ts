import type { Change } from '../Change.ts';
import type { CompanyRecord, UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Records } from '../Store.ts';
import type { StoredFiles } from '../StoredFiles.ts';

/** Returns a change made by this user some days ago. */
export type ChangeBy = (user: UserRecord, daysAgo: number) => Change;

/** The demo company while it is being filled. `findDemoRecord` finds the records that earlier functions added. */
export interface Demo {
  readonly records: Records;
  /** Stores the files of photos and documents. */
  readonly files: StoredFiles;
  readonly by: ChangeBy;
  readonly company: CompanyRecord;
  readonly office: UserRecord;
  readonly crew1: UserRecord;
  readonly crew2: UserRecord;
  /** The project that crews work in. Around the closure M1 and at KVz 1 to 3 it has every state of field work. */
  readonly site: ProjectRecord;
  /** The project for planning splices. */
  readonly planning: ProjectRecord;
}
