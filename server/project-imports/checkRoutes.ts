import { groupBy } from '../../src/core/display/groupBy.ts';
import type { Reading } from './Reading.ts';
import type { Connection } from './readConnections.ts';

/** Connections by the key of their cable. */
type Connections = ReadonlyMap<string, Connection>;

/**
 * Swaps the ends of connections between two closures or two cabinets if only their second end is fed by the POP,
 * and reports them. Expects a connection for every cable.
 */
export function turnUpstream(reading: Reading, given: Connections): Connections {
  const connections = new Map(given);
  const leaving = groupBy([...given.values()], ({ endA }) => endA.key);
  const arriving = groupBy([...given], ([, { endB }]) => endB.key);
  const sources = [...leaving].flatMap(([key, [first]]) => (first?.endA.kind === 'POP' ? [key] : []));
  const fed = reach(sources, leaving);
  const open = [...given.values()].filter(({ isCertain }) => !isCertain);
  for (const key of fed) {
    for (const [cableKey, connection] of arriving.get(key) ?? []) {
      const { row, endA, endB, isCertain } = connection;
      if (!isCertain || endA.kind !== endB.kind || fed.has(endA.key)) continue;
      // A cable with an unknown end may feed this place, unless the cable itself begins there.
      if (open.some((other) => other.endA.key !== endA.key)) continue;
      const code = 'REVERSED_CONNECTION_ORIENTATION';
      reading.report({ severity: 'ERROR', code, row, column: 'FromId', objectKey: cableKey });
      connections.set(cableKey, { ...connection, endA: endB, endB: endA });
      for (const further of reach([endA.key], leaving)) fed.add(further);
    }
  }
  return connections;
}

/**
 * Reports cables that close a ring of cabinets, and cables from a cabinet that nothing feeds. The latter only if
 * all ends are known (`isWhole`), since a cable with an unknown end may feed the cabinet.
 */
export function checkLoops(reading: Reading, connections: Connections, isWhole: boolean): void {
  const fed = new Set([...connections.values()].map(({ endB }) => endB.key));
  const loops = new Map<string, Connection[]>();
  for (const [objectKey, connection] of connections) {
    const { row, endA, endB, type, isCertain } = connection;
    if (type !== 'KVZ_TO_KVZ' || !isCertain) continue;
    const place = { severity: 'ERROR', row, column: 'FromId', objectKey } as const;
    if (reach([endB.key], loops).has(endA.key)) {
      reading.report({ ...place, code: 'KVZ_LOOP_CYCLE_DETECTED' });
    } else if (isWhole && !fed.has(endA.key)) {
      reading.report({ ...place, code: 'KVZ_LOOP_BROKEN_CONTINUITY' });
    }
    loops.set(endA.key, [...(loops.get(endA.key) ?? []), connection]);
  }
}

/** Returns the objects that can be reached from the given ones along the cables that leave them. */
function reach(starts: readonly string[], leaving: ReadonlyMap<string, readonly Connection[]>): Set<string> {
  const reached = new Set(starts);
  for (const key of reached) {
    for (const { endB } of leaving.get(key) ?? []) reached.add(endB.key);
  }
  return reached;
}
