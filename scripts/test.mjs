import { spawn } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { ensureBuild, ensureChromium, ensurePackages } from './prepare.mjs';

// `npm test` tests everything, `npm test -- photos` types, lint, and the unit tests and roads of that room.
const [room] = process.argv.slice(2);
if (room !== undefined && !existsSync(`src/${room}`)) {
  console.error(`There is no room src/${room}.`);
  process.exit(1);
}
const unitChoice = room === undefined ? [] : [`src/${room}/`, '--passWithNoTests'];
const roadChoice =
  room === undefined ? [] : ['--grep', `(^| )${room}/|@${room}( |$)`, '--pass-with-no-tests'];
const unitReport = 'node_modules/.stamps/unit.json';
const roadReport = 'node_modules/.stamps/roads.json';

ensurePackages();
ensureChromium();
rmSync(unitReport, { force: true });
rmSync(roadReport, { force: true });

const checked = run('node', ['scripts/check.mjs']);
ensureBuild();
const isUnitSound = await run('npx', [
  'vitest',
  'run',
  ...unitChoice,
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=${unitReport}`,
]);
const isSound = await checked;
const isRoadSound = await run('npx', ['playwright', 'test', ...roadChoice], {
  PLAYWRIGHT_JSON_OUTPUT_NAME: roadReport,
});

const unit = readReport(unitReport, (report) => {
  tellFailures(report);
  return [report.numPassedTests, report.numFailedTests];
});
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

/** Once more at the end, where nobody has to look for them above the roads: how each begins, and its place. */
function tellFailures({ testResults }) {
  for (const { name, message, assertionResults } of testResults) {
    if (message) console.log(`FAILED ${name}: ${message}`);
    for (const { status, fullName, duration, failureMessages } of assertionResults) {
      if (status !== 'failed') continue;
      const lines = (failureMessages[0] ?? '').split('\n').filter((line) => !line.includes('node_modules'));
      // A browser test's message goes on with its whole page.
      const reason = lines.filter((line, at) => at < 8 || /^ +at .*:\d+\)?$/.test(line)).join('\n');
      console.log(`FAILED ${name}: ${fullName}, after ${Math.round(duration)} ms\n${reason}`);
    }
  }
}

function readReport(path, count) {
  return existsSync(path) ? count(JSON.parse(readFileSync(path, 'utf8'))) : [0, 0, 0];
}
