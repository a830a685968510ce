import type { MuffeCableWork } from '../../../core/contracts/muffe.ts';

export function dataDraftKey({ projectId, id }: MuffeCableWork): string {
  return `direction-form:${projectId}/${id}`;
}

export function lineDraftKey({ projectId, connectionId }: MuffeCableWork): string {
  return `line-name:${projectId}/${connectionId}`;
}
