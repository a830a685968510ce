import type { Change } from '../Change.ts';
import type { CompanyRecord, UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Records } from '../Store.ts';
import type { StoredFiles } from '../StoredFiles.ts';

/** Gives a change by somebody, some days ago. */
export type ChangeBy = (user: UserRecord, daysAgo: number) => Change;

/** The demo company while it is being filled. A family finds what another one has added by its name. */
export interface Demo {
  readonly records: Records;
  /** Takes the bytes of photos and documents. */
  readonly files: StoredFiles;
  readonly by: ChangeBy;
  readonly company: CompanyRecord;
  readonly office: UserRecord;
  readonly crew1: UserRecord;
  readonly crew2: UserRecord;
  /** The project that crews work in. Around the closure M1 and at KVz 1 to 3 every state of field work can be found. */
  readonly site: ProjectRecord;
  /** The project for planning splices. */
  readonly planning: ProjectRecord;
}
