/*
 * Checks the numbers stated for a cabinet against the splices of its incoming cable. The tubes are
 * collected from the plan at the cable's beginning and multiplied by the fibres per tube; a
 * difference becomes an error at the cabinet's row. Cabinets are skipped if their cable is
 * unknown, is listed in withoutTubes or isn't fully covered by that plan.
 */
import type { ImportCable, ImportModel } from '../../src/core/contracts/importModel.ts';
import { letterOf } from '../records/sheets.ts';
import { listNumbers } from './listNumbers.ts';
import type { Reading } from './Reading.ts';
import type { NetworkReading } from './readNetwork.ts';

type Plans = Pick<ImportModel, 'muffePlans' | 'popPlans'>;

/**
 * Reports cabinets for which the plan's header states other numbers of tubes or fibres than the splices deliver.
 */
export function checkHeaders(
  reading: Reading,
  { kvzs, cables, withoutTubes }: Pick<NetworkReading, 'kvzs' | 'cables' | 'withoutTubes'>,
  plans: Plans,
): void {
  const cablesByKey = new Map(cables.map((cable) => [cable.key, cable]));
  const rows = new Map(reading.rows('KVz').map((row) => [row.number, row]));
  for (const { key, incomingCableKey, lineage, metadata } of kvzs) {
    const cable = cablesByKey.get(incomingCableKey);
    const tubes = cable && !withoutTubes.has(cable.key) && findSpliced(plans, cable);
    // An empty list is truthy and goes on: if all tubes are in reserve, the header is compared
    // with 0.
    if (!cable || !tubes) continue;
    const detailBundles = tubes.length;
    const detailFibers = detailBundles * cable.fibersPerTube;
    const { activeBundlesCount: headerBundles, activeFibersComputed: headerFibers } = metadata;
    // A number that the header doesn't state is never a mismatch.
    const isOther = (stated: number | undefined, real: number) => stated !== undefined && stated !== real;
    const areBundlesOther = isOther(headerBundles, detailBundles);
    // With 3 spliced tubes of 12 fibres, the real numbers are 3 and 36. A header with 2 and 36 is
    // reported at HeaderBundles, one with 3 and 24 at HeaderFibers. If both differ, the bundles
    // take precedence.
    if (!areBundlesOther && !isOther(headerFibers, detailFibers)) continue;

    // May be undefined, for instance if the lineage has no row number. The error is still
    // reported, with empty texts for the fields.
    const row = rows.get(lineage.rowNumber ?? 0);
    const stated = [
      headerBundles === undefined ? [] : `${headerBundles} Bd`,
      headerFibers === undefined ? [] : `${headerFibers} Fs`,
    ];
    reading.report({
      severity: 'ERROR',
      code: 'HEADER_DETAIL_MISMATCH',
      row,
      column: areBundlesOther ? 'HeaderBundles' : 'HeaderFibers',
      objectKey: key,
      values: { stated: stated.flat().join(', '), spliced: `${detailBundles} Bd, ${detailFibers} Fs` },
      details: {
        ...{ headerBundles, headerFibers, detailBundles, detailFibers, tubes: listNumbers(tubes) },
        fields: (['HeaderFibers', 'HeaderBundles'] as const).map((column) => ({
          column: letterOf('KVz', column),
          value: row?.text(column) ?? '',
        })),
      },
    });
  }
}

/**
 * Returns the tubes that are spliced onto a cabinet's cable, by the plan of the place where the cable begins.
 * Undefined while that plan doesn't mention every tube: the others may be those that the header counts.
 */
function findSpliced({ muffePlans, popPlans }: Plans, { key, endA, tubeCount }: ImportCable) {
  const atMuffe = muffePlans.find(({ muffeKey }) => muffeKey === endA.key);
  const atPop = popPlans.find(({ popKey }) => popKey === endA.key);
  // The cable is the target of a splice at a closure, but the source of one at the POP, so each
  // plan is searched by its own side. Closure splices without a target tube are left out.
  const spliced = [
    ...(atMuffe?.assignments ?? []).flatMap((splice) =>
      splice.targetCableKey === key ? (splice.targetTube ?? []) : [],
    ),
    ...(atPop?.assignments ?? []).flatMap((splice) =>
      splice.sourceCableKey === key ? splice.sourceTube : [],
    ),
  ];
  const reserves = [atMuffe, atPop]
    .flatMap((plan) => plan?.reserves ?? [])
    .filter(({ cableKey }) => cableKey === key);
  // Entries are counted, not distinct tubes. For a cable with 4 tubes, 3 splices and 1 reserve
  // return the 3 tubes; 3 splices without a reserve return undefined, and the cabinet isn't
  // judged.
  return spliced.length + reserves.length === tubeCount ? spliced : undefined;
}
