import { translate } from '../../translations/translate.ts';
import type { PackageCable } from '../contracts/offlinePackage.ts';
import { nameMark, readCableName } from './cableTwins.ts';
import { cleanLabel } from './cleanLabel.ts';
import { nameCable } from './nameCable.ts';

/** Names one of the cables for somebody who stands at its end: what is written on it, then where it leads. */
export function cableLabelFromObject(
  cable: PackageCable | undefined,
  objectId: string,
  cables: readonly PackageCable[],
): string {
  if (!cable) return translate('reziz.physicalCable');
  const parts = [readCableName(cable), nameMark(cable, cables), describeCableFromObject(cable, objectId)];
  return parts.filter(Boolean).join(' · ');
}

/** What there is to say of it beside its name. */
export function describeCableFromObject(cable: PackageCable, objectId: string): string {
  const otherEnd = cable.endpoints?.find((endpoint) => endpoint && endpoint.id !== objectId);
  const parts = [
    cleanLabel(otherEnd?.label, ''),
    cleanLabel(otherEnd?.address, ''),
    cable.cableColor ? translate(`reziz.colors.${cable.cableColor}`) : '',
    cable.rezizCount ? `${cable.rezizCount}F` : '',
  ];
  return parts.filter((part) => part !== '').join(' · ');
}

/** The same in short: a cable that has a name needs no more. */
export function nameCableFromObject(
  cable: PackageCable | undefined,
  objectId: string,
  cables: readonly PackageCable[],
): string {
  const hasName = cable && readCableName(cable);
  return hasName ? nameCable(cable, cables) : cableLabelFromObject(cable, objectId, cables);
}
