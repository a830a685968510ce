import type { z } from 'zod';
import { apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readCompleteQuery } from '../core/api/readQuery.ts';
import type { EndpointType } from '../core/contracts/enumerations.ts';
import { ListedKvz, ListedMuffe, ListedPop, PlanningCable } from '../core/contracts/networkPlanning.ts';

/** The objects that one plans, as addresses and texts call them. */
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

// Complete lists: every step, chooser and form reads the same ones.

export function kvzListQuery(projectId: string) {
  return listQuery(projectId, 'KVZ', apiPath`/projects/${projectId}/kvz`, ListedKvz);
}

export function muffeListQuery(projectId: string) {
  return listQuery(projectId, 'MUFFE', apiPath`/projects/${projectId}/muffen`, ListedMuffe);
}

export function popListQuery(projectId: string) {
  return listQuery(projectId, 'POP', apiPath`/projects/${projectId}/pops`, ListedPop);
}

export function cableListQuery(projectId: string) {
  return listQuery(projectId, 'cables', apiPath`/projects/${projectId}/cables`, PlanningCable);
}

function listQuery<Row extends z.ZodType>(
  projectId: string,
  list: EndpointType | 'cables',
  path: ReturnType<typeof apiPath>,
  row: Row,
) {
  return readCompleteQuery(queryKeys.reziz('planning-list', projectId, list), path, row);
}
