import { ColorCode } from '../../core/contracts/enumerations.ts';
import type { ReviewAction, ReviewItem } from '../../core/contracts/projectImports.ts';
import { readDecimal } from '../../core/display/decimals.ts';

const SUGGESTED_EVS = 15;

/** How the user corrects a finding by hand: the only field of the form, and the action that saves it. */
export interface Correction {
  readonly field: 'evs' | 'address' | 'color' | 'bundles';
  readonly label: 'manualRefEvsLabel' | 'manualAddressLabel' | 'manualColorLabel' | 'manualBundlesLabel';
  /** Returns the field's initial value. */
  readonly begin: (item: ReviewItem) => string;
  /** Returns the action to send, or undefined if the input is invalid. */
  readonly describe: (item: ReviewItem, typed: string) => ReviewAction | undefined;
}

const corrections: Readonly<Record<string, Correction>> = {
  PDF_EVS_REFERENCE_CONFLICT: {
    field: 'evs',
    label: 'manualRefEvsLabel',
    begin: (item) => String(suggestedEvsOf(item)),
    describe(item, typed) {
      // A text without a number, such as "keine", means that the tube has no EVS.
      const number = /\p{N}/u.test(typed) ? readDecimal(typed, { min: 0, max: 200, places: 0 }) : null;
      return number === 'invalid' ? undefined : keepAsReserve(item, number || null);
    },
  },
  PDF_ADDRESS_SPELLING_ANOMALY: {
    field: 'address',
    label: 'manualAddressLabel',
    begin: ({ proposedValue, originalValue }) => proposedValue ?? originalValue ?? '',
    describe({ objectLabel }, typed) {
      const address = typed.trim();
      if (address === '' || address.length > 500) return undefined;
      return { type: 'UPDATE_SCHACHT_ADDRESS', schachtNumber: objectLabel, address };
    },
  },
  PDF_CABLE_COLOR_MISMATCH: {
    field: 'color',
    label: 'manualColorLabel',
    begin: ({ details }) => details?.textColor ?? 'RED',
    describe: ({ objectLabel }, typed) => ({
      type: 'UPDATE_CABLE_COLOR',
      cableDesignation: objectLabel,
      color: ColorCode.safeParse(typed).data ?? null,
    }),
  },
  PDF_KVZ_HEADER_BUNDLE_COUNT_MISMATCH: {
    field: 'bundles',
    label: 'manualBundlesLabel',
    begin: ({ details }) => String(details?.actualActiveBundles ?? 8),
    describe({ objectLabel }, typed) {
      const activeBundlesCount = readDecimal(typed, { min: 1, max: 48, places: 0 });
      if (typeof activeBundlesCount !== 'number') return undefined;
      return { type: 'UPDATE_KVZ_ACTIVE_BUNDLES', kvzNumber: objectLabel, activeBundlesCount };
    },
  },
};

export function correctionOf({ code }: ReviewItem): Correction | undefined {
  return Object.hasOwn(corrections, code) ? corrections[code] : undefined;
}

/** Returns the fix that the service suggests for a tube whose EVS doesn't exist: to keep it as a reserve. */
export function suggestedFixOf(item: ReviewItem): ReviewAction | undefined {
  return item.code === 'PDF_EVS_REFERENCE_CONFLICT' ? keepAsReserve(item, suggestedEvsOf(item)) : undefined;
}

function suggestedEvsOf({ details }: ReviewItem): number {
  return details?.suggestedResolution?.referenceEvsNumber ?? SUGGESTED_EVS;
}

function keepAsReserve({ details }: ReviewItem, referenceEvsNumber: number | null): ReviewAction {
  return {
    type: 'RESOLVE_EVS_CONFLICT_AS_OWNER_RESERVE',
    cableDesignation: details?.cableDesignation ?? '',
    tubeNumber: Number(details?.tubeNumber ?? 0),
    referenceEvsNumber,
  };
}
