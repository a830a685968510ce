import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import { memoizeByReference } from './memoizeByReference.ts';

/**
 * Ids of the objects that a cable connects, from end A to end B. Only `endpoints` can name two cabinets or two
 * POPs; packages of older servers may lack it.
 */
export const cableObjectIds = memoizeByReference(
  ({ endpoints = [], kvzId, muffeAId, muffeBId, popId }: PackageCable): readonly string[] => {
    const ids = [...endpoints.map((endpoint) => endpoint?.id), kvzId, muffeAId, muffeBId, popId];
    return [...new Set(ids.flatMap((id) => id || []))];
  },
);
