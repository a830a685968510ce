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

/** Connects a cable to other objects, one of which may be created here. */
export function changeRoute(bench: Workbench, row: Row<'Cables'>, cable: ImportCable, action: Action): void {
  const name = row.text('Designation');
  const CableId = row.text('CableId');
  const [connection, ...others] = bench.rows('Connections').filter((own) => own.text('CableId') === CableId);
  const idOf = findIds(bench.model);
  /** Returns undefined if an open end stays open, or if the end stays at the automatically created POP. */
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
  // A cable has only one connection.
  for (const other of others) bench.clear(other);
  if (to?.type === 'KVz') followKvz(bench, cable, connection, { CableId, kvzId: to.id });
}

/** Asks the user for the missing end of a cable, or for both. */
export function askForEnds(cable: string, { fromId, toId }: Pick<Action, 'fromId' | 'toId'>): Sentence {
  if (fromId === '' && toId === '') return { code: 'CABLE_ENDS_MISSING', values: { cable } };
  return { code: fromId === '' ? 'CABLE_START_MISSING' : 'CABLE_END_MISSING', values: { cable } };
}

/**
 * Returns the id by which connections refer to an object that a panel has selected. Assigns an id to objects
 * without one.
 */
function nameRecord(bench: Workbench, type: Action['fromType'], id: string): string {
  const row = bench.record(type, id);
  const own = ownId(bench, row);
  bench.set(row, { [sheetColumns[type][0]]: own });
  return own;
}

/** Whether the cables that leave the end of this cable lead back to its start. */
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

/**
 * Updates the target cabinet of the splices onto a cable, also if splices and connection named one that doesn't
 * exist.
 */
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
