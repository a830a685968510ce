import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import type { Row } from '../Reading.ts';
import { needsReview } from '../readCells.ts';
import { findIds } from '../workbook/recordIds.ts';
import { sheetOfEnd } from '../workbook/referencedSheet.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { lackingId } from './freeId.ts';

type PopFacts = Omit<ActionOf<'DEFINE_POP'>, 'kind' | 'confirmOverwrite'>;

/** Defines the project's POP, and which cables begin there. */
export function definePop(bench: Workbench, pop: PopFacts): Sentence {
  const { count } = layPop(bench, pop);
  return { code: 'POP_DEFINED', values: { pop: pop.popNumber, count } };
}

/** Returns the id by which connections refer to the POP, and the number of cables that begin there. */
export function layPop(bench: Workbench, pop: PopFacts): { popId: string; count: number } {
  const { popNumber: PopNumber, physicalType: PhysicalType, address: Address, city: City, note: Note } = pop;
  const facts = { PopNumber, PhysicalType, Address, City, Note };
  const [row, other] = bench.model.pops.flatMap(({ lineage: { rowNumber } }) =>
    rowNumber ? bench.row('PoP', rowNumber) : [],
  );
  if (other) throw new Impossible({ code: 'SEVERAL_POPS' });
  const linked = pop.linkCableIds.map((id) => bench.record('Cables', id)).filter(findLinkable(bench));
  const popId = row?.text('PopId') || lackingId(bench, 'PoP');
  if (row) {
    bench.set(row, { PopId: popId, ...facts, ...(needsReview(row) && { ReviewStatus: 'CONFIRMED' }) });
  } else bench.add('PoP', { PopId: popId, ...facts, ReviewStatus: 'CONFIRMED' });

  for (const cable of linked) beginAt(bench, cable, popId);
  const linkedIds = new Set(linked.map((cable) => cable.text('CableId')));
  const cables = findCables(bench);
  for (const connection of bench.rows('Connections')) {
    const isHere = isPopType(connection.text('FromType')) && connection.text('FromId') === popId;
    const id = connection.text('CableId');
    if (isHere && cables.has(id) && !linkedIds.has(id)) bench.set(connection, { FromId: null });
  }
  return { popId, count: linked.length };
}

export function isPopType(endType: string): boolean {
  return sheetOfEnd(endType) === 'PoP';
}

/** Lists the cables that already begin at a POP, even if that POP doesn't exist in the workbook. */
export function listPopCables({ model }: Workbench): string[] {
  const idOf = findIds(model);
  return model.cables.flatMap(({ key, endA }) => (endA.kind === 'POP' ? idOf(key) : []));
}

/** Row numbers of the cables by id. If several cables share an id, it belongs to the first one. */
function findCables(bench: Workbench): ReadonlyMap<string, number> {
  const cables = bench.rows('Cables').filter((cable) => cable.text('CableId') !== '');
  return new Map(cables.toReversed().map((cable) => [cable.text('CableId'), cable.number]));
}

/**
 * Returns whether a cable can be linked to the POP. The cable needs an id of its own. It also needs a connection
 * while a misspelt one may belong to it, since correcting that would create a second connection.
 */
function findLinkable(bench: Workbench): (cable: Row<'Cables'>) => boolean {
  const cables = findCables(bench);
  const named = bench
    .rows('Connections')
    .filter(({ text }) => text('CableId') + text('FromId') + text('ToId') !== '')
    .map((connection) => connection.text('CableId'));
  const hasStray = new Set(named).size < named.length || named.some((id) => !cables.has(id));
  return (cable) => {
    const id = cable.text('CableId');
    return cables.get(id) === cable.number && (!hasStray || named.includes(id));
  };
}

function beginAt(bench: Workbench, cable: Row<'Cables'>, popId: string): void {
  const CableId = cable.text('CableId');
  const connection = bench.rows('Connections').find((row) => row.text('CableId') === CableId);
  if (connection === undefined) {
    bench.add('Connections', { CableId, FromType: 'PoP', FromId: popId });
    return;
  }
  const isReversed = isPopType(connection.text('ToType'));
  const ToType = connection.text(isReversed ? 'FromType' : 'ToType');
  const type = { muffe: 'TRUNK', kvz: 'DIRECT' }[ToType.toLowerCase()];
  bench.set(connection, {
    ...(!isPopType(connection.text('FromType')) && { FromType: 'PoP' }),
    FromId: popId,
    ...(isReversed && { ToType, ToId: connection.text('FromId') }),
    ...(connection.text('ConnectionType') !== '' && { ConnectionType: type }),
  });
}
