import type {
  PreviewCable,
  PreviewEvsUnit,
  PreviewKvz,
  PreviewModel,
  PreviewMuffe,
} from '../../core/contracts/importPreview.ts';
import { matchesSearch } from '../shared/matchesSearch.ts';

/** An object with the values that the search compares. */
export interface Sought<Row> {
  readonly row: Row;
  readonly values: readonly (string | number | null)[];
}

/** Data for the preview's lists and for its review of POPs. */
export interface PreviewIndex {
  readonly kvzs: readonly Sought<PreviewKvz>[];
  readonly muffes: readonly Sought<PreviewMuffe>[];
  readonly evsUnits: readonly Sought<PreviewEvsUnit>[];
  readonly cables: readonly Sought<PreviewCable>[];
  /** Keys of POPs that cables lead to but the project doesn't have. */
  readonly unmatchedPopKeys: readonly string[];
}

export function indexPreview(model: PreviewModel): PreviewIndex {
  const popKeys = new Set(model.pops.map(({ key }) => key));
  const ends = model.cables.flatMap(({ endA, endB }) => [endA, endB]);
  const unmatched = ends.filter(({ kind, key }) => kind === 'POP' && !popKeys.has(key));
  return {
    kvzs: model.kvzs.map((kvz) => ({
      row: kvz,
      values: [kvz.number, kvz.address, kvz.incomingCableDesignation],
    })),
    muffes: model.muffes.map((muffe) => ({
      row: muffe,
      values: [
        muffe.schachtNumber,
        muffe.designation,
        muffe.schachtAddress,
        muffe.cableDesignations.join(' '),
      ],
    })),
    evsUnits: model.evsUnits.map((evs) => ({
      row: evs,
      values: [`EVS ${evs.number}`, evs.popDesignation, evs.cableHints.join(' ')],
    })),
    cables: model.cables.map((cable) => ({
      row: cable,
      values: [cable.cableDesignation, cable.endALabel, cable.endBLabel, cable.ductSpecRaw, cable.rezizCount],
    })),
    unmatchedPopKeys: [...new Set(unmatched.map(({ key }) => key))],
  };
}

/** Returns the matching objects, in the preview's order. */
export function findRows<Row>(
  list: readonly Sought<Row>[],
  search: string,
  isWanted: (row: Row) => boolean = () => true,
): readonly Row[] {
  return list
    .filter(({ row, values }) => isWanted(row) && matchesSearch(search, ...values))
    .map(({ row }) => row);
}
