import type { WorkObjectKind } from '../../src/core/contracts/work.ts';
import type { KvzRecord, MuffeRecord, PopRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** Refers to an object that crews work at. */
export interface WorkPoint {
  readonly kind: WorkObjectKind;
  readonly id: string;
}

export function findWorkObject(
  project: ProjectRecord,
  { kind, id }: WorkPoint,
): KvzRecord | MuffeRecord | PopRecord | undefined {
  if (kind === 'Kvz') return project.kvz.get(id);
  return kind === 'Muffe' ? project.muffen.get(id) : project.pops.get(id);
}
