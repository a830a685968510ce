import type { FetchQueryOptions } from '@tanstack/react-query';
import type { MuffeWorkspace, PopWorkspace } from '../core/contracts/networkPlanning.ts';
import { muffeWorkspaceQuery } from './muffeWorkspaceQuery.ts';
import { popWorkspaceQuery } from './popWorkspaceQuery.ts';

type Workspace = MuffeWorkspace | PopWorkspace;

/** A plan's owner, as its record names it. */
export interface NamedOwner {
  readonly popId?: string | null;
  readonly muffeId?: string | null;
}

/** What there is to plan at the closure or POP that a plan belongs to. */
export function ownerWorkspaceQuery(projectId: string, { popId, muffeId }: NamedOwner) {
  const query = popId
    ? popWorkspaceQuery({ projectId, popId })
    : muffeWorkspaceQuery(projectId, muffeId ?? '');
  return query as FetchQueryOptions<Workspace, Error, Workspace>;
}
