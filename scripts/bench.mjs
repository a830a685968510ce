import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { ensureChromium, ensurePackages } from './prepare.mjs';

// `npm run bench` measures everything, `npm run bench -- start` only what bench/start.bench.ts does.
const attempts = 3;
const wanted = process.argv.slice(2);
const files = readdirSync('bench').filter((name) => name.endsWith('.bench.ts'));
const chosen = files.filter((name) => wanted.length === 0 || wanted.includes(name.replace('.bench.ts', '')));
if (chosen.length === 0) console.error(`There are: ${files.join(', ')}`);

ensurePackages();
ensureChromium();
const missed = chosen.filter((name) => !isReached(name));
if (missed.length > 0) console.error(`Missed ${attempts} times: ${missed.join(', ')}`);
process.exit(missed.length > 0 || chosen.length === 0 ? 1 : 0);

/** What else the machine does can spoil a measure, so a miss counts only when it comes again each time. */
function isReached(name) {
  for (let attempt = 1; attempt <= attempts; attempt += 1) {
    if (attempt > 1) console.log(`${name} once more, attempt ${attempt} of ${attempts}:`);
    const { status } = spawnSync(process.execPath, ['--import', 'tsx', `bench/${name}`], {
      stdio: 'inherit',
    });
    if (status === 0) return true;
  }
  return false;
}
