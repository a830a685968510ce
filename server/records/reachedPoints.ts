import type { CableRecord } from './network.ts';

/** The cabinet and the POP at the ends of a cable, or null. */
export function reachedPoints({ ends }: Pick<CableRecord, 'ends'>): {
  readonly kvzId: string | null;
  readonly popId: string | null;
} {
  const idOf = (kind: 'Kvz' | 'Pop') => ends.find(({ point }) => point.kind === kind)?.point.id ?? null;
  return { kvzId: idOf('Kvz'), popId: idOf('Pop') };
}
