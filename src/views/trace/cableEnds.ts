import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { cableObjectIds } from '../../offline/packages/cableObjectIds.ts';
import { memoizeByReference } from '../../offline/packages/memoizeByReference.ts';

/** An object at which a cable ends. */
export interface CableEndNode {
  readonly kind: WorkObjectKind;
  readonly id: string;
}

export const cableEndNodes = memoizeByReference((cable: PackageCable): CableEndNode[] => {
  const { kvzId, muffeAId, muffeBId, popId } = cable;
  const ends = [
    { kind: 'Kvz', id: kvzId },
    { kind: 'Muffe', id: muffeAId },
    { kind: 'Muffe', id: muffeBId === muffeAId ? null : muffeBId },
    { kind: 'Pop', id: popId },
  ] as const;
  const named = ends.flatMap(({ kind, id }) => (id ? [{ kind, id }] : []));
  const [first] = named;
  const others = cableObjectIds(cable).filter((id) => !named.some((end) => end.id === id));
  // A cable between two cabinets, or between two POPs, has no separate field for the second one.
  return first ? [...named, ...others.map((id) => ({ kind: first.kind, id }))] : named;
});

export function otherCableEnd(cable: PackageCable, objectId: string): CableEndNode | undefined {
  return cableEndNodes(cable).find(({ id }) => id !== objectId);
}

export function listCablesAt(cables: Iterable<PackageCable>, objectId: string): PackageCable[] {
  return [...cables].filter((cable) => cableObjectIds(cable).includes(objectId));
}
