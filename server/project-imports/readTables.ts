import { fork } from 'node:child_process';
import { Refusal } from '../Refusal.ts';

/** A sheet of a workbook as it is. */
export interface Table {
  readonly name: string;
  /** What the filled cells show, by the numbers of their rows and columns; "" for a formula whose result isn't stored. */
  readonly rows: ReadonlyMap<number, TableRow>;
  readonly formulaCells: number;
}

export type TableRow = ReadonlyMap<number, string>;

export interface TableRequest {
  readonly bytes: Uint8Array;
  readonly sheetNames: readonly string[];
}

export type TableAnswer = { readonly tables: readonly Table[] } | { readonly code: string };

let lastRead: Promise<unknown> = Promise.resolve();

/** All sheets of a workbook; only those of these names with their cells. One workbook is read at a time. */
export function readTables(request: TableRequest): Promise<readonly Table[]> {
  const tables = lastRead.then(() => startReading(request));
  lastRead = tables.catch(() => undefined);
  return tables;
}

/**
 * A small file may unfold without end, and a thread that runs out of memory can take the server along: so a process of its
 * own reads it, with limits of time and memory.
 */
function startReading(request: TableRequest): Promise<readonly Table[]> {
  const reader = fork(new URL('./workbookProcess.mjs', import.meta.url), {
    serialization: 'advanced',
    execArgv: ['--max-old-space-size=512'],
    timeout: 20_000,
    killSignal: 'SIGKILL',
  });
  return new Promise((resolve, reject) => {
    reader.once('message', (answer: TableAnswer) => {
      if ('tables' in answer) resolve(answer.tables);
      else reject(new Refusal(422, answer.code));
    });
    reader.on('error', reject);
    // Unless it has answered before, a signal has stopped it at one of its limits.
    reader.once('exit', (code, signal) =>
      reject(signal ? new Refusal(422, 'ZIP_BOMB_DETECTED') : new Error(`The reader ended with ${code}.`)),
    );
    reader.send(request);
  });
}
