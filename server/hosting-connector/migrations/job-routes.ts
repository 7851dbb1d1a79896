import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { documentDay, requiredText, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { domainOf } from '#contract/mail/account.ts';
import { sumBy } from '#contract/money.ts';
import { findOldAccount, oldMailboxes, opensWith } from '#server/outside/hosting/old-hosts.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { addressInput, oldAccountInput, requireDestination, secretText } from './destination.ts';
import { haltJob, type Job, jobs, restoreAccount, startJob } from './job-steps.ts';

const jobFields = { label: shortText, source: oldAccountInput, whmcsClientId: shortText };

const hostingJobInput = v.object({
  ...jobFields,
  accounts: v.pipe(v.array(v.object({ user: requiredText(), destinationUser: shortText })), v.nonEmpty()),
  options: v.object({ mode: shortText }),
});

const emailJobInput = v.object({
  ...jobFields,
  mailboxes: v.pipe(
    v.array(
      v.object({
        sourceEmail: addressInput,
        sourcePassword: secretText,
        destinationEmail: addressInput,
        destinationPassword: v.optional(secretText),
        quotaMb: v.optional(wholeNumber(0)),
      }),
    ),
    v.nonEmpty(),
  ),
  rewriteFromDomain: v.pipe(shortText, v.toLowerCase()),
  rewriteToDomain: v.pipe(shortText, v.toLowerCase()),
  destinationCpanelUser: shortText,
  options: v.object({
    skipFolders: v.array(shortText),
    skipAllMailFolder: v.boolean(),
    onlySince: documentDay,
    maxMessageBytes: wholeNumber(0),
    concurrency: wholeNumber(1),
    provisionDestinationMailboxes: v.boolean(),
    copyQuotas: v.boolean(),
    resetExistingDestinationPasswords: v.boolean(),
    resetSourceMailboxPasswords: v.boolean(),
  }),
});

const newTask = (index: number) => ({ taskId: String(index + 1), status: 'queued', log: [], copied: 0, skipped: 0 });

function viewOf({ jobId, label, createdAt, status, tasks }: Stored<Job>) {
  const counted = (wanted: string) => tasks.filter((task) => task.status === wanted).length;
  const totals = {
    tasks: tasks.length,
    tasksDone: counted('completed'),
    tasksFailed: counted('failed'),
    messagesCopied: sumBy(tasks, (task) => task.copied),
    messagesSkipped: sumBy(tasks, (task) => task.skipped),
  };
  return {
    job: { jobId, label, createdAt, status, totals },
    tasks: tasks.map((task) => ({
      taskId: task.taskId,
      name: task.name,
      status: task.status,
      log: task.log,
      canRestore: task.canRestore,
    })),
  };
}

function jobAtRest(context: TenantContext, jobId: string) {
  const job = jobs.get(context, jobId);
  return job.status === 'running' ? refuse(409, 'job_running', ['The job is running.', 'Kazi inaendelea.']) : job;
}

const createEmailJob = serve('POST /whmcs-connector/migrations/jobs/email', { body: emailJobInput }, (context) => {
  requireDestination(context);
  const {
    label,
    source,
    whmcsClientId: clientId,
    mailboxes,
    rewriteFromDomain,
    rewriteToDomain,
    destinationCpanelUser: destinationUser,
    options,
  } = context.body;
  const account = findOldAccount(context, source);
  const rewritten = (address: string) =>
    rewriteToDomain && domainOf(address) === rewriteFromDomain
      ? `${address.split('@')[0]}@${rewriteToDomain}`
      : address;
  const tasks = mailboxes.map(
    ({ sourceEmail, sourcePassword, destinationEmail, destinationPassword, quotaMb }, index) => ({
      ...newTask(index),
      name: sourceEmail,
      target: rewritten(destinationEmail),
      quotaMb,
      sealedPassword: destinationPassword ? context.secrets.seal(destinationPassword) : undefined,
      opens:
        account?.domain === domainOf(sourceEmail) ||
        opensWith(context, oldMailboxes.find(context, sourceEmail), sourcePassword),
    }),
  );
  const job = jobs.insert(context, {
    kind: 'email',
    label: label || source.domain,
    status: 'queued',
    domain: source.domain,
    clientId,
    destinationUser,
    options,
    tasks,
  });
  return {
    ...viewOf(startJob(context, job)),
    warnings: tasks
      .filter(({ opens }) => !opens)
      .map(({ name }) =>
        inBoth([
          `${name} does not open with the logins given.`,
          `${name} haifunguki kwa taarifa za kuingia ulizoweka.`,
        ]),
      ),
  };
});

export const jobRoutes = [
  serve('POST /whmcs-connector/migrations/jobs/hosting', { body: hostingJobInput }, (context) => {
    requireDestination(context);
    const { label, source, whmcsClientId: clientId, accounts, options } = context.body;
    const domain = source.domain.toLowerCase();
    const tasks = accounts.map(({ user, destinationUser }, index) => ({
      ...newTask(index),
      name: user,
      target: destinationUser || user,
      opens: Boolean(findOldAccount(context, { ...source, username: user })),
    }));
    return viewOf(
      jobs.insert(context, {
        kind: 'hosting',
        label: label || domain,
        status: 'queued',
        domain,
        clientId,
        mode: options.mode,
        tasks,
      }),
    );
  }),
  createEmailJob,

  serve('GET /whmcs-connector/migrations/jobs', (context) => ({
    jobs: jobs
      .latest(context, 200, { kind: context.query.kind === 'email' ? 'email' : 'hosting' })
      .map((job) => viewOf(job).job),
  })),

  serve('GET /whmcs-connector/migrations/jobs/:jobId', (context) => viewOf(jobs.get(context, context.params.jobId))),

  serve('DELETE /whmcs-connector/migrations/jobs/:jobId', (context) => {
    jobs.remove(context, jobAtRest(context, context.params.jobId).jobId);
    return { deleted: true };
  }),

  serve('POST /whmcs-connector/migrations/jobs/:jobId/start', (context) =>
    viewOf(startJob(context, jobAtRest(context, context.params.jobId))),
  ),

  serve('POST /whmcs-connector/migrations/jobs/:jobId/cancel', (context) => {
    const job = jobs.get(context, context.params.jobId);
    if (job.status !== 'running') refuse(409, 'job_not_running', ['The job is not running.', 'Kazi haiendelei.']);
    haltJob(context, job, 'cancelled');
    return { stopped: true };
  }),

  serve('POST /whmcs-connector/migrations/jobs/:jobId/tasks/:taskId/restore', (context) => {
    const job = jobs.get(context, context.params.jobId);
    const chosen =
      job.tasks.find(({ taskId, canRestore }) => canRestore && taskId === context.params.taskId) ??
      refuseAsMissing('backup');
    return viewOf(
      jobs.update(context, job.jobId, {
        tasks: job.tasks.map((task) => (task === chosen ? restoreAccount(context, job, task) : task)),
      }),
    );
  }),

  serve('GET /whmcs-connector/migrations/jobs/:jobId/credentials', (context) => ({
    credentials: jobs
      .get(context, context.params.jobId)
      .tasks.flatMap(({ target, sealedPassword }) =>
        sealedPassword ? [{ mailbox: target, destinationPassword: context.secrets.open(sealedPassword) }] : [],
      ),
  })),
];
