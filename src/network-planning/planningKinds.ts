import type { z } from 'zod';
import { apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { longList, readCompleteQuery } from '../core/api/readQuery.ts';
import type { EndpointType } from '../core/contracts/enumerations.ts';
import { ListedKvz, ListedMuffe, ListedPop } from '../core/contracts/networkPlanning.ts';
import { naturalCompare } from '../core/display/naturalCompare.ts';
import { networkPointLabel } from './networkPointLabel.ts';

/** The kinds of objects that can be planned, as they are called in paths and text keys. */
export const PLANNING_KINDS = ['kvz', 'muffen', 'popEvs'] as const;
export type PlanningKind = (typeof PLANNING_KINDS)[number];

export const endpointTypes = {
  kvz: 'KVZ',
  muffen: 'MUFFE',
  popEvs: 'POP',
} as const satisfies Record<PlanningKind, EndpointType>;

export function readPlanningKind(value: string | null | undefined): PlanningKind | undefined {
  return PLANNING_KINDS.find((kind) => kind === value);
}

/** A cabinet, closure or POP with its name in one line. */
export interface NamedPoint {
  readonly id: string;
  readonly label: string;
}

const pointLists: Readonly<Record<PlanningKind, readonly [path: string, contract: z.ZodType<NamedPoint>]>> = {
  kvz: ['kvz', ListedKvz.transform((kvz) => ({ id: kvz.id, label: networkPointLabel(kvz, 'KVZ') }))],
  muffen: [
    'muffen',
    ListedMuffe.transform((muffe) => ({ id: muffe.id, label: networkPointLabel(muffe, 'MUFFE') })),
  ],
  popEvs: ['pops', ListedPop.transform((pop) => ({ id: pop.id, label: networkPointLabel(pop, 'POP') }))],
};

/** Always fetches the complete list, so that all steps, choosers and forms share the same data. */
export function pointListQuery(projectId: string, kind: PlanningKind) {
  const [path, contract] = pointLists[kind];
  const query = readCompleteQuery(
    queryKeys.reziz('planning-list', projectId, kind),
    apiPath`/projects/${projectId}/${path}`,
    contract,
  );
  return { ...query, ...longList, select: sortByName };
}

/** The server sorts closures by their manhole's number, which isn't shown if the server has generated it. */
function sortByName(points: readonly NamedPoint[]): readonly NamedPoint[] {
  return points.toSorted((a, b) => naturalCompare(a.label, b.label));
}
