import { translate } from '../../translations/translate.ts';
import type { PackageCable } from '../contracts/offlinePackage.ts';
import { nameMark, readCableName } from './cableTwins.ts';
import { cleanLabel } from './cleanLabel.ts';
import { nameCable } from './nameCable.ts';

/** Names a cable for a user at one of its ends (`objectId`): the text written on the cable, then where it leads. */
export function cableLabelFromObject(
  cable: PackageCable | undefined,
  objectId: string,
  cables: readonly PackageCable[],
): string {
  if (!cable) return translate('reziz.physicalCable');
  const parts = [readCableName(cable), nameMark(cable, cables), describeCableFromObject(cable, objectId)];
  return parts.filter(Boolean).join(' · ');
}

/** Returns what describes a cable beside its name: its other end, its colour and its number of fibres. */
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

/** The short form of `cableLabelFromObject`: if the cable has a name, that is enough. */
export function nameCableFromObject(
  cable: PackageCable | undefined,
  objectId: string,
  cables: readonly PackageCable[],
): string {
  const hasName = cable && readCableName(cable);
  return hasName ? nameCable(cable, cables) : cableLabelFromObject(cable, objectId, cables);
}
