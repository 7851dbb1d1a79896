/*
 * Runs the unit tests and then the browser journeys, and prints one total for both. Each step runs
 * in a shell, and its exit status and the numbers from its JSON report go to `count`, which adds
 * them to the shared `totals`. A failed step does not stop the next one; the exit code is set from
 * the totals at the end.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { ensureChromium } from './chromium.ts';
import { canRunOldestChromium, OLDEST_CHROMIUM_SKIPPED } from './oldest-chromium.ts';
import { ensureWebKit, findMiniBrowser, WEBKIT_SKIPPED } from './webkit.ts';

const REPORTS = 'dist/reports';
const totals = { passed: 0, failed: 0 };

function run(command: string, environment: Record<string, string> = {}): boolean {
  // A command killed by a signal has the status null, which counts as failed.
  return spawnSync(command, { shell: true, stdio: 'inherit', env: { ...process.env, ...environment } }).status === 0;
}

/**
 * Gives undefined when the command ended before it wrote a report; `count` then falls back to
 * zeros.
 */
function readReport<Report>(name: string): Report | undefined {
  const file = `${REPORTS}/${name}`;
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
}

/** A step that ends badly counts as one failure at least, even when no test of it got to run. */
function count(succeeded: boolean, passed = 0, failed = 0): void {
  totals.passed += passed;
  // A crash without a report adds 1, a run with 3 failed tests adds 3.
  totals.failed += succeeded ? failed : Math.max(failed, 1);
}

function runUnitTests(): void {
  const succeeded = run(`vitest run --reporter=dot --reporter=json --outputFile=${REPORTS}/unit.json`);
  const report = readReport<{ numPassedTests: number; numFailedTests: number }>('unit.json');
  count(succeeded, report?.numPassedTests, report?.numFailedTests);
}

function runJourneys(): void {
  if (!canRunOldestChromium) console.log(OLDEST_CHROMIUM_SKIPPED);
  if (!findMiniBrowser()) console.log(WEBKIT_SKIPPED);
  const succeeded = run('npm run --silent test:e2e -- --reporter=dot,json', {
    PLAYWRIGHT_JSON_OUTPUT_FILE: `${REPORTS}/journeys.json`,
  });
  const report = readReport<{ stats: { expected: number; unexpected: number } }>('journeys.json');
  count(succeeded, report?.stats.expected, report?.stats.unexpected);
}

ensureChromium();
ensureWebKit();
// A report left by an earlier run would be counted if this run wrote none.
rmSync(REPORTS, { recursive: true, force: true });

if (process.argv.includes('--check')) count(run('npm run --silent check'));
runUnitTests();
runJourneys();

console.log(`\n${totals.passed} passed, ${totals.failed} failed`);
process.exitCode = totals.failed === 0 ? 0 : 1;
