import type { CloudJob } from '../../src/core/contracts/cloudStorage.ts';
import type { Creation } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { CloudJobRecord } from '../records/cloud.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';

export interface CloudUpload {
  readonly kind: CloudJob['kind'];
  /** Below the company's folder: folders, then the file's name. */
  readonly place: readonly string[];
  readonly bytes: Buffer;
}

/** Brings one file to the company's cloud. The job has ended when it comes back, one way or the other. */
export function uploadToCloud(
  _store: Store,
  _company: CompanyRecord,
  _creation: Creation,
  _upload: CloudUpload,
): CloudJobRecord {
  throw new Refusal(409, 'CLOUD_PROVIDER_NOT_CONFIGURED');
}
