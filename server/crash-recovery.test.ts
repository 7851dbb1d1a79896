/*
 * Kills a server process while it is taking invoices, then opens its data again and compares that
 * with what the server had acknowledged. The company is founded here and its database closed
 * before the child process starts, and the data is reopened only after the child has exited. The
 * two processes therefore never hold it open together.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { sumBy } from '#contract/money.ts';
import { accountTotals } from './ledger/balances.ts';
import { type ApiClient, createApiClient } from './platform/api-client.ts';
import { openBackend } from './platform/backend.ts';
import { foundCompany, signIn } from './platform/signed-in.ts';

const INVOICES = '/api/accounting/invoices';
const WRITES_BEFORE_THE_KILL = 40;

/**
 * Port 0 lets the system pick a free port, so the script has to print the address. With `--eval`
 * there is no script path, which makes `dataDir` the argument at index 1.
 */
const SERVE = `
  const { startServer } = await import(${JSON.stringify(new URL('start-server.ts', import.meta.url))});
  console.log((await startServer({ port: 0, dataDir: process.argv[1], webDir: process.argv[1] })).url);
`;

async function startInOwnProcess(dataDir: string, token: string) {
  const server = spawn(process.execPath, ['--input-type=module', '--eval', SERVE, dataDir]);
  onTestFinished(() => void server.kill('SIGKILL'));
  // The first output doubles as the sign that the server has started.
  const url = String(await once(server.stdout, 'data')).trim();
  const api = createApiClient(
    async (request) => {
      const { method, headers } = request;
      return fetch(url + new URL(request.url).pathname, { method, headers, body: await request.text() });
    },
    { authorization: `Bearer ${token}` },
  );
  return { server, api };
}

function issueInvoice(api: ApiClient): Promise<AccountingDocument> {
  // One line of 100,000 with 18% tax comes to 118,000, the figure used in the last check.
  const lines = [{ description: 'Delivery', quantity: 1, unitPrice: 100_000, taxRate: 0.18 }];
  return api.post(INVOICES, { customerName: 'Juma Builders', status: 'sent', lines });
}

it('keeps every acknowledged write, and a ledger that agrees with them, when killed in the middle of writing', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'vexla-'));
  onTestFinished(() => rmSync(dataDir, { recursive: true }));
  const before = await openBackend({ dataDir });
  const { token, tenantId, member } = foundCompany(before);
  before.services.db.close();

  const { server, api } = await startInOwnProcess(dataDir, token);
  const acknowledged: string[] = [];
  async function writeUntilKilled() {
    // The writers share one list, and an id enters it only after the server has answered. Whoever
    // sees it reach 40 kills the server while other writers may still be waiting for an answer.
    while (acknowledged.length < WRITES_BEFORE_THE_KILL) acknowledged.push((await issueInvoice(api)).invoiceId);
    server.kill('SIGKILL');
  }
  // Requests cut off by the kill reject, hence `allSettled`. The wait for `exit` is set up before
  // the writers start, so the event cannot be missed.
  await Promise.allSettled([once(server, 'exit'), ...Array.from({ length: 8 }, writeUntilKilled)]);

  const after = await openBackend({ dataDir });
  const owner = signIn(after, tenantId, member.userId);
  const { invoices } = await owner.api.get<{ invoices: AccountingDocument[] }>(INVOICES);
  const balances = accountTotals(owner.context).map(({ net }) => net / 100);
  after.services.db.close();

  // Extra invoices are allowed, since one may have been stored just before its answer was lost.
  expect(invoices.map(({ invoiceId }) => invoiceId)).toEqual(expect.arrayContaining(acknowledged));
  expect(sumBy(balances, (balance) => balance)).toBe(0);
  // The largest balance is that of the account which takes each invoice's full total: 42 invoices
  // would give 4,956,000. It is measured against the invoices found, so one stored without its
  // ledger entry would show.
  expect(Math.max(...balances)).toBe(invoices.length * 118_000);
});
