import { type ActionOf, NEW_ENDPOINT } from '../../../src/core/contracts/engineeringActions.ts';
import type { ImportCable, ImportCableEnd } from '../../../src/core/contracts/importModel.ts';
import { sheetColumns } from '../../records/sheets.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import type { Row } from '../Reading.ts';
import { needsReview } from '../readCells.ts';
import { keyOf } from '../recordKeys.ts';
import { findIds, MADE_POP_ID } from '../workbook/recordIds.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { createEndpoint } from './createEndpoint.ts';
import { isPopType } from './definePop.ts';
import { ownId } from './freeId.ts';

type Action = ActionOf<'UPDATE_CABLE_TOPOLOGY'>;

/** Lets a cable run between other objects, one of which may be new. */
export function changeRoute(bench: Workbench, row: Row<'Cables'>, cable: ImportCable, action: Action): void {
  const name = row.text('Designation');
  const CableId = row.text('CableId');
  const [connection, ...others] = bench.rows('Connections').filter((own) => own.text('CableId') === CableId);
  const idOf = findIds(bench.model);
  /** Nothing where the end stays as open as it is. */
  const findEnd = (side: 'FROM' | 'TO', known: ImportCableEnd) => {
    const [type, id] = side === 'FROM' ? [action.fromType, action.fromId] : [action.toType, action.toId];
    const isOpen = idOf(known.key) === '';
    if (id === NEW_ENDPOINT) {
      const { createEndpoint: endpoint } = action;
      if (endpoint?.side !== side || endpoint.kind !== type)
        throw new Impossible({ code: 'NEW_ENDPOINT_MISSING' });
      return { type, id: createEndpoint(bench, endpoint, cable) };
    }
    if (id === '') {
      if (isOpen) return undefined;
      throw new Impossible(askForEnds(name, action));
    }
    if (id === MADE_POP_ID) {
      if (isOpen || known.kind === 'POP') return undefined;
      throw new Impossible({ code: 'POP_UNDEFINED' });
    }
    return { type, id: nameRecord(bench, type, id) };
  };
  const from = findEnd('FROM', cable.endA);
  const to = findEnd('TO', cable.endB);
  if (from === undefined && to === undefined) return;
  if (cable.key !== keyOf('Cables', CableId))
    throw new Impossible({ code: 'CABLE_ID_MISSING', values: { cable: name } });
  if (
    from?.type === 'KVz' &&
    to?.type === 'KVz' &&
    closesRing(bench, cable, keyOf('KVz', from.id), keyOf('KVz', to.id))
  ) {
    throw new Impossible({ code: 'CABLE_CLOSES_RING', values: { cable: name } });
  }

  const isWhole = action.fromId !== '' && action.toId !== '';
  const isPopKept = from?.type === 'PoP' && isPopType(connection?.text('FromType') ?? '');
  const ends = {
    ...(from && { FromType: isPopKept ? undefined : from.type, FromId: from.id }),
    ...(to && { ToType: to.type, ToId: to.id }),
  };
  if (connection === undefined) {
    bench.add('Connections', {
      CableId,
      ...ends,
      ConnectionType: action.connectionType,
      ReviewStatus: 'CONFIRMED',
    });
  } else {
    bench.set(connection, {
      ...ends,
      ...(isWhole && connection.text('ConnectionType') !== '' && { ConnectionType: action.connectionType }),
      ...(isWhole && needsReview(connection) && { ReviewStatus: 'CONFIRMED' }),
    });
  }
  // A cable runs one way only.
  for (const other of others) bench.clear(other);
  if (to?.type === 'KVz') followKvz(bench, cable, connection, { CableId, kvzId: to.id });
}

/** Asks for what is open of both. */
export function askForEnds(cable: string, { fromId, toId }: Pick<Action, 'fromId' | 'toId'>): Sentence {
  if (fromId === '' && toId === '') return { code: 'CABLE_ENDS_MISSING', values: { cable } };
  return { code: fromId === '' ? 'CABLE_START_MISSING' : 'CABLE_END_MISSING', values: { cable } };
}

/** The id by which connections name the object that a panel names. One without an id of its own gets it here. */
function nameRecord(bench: Workbench, type: Action['fromType'], id: string): string {
  const row = bench.record(type, id);
  const own = ownId(bench, row);
  bench.set(row, { [sheetColumns[type][0]]: own });
  return own;
}

/** Whether one gets back to the start of a cable by going on from its end. */
function closesRing({ model }: Workbench, { key }: ImportCable, from: string, to: string): boolean {
  const reached = new Set([to]);
  for (const place of reached) {
    for (const cable of model.cables) {
      if (cable.key !== key && cable.endA.key === place && cable.endB.kind === 'KVZ')
        reached.add(cable.endB.key);
    }
  }
  return from !== to && reached.has(from);
}

/** What is spliced onto a cable gets to the cabinet where it ends, also where both named one that doesn't exist. */
function followKvz(
  bench: Workbench,
  { endB }: ImportCable,
  former: Row<'Connections'> | undefined,
  { CableId, kvzId }: { readonly CableId: string; readonly kvzId: string },
): void {
  for (const splice of bench.rows('SpliceMap')) {
    const target = splice.text('TargetKvzId');
    const isSame = keyOf('KVz', target) === endB.key || (target !== '' && target === former?.text('ToId'));
    if (isSame && splice.text('OutgoingCableId') === CableId) bench.set(splice, { TargetKvzId: kvzId });
  }
}
