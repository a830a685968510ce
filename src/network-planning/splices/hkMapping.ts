import { FIBERS_PER_TUBE } from '../../core/contracts/cables.ts';
import type { MuffeWorkspace, PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { findTrunkTube, listActiveTubes, type MuffeMapping } from './muffeMapping.ts';

export type TrunkTubeState = 'free' | 'assigned' | 'reserve' | 'unknown';

export interface TrunkTube {
  readonly tube: PlanningTube;
  readonly state: TrunkTubeState;
  /** Whether a feeder can take the tube. Tubes in reserve can be taken, too. */
  readonly canBeTaken: boolean;
  /** The other tube of its splice, whether that is saved or only selected. */
  readonly leadsTo: PlanningTube | undefined;
}

/** The saved and the selected splices and reserves of a closure. */
export interface Occupancy {
  readonly workspace: Pick<MuffeWorkspace, 'assignments'>;
  readonly tubes: TubeIndex;
  readonly reserved: ReadonlySet<string>;
  readonly mapping: MuffeMapping;
}

/** Returns the tubes of a trunk cable, and whether a feeder can take them. */
export function listTrunkTubes(trunk: PlanningCable, occupancy: Occupancy): readonly TrunkTube[] {
  const { tubes, reserved } = occupancy;
  const partners = listPartners(occupancy);
  const own = tubes.ofCable(trunk.id);
  const count = (trunk.rezizCount ?? 0) / FIBERS_PER_TUBE;
  const isKnown = count > 0 && own.length === count;

  return own.map((tube) => {
    const { id, number, rezizCount } = tube;
    const isSound = isKnown && rezizCount === FIBERS_PER_TUBE && number >= 1 && number <= count;
    const isTaken = partners.has(id);
    const rest = isTaken ? 'assigned' : isSound ? 'free' : 'unknown';
    return {
      tube,
      state: reserved.has(id) ? 'reserve' : rest,
      canBeTaken: isSound && !isTaken,
      leadsTo: tubes.byId.get(partners.get(id) ?? ''),
    };
  });
}

export interface OpenFeederTubes {
  /** Tubes that need a splice. */
  readonly free: readonly PlanningTube[];
  /** Tubes in reserve, which can be spliced as well. */
  readonly inReserve: readonly PlanningTube[];
}

/** Returns the feeder's tubes that have no splice. */
export function listOpenFeederTubes(feeder: PlanningCable, occupancy: Occupancy): OpenFeederTubes {
  const { tubes, reserved, mapping } = occupancy;
  const partners = listPartners(occupancy);
  const open = listActiveTubes(feeder, tubes).filter(
    ({ id, rezizCount }) => rezizCount === FIBERS_PER_TUBE && !partners.has(id) && !(id in mapping),
  );
  return {
    free: open.filter(({ id }) => !reserved.has(id)),
    inReserve: open.filter(({ id }) => reserved.has(id)),
  };
}

/** Returns the other tube of each saved or selected splice, by the id of either tube. */
export function listPartners({
  workspace,
  tubes,
  mapping,
}: Omit<Occupancy, 'reserved'>): ReadonlyMap<string, string> {
  const partners = new Map<string, string>();
  const join = (trunkTubeId: string, feederTubeId: string) =>
    partners.set(feederTubeId, trunkTubeId).set(trunkTubeId, feederTubeId);
  for (const [feederTubeId, choice] of Object.entries(mapping)) {
    const trunkTube = findTrunkTube(tubes, choice);
    if (trunkTube) join(trunkTube.id, feederTubeId);
  }
  // Added last, since saved splices take precedence over selected ones.
  for (const { sourceTubeId, targetTubeId } of workspace.assignments) join(sourceTubeId, targetTubeId);
  return partners;
}

/**
 * Returns the ids of the cables that arrive at the closure (`sources`) and of those that leave it (`targets`),
 * according to the saved and selected splices.
 */
export function listSides({ workspace: { assignments }, tubes, mapping }: Omit<Occupancy, 'reserved'>) {
  const cableOf = (tubeId: string) => tubes.byId.get(tubeId)?.connectionId;
  return {
    sources: new Set([
      ...assignments.map(({ sourceTube }) => sourceTube.connectionId),
      ...Object.values(mapping).map(({ cable }) => cable),
    ]),
    targets: new Set([
      ...assignments.map(({ targetTubeId }) => cableOf(targetTubeId)),
      ...Object.keys(mapping).map(cableOf),
    ]),
  };
}

/** Ids of the proposed feeder tubes by the ids of the selected trunk tubes, until the user confirms them. */
export type Proposal = ReadonlyMap<string, string>;

/** Pairs the tubes one by one, in the order of both lists. */
export function proposePairs(
  trunkTubes: readonly PlanningTube[],
  feederTubes: readonly PlanningTube[],
): Proposal {
  return new Map(
    trunkTubes.flatMap(({ id }, index) => (feederTubes[index] ? [[id, feederTubes[index].id]] : [])),
  );
}

/** Gives a trunk tube another tube of the feeder. If another trunk tube has that one, the two are swapped. */
export function swapFeederTube(proposal: Proposal, trunkTubeId: string, feederTubeId: string): Proposal {
  const former = proposal.get(trunkTubeId) ?? feederTubeId;
  const swap = (own: string) => (own === feederTubeId ? former : own);
  return new Map([...proposal].map(([id, own]) => [id, id === trunkTubeId ? feederTubeId : swap(own)]));
}
