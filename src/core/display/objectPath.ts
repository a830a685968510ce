import type { WorkObjectKind } from '../contracts/work.ts';

const sectionByKind: Readonly<Record<WorkObjectKind, string>> = { Kvz: 'kvz', Muffe: 'muffen', Pop: 'pops' };

/** Returns the path of the page of a cabinet, closure or POP. */
export function objectPath(projectId: string, kind: WorkObjectKind, objectId: string): string {
  return `/projects/${projectId}/${sectionByKind[kind]}/${objectId}`;
}
