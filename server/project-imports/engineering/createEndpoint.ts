import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { ImportCable } from '../../../src/core/contracts/importModel.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { layPop, listPopCables } from './definePop.ts';
import { freeId } from './freeId.ts';

type Endpoint = NonNullable<ActionOf<'UPDATE_CABLE_TOPOLOGY'>['createEndpoint']>;

/** Adds the object at which a cable begins or ends, and returns the id by which connections refer to it. */
export function createEndpoint(
  bench: Workbench,
  { kind, number, address: Address, city: City, schachtId }: Endpoint,
  cable: ImportCable,
): string {
  if (number.trim() === '') throw new Impossible({ code: 'NEW_ENDPOINT_MISSING' });
  if (kind === 'PoP') {
    const [known] = bench.model.sourceMeta.popAutoCreated ? [] : bench.model.pops;
    if (known) throw new Impossible({ code: 'POP_EXISTS', values: { pop: known.designation } });
    return layPop(bench, {
      ...{ popNumber: number, physicalType: 'POP', address: Address, city: City, note: '' },
      linkCableIds: listPopCables(bench),
    }).popId;
  }
  const id = freeId(bench, kind);
  if (kind === 'KVz') {
    // In a cabinet, one cassette holds the fibres of one tube.
    bench.add('KVz', { KvzId: id, Number: number, Address, City, PlannedCassettes: cable.tubeCount });
    return id;
  }
  if (!schachtId) throw new Impossible({ code: 'SCHACHT_MISSING' });
  const SchachtId = bench.record('Schacht', schachtId).text('SchachtId');
  bench.add('Muffe', { MuffeId: id, SchachtId, Designation: number, MuffeType: 'BRANCHING' });
  return id;
}
