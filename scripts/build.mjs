import { execFileSync } from 'node:child_process';
import { ensurePackages } from './prepare.mjs';

ensurePackages();
execFileSync('npx', ['vite', 'build'], { stdio: 'inherit' });
