import { spawnSync } from 'node:child_process';
import { findDuplicateNames, findForbiddenImports } from './checkModuleBoundaries.mjs';
import { ensurePackages } from './prepare.mjs';

ensurePackages();
const types = spawnSync('npx', ['tsc', '-p', '.'], { stdio: 'inherit' });
const lint = spawnSync('npx', ['biome', 'check', '--error-on-warnings', '.'], { stdio: 'inherit' });
const forbidden = findForbiddenImports();
for (const line of forbidden) console.error(`Forbidden import between modules: ${line}`);
const doubled = findDuplicateNames();
for (const line of doubled) console.error(`Duplicate export: ${line}`);
process.exit(types.status || lint.status || (forbidden.length + doubled.length > 0 ? 1 : 0));
