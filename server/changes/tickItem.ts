import type { Change } from '../Change.ts';
import { nextVersion } from '../Refusal.ts';
import type { ChecklistItemRecord } from '../records/network.ts';

/** Checks or unchecks one checklist item. Each item has its own version. */
export function tickItem<Code>(
  item: ChecklistItemRecord<Code>,
  change: Change,
  input: { readonly completed: boolean; readonly version: number },
): void {
  item.version = nextVersion(item.version, input.version);
  item.completed = input.completed;
  item.completedAt = input.completed ? change.at : null;
  item.updatedAt = change.at;
  item.updatedById = change.userId;
}
