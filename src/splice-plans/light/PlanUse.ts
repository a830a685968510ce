import type { CableEnd } from '../../core/contracts/cables.ts';
import type { PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';

/** How a closure or POP uses the tubes of its cables, saved or about to be. */
export interface PlanUse {
  /** Of the closure or POP. */
  readonly ownerId: string;
  readonly cables: readonly PlanningCable[];
  readonly tubes: readonly UsedTube[];
  /** Ids of the tubes in reserve. */
  readonly reserved: ReadonlySet<string>;
  /** Those at a POP have no target. */
  readonly splices: readonly { readonly sourceTubeId: string; readonly targetTubeId?: string }[];
}

export type UsedTube = Omit<PlanningTube, 'rezizCount'>;

/** A cabinet, closure or POP. */
export interface Endpoint extends Pick<CableEnd['endpoint'], 'id' | 'label'> {
  readonly address: string | null;
}

export function farEndOf({ ends }: PlanningCable, hereId: string): CableEnd['endpoint'] | undefined {
  return ends.find(({ endpoint }) => endpoint.id !== hereId)?.endpoint;
}

/** A tube of some cable of the project. */
export interface TubePlace {
  readonly cableId: string;
  readonly number: number;
}

/** The same, to look up single tubes. */
export interface IndexedUse extends PlanUse {
  readonly cableById: ReadonlyMap<string, PlanningCable>;
  readonly tubeById: ReadonlyMap<string, UsedTube>;
  readonly idByPlace: ReadonlyMap<string, string>;
  /** The other tube of each splice; none where a splice unit takes it. */
  readonly partners: ReadonlyMap<string, string | undefined>;
}

export function indexUse(use: PlanUse): IndexedUse {
  const partners = new Map<string, string | undefined>();
  for (const { sourceTubeId, targetTubeId } of use.splices) {
    partners.set(sourceTubeId, targetTubeId);
    if (targetTubeId) partners.set(targetTubeId, sourceTubeId);
  }
  return {
    ...use,
    cableById: new Map(use.cables.map((cable) => [cable.id, cable])),
    tubeById: new Map(use.tubes.map((tube) => [tube.id, tube])),
    idByPlace: new Map(
      use.tubes.map(({ id, connectionId, number }) => [keyOfTube({ cableId: connectionId, number }), id]),
    ),
    partners,
  };
}

export function keyOfTube({ cableId, number }: TubePlace): string {
  return `${cableId}#${number}`;
}
