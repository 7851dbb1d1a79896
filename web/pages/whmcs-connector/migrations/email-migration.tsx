import { domainOf } from '#contract/mail/account.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { tell } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { splitList } from '../frame/rules.ts';
import { BLANK_JOB, JobFields, notCreated } from './job-fields.tsx';
import { Jobs, openMigrationJob } from './jobs.tsx';
import { MailboxFinder } from './mailbox-finder.tsx';
import { noteStarted, queue, waitingRows } from './mailbox-queue.ts';
import { emailAccount, migSourcePayload, noteAccountsUsed } from './old-account.tsx';
import { BYTES_PER_MB, type QueueRow } from './rules.ts';

const BLANK = {
  ...BLANK_JOB,
  rewriteFromDomain: '',
  rewriteToDomain: '',
  folders: '',
  onlySince: '',
  maxMegabytes: 0,
  concurrency: 2,
  skipAllMailFolder: true,
  provisionDestinationMailboxes: true,
  copyQuotas: true,
  resetExistingDestinationPasswords: false,
  resetSourceMailboxPasswords: false,
};

const switches = vocabulary({
  skipAllMailFolder: ['Skip the All Mail folder', 'Ruka folda ya All Mail'],
  provisionDestinationMailboxes: ['Create missing mailboxes', 'Unda masanduku yasiyokuwepo'],
  copyQuotas: ['Copy quotas', 'Nakili vikomo vya nafasi'],
  resetExistingDestinationPasswords: ['Reset passwords on our server', 'Badilisha manenosiri ya seva yetu'],
  resetSourceMailboxPasswords: ['Reset passwords on the old server', 'Badilisha manenosiri ya seva ya zamani'],
});

function queueProblem(): string | false {
  if (waitingRows().length > 0) return false;
  if (queue.value.length === 0)
    return lang('Find a mailbox first — the queue is empty.', 'Tafuta sanduku kwanza — foleni ni tupu.');
  return lang(
    'All mailboxes in the queue have been started. Find another one, or remove one and find it again.',
    'Masanduku yote kwenye foleni yameshaanzishwa. Tafuta lingine, au ondoa moja na ulitafute tena.',
  );
}

const moveOf = ({ note: _note, isReady: _isReady, isStarted: _isStarted, ...move }: QueueRow) => move;

async function createEmailJob(
  { label, whmcsClientId, rewriteFromDomain, rewriteToDomain, folders, maxMegabytes, ...options }: typeof BLANK,
  rows: QueueRow[],
) {
  const domains = rows.map(({ sourceEmail }) => domainOf(sourceEmail));
  const { address, ourUser, ourToken } = emailAccount.value;
  // It was looked up for one domain. Without it, the server finds each mailbox's account.
  const isNamed = domains.every((domain) => domain === (domainOf(address) || domains[0]));
  const body = {
    label,
    whmcsClientId,
    rewriteFromDomain,
    rewriteToDomain,
    source: migSourcePayload('email', domains[0]),
    mailboxes: rows.map(moveOf),
    destinationCpanelUser: isNamed ? ourUser.trim() : '',
    destinationApiToken: isNamed ? ourToken : '',
    createdByUserId: actingUserId(),
    options: {
      ...options,
      skipFolders: splitList(folders, ','),
      maxMessageBytes: Math.round(maxMegabytes * BYTES_PER_MB),
      concurrency: options.concurrency || BLANK.concurrency,
    },
  };
  const reply = await worded(connector.call('POST /whmcs-connector/migrations/jobs/email', { body }), notCreated());
  if (reply.ok) noteStarted(reply.data.tasks?.map(({ name }) => name) ?? [], rows);
  return reply;
}

/**
 * A password that was made here may have been handed on: such mailboxes go in a job of their own, which resets none. It
 * comes last, so that a save that stops halfway leaves nothing to reset.
 */
