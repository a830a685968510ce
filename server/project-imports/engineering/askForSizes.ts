import type { ImportCable } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { eachSheet, type Sheets } from '../../records/sheets.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { listNumbers } from '../listNumbers.ts';
import { readRows } from '../Reading.ts';
import { keyOf } from '../recordKeys.ts';
import { toCount } from '../Survey.ts';
import { nameTubesOf } from '../Tube.ts';

/**
 * Asks the user to check the fibre count of a cable if the added rows are the first to name its last tubes: the
 * planner may have forgotten these tubes, or mistyped the count.
 */
export function askForSizes(
  sheets: Sheets,
  { addedRows }: Pick<WorkbookEdits, 'addedRows'>,
  cables: readonly ImportCable[],
): Sentence[] {
  const added = eachSheet((name) => addedRows.filter(({ sheet }) => sheet === name));
  const known = groupBy(listNamed(sheets), ({ cableKey }) => cableKey);
  return [...groupBy(listNamed(added), ({ cableKey }) => cableKey)].flatMap(([cableKey, named]) => {
    const cable = cables.find(({ key }) => key === cableKey);
    const last = Math.max(0, ...(known.get(cableKey) ?? []).map(({ tube }) => tube));
    const further = named.map(({ tube }) => tube).filter((tube) => tube > last);
    if (!cable || last === 0 || further.length === 0) return [];
    const tubes = nameTubesOf(cable, listNumbers(further));
    const values = { tubes, cable: cable.cableDesignation, count: cable.rezizCount };
    return { code: 'SIZE_DOUBTFUL', values };
  });
}

/** Lists the tubes that rows name, whether spliced or in reserve. */
function listNamed(sheets: Sheets) {
  const atMuffes = readRows(sheets, 'SpliceMap').flatMap(({ text }) => [
    [text('IncomingCableId'), text('IncomingHkBd')] as const,
    [text('OutgoingCableId'), text('OutgoingBd')] as const,
  ]);
  const atPop = readRows(sheets, 'EVSSpliceMap').map(({ text }) => [text('CableId'), text('HkBd')] as const);
  return [...atMuffes, ...atPop].map(([id, tube]) => ({
    cableKey: keyOf('Cables', id),
    tube: toCount(tube) ?? 0,
  }));
}
