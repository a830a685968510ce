import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { oncePerObject } from '../../offline/packages/oncePerObject.ts';

/** An object that a cable ends at. */
export interface CableEnd {
  readonly kind: WorkObjectKind;
  readonly id: string;
}

export const cableEndNodes = oncePerObject(
  ({ kvzId, muffeAId, muffeBId, popId }: PackageCable): CableEnd[] => {
    const ends = [
      { kind: 'Kvz', id: kvzId },
      { kind: 'Muffe', id: muffeAId },
      { kind: 'Muffe', id: muffeBId === muffeAId ? null : muffeBId },
      { kind: 'Pop', id: popId },
    ] as const;
    return ends.flatMap(({ kind, id }) => (id ? [{ kind, id }] : []));
  },
);

export function otherCableEnd(cable: PackageCable, objectId: string): CableEnd | undefined {
  return cableEndNodes(cable).find(({ id }) => id !== objectId);
}

export function cableTouchesNode(
  { kvzId, muffeAId, muffeBId, popId }: PackageCable,
  objectId: string,
): boolean {
  return [kvzId, muffeAId, muffeBId, popId].includes(objectId);
}

export function listCablesAt(cables: Iterable<PackageCable>, objectId: string): PackageCable[] {
  return [...cables].filter((cable) => cableTouchesNode(cable, objectId));
}
