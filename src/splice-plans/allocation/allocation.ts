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
import type { Houses } from '../houses/readHouses.ts';
import type { TubeLight } from '../light/findDarkTubes.ts';
import type { UnlitPoint } from '../light/joinUnlit.ts';
import type { UsedTube } from '../light/PlanUse.ts';

/** The tube to the cabinet by the reserve that is to feed it. */
export type Choices = Readonly<Record<string, string>>;

type Pairs = AllocationInput['pairs'];

/** What was chosen, as far as the closure still offers both tubes. */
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

export function listReserves({ sourceCables }: Pick<ReserveAllocation, 'sourceCables'>): readonly UsedTube[] {
  return sourceCables.flatMap(({ id: connectionId, reserves }) =>
    reserves.map(({ tubeId, number }) => ({ id: tubeId, connectionId, number })),
  );
}

/** Both tubes of each pair. */
export function listChosen(
  pairs: Pairs,
  view: ReserveAllocation,
  { targetConnectionId: connectionId }: FeedIds,
): readonly UsedTube[] {
  const chosenIds = new Set(pairs.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]));
  const targets = view.targetCable.tubes.map(({ tubeId, number }) => ({ id: tubeId, connectionId, number }));
  return [...listReserves(view), ...targets].filter(({ id }) => chosenIds.has(id));
}

/** What else there is to know of the reserves before they are given away. */
export interface ReserveLight extends TubeLight {
  readonly houses: Houses;
}

/** Which tubes to the cabinet get no light from the reserve chosen for them. */
export function listUnlit(
  pairs: Pairs,
  { kvz, targetCable }: ReserveAllocation,
  { kvzId, targetConnectionId }: FeedIds,
  { darkSources }: TubeLight,
): readonly UnlitPoint[] {
  const endpoint = { id: kvzId, label: kvz.number, address: kvz.address };
  const cable = { id: targetConnectionId, kvzId, ends: [] };
  return targetCable.tubes.flatMap(({ tubeId, number }) =>
    pairs
      .filter(({ sourceTubeId, targetTubeId }) => targetTubeId === tubeId && darkSources.has(sourceTubeId))
      .map(({ sourceTubeId }) => ({
        endpoint,
        tubes: { cable, numbers: [number] },
        keptAt: darkSources.get(sourceTubeId),
      })),
  );
}

/** A cable with the number of its fibres. */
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

/** What a closure has in reserve for a cabinet, and what of it the cabinet uses. */
export function allocationQuery(path: ApiPath, { kvzId, targetConnectionId }: FeedIds) {
  return readQuery(
    queryKeys.reserveAllocation(path, kvzId, targetConnectionId),
    withQuery(path, { kvzId, targetConnectionId }),
    ReserveAllocation,
  );
}

/** Whether the splice that a preview names is there. */
export function hasSplice(
  { currentAssignments }: ReserveAllocation,
  { sourceCable, hkBd, bd }: Omit<ReleasePreview, 'token'>,
): boolean {
  return currentAssignments.some(
    (splice) => splice.sourceCable === sourceCable && splice.hkBd === hkBd && splice.bd === bd,
  );
}

/** What both forms of the screen begin with. */
export interface StepProps {
  readonly path: ApiPath;
  readonly ids: FeedIds;
  readonly view: ReserveAllocation;
  /** The project's, to name those that the view mentions. */
  readonly cables: readonly KnownCable[];
  readonly onDone: () => void;
}
