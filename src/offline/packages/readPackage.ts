import { isOfflinePackage } from '../../core/contracts/isOfflinePackage.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import { offlineError } from '../offlineError.ts';
import { settlePackage } from './settlePackage.ts';

/** The package of this project that the server's answer holds. */
export function readPackage(projectId: string, answer: unknown): OfflinePackage {
  if (!isOfflinePackage(answer) || answer.project.id !== projectId) {
    throw offlineError('OFFLINE_RESPONSE_INVALID');
  }
  return settlePackage(answer);
}
