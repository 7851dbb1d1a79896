import { useSignal } from '@preact/signals';
import type { JobKind, MigrationJob, MigrationTask } from '#contract/hosting/migration-requests.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { usePolling } from '#core/time/polling.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { act, warn } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';

const POLL_MS = 4000;
const ENDED = new Set(['interrupted', 'failed', 'completed_with_errors', 'cancelled', 'completed']);

const statuses = vocabulary({
  queued: ['Queued', 'Inasubiri'],
  running: ['Running', 'Inaendelea', 'info'],
  completed: ['Completed', 'Imekamilika', 'success'],
  completed_with_errors: ['Completed with errors', 'Imekamilika na makosa', 'warning'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  cancelled: ['Stopped', 'Imesimamishwa'],
  interrupted: ['Interrupted', 'Imekatizwa', 'warning'],
});

const isUnderWay = (status: string | undefined) => status === 'running' || status === 'queued';
const jobName = (job: MigrationJob) => job.label || lang('Migration', 'Uhamishaji');

function JobProgress({ job, kind }: { job: MigrationJob; kind: JobKind }) {
  const { tasks = 0, tasksDone = 0, tasksFailed, messagesCopied = 0, messagesSkipped = 0 } = job.totals ?? {};
  const label =
    kind === 'email'
      ? lang(
          `${messagesCopied} copied · ${messagesSkipped} already there`,
          `${messagesCopied} zimenakiliwa · ${messagesSkipped} zilikuwepo`,
        )
      : lang(`${tasksDone} of ${tasks} done`, `${tasksDone} kati ya ${tasks} tayari`);
  return (
    <Progress
      label={label}
      value={tasksDone}
      max={tasks || 1}
      tone={tasksFailed ? 'danger' : 'success'}
      detail={tasksFailed ? lang(`${tasksFailed} failed`, `${tasksFailed} zimeshindwa`) : ' '}
    />
  );
}

function restoreMigrationTask(jobId: string, taskId: string) {
  return act({
    request: () =>
      connector.call('POST /whmcs-connector/migrations/jobs/:jobId/tasks/:taskId/restore', {
        params: { jobId, taskId },
      }),
    done: () =>
      lang(
        'Restore queued in WHM. Watch its own restore queue for the outcome.',
        'Urejeshaji umepangwa WHM. Fuatilia matokeo huko.',
      ),
    failed: lang('Could not queue the restore', 'Imeshindwa kupanga urejeshaji'),
  });
}

function Task({ jobId, taskId, name, status, log, canRestore }: MigrationTask & { jobId: string }) {
  const { tone, label } = statuses.look(status);
  return (
    <Card
      title={name}
      actions={<Badge tone={tone}>{label}</Badge>}
      footer={
        canRestore && (
          <Button size="small" onClick={() => restoreMigrationTask(jobId, taskId)}>
            {WORDS.restore()}
          </Button>
        )
      }
    >
      {log.map((line) => (
        <Text key={line} block size="small">
          {line}
        </Text>
      ))}
    </Card>
  );
}

function Credentials({ jobId }: { jobId: string }) {
  const shown = useSignal<{ mailbox: string; destinationPassword: string }[]>([]);

  async function show() {
    const reply = await act({
      request: () => connector.call('GET /whmcs-connector/migrations/jobs/:jobId/credentials', { params: { jobId } }),
      failed: lang('Could not read the passwords', 'Imeshindwa kusoma manenosiri'),
    });
    shown.value = reply?.credentials ?? [];
    if (reply && shown.value.length === 0)
      warn(
        lang(
          'No minted passwords on this job — the destination mailboxes already had their own.',
          'Kazi hii haikuunda manenosiri — masanduku yalikuwa na yao.',
        ),
      );
  }

  if (shown.value.length === 0)
    return (
      <Row>
        <Button onClick={show}>{lang('Show passwords', 'Onyesha manenosiri')}</Button>
      </Row>
    );
  return (
    <Card
      title={lang('Destination mailbox passwords', 'Manenosiri ya masanduku mapya')}
      description={lang(
        'This is the only copy — give these to the client with their new mail settings.',
        'Hii ndiyo nakala pekee — mpe mteja pamoja na mipangilio mipya.',
      )}
    >
      <Facts
        layout="rows"
        facts={shown.value.map(({ mailbox, destinationPassword }) => ({
          label: mailbox,
          value: <code>{destinationPassword}</code>,
        }))}
      />
    </Card>
  );
}

function JobDrawer({ jobId, kind }: { jobId: string; kind: JobKind }) {
  const view = connector.useResource('GET /whmcs-connector/migrations/jobs/:jobId', { params: { jobId } });
  const status = view.data?.job.status;

  /** A look that gets no answer leaves the progress as it is, and the next one is made all the same. */
  async function look() {
    const seen = await view.reload({ quietly: true });
    if (seen.ok && !isUnderWay(seen.data.job.status)) announceChanges('/whmcs-connector/migrations/jobs');
  }
  usePolling(look, isUnderWay(status) && POLL_MS);
  return (
    <Drawer
      title={view.data ? jobName(view.data.job) : lang('Job', 'Kazi')}
      description={status && statuses.look(status).label}
    >
      <Loaded resource={view} failed={lang('Could not load the job', 'Imeshindwa kupakia kazi')}>
        {({ job, tasks = [] }) => (
          <Stack>
            <JobProgress job={job} kind={kind} />
            {tasks.map((task) => (
              <Task key={task.taskId} jobId={jobId} {...task} />
            ))}
            {kind === 'email' && <Credentials jobId={jobId} />}
          </Stack>
        )}
      </Loaded>
    </Drawer>
  );
}

export const openMigrationJob = (jobId: string, kind: JobKind) =>
  void openDialog(() => <JobDrawer jobId={jobId} kind={kind} />);

export async function startMigrationJob(jobId: string, kind: JobKind) {
  const started = await act({
    request: () => connector.call('POST /whmcs-connector/migrations/jobs/:jobId/start', { params: { jobId } }),
    done: () =>
      lang('Job started. It keeps running even if you leave this page.', 'Kazi imeanza. Itaendelea hata ukiondoka.'),
    failed: lang('Could not start the job', 'Imeshindwa kuanzisha kazi'),
  });
  if (started) openMigrationJob(jobId, kind);
}

export function cancelMigrationJob(jobId: string) {
  return act({
    request: () => connector.call('POST /whmcs-connector/migrations/jobs/:jobId/cancel', { params: { jobId } }),
    done: () => ({
      isWarning: true,
      text: lang(
        'Stopping — the message in flight finishes first. Whatever has already been copied stays.',
        'Inasimama baada ya barua inayonakiliwa. Zilizonakiliwa zinabaki.',
      ),
    }),
    failed: lang('Could not stop the job', 'Imeshindwa kusimamisha kazi'),
  });
}

export function deleteMigrationJob(jobId: string) {
  return act({
    ask: {
      title: lang('Delete this job?', 'Futa kazi hii?'),
      message: lang(
        'This removes the job and its log. Nothing already copied to the destination is touched.',
        'Kazi na kumbukumbu zake zinafutwa. Vilivyonakiliwa haviguswi.',
      ),
      okText: WORDS.delete(),
      danger: true,
    },
    request: () => connector.call('DELETE /whmcs-connector/migrations/jobs/:jobId', { params: { jobId } }),
    done: () => lang('Job deleted.', 'Kazi imefutwa.'),
    failed: lang('Could not delete it', 'Imeshindwa kuifuta'),
  });
}

export function Jobs({ kind }: { kind: JobKind }) {
  const jobs = connector.useList('GET /whmcs-connector/migrations/jobs', 'jobs?', { query: { kind } });
  const anyUnderWay = jobs.data?.some(({ status }) => isUnderWay(status)) ?? false;
  usePolling(() => jobs.reload({ quietly: true }), anyUnderWay && POLL_MS);
  const sizeOf = (count = 0) =>
    kind === 'email'
      ? lang(counted(count, 'mailbox', 'mailboxes'), `masanduku ${count}`)
      : lang(counted(count, 'account'), `akaunti ${count}`);
  return (
    <RecordList<MigrationJob>
      heading={lang('Jobs', 'Kazi')}
      source={jobs}
      rowKey={({ jobId }) => jobId}
      search={false}
      empty={lang('No jobs yet.', 'Bado hakuna kazi.')}
      failed={lang('Could not load jobs', 'Imeshindwa kupakia kazi')}
      columns={[
        textColumn(lang('Job', 'Kazi'), jobName, { strong: true, detail: (job) => sizeOf(job.totals?.tasks) }),
        dateColumn(WORDS.date(), (job) => job.createdAt, { withTime: true, phone: 'hidden' }),
        badgeColumn(WORDS.status(), ({ status }) => statuses.look(status)),
        { header: lang('Progress', 'Maendeleo'), phone: 'wide', cell: (job) => <JobProgress job={job} kind={kind} /> },
      ]}
      rowActions={({ jobId, status }) => [
        { label: WORDS.open(), run: () => openMigrationJob(jobId, kind) },
        status === 'running'
          ? { label: lang('Stop', 'Simamisha'), run: () => cancelMigrationJob(jobId) }
          : {
              label: ENDED.has(status) ? lang('Run again', 'Endesha tena') : lang('Start', 'Anza'),
              run: () => startMigrationJob(jobId, kind),
            },
        status !== 'running' && { label: WORDS.delete(), danger: true, run: () => deleteMigrationJob(jobId) },
      ]}
    />
  );
}
