/*
 * Removes a WHMCS client in steps and keeps a log that the screen can follow. purge takes a ready
 * plan or reads one, checks if asked that the client is still overdue, then turns plan and ticked
 * steps into tasks and runs them one at a time. Each task reports a Result whose data is a note
 * for its log line. Services go first, then orders, then the client record, and the first failure
 * ends the run with the rest untouched.
 */
import { signal } from '@preact/signals';
import { daysBetween, today } from '#contract/calendar-day.ts';
import { hasStatus } from '#contract/hosting/billing.ts';
import type { ClientInvoice } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { fail, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { humanizeApiError } from '#features/hosting-billing/api-error.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { readClientWithLogins } from '../client/client-reads.ts';
import { connector } from '../frame/connector.ts';
import { serviceIdOf, serviceName } from '../frame/rules.ts';
import { buildPurgePlan, type PurgePlan } from './purge-plan.ts';

export const purgeSteps = vocabulary({
  terminate: ['Terminate live services', 'Sitisha huduma hai'],
  orders: ['Delete orders, with all their items', 'Futa oda na vyote vilivyomo'],
  client: ['Delete the client record', 'Futa rekodi ya mteja'],
  transactions: ['Delete its transactions with it', 'Futa na miamala yake'],
  users: ['Delete client-only logins with it', 'Futa na akaunti zake za kuingia'],
});
export type PurgeStep = (typeof purgeSteps.values)[number];

/** The other steps only say what else goes with the client record. */
export const removesAnything = (steps: PurgeStep[]) =>
  steps.some((step) => step === 'terminate' || step === 'orders' || step === 'client');

export interface Target {
  clientId: string;
  label: string;
  /**
   * Used as it is when given; without it purge reads the client and builds the plan itself.
   */
  plan?: PurgePlan;
  /** Whoever is overdue by fewer days by now is left out. */
  minDaysOverdue?: number;
}

/**
 * One request of a purge, held back until runTask calls it, so building the list sends nothing.
 */
interface Task {
  label: string;
  /** Its data is a note for the log. */
  run: () => Promise<Result<string>>;
}

export interface LogLine {
  text: string;
  /**
   * A task's line goes from run to ok or fail; left marks a client who was skipped as no longer
   * overdue.
   */
  state: 'run' | 'ok' | 'left' | 'fail';
}

/** The list that the client was picked from may be hours old, and they may have paid since. */
async function isStillOverdue(clientId: string, minDays: number, known?: ClientInvoice[]): Promise<Result<boolean>> {
  // Invoices that came with the plan save a request, even when the list is empty; only undefined
  // leads to a read, which asks for at most 200 rows.
  const invoices = known
    ? succeed(known)
    : await connector.rows('GET /whmcs-connector/clients/:clientId/invoices', 'invoices?', {
        params: { clientId },
        query: { limit: 200 },
      });
  // One matching invoice is enough. With minDays 90, an unpaid one due 90 days ago counts and one
  // due 89 days ago does not; an invoice without a due date is passed over.
  return mapResult(invoices, (rows) =>
    rows.some(
      ({ dueDate, ...invoice }) =>
        dueDate && hasStatus(invoice, 'unpaid', 'overdue') && daysBetween(dueDate, today()) >= minDays,
    ),
  );
}

/**
 * Gives the plan, or the failure of the read. The check on both lists has to come before
 * buildPurgePlan, whose defaults would turn a missing list into an empty one.
 */
export async function fetchPurgePlan(clientId: string): Promise<Result<PurgePlan>> {
  const client = await readClientWithLogins(clientId);
  // Taken as "no services", a reply without its lists would delete the client and leave them running.
  if (client.ok && !(client.data.services && client.data.domains))
    return fail(
      lang(
        'WHMCS did not say which services and domains this client has. Try again.',
        'WHMCS haikutaja huduma na vikoa vya mteja huyu. Jaribu tena.',
      ),
    );
  return mapResult(client, buildPurgePlan);
}

/**
 * The transactions and users steps take effect only here, as flags on the client's own delete
 * request. Ticked without the client step, they add no task to a purge.
 */
export function deleteClient(clientId: string, steps: PurgeStep[]) {
  const query = {
    deleteTransactions: steps.includes('transactions') || undefined,
    deleteUsers: steps.includes('users') || undefined,
  };
  return connector.call('DELETE /whmcs-connector/clients/:clientId', { params: { clientId }, query });
}

export const transactionsNote = (steps: PurgeStep[]) =>
  steps.includes('transactions')
    ? lang('transactions deleted', 'miamala imefutwa')
    : lang('transactions kept', 'miamala imebaki');

/**
 * Builds the tasks of all three kinds and then keeps those whose step is ticked.
 */
function purgeTasksFor({ clientId, label }: Target, plan: PurgePlan, steps: PurgeStep[]): Task[] {
  const terminations = plan.services.map((service): Task => {
    const serviceId = serviceIdOf(service);
    return {
      label: lang(
        `Terminate ${serviceName(service)} (service #${serviceId})`,
        `Sitisha ${serviceName(service)} (huduma #${serviceId})`,
      ),
      // An empty note leaves the log line as the bare label.
      run: async () =>
        mapResult(
          await connector.call('POST /whmcs-connector/services/:serviceId/action', {
            params: { serviceId },
            body: { action: 'terminate' },
          }),
          () => '',
        ),
    };
  });
  const deletions = plan.orders.map(({ number, items }): Task => ({
    label: lang(
      `Delete order #${number} (${counted(items.length, 'item')})`,
      `Futa oda #${number} (vitu ${items.length})`,
    ),
    run: async () =>
      mapResult(
        await connector.call('DELETE /whmcs-connector/orders/:orderId', { params: { orderId: String(number) } }),
        ({ revertedToPending }) =>
          revertedToPending
            ? lang('reverted to Pending, cancelled, deleted', 'imerudishwa kusubiri, imeghairiwa, imefutwa')
            : '',
      ),
  }));
  const record: Task = {
    label: lang(`Delete client ${label} (#${clientId})`, `Futa mteja ${label} (#${clientId})`),
    run: async () => mapResult(await deleteClient(clientId, steps), () => transactionsNote(steps)),
  };
  // This order is the order of the run. As purge stops at a failure, the client record is deleted
  // only after the ticked terminations and order deletions before it have succeeded.
  return [
    ...(steps.includes('terminate') ? terminations : []),
    ...(steps.includes('orders') ? deletions : []),
    ...(steps.includes('client') ? [record] : []),
  ];
}

/**
 * The log belongs to the returned purge and is not cleared between calls, so several clients
 * purged through one createPurge share a single running list.
 */
export function createPurge() {
  const log = signal<LogLine[]>([]);
  // Without a second argument the line is appended. Given an earlier log, it replaces whatever was
  // added since. A new array is assigned each time, because a signal notifies on assignment and
  // not on a push.
  const write = (line: LogLine, earlier = log.value) => (log.value = [...earlier, line]);

  async function runTask({ label, run }: Task): Promise<boolean> {
    // Kept from before the run line, so that the result takes that line's place. Tasks sharing a
    // log must therefore run in turn: a line written meanwhile by another would be dropped.
    const earlier = log.value;
    write({ text: label, state: 'run' });
    const result = await saveOnce(run);
    const note = result.ok ? result.data : humanizeApiError(result);
    write({ text: note ? `${label} — ${note}` : label, state: result.ok ? 'ok' : 'fail' }, earlier);
    return result.ok;
  }

  /** Stops at the first failure, so that no record goes while its service still runs. */
  async function purge(target: Target, steps: PurgeStep[]): Promise<boolean> {
    let { plan } = target;
    const { minDaysOverdue } = target;
    if (!plan) {
      const read = await fetchPurgePlan(target.clientId);
      if (!read.ok) {
        write({ text: `${target.label} — ${humanizeApiError(read)}`, state: 'fail' });
        return false;
      }
      plan = read.data;
    }
    // A limit that is missing or 0 skips the check. It comes before the tasks are built, so a
    // client who has paid loses nothing.
    if (minDaysOverdue) {
      const overdue = await isStillOverdue(target.clientId, minDaysOverdue, plan.invoices);
      if (!overdue.ok) {
        write({ text: `${target.label} — ${humanizeApiError(overdue)}`, state: 'fail' });
        return false;
      }
      if (!overdue.data) {
        const reason = lang(
          `left out, no longer overdue by ${minDaysOverdue} days`,
          `ameachwa, hajachelewa tena kwa siku ${minDaysOverdue}`,
        );
        write({ text: `${target.label} — ${reason}`, state: 'left' });
        // Being left out is no failure, so the caller gets true and has to look at the log to tell
        // it from a finished purge.
        return true;
      }
    }
    // Awaited one by one; started together, the record could go before a termination had failed.
    for (const task of purgeTasksFor(target, plan, steps)) if (!(await runTask(task))) return false;
    return true;
  }

  return { log, purge };
}
