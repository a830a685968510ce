/*
 * Builds the path and the query with which a record is loaded for editing.
 */
import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ObjectEditInfo } from '../../core/contracts/editing.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';

/** Identifies a record for its edit dialog. */
export interface EditedObject {
  readonly projectId: string;
  readonly kind: EntityKind;
  readonly id: string;
}

export function editPath({ projectId, kind, id }: EditedObject): ApiPath {
  return apiPath`/projects/${projectId}/edit/${kind}/${id}`;
}

/**
 * `opening` becomes part of the query key but not of the path, so different openings have separate
 * cache entries for the same address.
 */
export function editInfoQuery(object: EditedObject, opening?: string) {
  const { projectId, kind, id } = object;
  return readQuery(queryKeys.editInfo(projectId, kind, id, opening), editPath(object), ObjectEditInfo, {
    lists: ['history'],
  });
}
