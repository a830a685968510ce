/*
 * Derives the numbers of an audit from one project record. Object counts are map sizes, reserves
 * come from approved plans only, and position states come from the planning view of each EVS.
 * Splices are grouped by the status of their plan, while the cable figures in `physical` come from
 * import applications rather than from the project's cables.
 */
import type { AuditSummary } from '../../src/core/contracts/projectAudit.ts';
import type { ApplicationRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { planningEvsView } from '../views/planningEvsView.ts';

/**
 * Counts a project's objects, the cables and positions that are documented, and its planned and completed splices.
 */
export function summaryView(project: ProjectRecord): AuditSummary {
  const { schachts, muffen, kvz, pops, cables, evs, plans, proposals } = project;
  const inForce = [...plans.values()].filter(({ status }) => status === 'APPROVED');
  // The key keeps the direction: two open proposals for t1 and t2 count once, but t2 to t1 would
  // be a second pair.
  const pairs = [...proposals.values()].flatMap((proposal) =>
    proposal.kind === 'PAIR' && proposal.state === 'OPEN'
      ? `${proposal.sourceTubeId} ${proposal.targetTubeId}`
      : [],
  );
  const states = [...evs.values()].flatMap((unit) =>
    planningEvsView(project, unit).positions.map(({ state }) => state),
  );
  const countState = (wanted: string) => states.filter((state) => state === wanted).length;
  // A status that no plan has gets no entry, so a project without plans yields an empty list.
  const statuses = [...new Set([...plans.values()].map(({ status }) => status))];
  return {
    inventory: {
      ...{ Schacht: schachts.size, Muffe: muffen.size, Kvz: kvz.size, Pop: pops.size },
      ...{ CableConnection: cables.size, Evs: evs.size },
    },
    reserves: inForce.reduce((sum, { reserves }) => sum + reserves.length, 0),
    physical: countEnds(project),
    uniqueCandidatePairs: new Set(pairs).size,
    evsPositions: {
      unknown: countState('UNKNOWN'),
      free: countState('FREE'),
      reserved: countState('RESERVED'),
      occupied: countState('OCCUPIED'),
      conflict: countState('CONFLICT'),
    },
    assignments: statuses.map((status) => {
      const splices = [...plans.values()].filter((plan) => plan.status === status);
      const all = splices.flatMap(({ assignments }) => assignments);
      const completed = all.filter(({ progress }) => progress.completed).length;
      return { status, total: all.length, completed };
    }),
  };
}

/**
 * Counts the cables in the last applied import of each document. Those without two known ends can't be created in
 * the project.
 */
function countEnds({ importApplications }: ProjectRecord): AuditSummary['physical'] {
  const applied = [...importApplications.values()].filter(({ status }) => status === 'APPLIED');
  // A later entry overwrites an earlier one with the same document, so "last" means last in the
  // map's insertion order.
  const last = new Map(
    applied.map((application): [string, ApplicationRecord] => [application.documentId, application]),
  );
  const cables = [...last.values()].flatMap(({ items }) =>
    items.filter(({ objectType, action }) => objectType === 'CableConnection' && action !== 'SKIP'),
  );
  // A row with an object id counts as known even if an end key is missing. Without the id, one
  // missing key is enough to make it unknown.
  const unknown = cables.filter(({ fields, objectId }) => !objectId && !(fields.endAKey && fields.endBKey));
  return { total: cables.length, unknownEndCables: unknown.length };
}
