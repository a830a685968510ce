import type { CableRecord } from './network.ts';

/** The cabinet that a cable leads to; null for none. */
export function reachedKvzId({ ends }: Pick<CableRecord, 'ends'>): string | null {
  return ends.find(({ point }) => point.kind === 'Kvz')?.point.id ?? null;
}
