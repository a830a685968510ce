import { isOfflinePackage } from '../../core/contracts/isOfflinePackage.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import { offlineError } from '../offlineError.ts';
import { normalizePackage } from './normalizePackage.ts';

/** Validates and normalizes the server's answer as the package of this project. */
export function readPackage(projectId: string, answer: unknown): OfflinePackage {
  if (!isOfflinePackage(answer) || answer.project.id !== projectId) {
    throw offlineError('OFFLINE_RESPONSE_INVALID');
  }
  return normalizePackage(answer);
}
