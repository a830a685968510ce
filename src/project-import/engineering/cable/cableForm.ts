import {
  type ActionOf,
  type EngineeringDraft,
  type ImportEndpointType,
  NEW_ENDPOINT,
  type RouteType,
} from '../../../core/contracts/engineeringActions.ts';
import type { EngineeringCable, EngineeringWorkspace } from '../../../core/contracts/engineeringWorkspace.ts';
import { type DecimalLimits, readDecimal } from '../../../core/display/decimals.ts';
import { nameObject } from '../../../core/display/nameObject.ts';
import type { TextKey } from '../../../translations/translate.ts';
import { separateTown } from '../objectAddress.ts';

export type RouteSide = 'FROM' | 'TO';

/** The value of the record until the user changes it, then the text of the field. */
export type Measure = number | string | null;

export interface CableForm {
  readonly fromType: ImportEndpointType;
  /** Empty if no object is chosen. */
  readonly fromId: string;
  readonly toType: ImportEndpointType;
  readonly toId: string;
  /** The end for which the action creates a new object. */
  readonly newSide: RouteSide | 'NONE';
  readonly newNumber: string;
  readonly newAddress: string;
  readonly newSchachtId: string;
  readonly microductColor: string;
  readonly cableColor: string;
  readonly microductCount: Measure;
  readonly microductDiameterMm: Measure;
  readonly designLengthMeters: Measure;
  readonly note: string;
}

export const measureLimits = {
  microductCount: { min: 1, max: 999, places: 0 },
  microductDiameterMm: { min: 0, max: 999 },
  designLengthMeters: { min: 0, max: 1_000_000, inMetres: true },
} as const satisfies Record<string, DecimalLimits>;
export type MeasureName = keyof typeof measureLimits;

export interface Endpoint {
  readonly id: string;
  readonly label: string;
}

/** The types of objects at which a cable can end, by the type at which it begins. */
export const endTypes: Readonly<Record<ImportEndpointType, readonly ImportEndpointType[]>> = {
  PoP: ['Muffe', 'KVz'],
  Muffe: ['Muffe', 'KVz'],
  KVz: ['KVz'],
};

export function listEndpoints(
  type: ImportEndpointType,
  workspace: EngineeringWorkspace,
): readonly Endpoint[] {
  const { pops, muffes, kvzs } = workspace;
  if (type === 'PoP')
    return pops.map(({ id, number, address }) => ({ id, label: labelPlace(number, address) }));
  if (type === 'KVz')
    return kvzs.map(({ id, number, address }) => ({ id, label: labelPlace(number, address) }));
  return muffes.map(({ id, label, schachtAddress }) => ({ id, label: labelPlace(label, schachtAddress) }));
}

export function labelPlace(label: string, address: string): string {
  const name = nameObject({ label, address, kind: '' });
  return address && name !== address ? `${name} · ${address}` : name;
}

/** Returns the initial input for a cable. */
export function startImportCableForm(cable: EngineeringCable, workspace: EngineeringWorkspace): CableForm {
  const [from, to] = [cable.fromType.toUpperCase(), cable.toType.toUpperCase()];
  const fromType = from === 'MUFFE' ? 'Muffe' : from === 'KVZ' ? 'KVz' : 'PoP';
  const toType = to === 'KVZ' ? 'KVz' : isPop(to) ? 'PoP' : 'Muffe';
  return {
    fromType,
    fromId: cable.fromId || findOnly(workspace.pops),
    toType,
    toId: cable.toId || findOnly(workspace.muffes),
    newSide: 'NONE',
    newNumber: '',
    newAddress: '',
    newSchachtId: workspace.schachts[0]?.id ?? '',
    microductColor: cable.microductColor,
    cableColor: cable.cableColor,
    microductCount: cable.microductCount,
    microductDiameterMm: cable.microductDiameterMm,
    designLengthMeters: cable.designLengthMeters,
    note: cable.note,
  };
}

/**
 * Returns the id of the only record, or an empty string. The first of several records would be a guess, which would
 * be saved even if the user only corrects the note.
 */
function findOnly([first, ...others]: readonly { readonly id: string }[]): string {
  return first && others.length === 0 ? first.id : '';
}

