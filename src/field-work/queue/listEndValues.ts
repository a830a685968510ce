import { formatMetres } from '../../core/display/formatMetres.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { findCableOfEnd, findStoredValues } from '../../offline/packages/findStoredValues.ts';
import { listChanged } from '../../offline/queue/listChanged.ts';
import { translate } from '../../translations/translate.ts';

/** One thing that was entered at the end of a cable. */
interface EndValue {
  readonly member: string;
  /** None for a reading at an end that the package doesn't hold: nobody can say which end that is. */
  readonly name: string | undefined;
  readonly entered: string;
  /** What the last package holds in its place; absent when it tells nothing of the cable. */
  readonly stored?: string;
}

/** What an entry at a cable's end says, without what its user only passed on. */
export function listEndValues(operation: QueuedOperation, stored: StoredPackage | undefined): EndValue[] {
  const { wire } = operation;
  if (wire.operationType !== 'CABLE_MARKER') return [];
  const values = stored && findStoredValues(stored, wire);
  const end = stored && findCableOfEnd(stored, wire.objectId)?.ends.find(({ id }) => id === wire.objectId);
  return listChanged(operation).flatMap(([member, value]): EndValue[] => {
    if (value === undefined) return [];
    return [
      {
        member,
        name: nameMember(member, end?.side),
        entered: nameValue(member, value, stored),
        ...(values && { stored: nameValue(member, values[member], stored) }),
      },
    ];
  });
}

function nameMember(member: string, side: string | undefined): string | undefined {
  if (member === 'physicalLabelInstalled') return translate('cableLabelInstalled');
  if (member !== 'marker') return translate('auditFields.cableDrumId');
  return side && translate(side === 'A' ? 'offlineField.markerStart' : 'offlineField.markerEnd');
}

function nameValue(member: string, value: unknown, stored: StoredPackage | undefined): string {
  if (member === 'physicalLabelInstalled') return translate(value === true ? 'yes' : 'no');
  if (value === null || value === undefined) return translate('notSpecified');
  if (member === 'marker') return formatMetres(String(value));
  const drum = stored?.cableDrums?.find(({ id }) => id === value);
  return drum?.drumNumber ?? translate('offlineField.otherDrum');
}
