/*
 * Runs UploadReader with a small script, written to a temporary folder, that behaves as the name
 * of the file in its message says: it spins, fills the memory, refuses, exits early or answers
 * properly. The first test checks the outcome of each case while one process hangs, the second how
 * aborted requests make way for a waiting one.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, expect, it } from 'vitest';
import { UploadReader } from './UploadReader.ts';

const folder = mkdtempSync(join(tmpdir(), 'reader-'));
afterAll(() => rmSync(folder, { recursive: true }));

const script = join(folder, 'script.mjs');
writeFileSync(
  script,
  `import { closeSync } from 'node:fs';
  process.once('message', ({ file }) => {
    process.send({ part: 1 });
    while (file === 'endless');
    // Suppresses the long report about running out of memory.
    if (file === 'huge') closeSync(2);
    const rows = [];
    while (file === 'huge') rows.push([rows.length]);
    while (file === 'unfolding') rows.push(Buffer.alloc(1e6, 1));
    if (file === 'refused') process.send({ refusal: 'NO_PLAN' });
    if (file === 'broken') process.exit(3);
    process.send({ part: 2 });
    process.send('DONE');
  });`,
);

// The default is long enough for a valid file on a busy machine.
function makeReader(milliseconds = 8000) {
  return new UploadReader<{ readonly file: string }, number>(pathToFileURL(script), {
    ...{ megabytes: 100, milliseconds },
    ...{ tooLarge: 'TOO_LARGE', tooSlow: 'TOO_SLOW' },
  });
}

it('reads other files while one uses up its time limit, whatever their outcome', async () => {
  const reader = makeReader();
  const ended: string[] = [];
  const read = async (file: string) => {
    // A rejection becomes its code. The error for a process that exits by itself has none, so
    // 'broken' gives 'Error'.
    const result = await reader.read({ file }).catch(({ code = 'Error' }) => code);
    ended.push(file);
    return result;
  };
  const files = ['endless', 'huge', 'unfolding', 'refused', 'broken', 'sound'];
  const results = await Promise.all(files.map(read));
  expect(results).toEqual(['TOO_SLOW', 'TOO_LARGE', 'TOO_LARGE', 'NO_PLAN', 'Error', [1, 2]]);
  // Three files are read at once. 'endless' keeps one place until its time is up, and the other
  // five pass through the remaining two.
  expect(ended.at(-1)).toBe('endless');
});

it('reads the next file as soon as the request for another one is aborted', async () => {
  const reader = makeReader(600_000); // Longer than the timeout of this test.
  const leaving = new AbortController();
  // Three of these start and two wait, so 'sound' is sixth in line and can only start once places
  // are handed on.
  const left = Array.from({ length: 5 }, () => reader.read({ file: 'endless' }, leaving.signal));
  const next = reader.read({ file: 'sound' });
  setTimeout(() => leaving.abort(), 300);
  const outcomes = await Promise.allSettled(left);
  expect(outcomes.map(({ status }) => status)).toEqual(left.map(() => 'rejected'));
  expect(await next).toEqual([1, 2]);
});
