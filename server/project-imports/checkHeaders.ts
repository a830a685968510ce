import type { ImportCable, ImportModel } from '../../src/core/contracts/importModel.ts';
import { letterOf } from '../records/sheets.ts';
import { listNumbers } from './listNumbers.ts';
import type { Reading } from './Reading.ts';
import type { NetworkReading } from './readNetwork.ts';

type Plans = Pick<ImportModel, 'muffePlans' | 'popPlans'>;

/** Reports cabinets for which the head of the plan states other counts than the splices bring. */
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
    if (!cable || !tubes) continue;
    const detailBundles = tubes.length;
    const detailFibers = detailBundles * cable.fibersPerTube;
    const { activeBundlesCount: headerBundles, activeFibersComputed: headerFibers } = metadata;
    const isOther = (stated: number | undefined, real: number) => stated !== undefined && stated !== real;
    const areBundlesOther = isOther(headerBundles, detailBundles);
    if (!areBundlesOther && !isOther(headerFibers, detailFibers)) continue;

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
 * The tubes that a cable brings its cabinet, by the plan of where it begins. While that doesn't tell of every tube, the
 * others may be the ones that the head counts.
 */
function findSpliced({ muffePlans, popPlans }: Plans, { key, endA, tubeCount }: ImportCable) {
  const atMuffe = muffePlans.find(({ muffeKey }) => muffeKey === endA.key);
  const atPop = popPlans.find(({ popKey }) => popKey === endA.key);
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
  return spliced.length + reserves.length === tubeCount ? spliced : undefined;
}
