import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { AuditScope, InventoryItem } from '../../core/contracts/projectAudit.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCable } from '../../core/display/nameMentionedCable.ts';
import { joinNames } from '../planning/names.ts';

/** Path of a part of the project audit on the server. */
export function auditPath(projectId: string, below: ApiPath): ApiPath {
  return joinPaths(apiPath`/projects/${projectId}/project-audit`, below);
}

export type InventoryKind = Exclude<AuditScope, 'Project'> | 'Evs';

const sections = {
  Schacht: 'schachts',
  Muffe: 'muffen',
  Kvz: 'kvz',
  Pop: 'pops',
  CableConnection: 'cables',
} as const;

/** Path of an object's page. An EVS is shown on the page of its POP. */
export function itemPath(projectId: string, kind: InventoryKind, { id, popId }: InventoryItem): string {
  const page = kind === 'Evs' ? `pops/${popId}` : `${sections[kind]}/${id}`;
  return `/projects/${projectId}/${page}`;
}

/**
 * Returns the name of an object. A closure's name begins with its manhole. `cables` are all cables of the project.
 */
export function nameItem(item: InventoryItem, kind: InventoryKind, cables: readonly KnownCable[]): string {
  if (kind === 'CableConnection') return nameMentionedCable(item, cables);
  const { schacht, designation, number, address } = item;
  return joinNames([schacht?.number, designation ?? number?.toString(), address]);
}
