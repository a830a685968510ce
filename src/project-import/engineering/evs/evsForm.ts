/*
 * Converts between the stored distribution of a cable's tubes and the text that a user edits, and
 * builds the action to send from that text. `readPlace` turns a stored row into editable input.
 * `buildEvsAction` parses the input for the chosen wish and returns either a complete action or
 * the key of an error text. Numbers stay strings until that moment, so unfinished input can be
 * held without loss. Nothing is stored here: each result depends only on the arguments.
 */
import type { EngineeringDraft, EvsAssignment } from '../../../core/contracts/engineeringActions.ts';
import type { EngineeringEvsUnit, EvsDistributionRow } from '../../../core/contracts/engineeringWorkspace.ts';
import type { PositionCode } from '../../../core/contracts/enumerations.ts';
import { CassetteNumber } from '../../../core/contracts/importModel.ts';
import { readDecimal } from '../../../core/display/decimals.ts';
import type { TextKey } from '../../../translations/translate.ts';

/** Input for the position of a tube. Null where a suggestion leaves the choice to the user. */
export interface EvsPlace extends Pick<EvsAssignment, 'hkBd' | 'reserveStatus'> {
  readonly evsNumber: string;
  /**
   * A null here blocks the action only once the tube also has an EVS number, because `assign`
   * skips tubes without one first.
   */
  readonly cassetteNumber: CassetteNumber | null;
  readonly positionCode: PositionCode | null;
}

/**
 * Assigning, adding and listing share these limits, so a number that is accepted in one of them is
 * accepted in the others.
 */
export const evsNumberLimits = { min: 1, max: 9999, places: 0 };
export const panelLimits = { min: 1, max: 500, places: 0 };

/**
 * The fallbacks let a tube that has no position yet be assigned by typing just an EVS number:
 * cassette 1, position A and ACTIVE are then already filled in. A missing number or 0 becomes an
 * empty string, which `assign` reads as "leave this tube alone".
 */
export function readPlace(row: EvsDistributionRow) {
  return {
    hkBd: row.hkBd,
    evsNumber: row.evsNumber ? String(row.evsNumber) : '',
    cassetteNumber: CassetteNumber.safeParse(row.cassetteNumber).data ?? 1,
    positionCode: row.positionCode ?? 'A',
    reserveStatus: row.reserveStatus === 'RESERVE' ? 'RESERVE' : 'ACTIVE',
  } satisfies EvsPlace;
}

export interface NewEvs {
  readonly evsNumber: string;
  readonly panelNumber: string;
}

export const noNewEvs: NewEvs = { evsNumber: '', panelNumber: '' };

export type EvsWish = 'assign' | 'normalize' | 'add';

interface EvsForm {
  readonly places: readonly EvsPlace[];
  readonly newEvs: NewEvs;
}

/**
 * Both outcomes can be told apart by type: an action is an object, a text key is a string. Adding
 * a unit doesn't use the cable.
 */
export function buildEvsAction(wish: EvsWish, cableId: string, form: EvsForm): EngineeringDraft | TextKey {
  switch (wish) {
    case 'assign':
      return assign(cableId, form.places);
    case 'normalize':
      return { kind: 'NORMALIZE_EVS_LOCAL_FIBERS', cableId };
    case 'add':
      return addUnit(form.newEvs);
  }
}

/** Tubes without an EVS number stay as they are. */
function assign(cableId: string, places: readonly EvsPlace[]): EngineeringDraft | TextKey {
  const assignments: EvsAssignment[] = [];
  for (const place of places) {
    const evsNumber = readDecimal(place.evsNumber, evsNumberLimits);
    // One invalid number rejects the whole batch, so no part of the input is sent without the
    // rest.
    if (evsNumber === 'invalid') return 'projectImport.engineering.editors.evsIncomplete';
    if (evsNumber === null) continue;
    const { cassetteNumber, positionCode } = place;
    if (cassetteNumber === null || positionCode === null) return 'validation';
    // The parsed values must come after the spread, as they replace the typed text and the
    // nullable fields of the place.
    assignments.push({ ...place, evsNumber, cassetteNumber, positionCode });
  }
  if (assignments.length === 0) return 'projectImport.engineering.editors.evsIncomplete';
  return { kind: 'ASSIGN_EVS_BULK', cableId, assignments };
}

function addUnit(typed: NewEvs): EngineeringDraft | TextKey {
  const evsNumber = readDecimal(typed.evsNumber, evsNumberLimits);
  // Covers both an invalid and an empty number, since a new unit needs one. The panel number below
  // may be empty.
  if (typeof evsNumber !== 'number') return 'projectImport.engineering.editors.evsNumberInvalid';
  const panelNumber = readDecimal(typed.panelNumber, panelLimits);
  if (panelNumber === 'invalid') return 'validation';
  // Spreading `false` adds nothing, so an empty panel number leaves the member out instead of
  // sending null.
  return { kind: 'ADD_EVS', evsNumber, ...(panelNumber !== null && { panelNumber }) };
}

/** Returns the numbers of the existing units and of those that the user has already entered. */
export function listEvsNumbers(
  units: readonly EngineeringEvsUnit[],
  places: readonly EvsPlace[],
): readonly number[] {
  const typed = places.map(({ evsNumber }) => readDecimal(evsNumber, evsNumberLimits));
  const numbers = typed.filter((number) => typeof number === 'number');
  // Units 10 and 2 with the typed values "3", "2" and "" give [2, 3, 10]. Without the comparison
  // function, `sort` would compare as text and put 10 first.
  return [...new Set([...units.map(({ evsNumber }) => evsNumber), ...numbers])].sort((a, b) => a - b);
}

export function hasLocalFibers(rows: readonly EvsDistributionRow[]): boolean {
  return rows.some(({ reasonCode }) => reasonCode === 'LOCAL_CASSETTE_FIBERS');
}