export function isPop(endType: string): boolean {
  return ['POP', 'MFG'].includes(endType.toUpperCase());
}

/** Returns the object at an end, or undefined if the chosen object doesn't exist or isn't of the chosen type. */
export function findEndpoint(
  form: CableForm,
  side: RouteSide,
  workspace: EngineeringWorkspace,
): Endpoint | undefined {
  const [type, id] = side === 'FROM' ? [form.fromType, form.fromId] : [form.toType, form.toId];
  return listEndpoints(type, workspace).find((endpoint) => endpoint.id === id);
}

/** Returns all changes to the form when the user chooses another type for an end. */
export function chooseType(
  form: CableForm,
  side: RouteSide,
  type: ImportEndpointType,
  workspace: EngineeringWorkspace,
): Partial<CableForm> {
  const firstId = (of: ImportEndpointType) => listEndpoints(of, workspace)[0]?.id ?? '';
  if (side === 'TO') return { toType: type, toId: firstId(type) };
  const from = { fromType: type, fromId: firstId(type) };
  const [toType] = endTypes[type];
  if (toType === undefined || endTypes[type].includes(form.toType)) return from;
  return { ...from, toType, toId: firstId(toType) };
}

export function routeTypeOf({ fromType, toType }: Pick<CableForm, 'fromType' | 'toType'>): RouteType {
  if (fromType === 'KVz' && toType === 'KVz') return 'LOOP';
  if (fromType === 'PoP' && toType === 'KVz') return 'DIRECT';
  if (fromType === 'PoP' && toType === 'Muffe') return 'TRUNK';
  if (fromType === 'Muffe' && toType === 'Muffe') return 'TRANSIT';
  return 'BRANCH';
}

export function buildCableAction(
  cable: EngineeringCable,
  form: CableForm,
  { workspace, locality = '' }: { readonly workspace: EngineeringWorkspace; readonly locality?: string },
): EngineeringDraft | TextKey {
  const microductCount = readMeasure(cable, form, 'microductCount');
  const microductDiameterMm = readMeasure(cable, form, 'microductDiameterMm');
  const designLengthMeters = readMeasure(cable, form, 'designLengthMeters');
  if (microductCount === undefined || microductDiameterMm === undefined || designLengthMeters === undefined) {
    return 'validation';
  }
  const endId = (side: RouteSide) =>
    form.newSide === side ? NEW_ENDPOINT : (findEndpoint(form, side, workspace)?.id ?? '');
  const createEndpoint = describeNewEndpoint(form, locality);
  return {
    kind: 'UPDATE_CABLE_TOPOLOGY',
    cableId: cable.id,
    fromType: form.fromType,
    fromId: endId('FROM'),
    toType: form.toType,
    toId: endId('TO'),
    connectionType: routeTypeOf(form),
    confirmConnection: true,
    microductCount,
    microductDiameterMm,
    designLengthMeters,
    microductColor: form.microductColor,
    cableColor: form.cableColor,
    note: form.note,
    ...(createEndpoint && { createEndpoint }),
  };
}

/**
 * Returns the value to send, or undefined if it isn't a valid number. Input is sent as it was typed, since that is
 * how the workbook stores it. A text from the record is sent unchanged.
 */
function readMeasure(
  cable: EngineeringCable,
  form: CableForm,
  name: MeasureName,
): number | string | undefined {
  const value = form[name];
  if (typeof value !== 'string' || value === cable[name]) return value ?? '';
  return readDecimal(value, measureLimits[name]) === 'invalid' ? undefined : value.trim();
}

function describeNewEndpoint(
  form: CableForm,
  locality: string,
): ActionOf<'UPDATE_CABLE_TOPOLOGY'>['createEndpoint'] {
  const { newSide: side, newNumber, newAddress, newSchachtId: schachtId } = form;
  const number = newNumber.trim();
  if (side === 'NONE' || number === '') return undefined;
  const kind = side === 'FROM' ? form.fromType : form.toType;
  const isInSchacht = kind === 'Muffe' && schachtId !== '';
  const place = separateTown({ address: newAddress, city: '' }, locality);
  return { side, kind, number, ...place, ...(isInSchacht && { schachtId }) };
}
