/*
 * Describes one KVz in the report, both the work done in the period and what is left. The first
 * part compares values from the log before and at the end of the period. The second part uses the
 * KVz as it is now, so work after the period reduces what is left but doesn't appear as done.
 */
import type { ReportedKvz } from '../../src/core/contracts/periodReport.ts';
import { cleanLabel } from '../../src/core/display/cleanLabel.ts';
import { listKvzItems } from '../../src/core/display/listKvzItems.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { nameCable } from '../records/nameCable.ts';
import type { KvzRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { measureCable } from '../views/cableView.ts';
import { kvzView } from '../views/kvzView.ts';
import { measuredCables, openAtCables, type WorkHere } from './measuredCables.ts';
import { hasBecome, newNumber } from './readWork.ts';

/**
 * Expects a KVz with work in the period, since `here` supplies the time of its last activity.
 */
export function reportKvz(store: Store, project: ProjectRecord, kvz: KvzRecord, here: WorkHere): ReportedKvz {
  const { work } = here;
  const view = kvzView(store, project, kvz);
  const { status, issues } = view;
  const { installedCassettes, plannedCassettes } = kvz;
  // Undefined if the number is the same as before the period. The report then shows the current
  // number and no update.
  const installedThen = newNumber(work, 'installedCassettes');
  // Unlike the installed number, this one is used even if it didn't change, as it only gives the
  // target at that time.
  const plannedThen = work.values.get('plannedCassettes')?.after;
  const ownLength = newNumber(work, 'cableLength');
  const items = listKvzItems(view);
  const open = items.filter(({ completed }) => !completed);
  return {
    id: kvz.id,
    number: kvz.number,
    address: kvz.address,
    status,
    lastActivityAt: work.lastActivityAt,
    doneInPeriod: {
      checklistCompletedCodes: items
        .map(({ item }) => item.code)
        .filter((code) => hasBecome(work, code, true)),
      cassettesUpdated: installedThen !== undefined,
      installedCassettes: installedThen ?? installedCassettes,
      plannedCassettes: typeof plannedThen === 'number' ? plannedThen : plannedCassettes,
      cablesMeasured: measuredCables(
        here,
        // The length of the KVz itself, which is entered directly while it has no cable records.
        ownLength === undefined
          ? []
          : [{ cableId: kvz.id, cableName: cleanLabel(kvz.number, 'KVz'), lengthMeters: ownLength }],
      ),
      photosAdded: work.photosAdded,
      commentsAdded: work.commentsAdded,
    },
    remainingWork: {
      isFullyCompleted: status === 'COMPLETED',
      checklistCompleted: items.length - open.length,
      checklistTotal: items.length,
      remainingChecklistItems: open.map(({ item }) => item.code),
      remainingCassettes: Math.max(0, plannedCassettes - installedCassettes),
      installedCassettes,
      plannedCassettes,
      ...openAtCables(unmeasuredCables(project, kvz), issues),
    },
  };
}

/** Names the cables without a length. While no cable ends at the KVz, its own length is needed instead. */
function unmeasuredCables(project: ProjectRecord, kvz: KvzRecord): string[] {
  // Uses the current markers, while the lengths in `cablesMeasured` are those at the end of the
  // period.
  const cables = cablesAt(project, kvz.id);
  // One entry makes the count of missing lengths 1, although there is no cable to name.
  if (cables.length === 0) return kvz.cableLength === null ? [''] : [];
  return cables.filter((cable) => measureCable(cable) === null).map(nameCable);
}
