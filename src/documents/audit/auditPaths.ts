import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { AuditScope, InventoryItem } from '../../core/contracts/projectAudit.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCable } from '../../core/display/nameMentionedCable.ts';
import { joinNames } from '../planning/names.ts';

/** What the server knows of a project as a whole lies below. */
export function auditPath(projectId: string, below: ApiPath): ApiPath {
  return joinPaths(apiPath`/projects/${projectId}/project-audit`, below);
}

export type InventoryKind = Exclude<AuditScope, 'Project'> | 'Evs';

const sections = {
  ...{ Schacht: 'schachts', Muffe: 'muffen', Kvz: 'kvz', Pop: 'pops', CableConnection: 'cables' },
} as const;

/** The page of an object; an EVS is found on that of its POP. */
export function itemPath(projectId: string, kind: InventoryKind, { id, popId }: InventoryItem): string {
  const page = kind === 'Evs' ? `pops/${popId}` : `${sections[kind]}/${id}`;
  return `/projects/${projectId}/${page}`;
}

/** What people call an object: a closure by its manhole first. `cables` are the project's. */
export function nameItem(item: InventoryItem, kind: InventoryKind, cables: readonly KnownCable[]): string {
  if (kind === 'CableConnection') return nameMentionedCable(item, cables);
  const { schacht, designation, number, address } = item;
  return joinNames([schacht?.number, designation ?? number?.toString(), address]);
}
