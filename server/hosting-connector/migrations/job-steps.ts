import { randomUUID } from 'node:crypto';
import { inBoth } from '#contract/both-languages.ts';
import type { EmailJobOptions, JobKind, MigrationTask } from '#contract/hosting/migration-requests.ts';
import { INBOX } from '#contract/mail/letter.ts';
import type { Words } from '#contract/wording.ts';
import { type ArrivingLetter, deliverLetter, hostLetters } from '#server/outside/hosting/letters.ts';
import { addFolder, addHostMailbox, hostMailboxes, setTruePassword } from '#server/outside/hosting/mailboxes.ts';
import { letterSize, oldMailboxes } from '#server/outside/hosting/old-hosts.ts';
import { addHostedService, hostedServices, mintPassword } from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { CONNECTOR } from '../connection.ts';
import { accountFor } from './destination.ts';

const LETTERS_PER_STEP = 25;

/** Tells the jobs of this run of the server from those that a restart cut off. */
const RUN_ID = randomUUID();

export interface Task extends MigrationTask {
  /** The address, or the cPanel user, on our server. */
  target: string;
  /** Whether the old host took the login. The login itself is not kept. */
  opens: boolean;
  copied: number;
  skipped: number;
  quotaMb?: number;
  /** Of a mailbox whose password this job made, or was told. */
  sealedPassword?: string | undefined;
}

export interface Job {
  jobId: string;
  kind: JobKind;
  label: string;
  status: string;
  runId?: string;
  tasks: Task[];
  clientId: string;
  domain: string;
  mode?: string;
  destinationUser?: string;
  options?: EmailJobOptions;
}

export const jobs = defineCollection<Job, 'jobId'>({
  ...CONNECTOR,
  name: 'hosting-migration-jobs',
  noun: 'job',
  idField: 'jobId',
});

const failTask = (reason: Words): never => refuse(422, 'task_failed', reason);

function isWanted(
  letter: ArrivingLetter,
  { skipFolders, skipAllMailFolder, onlySince, maxMessageBytes }: EmailJobOptions,
): boolean {
  const skipped = [...skipFolders, ...(skipAllMailFolder ? ['All Mail'] : [])].map((name) => name.toLowerCase());
  const fits = maxMessageBytes === 0 || letterSize(letter) <= maxMessageBytes;
  return fits && !skipped.includes((letter.folder ?? INBOX).toLowerCase()) && (letter.date ?? '') >= onlySince;
}

/** Makes the mailbox or resets its password, as the options ask, and answers a password that it made. */
function prepareMailbox(
  context: TenantContext,
  job: Job,
  { target: address, quotaMb, sealedPassword }: Task,
  options: EmailJobOptions,
) {
  const exists = hostMailboxes.find(context, address)?.serviceId;
  if (exists && (sealedPassword || !options.resetExistingDestinationPasswords)) return sealedPassword;
  const password = sealedPassword ? context.secrets.open(sealedPassword) : mintPassword();
  if (exists) {
    setTruePassword(context, address, password);
  } else {
    if (!options.provisionDestinationMailboxes)
      failTask(['The mailbox does not exist on our server.', 'Sanduku la barua halipo kwenye seva yetu.']);
    const { serviceId } =
      accountFor(context, address, job.destinationUser) ??
      failTask(['Our server has no account for this domain.', 'Seva yetu haina akaunti ya kikoa hiki.']);
    addHostMailbox(context, { address, password, serviceId, quotaMb: options.copyQuotas ? quotaMb : 0 });
  }
  return context.secrets.seal(password);
}

function copyLetters(context: TenantContext, job: Job, task: Task, options: EmailJobOptions): Task {
  const sealedPassword = prepareMailbox(context, job, task, options);
  const letters = oldMailboxes.get(context, task.name).letters.filter((letter) => isWanted(letter, options));
  const held = new Set(hostLetters.list(context, { mailbox: task.target }).map(({ content }) => content.messageId));
  const start = task.copied + task.skipped;
  const batch = letters.slice(start, start + LETTERS_PER_STEP);
  const missing = batch.filter(({ messageId }) => !held.has(messageId));
  for (const letter of missing) {
    const mailbox = hostMailboxes.get(context, task.target);
    if (letter.folder && !mailbox.folders.some(({ name }) => name === letter.folder))
      addFolder(context, mailbox, letter.folder);
    deliverLetter(context, task.target, letter);
  }
  const looked = start + batch.length;
  return {
    ...task,
    sealedPassword,
    copied: task.copied + missing.length,
    skipped: task.skipped + batch.length - missing.length,
    status: looked === letters.length ? 'completed' : 'running',
    log: [
      ...task.log,
      inBoth([
        `${looked} of ${letters.length} messages checked, ${missing.length} copied.`,
        `Barua ${looked} kati ya ${letters.length} zimekaguliwa, ${missing.length} zimenakiliwa.`,
      ]),
    ],
  };
}

export function restoreAccount(context: TenantContext, { domain, clientId }: Job, task: Task): Task {
  const isThere = hostedServices.list(context).some(({ domains }) => domains.includes(domain));
  if (!isThere)
    addHostedService(context, {
      clientId,
      name: inBoth(['Transferred account', 'Akaunti iliyohamishwa']),
      domains: [domain],
      username: task.target,
      status: 'Active',
    });
  return {
    ...task,
    status: 'completed',
    canRestore: false,
    log: [
      ...task.log,
      inBoth(
        isThere
          ? ['The account is on our server already.', 'Akaunti tayari iko kwenye seva yetu.']
          : [`Restored as ${task.target}.`, `Imerejeshwa kama ${task.target}.`],
      ),
    ],
  };
}

function stepTask(context: TenantContext, job: Job, task: Task): Task {
  if (!task.opens) failTask(['The old host refused the login.', 'Seva ya zamani imekataa akaunti hii.']);
  if (job.options) return copyLetters(context, job, task, job.options);
  if (job.mode === 'whm_transfer') return restoreAccount(context, job, task);
  return {
    ...task,
    status: 'completed',
    canRestore: true,
    log: [...task.log, inBoth(['The backup is on our server.', 'Nakala rudufu iko kwenye seva yetu.'])],
  };
}

function statusOf(tasks: Task[]): string {
  const failed = tasks.filter(({ status }) => status === 'failed').length;
  if (tasks.some(({ status }) => status === 'running')) return 'running';
  if (failed === 0) return 'completed';
  return failed === tasks.length ? 'failed' : 'completed_with_errors';
}

function stepJob(context: TenantContext, job: Job) {
  const tasks = job.tasks.map((task) => {
    let stepped = task;
    const refusal = task.status === 'running' && attempt(context, () => (stepped = stepTask(context, job, task)));
    return refusal ? { ...task, status: 'failed', log: [...task.log, refusal.message] } : stepped;
  });
  return jobs.update(context, job.jobId, { tasks, status: statusOf(tasks), runId: RUN_ID });
}

export function startJob(context: TenantContext, job: Job) {
  return stepJob(context, {
    ...job,
    tasks: job.tasks.map((task) => ({ ...task, status: 'running', copied: 0, skipped: 0, log: [] })),
  });
}

export function haltJob(context: TenantContext, job: Job, status: 'cancelled' | 'interrupted'): void {
  jobs.update(context, job.jobId, {
    status,
    tasks: job.tasks.map((task) => (task.status === 'running' ? { ...task, status } : task)),
  });
}

export function stepRunningJobs(context: TenantContext): void {
  for (const job of jobs.list(context, { status: 'running' })) {
    if (job.runId === RUN_ID) stepJob(context, job);
    else haltJob(context, job, 'interrupted');
  }
}
