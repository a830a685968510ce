import type { Reading } from './Reading.ts';
import type { Connection } from './readConnections.ts';

type Connections = ReadonlyMap<string, Connection>;

/**
 * Turns connections between two closures or two cabinets that were written against the light: only their end is fed
 * by the POP. Meant for a network whose every cable has its connection.
 */
export function turnUpstream(reading: Reading, given: Connections): Connections {
  const connections = new Map(given);
  for (;;) {
    const fed = findFed([...connections.values()]);
    const found = [...connections].find(
      ([, { endA, endB }]) => endA.kind === endB.kind && !fed.has(endA.key) && fed.has(endB.key),
    );
    if (found === undefined) return connections;
    const [cableKey, connection] = found;
    const { row, endA, endB } = connection;
    const code = 'REVERSED_CONNECTION_ORIENTATION';
    reading.report({ severity: 'ERROR', code, row, column: 'FromId', objectKey: cableKey });
    connections.set(cableKey, { ...connection, endA: endB, endB: endA });
  }
}

/** Reports cables between cabinets that nothing feeds, and the one that closes a ring. */
export function checkLoops(reading: Reading, connections: Connections): void {
  const fedKvzs = new Set([...connections.values()].map(({ endB }) => endB.key));
  const loops: Connection[] = [];
  for (const [objectKey, connection] of connections) {
    const { row, endA, endB, type } = connection;
    if (type !== 'KVZ_TO_KVZ') continue;
    const place = { severity: 'ERROR', row, column: 'FromId', objectKey } as const;
    if (reach(endB.key, loops).has(endA.key)) reading.report({ ...place, code: 'KVZ_LOOP_CYCLE_DETECTED' });
    else if (!fedKvzs.has(endA.key)) reading.report({ ...place, code: 'KVZ_LOOP_BROKEN_CONTINUITY' });
    loops.push(connection);
  }
}

function findFed(connections: readonly Connection[]): Set<string> {
  const sources = connections.flatMap(({ endA }) => (endA.kind === 'POP' ? [endA.key] : []));
  return new Set(sources.flatMap((source) => [...reach(source, connections)]));
}

/** Where one gets from an object by going down the cables. */
function reach(start: string, connections: readonly Connection[]): Set<string> {
  const reached = new Set([start]);
  for (const key of reached) {
    for (const { endA, endB } of connections) if (endA.key === key) reached.add(endB.key);
  }
  return reached;
}
