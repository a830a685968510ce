import { type ApiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import {
  type AllocationInput,
  type ReleasePreview,
  ReserveAllocation,
} from '../../core/contracts/planning.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';

/** Maps the id of a reserved tube to the id of the tube to the cabinet that it will feed. */
export type Choices = Readonly<Record<string, string>>;

type Pairs = AllocationInput['pairs'];

/** Returns the chosen pairs of tubes that are still available. */
export function listPairs({ sourceCables, targetCable }: ReserveAllocation, choices: Choices): Pairs {
  const open = new Set(targetCable.tubes.map(({ tubeId }) => tubeId));
  return sourceCables
    .flatMap(({ reserves }) => reserves)
    .map(({ tubeId }) => ({ sourceTubeId: tubeId, targetTubeId: choices[tubeId] ?? '' }))
    .filter(({ targetTubeId }) => open.has(targetTubeId));
}

export function hasTubeTwice(pairs: Pairs): boolean {
  return new Set(pairs.map(({ targetTubeId }) => targetTubeId)).size < pairs.length;
}

export function nameCableWithFibres(
  { id, designation, rezizCount }: NamedCable,
  cables: readonly KnownCable[],
): string {
  const name = nameMentionedCableBesideEnds({ id, label: designation }, cables);
  return rezizCount === null ? name : `${name} · ${rezizCount}F`;
}

type NamedCable = Pick<ReserveAllocation['sourceCables'][number], 'id' | 'designation' | 'rezizCount'>;

type FeedIds = Pick<AllocationInput, 'kvzId' | 'targetConnectionId'>;
export type AllocationQuery = ReturnType<typeof allocationQuery>;

/** Fetches what a closure has in reserve for a cabinet, and the splices that already lead to that cabinet. */
export function allocationQuery(path: ApiPath, { kvzId, targetConnectionId }: FeedIds) {
  return readQuery(
    queryKeys.reserveAllocation(path, kvzId, targetConnectionId),
    withQuery(path, { kvzId, targetConnectionId }),
    ReserveAllocation,
  );
}

/** Whether the splice from a preview exists. */
export function hasSplice(
  { currentAssignments }: ReserveAllocation,
  { sourceCable, hkBd, bd }: Omit<ReleasePreview, 'token'>,
): boolean {
  return currentAssignments.some(
    (splice) => splice.sourceCable === sourceCable && splice.hkBd === hkBd && splice.bd === bd,
  );
}

/** The props that both forms of the screen share. */
export interface StepProps {
  readonly path: ApiPath;
  readonly ids: FeedIds;
  readonly view: ReserveAllocation;
  /** The project's cables, which are needed to name the cables in `view`. */
  readonly cables: readonly KnownCable[];
  readonly onDone: () => void;
}
