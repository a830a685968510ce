import type { MuffeWorkspace, PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { findTrunkTube, listActiveTubes, type MuffeMapping } from './muffeMapping.ts';

/** Splices between tubes hold this many fibres on either side. */
const FIBRES = 12;

export type TrunkTubeState = 'free' | 'assigned' | 'reserve' | 'unknown';

export interface TrunkTube {
  readonly tube: PlanningTube;
  readonly state: TrunkTubeState;
  /** Also out of the reserve. */
  readonly canBeTaken: boolean;
  /** What it is spliced to, saved or chosen. */
  readonly leadsTo: PlanningTube | undefined;
}

/** What stands and what is chosen at a closure. */
export interface Occupancy {
  readonly workspace: Pick<MuffeWorkspace, 'assignments'>;
  readonly tubes: TubeIndex;
  readonly reserved: ReadonlySet<string>;
  readonly mapping: MuffeMapping;
}

/** The tubes of a trunk, and which of them a feeder can take. */
export function listTrunkTubes(trunk: PlanningCable, occupancy: Occupancy): readonly TrunkTube[] {
  const { tubes, reserved } = occupancy;
  const partners = listPartners(occupancy);
  const own = tubes.ofCable(trunk.id);
  const count = (trunk.rezizCount ?? 0) / FIBRES;
  const isKnown = count > 0 && own.length === count;

  return own.map((tube) => {
    const { id, number, rezizCount } = tube;
    const isSound = isKnown && rezizCount === FIBRES && number >= 1 && number <= count;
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
  /** They wait for a splice. */
  readonly free: readonly PlanningTube[];
  /** They could have one as well. */
  readonly inReserve: readonly PlanningTube[];
}

/** The feeder's tubes without a splice. */
export function listOpenFeederTubes(feeder: PlanningCable, occupancy: Occupancy): OpenFeederTubes {
  const { tubes, reserved, mapping } = occupancy;
  const partners = listPartners(occupancy);
  const open = listActiveTubes(feeder, tubes).filter(
    ({ id, rezizCount }) => rezizCount === FIBRES && !partners.has(id) && !(id in mapping),
  );
  return {
    free: open.filter(({ id }) => !reserved.has(id)),
    inReserve: open.filter(({ id }) => reserved.has(id)),
  };
}

/** The other tube of each splice, saved or chosen, by the id of either. */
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
  // What is saved holds over what is chosen.
  for (const { sourceTubeId, targetTubeId } of workspace.assignments) join(sourceTubeId, targetTubeId);
  return partners;
}

/** Ids of the cables that arrive at the closure and of those that lead on from it, by what is spliced or chosen. */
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

/** The feeder's tube for each chosen tube of the trunk, by their ids, before it is taken over. */
export type Proposal = ReadonlyMap<string, string>;

/** Pairs them one by one, each in the order of its cable. */
export function proposePairs(
  trunkTubes: readonly PlanningTube[],
  feederTubes: readonly PlanningTube[],
): Proposal {
  return new Map(
    trunkTubes.flatMap(({ id }, index) => (feederTubes[index] ? [[id, feederTubes[index].id]] : [])),
  );
}

/** Gives a tube of the trunk another one of the feeder; whoever has that takes the former one. */
export function swapFeederTube(proposal: Proposal, trunkTubeId: string, feederTubeId: string): Proposal {
  const former = proposal.get(trunkTubeId) ?? feederTubeId;
  const swap = (own: string) => (own === feederTubeId ? former : own);
  return new Map([...proposal].map(([id, own]) => [id, id === trunkTubeId ? feederTubeId : swap(own)]));
}
