import type { RequestDefinition } from '../http/request.ts';
import { accountRequests } from './accountRequests.ts';
import { cableRequests } from './cableRequests.ts';
import { companyRequests } from './companyRequests.ts';
import { employeeRequests } from './employeeRequests.ts';
import { offlineRequests } from './offlineRequests.ts';
import { photoRequests } from './photoRequests.ts';
import { photoStorageRequests } from './photoStorageRequests.ts';
import { projectRequests } from './projectRequests.ts';
import { workRequests } from './workRequests.ts';

/** Everything that the server answers, one list a family. */
export const allRequests: readonly RequestDefinition[] = [
  ...accountRequests,
  ...companyRequests,
  ...employeeRequests,
  ...projectRequests,
  ...workRequests,
  ...cableRequests,
  ...offlineRequests,
  ...photoRequests,
  ...photoStorageRequests,
];
