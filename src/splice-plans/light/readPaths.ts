import type { RouteStep, RouteTrace } from '../../core/contracts/routeTrace.ts';

/** A signal path, and where in it a tube stands. */
export interface TubePath {
  readonly steps: readonly RouteStep[];
  readonly position: number;
}

/** The paths through a cable by the plans in force, by tube number. */
export type CablePaths = ReadonlyMap<number, TubePath>;

export function readPaths(cableId: string, { routes }: RouteTrace): CablePaths {
  return new Map(
    routes.flatMap(({ steps }) =>
      steps.flatMap((step, position) =>
        step.type === 'CABLE' && step.id === cableId ? [[step.tubeNumber, { steps, position }] as const] : [],
      ),
    ),
  );
}
