import type { CableRecord } from './network.ts';

/** A cable without a name is called by its line. */
export function nameCable({
  cableDesignation,
  lineIdentifier,
}: Pick<CableRecord, 'cableDesignation' | 'lineIdentifier'>): string {
  return cableDesignation ?? lineIdentifier;
}
