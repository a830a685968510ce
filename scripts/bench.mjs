import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { ensureChromium, ensurePackages } from './prepare.mjs';

// `npm run bench` runs all benchmarks, `npm run bench -- start` only bench/start.bench.ts.
const wanted = process.argv.slice(2);
const files = readdirSync('bench').filter((name) => name.endsWith('.bench.ts'));
const chosen = files.filter((name) => wanted.length === 0 || wanted.includes(name.replace('.bench.ts', '')));
if (chosen.length === 0) console.error(`Available benchmarks: ${files.join(', ')}`);

ensurePackages();
ensureChromium();
const missed = chosen.filter((name) => !measure(name));
for (const name of missed) {
  console.log(`\n${name} missed a limit. It runs again to rule out chance, but the result stays "missed":`);
  measure(name);
}
process.exit(missed.length > 0 || chosen.length === 0 ? 1 : 0);

function measure(name) {
  return spawnSync(process.execPath, ['--import', 'tsx', `bench/${name}`], { stdio: 'inherit' }).status === 0;
}