async function startMove(values: typeof BLANK) {
  const rows = waitingRows();
  const known = rows.filter((row) => row.destinationPassword);
  const others = rows.filter((row) => !row.destinationPassword);
  if (!values.resetExistingDestinationPasswords || known.length === 0) return createEmailJob(values, rows);
  const first = others.length > 0 ? await createEmailJob(values, others) : undefined;
  if (first && !first.ok) return first;
  const last = await createEmailJob({ ...values, resetExistingDestinationPasswords: false }, known);
  return mapResult(last, ({ job, tasks = [], warnings = [] }) => ({
    job: first?.data.job ?? job,
    tasks: [...(first?.data.tasks ?? []), ...tasks],
    warnings: [...(first?.data.warnings ?? []), ...warnings],
  }));
}

function Queue() {
  if (queue.value.length === 0) return null;
  return (
    <RecordList<QueueRow>
      heading={lang('Queue', 'Foleni')}
      source={queue.value}
      rowKey={(row) => row.sourceEmail}
      search={false}
      columns={[
        textColumn(WORDS.email(), (row) => row.sourceEmail, { strong: true }),
        badgeColumn(WORDS.status(), ({ note, isReady, isStarted }) =>
          isStarted
            ? { label: lang('started', 'limeanzishwa'), tone: 'info' }
            : { label: note, tone: isReady ? 'success' : 'neutral' },
        ),
        textColumn(lang('New password', 'Nenosiri jipya'), (row) => row.destinationPassword),
      ]}
      rowActions={(row) => [
        { label: WORDS.remove(), run: () => (queue.value = queue.value.filter((held) => held !== row)) },
      ]}
    />
  );
}

export function View() {
  const form = useForm({
    initial: BLANK,
    validate: queueProblem,
    submit: startMove,
    choice: () => [queue.value.map(moveOf), migSourcePayload('email'), emailAccount.value],
    onSaved({ job, tasks = [], warnings = [] }, sent) {
      noteAccountsUsed();
      const { resetExistingDestinationPasswords, resetSourceMailboxPasswords } = BLANK;
      form.reset({
        ...sent,
        ...BLANK_JOB,
        rewriteFromDomain: '',
        rewriteToDomain: '',
        resetExistingDestinationPasswords,
        resetSourceMailboxPasswords,
      });
      const started = lang(
        `Migration started for ${counted(tasks.length, 'mailbox', 'mailboxes')}.`,
        `Uhamishaji wa masanduku ${tasks.length} umeanza.`,
      );
      tell({ text: [started, ...warnings].join(' '), isWarning: warnings.length > 0 });
      openMigrationJob(job.jobId, 'email');
    },
  });
  useUnsavedGuard(() => form.dirty.value);
  const { fields } = form;
  return (
    <Screen id="tab-email-migration" title={lang('Email Migration', 'Uhamishaji wa Barua Pepe')}>
      <MailboxFinder />
      <Queue />
      <Card title={lang('The move', 'Uhamisho')}>
        <Form
          form={form}
          columns={4}
          footer={
            <Row>
              <SubmitButton of={form}>{lang('Start the migration', 'Anza uhamishaji')}</SubmitButton>
            </Row>
          }
        >
          <JobFields fields={fields} />
          <TextField field={fields.rewriteFromDomain} label={lang('Rewrite from domain', 'Badilisha kutoka kikoa')} />
          <TextField field={fields.rewriteToDomain} label={lang('Rewrite to domain', 'Badilisha kwenda kikoa')} />
          <TextField
            field={fields.folders}
            label={lang('Folders to skip', 'Folda za kuruka')}
            placeholder="Junk, Trash"
          />
          <DateField field={fields.onlySince} label={lang('Only since', 'Kuanzia tarehe')} />
          <NumberField field={fields.maxMegabytes} label={lang('Size limit (MB)', 'Kikomo cha ukubwa (MB)')} min={0} />
          <NumberField
            field={fields.concurrency}
            label={lang('Mailboxes at once', 'Masanduku kwa pamoja')}
            whole
            min={0}
          />
          {switches.values.map((key) => (
            <CheckboxField key={key} field={fields[key]} label={switches.label(key)} />
          ))}
        </Form>
      </Card>
      <Jobs kind="email" />
    </Screen>
  );
}
