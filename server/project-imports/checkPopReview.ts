/*
 * Reports an error for the automatically created POP and for each of its cables and EVS that still
 * lacks a confirmation. Every item is reported under its own object key, so confirming the POP
 * doesn't settle its cables or EVS.
 */
import type { Reading } from './Reading.ts';
import type { NetworkReading } from './readNetwork.ts';
import type { PopReading } from './readPop.ts';

/** Requires separate confirmations for an automatically created POP, its cables and its EVS. */
export function checkPopReview(
  reading: Reading,
  { pops, isAutoCreated, reviewedCableKeys, reviewedEvsKeys }: PopReading,
  { cables, evsUnits }: NetworkReading,
): void {
  // Only the first POP is looked at. An empty list leaves nothing to confirm.
  const [pop] = pops;
  if (!isAutoCreated || pop === undefined) return;
  const ask = (objectKey: string, name: string) =>
    reading.report({
      severity: 'ERROR',
      code: 'POP_REVIEW_RECONFIRM_REQUIRED',
      objectKey,
      values: { name },
    });
  if (pop.recognitionStatus !== 'ADMIN_CONFIRMED') ask(pop.key, pop.designation);
  for (const { key, cableDesignation, endA, endB } of cables) {
    const isAtPop = endA.key === pop.key || endB.key === pop.key;
    if (isAtPop && !reviewedCableKeys.has(key)) ask(key, cableDesignation);
  }
  for (const { key, popKey, number } of evsUnits) {
    if (popKey === pop.key && !reviewedEvsKeys.has(key)) ask(key, `EVS ${number}`);
  }
}
