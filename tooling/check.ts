/*
 * Runs the checks side by side as shell commands and exits with 1 if one fails.
 */
import { exec } from 'node:child_process';

const CHECKS = {
  format: 'oxfmt --check',
  lint: 'oxlint',
  types: 'tsc',
  'dead code': 'knip --no-progress --cache',
  'list for production': 'node tooling/requests.ts --check',
};

function passes(name: string, command: string): Promise<boolean> {
  return new Promise((resolve) => {
    exec(command, { maxBuffer: 64 * 1024 * 1024 }, (error, output, errorOutput) => {
      console.log(error ? `✗ ${name}\n${output}${errorOutput}` : `✓ ${name}`);
      // A failure resolves to false instead of rejecting, so `Promise.all` waits for the other
      // checks and their output too.
      resolve(!error);
    });
  });
}

const outcomes = await Promise.all(Object.entries(CHECKS).map(([name, command]) => passes(name, command)));
process.exitCode = outcomes.every(Boolean) ? 0 : 1;
