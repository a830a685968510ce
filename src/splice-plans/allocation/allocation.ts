import type { ApiPath } from '../../core/api/apiPath.ts';
import type { AllocationInput, ReserveAllocation } from '../../core/contracts/planning.ts';
import { nameObject } from '../../core/display/nameObject.ts';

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

/** A cable with the number of its fibres. */
export function nameCable({ designation, rezizCount }: NamedCable): string {
  const name = nameObject({ label: designation });
  return rezizCount === null ? name : `${name} · ${rezizCount}F`;
}

type NamedCable = Pick<ReserveAllocation['targetCable'], 'designation' | 'rezizCount'>;

/** What both forms of the screen begin with. */
export interface StepProps {
  readonly path: ApiPath;
  readonly ids: Pick<AllocationInput, 'kvzId' | 'targetConnectionId'>;
  readonly view: ReserveAllocation;
  readonly onDone: () => void;
}
