import type { EngineeringDraft } from '../../core/contracts/engineeringActions.ts';
import type { EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { EngineeringCable, EngineeringWorkspace } from '../../core/contracts/engineeringWorkspace.ts';
import type { ImportPhysicalType } from '../../core/contracts/importModel.ts';
import type { TextKey } from '../../translations/translate.ts';
import { isPop } from './cable/cableForm.ts';
import { separateTown } from './objectAddress.ts';

export interface PopFields {
  readonly number: string;
  readonly physicalType: ImportPhysicalType;
  readonly address: string;
  readonly city: string;
  readonly note: string;
}

/** Cables that the user has checked or unchecked, with the last change at the end. */
export type TrunkTicks = ReadonlyMap<string, boolean>;

/** Returns the initial input for the POP. */
export function readPop({ workspace, locality = '' }: EngineeringReview): PopFields {
  const pop = workspace.pops[0];
  return {
    number: pop && !pop.isProvisional ? pop.number : '',
    physicalType: pop?.physicalType ?? 'POP',
    ...separateTown(pop ?? { address: '', city: '' }, locality),
    note: pop?.note ?? '',
  };
}

/** Returns the cables that may begin at the POP. */
export function findTrunks({ cables }: EngineeringWorkspace): readonly EngineeringCable[] {
  return cables.filter((cable) => cable.hasMissingFrom || beginsAtPop(cable) || cable.dependentEvsCount > 0);
}

/**
 * Whether a cable belongs to the POP unless the user decides otherwise. A cable that begins at a missing closure or
 * cabinet doesn't.
 */
export function beginsAtPop({ hasMissingFrom, fromType }: EngineeringCable): boolean {
  return isPop(fromType) || (hasMissingFrom && fromType === '');
}

export function linkTrunks(trunks: readonly EngineeringCable[], ticks: TrunkTicks): string[] {
  const untouched = trunks.filter((cable) => !ticks.has(cable.id) && beginsAtPop(cable));
  const ticked = [...ticks].filter(([id, isTicked]) => isTicked && trunks.some((cable) => cable.id === id));
  return [...untouched.map(({ id }) => id), ...ticked.map(([id]) => id)];
}

export function isPopComplete({ number, address }: PopFields): boolean {
  return number.trim() !== '' && address.trim() !== '';
}

export function draftPop(fields: PopFields, linkCableIds: string[]): EngineeringDraft | TextKey {
  if (!isPopComplete(fields)) return 'projectImport.engineering.editors.popRequiredFields';
  return {
    kind: 'DEFINE_POP',
    popNumber: fields.number.trim(),
    physicalType: fields.physicalType,
    address: fields.address.trim(),
    city: fields.city.trim(),
    note: fields.note.trim(),
    linkCableIds,
  };
}
