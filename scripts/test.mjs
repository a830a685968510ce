/*
 * Runs the static checks, the unit tests and the end-to-end tests, then prints one summary and
 * exits with 1 if any of the three failed. The checks run in the background during the build and
 * the unit tests, and the end-to-end tests start when both are done. The runners also write JSON
 * reports: these supply the counts, while the exit codes of the processes decide about success.
 */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { ensureBuild, ensureChromium, ensurePackages } from './prepare.mjs';

// `npm test` runs all checks and tests. `npm test -- photos` runs the checks, and only the tests of that module.
const [module] = process.argv.slice(2);
if (module !== undefined && !existsSync(`src/${module}`)) {
  console.error(`There is no module src/${module}.`);
  process.exit(1);
}
const unitChoice = module === undefined ? [] : [`src/${module}/`, '--passWithNoTests'];
const endToEndChoice =
  module === undefined ? [] : ['--grep', `(^| )${module}/|@${module}( |$)`, '--pass-with-no-tests'];
const unitReport = 'node_modules/.stamps/unit.json';
const endToEndReport = 'node_modules/.stamps/end-to-end.json';

ensurePackages();
ensureChromium();
// Without this, a runner that stops before writing its report would be counted with the numbers of
// the previous run.
rmSync(unitReport, { force: true });
rmSync(endToEndReport, { force: true });

/**
 * Not awaited here, so that the checks run in parallel. `ensureBuild` blocks this process, but not
 * the child process.
 */
const checked = run('node', ['scripts/check.mjs']);
ensureBuild();
const unitOptions = ['--reporter=default', '--reporter=json', `--outputFile.json=${unitReport}`];
const isUnitSound = await run('npx', ['vitest', 'run', ...unitChoice, ...unitOptions], {
  LONG_TIMEOUTS: '1',
});
const isSound = await checked;
const isEndToEndSound = await run('npx', ['playwright', 'test', ...endToEndChoice], {
  PLAYWRIGHT_JSON_OUTPUT_NAME: endToEndReport,
});

const unit = readReport(unitReport, (report) => {
  printFailures(report);
  return [report.numPassedTests, report.numFailedTests];
});
const endToEnd = readReport(endToEndReport, (report) => [
  report.stats.expected + report.stats.flaky,
  report.stats.unexpected,
  report.stats.flaky,
]);
const stepsFailed = [isSound, isUnitSound, isEndToEndSound].filter((ok) => !ok).length;
if (endToEnd[2] > 0)
  console.log(`${endToEnd[2]} end-to-end tests only passed on the second attempt: see "flaky" above.`);
if (!isSound) console.log('Types, lint, format or imports between modules have errors: see above.');
// A failed step may have no failed test, for example a lint error or a runner that crashed. With 0
// failed tests and 1 failed step this prints "1 failed"; with 3 failed tests and 2 failed steps it
// prints "3 failed".
console.log(`${unit[0] + endToEnd[0]} passed, ${Math.max(unit[1] + endToEnd[1], stepsFailed)} failed`);
process.exit(stepsFailed > 0 ? 1 : 0);

/**
 * Resolves to false on a non-zero exit code, and also when a signal ended the process, because the
 * code is then null. A failed step therefore doesn't keep the later ones from running.
 */
function run(command, args, env = {}) {
  return new Promise((resolve) => {
    const child = spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env } });
    child.on('exit', (code) => resolve(code === 0));
  });
}

/** Repeats the failed unit tests at the end of the output, since the end-to-end tests would hide them. */
function printFailures({ testResults }) {
  for (const { name, message, assertionResults } of testResults) {
    if (message) console.log(`FAILED ${name}: ${message}`);
    for (const { status, fullName, duration, failureMessages } of assertionResults) {
      if (status !== 'failed') continue;
      const lines = (failureMessages[0] ?? '').split('\n').filter((line) => !line.includes('node_modules'));
      // The message of a browser test continues with the HTML of the whole page.
      const reason = lines.filter((line, at) => at < 8 || /^ +at .*:\d+\)?$/.test(line)).join('\n');
      console.log(`FAILED ${name}: ${fullName}, after ${Math.round(duration)} ms\n${reason}`);
    }
  }
}

/**
 * A missing report counts as zeros, and the exit code still marks the step as failed.
 */
function readReport(path, count) {
  return existsSync(path) ? count(JSON.parse(readFileSync(path, 'utf8'))) : [0, 0, 0];
}
