/*
 * Builds the detail view of a cabinet, including its open issues, progress and checklist. The
 * issues are worked out first, because the construction status depends on both the progress and
 * whether an issue is active.
 */
import type { KvzDetail, KvzIssue } from '../../src/core/contracts/kvz.ts';
import { cablesAt } from '../records/cablesAt.ts';
import type { KvzRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { measureCable } from './cableView.ts';
import { userRef } from './people.ts';
import { constructionStatus, progressOf } from './progressOf.ts';
import { stableId } from './stableId.ts';

export function kvzView(store: Store, project: ProjectRecord, kvz: KvzRecord): KvzDetail {
  const issues = issuesOf(project, kvz);
  const hasOpenIssues = issues.some((issue) => issue.active);
  const progress = progressOf(project, { kind: 'Kvz', id: kvz.id });
  // Length, label and cassettes each carry a version of their own beside the cabinet's version. A
  // progress without a percentage is shown as 0.
  return {
    id: kvz.id,
    projectId: project.id,
    number: kvz.number,
    address: kvz.address,
    latitude: kvz.latitude,
    longitude: kvz.longitude,
    version: kvz.version,
    plannedCassettes: kvz.plannedCassettes,
    installedCassettes: kvz.installedCassettes,
    cassetteVersion: kvz.cassetteVersion,
    cableLength: kvz.cableLength,
    lengthVersion: kvz.lengthVersion,
    cableLabelInstalled: kvz.cableLabelInstalled,
    labelVersion: kvz.labelVersion,
    status: constructionStatus(progress, hasOpenIssues),
    workCompleted: progress.status === 'COMPLETED',
    workProgress: progress.percent ?? 0,
    hasOpenIssues,
    createdAt: kvz.createdAt,
    updatedAt: kvz.updatedAt,
    issues,
    checklist: kvz.checklist.map(({ code, updatedById, ...item }) => ({
      ...item,
      updatedBy: userRef(store, updatedById),
      item: { id: item.id, code, translationKey: `checklist.${code}` },
    })),
  };
}

/** Length and label are checked at the cables. The cabinet's own fields only count while it has no cables. */
function issuesOf(project: ProjectRecord, kvz: KvzRecord): KvzIssue[] {
  const cables = cablesAt(project, kvz.id);
  // Only the ends at this cabinet count for the label. A missing label at the far end of the same
  // cable doesn't raise an issue here.
  const endsHere = cables.flatMap((cable) => cable.ends.filter((end) => end.point.id === kvz.id));
  // One cable that can't be measured is enough to raise the issue. A length of 0 counts as known,
  // because only null means missing.
  const lacksLength =
    cables.length > 0 ? cables.some((cable) => measureCable(cable) === null) : kvz.cableLength === null;
  const lacksLabel =
    cables.length > 0 ? endsHere.some((end) => !end.physicalLabelInstalled) : !kvz.cableLabelInstalled;
  // Both issues are returned in either case, and active tells whether they apply, so callers must
  // check the flag and not the length of the list. The ids are derived from the cabinet's id and a
  // fixed word per issue.
  return [
    { id: stableId(kvz.id, 'length'), code: 'CABLE_LENGTH_MISSING', active: lacksLength },
    { id: stableId(kvz.id, 'label'), code: 'CABLE_LABEL_MISSING', active: lacksLabel },
  ];
}
