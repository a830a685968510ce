import { withQuery } from '../core/api/apiPath.ts';
import { searchRowIn } from '../core/api/findWritten.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import { type EmptyInput, type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import { PlanRevisionPage } from '../core/contracts/planning.ts';
import type { SplicePlan } from './panel/planParts.ts';
import type { PlanKindEntry } from './planKinds.ts';

/** Fetches one page of the revisions of a closure's or POP's plan, newest first. */
export function revisionsQuery(
  kind: PlanKindEntry<SplicePlan>,
  projectId: string,
  ownerId: string,
  page: number,
) {
  return readQuery(
    queryKeys.reziz(kind.topics.revisions, ownerId, page),
    withQuery(kind.revisionsPath(projectId, ownerId), { page }),
    PlanRevisionPage,
  );
}

/** Creates a draft for a closure or POP that has neither a draft nor an active plan. */
export function startPlan(kind: PlanKindEntry<SplicePlan>, projectId: string, ownerId: string): ServerWrite {
  const isNew = searchRowIn(revisionsQuery(kind, projectId, ownerId, 1), ({ status }) => status === 'DRAFT');
  return serverWrite<EmptyInput>('POST', kind.revisionsPath(projectId, ownerId), {}, isNew);
}
