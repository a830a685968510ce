import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import type { Row } from '../Reading.ts';
import { needsReview } from '../readCells.ts';
import { findIds } from '../workbook/recordIds.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { freeId } from './freeId.ts';

type PopFacts = Omit<ActionOf<'DEFINE_POP'>, 'kind' | 'confirmOverwrite'>;

/** Settles the project's one POP, and which cables begin there. */
export function definePop(bench: Workbench, pop: PopFacts): Sentence {
  layPop(bench, pop);
  return { code: 'POP_DEFINED', values: { pop: pop.popNumber, count: pop.linkCableIds.length } };
}

/** Gives the id by which connections name it. */
export function layPop(bench: Workbench, pop: PopFacts): string {
  const { popNumber: PopNumber, physicalType: PhysicalType, address: Address, city: City, note: Note } = pop;
  const facts = { PopNumber, PhysicalType, Address, City, Note };
  const [row, other] = bench
    .rows('PoP')
    .filter((candidate) => candidate.text('PopNumber') !== '' || candidate.text('PopId') !== '');
  if (other) throw new Impossible({ code: 'SEVERAL_POPS' });
  const linked = pop.linkCableIds.map((id) => bench.record('Cables', id));
  const popId = row?.text('PopId') || findMeantId(bench, linked) || freeId(bench, 'PoP');
  if (row) {
    bench.set(row, { PopId: popId, ...facts, ...(needsReview(row) && { ReviewStatus: 'CONFIRMED' }) });
  } else bench.add('PoP', { PopId: popId, ...facts, ReviewStatus: 'CONFIRMED' });

  for (const cable of linked) beginAt(bench, cable, popId);
  const linkedIds = new Set(linked.map((cable) => cable.text('CableId')));
  for (const connection of bench.rows('Connections')) {
    const isHere = isPopType(connection.text('FromType')) && connection.text('FromId') === popId;
    if (isHere && !linkedIds.has(connection.text('CableId'))) bench.set(connection, { FromId: null });
  }
  return popId;
}

export function isPopType(endType: string): boolean {
  return ['POP', 'MFG'].includes(endType.toUpperCase());
}

/** The cables that begin at a POP already, be it known or not. */
export function listPopCables({ model }: Workbench): string[] {
  const idOf = findIds(model);
  return model.cables.flatMap(({ key, endA }) => (endA.kind === 'POP' ? idOf(key) : []));
}

/** Cables may well name a POP whose row is missing. */
function findMeantId(bench: Workbench, cables: readonly Row<'Cables'>[]): string | undefined {
  const ids = new Set(cables.map((cable) => cable.text('CableId')));
  return bench
    .rows('Connections')
    .filter((row) => ids.has(row.text('CableId')) && isPopType(row.text('FromType')))
    .map((row) => row.text('FromId'))
    .find((id) => id !== '');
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
