/*
 * Turns a wish about reserves into the engineering action to send, or into a text key when no
 * action can be built. A wish for one reserve looks it up by id across the three lists of the
 * workspace and derives the sheet from it; a conversion then adds the fields that belong to that
 * sheet. The form's strings are parsed only at this point, so `ConversionFields` can hold
 * unfinished input.
 */
import type { EngineeringDraft, ReserveSheet } from '../../../core/contracts/engineeringActions.ts';
import type {
  EngineeringReserve,
  EngineeringReserves,
  EngineeringWorkspace,
} from '../../../core/contracts/engineeringWorkspace.ts';
import type { PositionCode } from '../../../core/contracts/enumerations.ts';
import type { CassetteNumber } from '../../../core/contracts/importModel.ts';
import { type DecimalLimits, readDecimal } from '../../../core/display/decimals.ts';
import type { TextKey } from '../../../translations/translate.ts';
import { hkBdLimits } from '../../shared/hkBdLimits.ts';

/** What the user wants to do with the reserves. */
export type ReserveWish =
  | { readonly kind: 'keepAll' }
  /** One reserve, by its id. */
  | { readonly kind: 'confirm' | 'convert'; readonly id: string };

/** Input for what a reserve is spliced onto: a tube at its closure, or a position at the POP. */
export interface ConversionFields {
  readonly incomingCableId: string;
  readonly incomingHkBd: string;
  readonly evsNumber: string;
  readonly cassetteNumber: CassetteNumber;
  readonly positionCode: PositionCode;
}

export const evsLimits: DecimalLimits = { min: 1, max: 9999, places: 0 };

/**
 * Numbers are kept as text because they fill input fields. Without cables the id is an empty
 * string, and without EVS units the number falls back to 1.
 */
export function beginConversion({ cables, evsUnits }: EngineeringWorkspace): ConversionFields {
  return {
    incomingCableId: cables[0]?.id ?? '',
    incomingHkBd: '1',
    evsNumber: String(evsUnits[0]?.evsNumber ?? 1),
    cassetteNumber: 1,
    positionCode: 'A',
  };
}

export function findReserve(
  { muffeLocal, popReserves, unassigned }: EngineeringReserves,
  wanted: string | undefined,
): EngineeringReserve | undefined {
  return [muffeLocal, popReserves, unassigned].flat().find(({ id }) => id === wanted);
}

/**
 * Narrows the sheet to the two names an action accepts: whatever isn't 'EVSSpliceMap' counts as
 * 'SpliceMap'.
 */
export function sheetOf({ sheet }: EngineeringReserve): ReserveSheet {
  return sheet === 'EVSSpliceMap' ? sheet : 'SpliceMap';
}

/** Returns the action to send, or the key of the text that says why there is none. */
export function describeReserveAction(
  wish: ReserveWish,
  reserves: EngineeringReserves,
  fields: ConversionFields,
): EngineeringDraft | TextKey {
  // Covers only the unassigned reserves, not the other two lists. An empty list yields the text
  // key instead of an action without rows.
  if (wish.kind === 'keepAll') {
    const rows = reserves.unassigned.map((reserve) => ({ sheet: sheetOf(reserve), row: reserve.row }));
    return rows.length > 0 ? { kind: 'CONFIRM_RESERVES_BULK', rows } : hasGone;
  }
  const reserve = findReserve(reserves, wish.id);
  if (!reserve) return hasGone;
  const place = { kind: 'UPDATE_RESERVE_STATUS', sheet: sheetOf(reserve), row: reserve.row } as const;
  if (wish.kind === 'confirm') return { ...place, targetMode: 'CONFIRM_RESERVE' };
  // The sheet decides which fields count. Those of the other kind are ignored, even if their text
  // is invalid.
  if (place.sheet === 'EVSSpliceMap') {
    const { cassetteNumber, positionCode } = fields;
    // Only 'invalid' stops the conversion; a null or undefined result is sent as 0.
    const evsNumber = readDecimal(fields.evsNumber, evsLimits) ?? 0;
    if (evsNumber === 'invalid') return 'validation';
    return { ...place, targetMode: 'CONVERT_TO_ACTIVE', evsNumber, cassetteNumber, positionCode };
  }
  const incomingHkBd = readDecimal(fields.incomingHkBd, hkBdLimits) ?? 0;
  if (incomingHkBd === 'invalid') return 'validation';
  // The incoming side comes from the form, the outgoing side from the reserve itself.
  return {
    ...place,
    targetMode: 'CONVERT_TO_ACTIVE',
    incomingCableId: fields.incomingCableId,
    incomingHkBd,
    outgoingCableId: reserve.cableId,
    outgoingBd: reserve.tubeNumber ?? 1,
  };
}

/** Another user has decided about the reserve in the meantime. */
const hasGone: TextKey = 'projectImport.errors.REVIEW_REVISION_STALE';
