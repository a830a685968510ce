/*
 * Translates the scope of an audit into the owners of splice plans it covers. A Schacht stands for
 * its Muffen, while a Kvz or a cable stands for whatever Muffen and POPs lie at the ends of the
 * cables concerned.
 */
import type { AuditBatchInput } from '../../src/core/contracts/projectAudit.ts';
import { found, Refusal } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanOwner } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Lists the Muffen and POPs, the owners of splice plans, that belong to the scope of an audit. */
export function listOwners(project: ProjectRecord, { kind, id = '' }: AuditBatchInput['scope']): PlanOwner[] {
  const { muffen, pops, schachts, kvz, cables } = project;
  switch (kind) {
    case 'Project':
      return [
        ...[...muffen.keys()].map((ownerId) => ({ ownerKind: 'Muffe', ownerId }) as const),
        ...[...pops.keys()].map((ownerId) => ({ ownerKind: 'Pop', ownerId }) as const),
      ];
    case 'Schacht': {
      // Looked up first, so that an unknown Schacht is told apart from one that has no Muffen and
      // gives an empty list.
      const schacht = found(schachts.get(id));
      const there = [...muffen.values()].filter(({ schachtId }) => schachtId === schacht.id);
      return there.map((muffe) => ({ ownerKind: 'Muffe', ownerId: muffe.id }));
    }
    case 'Muffe':
      return [{ ownerKind: kind, ownerId: found(muffen.get(id)).id }];
    case 'Pop':
      return [{ ownerKind: kind, ownerId: found(pops.get(id)).id }];
    case 'Kvz':
      return ownersAlong(cablesAt(project, found(kvz.get(id)).id));
    case 'CableConnection':
      return ownersAlong([found(cables.get(id))]);
    default:
      // Reached by any kind without a case above, such as an EVS.
      throw new Refusal(400, 'VALIDATION_ERROR');
  }
}

function ownersAlong(cables: readonly CableRecord[]): PlanOwner[] {
  const owners = new Map<string, PlanOwner>();
  for (const { kind, id } of cables.flatMap(({ ends }) => ends.map(({ point }) => point))) {
    // A Kvz owns no splice plans. The map is keyed by id, so two cables that meet in one Muffe
    // yield it once.
    if (kind !== 'Kvz') owners.set(id, { ownerKind: kind, ownerId: id });
  }
  return [...owners.values()];
}
