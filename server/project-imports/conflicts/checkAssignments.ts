/*
 * Checks the chosen positions for tubes against the import's conflict set and groups them by
 * cable. For each choice the tube is checked, the position is looked up, and both are compared
 * with the choices before it. The first problem throws, so the caller gets either the complete map
 * or none.
 */
import type { EvsAssignment } from '../../../src/core/contracts/engineeringActions.ts';
import { PositionCode } from '../../../src/core/contracts/enumerations.ts';
import type { ConflictSet, ImportPopSpliceAssignment } from '../../../src/core/contracts/importWorkbook.ts';
import { Refusal } from '../../Refusal.ts';
import { fibersAt } from '../fibersAt.ts';

/** Ids of the EVS in an import, each with the id of its POP. */
type PopsByEvs = ReadonlyMap<string, string>;

/** Refuses assignments of tubes to positions if one of them is impossible. Otherwise returns them by cable id. */
export function checkAssignments(
  conflicts: ConflictSet,
  popsByEvs: PopsByEvs,
  chosen: readonly ImportPopSpliceAssignment[],
  isConfirmed: boolean,
): Map<string, EvsAssignment[]> {
  const tubes = new Set<string>();
  // Holds the slot objects themselves. This works because `findSlot` returns the element of
  // `freeEvsSlots` and not a copy: two choices of one position give the same object.
  const slots = new Set<unknown>();
  const byCable = new Map<string, EvsAssignment[]>();
  for (const assignment of chosen) {
    const { cableId, hkBd, reserveStatus } = assignment;
    checkTube(conflicts, assignment);
    const slot = findSlot(conflicts, popsByEvs, assignment);
    if (tubes.has(`${cableId} ${hkBd}`)) throw refuse('DUPLICATE_POP_HK_BD');
    if (slots.has(slot)) throw refuse('EVS_POSITION_OCCUPIED');
    const { evsNumber, cassetteNumber, positionCode, occupiedByCableIds: owners = [] } = slot;
    // An EVS without owners needs no confirmation. If only K-1 uses it, another tube of K-1
    // passes, but a tube of K-2 has to be confirmed.
    const isForeign = owners.length > 0 && !owners.includes(cableId);
    if (isForeign && !isConfirmed) throw refuse('EVS_PHYSICAL_COMPATIBILITY_UNVERIFIED');
    tubes.add(`${cableId} ${hkBd}`);
    slots.add(slot);
    const own = byCable.get(cableId) ?? [];
    byCable.set(cableId, [...own, { hkBd, evsNumber, cassetteNumber, positionCode, reserveStatus }]);
  }
  return byCable;
}

function checkTube({ cablesCatalog }: ConflictSet, { cableId, hkBd }: ImportPopSpliceAssignment): void {
  const cable = cablesCatalog.find(({ id }) => id === cableId);
  if (cable === undefined) throw refuse('CABLE_NOT_FOUND');
  if (!cable.isPopCable) throw refuse('INCOMPATIBLE_POP_CABLE');
  // Counts 12 fibers per tube: a cable with 24 fibers accepts tube 2, since 24 is not above 24,
  // and refuses tube 3, which would need 36.
  if (hkBd * 12 > cable.rezizCount) throw refuse('INVALID_TUBE_RANGE');
}

function findSlot(
  { detectedPops, multiPopBlocked, freeEvsSlots }: ConflictSet,
  popsByEvs: PopsByEvs,
  { popId, evsId, cassetteNumber, rezizStart, rezizEnd }: ImportPopSpliceAssignment,
) {
  if (!detectedPops.some(({ id }) => id === popId)) throw refuse('INVALID_POP_REFERENCE');
  if (!popsByEvs.has(evsId)) throw refuse('EVS_NOT_FOUND');
  if (popsByEvs.get(evsId) !== popId) throw refuse('EVS_POP_MISMATCH');
  if (multiPopBlocked) throw refuse('PHYSICAL_VALIDATION_REJECTED');
  const ranges = PositionCode.options.map((position) => fibersAt(cassetteNumber, position));
  // The range has to equal one of the cassette's positions exactly. That is why the search below
  // can go by the first fiber alone.
  if (!ranges.some((range) => range.rezizStart === rezizStart && range.rezizEnd === rezizEnd)) {
    throw refuse('INVALID_EVS_REZIZ_RANGE');
  }
  const slot = freeEvsSlots.find((free) => free.evsId === evsId && free.rezizStart === rezizStart);
  if (slot === undefined) throw refuse('EVS_POSITION_OCCUPIED');
  return slot;
}

function refuse(code: string): Refusal {
  return new Refusal(422, code);
}
