/*
 * Builds the initial checklist of a new object, one open item per code and in the order of the
 * codes, for the caller to store.
 */
import type { Creation } from '../Change.ts';
import type { ChecklistItemRecord } from '../records/network.ts';

/** Creates an unchecked item for each code. */
export function createChecklist<Code>(
  { at, newId }: Creation,
  codes: readonly Code[],
): ChecklistItemRecord<Code>[] {
  return codes.map((code) => ({
    id: newId(),
    code,
    completed: false,
    completedAt: null,
    updatedAt: at,
    updatedById: null,
    version: 0,
  }));
}
