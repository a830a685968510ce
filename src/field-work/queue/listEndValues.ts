import { formatMetres } from '../../core/display/formatMetres.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { findCableOfEnd, findStoredValues } from '../../offline/packages/findStoredValues.ts';
import { listChanged } from '../../offline/queue/listChanged.ts';
import { translate } from '../../translations/translate.ts';

/** One value that was entered at the end of a cable. */
interface EndValue {
  readonly member: string;
  /**
   * Undefined for a marker if the package doesn't contain the cable end: it is then unknown whether that is end A
   * or B.
   */
  readonly name: string | undefined;
  readonly entered: string;
  /** The package's current value; absent if the package doesn't contain the cable end. */
  readonly stored?: string;
}

/** The values that an operation has changed at a cable end. Leaves out those that the dialog sent unchanged. */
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
