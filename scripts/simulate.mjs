import { spawnSync } from 'node:child_process';
import { ensureChromium, ensurePackages } from './prepare.mjs';

// Simulates random field work with random failures for about half an hour. `npm run simulate` tries 200 new seeds,
// `npm run simulate -- 7 12` repeats these two.
const wanted = process.argv.slice(2);
const first = Math.floor(Math.random() * 1e6);
const seeds = wanted.length > 0 ? wanted : Array.from({ length: 200 }, (_, number) => first + number);

ensurePackages();
ensureChromium();
const env = { ...process.env, SEEDS: seeds.join(), STEPS: process.env.STEPS ?? '300' };
// The simulated crews mostly wait, so there can be more workers than processor cores.
const options = ['e2e/offline/random.spec.ts', '--reporter=list', '--workers=150%'];
const { status } = spawnSync('npx', ['playwright', 'test', ...options], { stdio: 'inherit', env });
process.exit(status ?? 1);
