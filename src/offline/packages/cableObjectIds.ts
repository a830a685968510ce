import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import { oncePerObject } from './oncePerObject.ts';

/**
 * The objects that a cable ends at, from end A to end B. Of two cabinets, or two POPs, only the end points name both; a
 * package of an older server may have none.
 */
export const cableObjectIds = oncePerObject(
  ({ endpoints = [], kvzId, muffeAId, muffeBId, popId }: PackageCable): readonly string[] => {
    const ids = [...endpoints.map((endpoint) => endpoint?.id), kvzId, muffeAId, muffeBId, popId];
    return [...new Set(ids.flatMap((id) => id || []))];
  },
);
