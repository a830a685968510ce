/*
 * Translates a packaged cable into what the closure's screens need: a distinguishable name, a
 * colour, and the place at its far end. The role is decided by the caller, because it depends on
 * the splices, which aren't known here.
 */
import type { PackageCable } from '../../../core/contracts/offlinePackage.ts';
import { cableColorStyle } from '../../../core/display/cableColors.ts';
import { readCableName } from '../../../core/display/cableTwins.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { nameCable } from '../../../core/display/nameCable.ts';
import type { SpliceCable } from './MuffeSpliceModel.ts';

/** Describes a cable as seen from the closure at one of its ends. */
export function describeSpliceCable(
  cable: PackageCable,
  muffeId: string,
  role: SpliceCable['role'],
  /** All cables at the closure. */
  cables: readonly PackageCable[],
): SpliceCable {
  const { id, kvzId, cableColor, rezizCount } = cable;
  return {
    id,
    label: nameCable(cable, cables),
    isNamed: readCableName(cable) !== '',
    kvzId: kvzId || null,
    ...describeCablePeer(cable, muffeId),
    role,
    color: cableColorStyle(cableColor),
    rezizCount: rezizCount ?? undefined,
  };
}

type CablePeer = Pick<SpliceCable, 'peerId' | 'peerLabel' | 'peerAddress' | 'peerType'>;

export function describeCablePeer(cable: PackageCable, muffeId: string): CablePeer {
  const { kvzId, popId, muffeAId, muffeBId, endpoints = [] } = cable;
  // The closure's own entry is skipped, so the first other endpoint is the peer. If there is none,
  // both names fall back to an empty text.
  const otherEnd = endpoints.find((endpoint) => endpoint && endpoint.id !== muffeId);
  const names = {
    peerLabel: cleanLabel(otherEnd?.label, ''),
    peerAddress: cleanLabel(otherEnd?.address, ''),
  };
  // A cabinet takes precedence over a POP, and both over a second closure. MUFFE requires both
  // closure ids; with only one, the type is UNKNOWN.
  if (kvzId) return { ...names, peerType: 'KVZ', peerId: kvzId };
  if (popId) return { ...names, peerType: 'POP', peerId: popId };
  return { ...names, peerType: muffeAId && muffeBId ? 'MUFFE' : 'UNKNOWN', peerId: otherEnd?.id };
}
