import type { CableEnd } from '../../core/contracts/cables.ts';
import type { PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';

/** How a closure or POP uses the tubes of its cables, saved or about to be. */
export interface TubeUse {
  /** Of the closure or POP. */
  readonly ownerId: string;
  readonly cables: readonly PlanningCable[];
  readonly tubes: readonly PlanningTube[];
  /** Ids of the tubes in reserve. */
  readonly reserved: ReadonlySet<string>;
  /** Those at a POP have no target. */
  readonly splices: readonly { readonly sourceTubeId: string; readonly targetTubeId?: string }[];
}

/** A cabinet, closure or POP. */
export interface Endpoint extends Pick<CableEnd['endpoint'], 'id' | 'label'> {
  readonly address: string | null;
}

export function farEndOf({ ends }: PlanningCable, hereId: string): CableEnd['endpoint'] | undefined {
  return ends.find(({ endpoint }) => endpoint.id !== hereId)?.endpoint;
}
