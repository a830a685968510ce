/*
 * Updates one duct of a bundle. It checks and raises the duct's own version and leaves that of the
 * bundle alone.
 */
import type { MicroductUpdateInput } from '../../src/core/contracts/bundles.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { BundleRecord, DuctRecord } from '../records/network.ts';

/** Colours repeat after the twelfth duct, so further ducts need an identifier. */
export function changeDuct(
  bundle: BundleRecord,
  duct: DuctRecord,
  { version, diameter, identifier, ...fields }: MicroductUpdateInput,
): void {
  const next = nextVersion(duct.version, version);
  const isTaken = bundle.ducts.some((other) => other !== duct && other.identifier === identifier);
  // A given identifier must be unique in the bundle. Without one, duct 12 passes and duct 13 is
  // refused.
  if (identifier ? isTaken : duct.number > 12) throw new Refusal(409, 'EXPLICIT_DUCT_MARKINGS_REQUIRED');
  Object.assign(duct, fields, {
    identifier: identifier || null,
    diameter: diameter === bundle.diameter ? null : diameter,
    version: next,
  });
}
