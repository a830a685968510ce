import { spawn } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { ensureBuild, ensureChromium, ensurePackages } from './prepare.mjs';

const unitReport = 'node_modules/.stamps/unit.json';
const roadReport = 'node_modules/.stamps/roads.json';

ensurePackages();
ensureChromium();
rmSync(unitReport, { force: true });
rmSync(roadReport, { force: true });

const checked = run('node', ['scripts/check.mjs']);
ensureBuild();
const isSound = await checked;
const isUnitSound = await run('npx', [
  'vitest',
  'run',
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=${unitReport}`,
]);
const isRoadSound = await run('npx', ['playwright', 'test'], { PLAYWRIGHT_JSON_OUTPUT_NAME: roadReport });

const unit = readReport(unitReport, (report) => [report.numPassedTests, report.numFailedTests]);
const roads = readReport(roadReport, (report) => [
  report.stats.expected + report.stats.flaky,
  report.stats.unexpected,
  report.stats.flaky,
]);
const stepsFailed = [isSound, isUnitSound, isRoadSound].filter((ok) => !ok).length;
if (roads[2] > 0) console.log(`${roads[2]} of the roads needed a second try: see "flaky" above.`);
if (!isSound) console.log('The types, the lint or the direction of imports need mending.');
console.log(`${unit[0] + roads[0]} passed, ${Math.max(unit[1] + roads[1], stepsFailed)} failed`);
process.exit(stepsFailed > 0 ? 1 : 0);

function run(command, args, env = {}) {
  return new Promise((resolve) => {
    const child = spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env } });
    child.on('exit', (code) => resolve(code === 0));
  });
}

function readReport(path, count) {
  return existsSync(path) ? count(JSON.parse(readFileSync(path, 'utf8'))) : [0, 0, 0];
}
