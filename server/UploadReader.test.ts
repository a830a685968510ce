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
    process.send({ part: Date.now() });
    while (file === 'endless');
    // It would tell at length how it ran out of memory.
    if (file === 'huge') closeSync(2);
    const rows = [];
    while (file === 'huge') rows.push([rows.length]);
    if (file === 'refused') process.send({ refusal: 'NO_PLAN' });
    if (file === 'broken') process.exit(3);
    process.send({ part: Date.now() });
    process.send('DONE');
  });`,
);

// Time enough for a sound file on a busy machine.
const milliseconds = 8000;

it('reads one file after the other, whatever becomes of those before', async () => {
  const reader = new UploadReader<{ readonly file: string }, number>(pathToFileURL(script), {
    ...{ megabytes: 20, milliseconds },
    ...{ tooLarge: 'TOO_LARGE', tooSlow: 'TOO_SLOW' },
  });
  const files = ['sound', 'endless', 'huge', 'refused', 'broken', 'sound'];
  const reads = await Promise.allSettled(files.map((file) => reader.read({ file }, (time) => time)));
  const reasons = reads.map((read) => (read.status === 'rejected' ? (read.reason.code ?? 'Error') : 'read'));
  expect(reasons).toEqual(['read', 'TOO_SLOW', 'TOO_LARGE', 'NO_PLAN', 'Error', 'read']);
  const [first = [], last = []] = reads.flatMap((read) => (read.status === 'fulfilled' ? [read.value] : []));
  expect(last[0]).toBeGreaterThanOrEqual((first[1] ?? 0) + milliseconds);
});
