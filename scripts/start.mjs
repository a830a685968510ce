/*
 * Installs the packages, builds the client unless `--dev` is given, then runs the server as a
 * child process, passing on arguments, signals and the exit code.
 */
import { spawn } from 'node:child_process';
import { ensureBuild, ensurePackages } from './prepare.mjs';

const args = process.argv.slice(2);
ensurePackages();
if (!args.includes('--dev')) ensureBuild();

const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts', ...args], { stdio: 'inherit' });
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
server.on('exit', (code) => process.exit(code ?? 0));
