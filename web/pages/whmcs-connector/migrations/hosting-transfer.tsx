import { signal } from '@preact/signals';
import type { BackupArchive } from '#contract/hosting/migration-requests.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { act, tell } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { domainLabel } from '../frame/fields.tsx';
import { BLANK_JOB, JobFields, notCreated } from './job-fields.tsx';
import { Jobs, openMigrationJob } from './jobs.tsx';
import {
  findFirst,
  leaveTransferDomain,
  migSourcePayload,
  OldHostLinks,
  OldLoginFields,
  noteAccountsUsed,
  noteServed,
  transferAccount,
  transferFields,
} from './old-account.tsx';

const DEFAULTS = { ftpPort: 21, transferThreads: 2, restoreThreads: 2 };
const BLANK = {
  ...BLANK_JOB,
  ...DEFAULTS,
  destinationUser: '',
  archivePath: '',
  mode: 'copy_backup',
  ftpTls: 'prefer',
  destinationDirectory: '',
  unrestrictedRestore: false,
  skipHomedir: false,
  skipDatabases: false,
  skipBandwidthData: false,
  copyResellerPrivileges: false,
  backupTransport: 'scp',
  backupRemoteDirectory: '',
  notifyEmail: '',
};

const modes = vocabulary({
  copy_backup: ['Copy the backup across', 'Nakili nakala iliyopo'],
  backup_restore: ['Ask the old cPanel to build a backup', 'Omba cPanel ya zamani itengeneze nakala'],
  whm_transfer: ['Start the WHM transfer', 'Anza uhamisho wa WHM'],
});
const whmSwitches = vocabulary({
  unrestrictedRestore: ['Unrestricted restore', 'Rejesha bila vizuizi'],
  skipHomedir: ['Skip the home directory', 'Ruka folda ya nyumbani'],
  skipDatabases: ['Skip databases', 'Ruka hifadhidata'],
  skipBandwidthData: ['Skip bandwidth data', 'Ruka takwimu za data'],
  copyResellerPrivileges: ['Copy reseller privileges', 'Nakili haki za muuzaji'],
});

const found = signal<{ domain: string; backups: BackupArchive[] } | undefined>(undefined);
const backups = () => (found.value?.domain === transferAccount.value.domain ? found.value.backups : []);

async function findAccount(): Promise<BackupArchive[]> {
  const { domain } = transferAccount.value;
  const account = await act({
    request: () =>
      connector.call('POST /whmcs-connector/migrations/source/account', { body: migSourcePayload('transfer') }),
    done: ({ username, backups: { length } }) =>
      lang(`Found ${username}. Backups: ${length}.`, `${username} amepatikana. Nakala: ${length}.`),
    failed: lang('Could not find the account', 'Akaunti haikupatikana'),
  });
  if (!account || domain !== transferAccount.value.domain) return [];
  found.value = { domain, backups: account.backups };
  transferFields.username.value = account.username;
  noteServed('transfer');
  return account.backups;
}

function createHostingJob({ label, whmcsClientId, destinationUser, archivePath, ...options }: typeof BLANK) {
  const user = transferAccount.value.username.trim();
  if (!user) return findFirst();
  const archive = backups().find(({ path }) => path === archivePath);
  const body = {
    label,
    whmcsClientId,
    source: migSourcePayload('transfer'),
    createdByUserId: actingUserId(),
    accounts: [
      {
        user,
        destinationUser: destinationUser.trim() || user,
        sourcePassword: transferAccount.value.password,
        archivePath: archive?.path,
        archiveName: archive?.name,
        archiveBytes: archive?.sizeBytes,
      },
    ],
    options: {
      ...options,
      ftpPort: options.ftpPort || DEFAULTS.ftpPort,
      transferThreads: options.transferThreads || DEFAULTS.transferThreads,
      restoreThreads: options.restoreThreads || DEFAULTS.restoreThreads,
    },
  };
  return worded(connector.call('POST /whmcs-connector/migrations/jobs/hosting', { body }), notCreated());
}

function ModeFields({ fields }: { fields: Fields<typeof BLANK> }) {
  const directory = lang('Destination directory', 'Folda ya kupokelea');
  if (fields.mode.value === 'whm_transfer')
    return (
      <>
        <NumberField
          field={fields.transferThreads}
          label={lang('Transfer threads', 'Njia za kuhamisha')}
          whole
          min={0}
        />
        <NumberField field={fields.restoreThreads} label={lang('Restore threads', 'Njia za kurejesha')} whole min={0} />
        {whmSwitches.values.map((key) => (
          <CheckboxField key={key} field={fields[key]} label={whmSwitches.label(key)} />
        ))}
      </>
    );
  if (fields.mode.value === 'backup_restore')
    return (
      <>
        <SelectField
          field={fields.backupTransport}
          label={lang('Transport', 'Njia ya kutuma')}
          options={['scp', 'ftp', 'passiveftp']}
        />
        <TextField field={fields.backupRemoteDirectory} label={directory} />
        <TextField field={fields.notifyEmail} label={lang('Notify when done', 'Mjulishe ikiisha')} type="email" />
      </>
    );
  return (
    <>
      <SelectField
        field={fields.archivePath}
        label={lang('Backup archive', 'Nakala')}
        placeholder={backups().length === 0 ? findFirst() : undefined}
        options={backups().map(({ path, name, sizeBytes }) => ({
          value: path,
          label: `${name} (${formatFileSize(sizeBytes)})`,
        }))}
      />
      <TextField field={fields.destinationDirectory} label={directory} />
      <NumberField field={fields.ftpPort} label={lang('FTP port', 'Mlango wa FTP')} whole ungrouped min={0} />
      <SelectField
        field={fields.ftpTls}
        label="FTP TLS"
        options={[
          { value: 'prefer', label: lang('When offered', 'Ikiwepo') },
          { value: 'require', label: lang('Always', 'Daima') },
          { value: 'off', label: lang('Never', 'Kamwe') },
        ]}
      />
    </>
  );
}

export function View() {
  const form = useForm({
    initial: BLANK,
    submit: createHostingJob,
    choice: () => migSourcePayload('transfer'),
    onSaved({ job }, sent) {
      noteAccountsUsed();
      // The next account must not be moved onto this one's.
      form.reset({ ...sent, ...BLANK_JOB, destinationUser: '', archivePath: backups()[0]?.path ?? '' });
      tell(lang('Job created. Start it when you are ready.', 'Kazi imeundwa. Ianzishe ukiwa tayari.'));
      openMigrationJob(job.jobId, 'hosting');
    },
  });
  useUnsavedGuard(() => form.dirty.value);
  const { fields } = form;

  function leaveDomain() {
    if (leaveTransferDomain()) form.prefill({ ...BLANK_JOB, destinationUser: '' });
  }

  async function chooseBackup() {
    const found = await findAccount();
    if (found[0] && !found.some(({ path }) => path === fields.archivePath.value))
      form.prefill({ archivePath: found[0].path });
  }

  return (
    <Screen id="tab-hosting-transfer" title={lang('cPanel Transfer', 'Uhamisho wa cPanel')}>
      <Card title={lang('The old account', 'Akaunti ya zamani')}>
        <Stack>
          <FormGrid columns={3}>
            <TextField field={transferFields.domain} label={domainLabel()} onBlur={leaveDomain} />
            <TextField field={transferFields.host} label={lang('Old server', 'Seva ya zamani')} />
            <OldLoginFields fields={transferFields} />
          </FormGrid>
          <Row>
            <Button onClick={chooseBackup}>{lang('Find the account', 'Tafuta akaunti')}</Button>
            <OldHostLinks section="transfer" />
          </Row>
        </Stack>
      </Card>
      <Card title={lang('The move', 'Uhamisho')}>
        <Form
          form={form}
          columns={3}
          footer={
            <Row>
              <SubmitButton of={form}>{modes.look(fields.mode.value).label}</SubmitButton>
            </Row>
          }
        >
          <RadioField field={fields.mode} label={lang('Method', 'Njia')} wide options={modes.options()} />
          <JobFields fields={fields} />
          <TextField
            field={fields.destinationUser}
            label={lang('Username on our server', 'Mtumiaji kwenye seva yetu')}
          />
          <ModeFields fields={fields} />
        </Form>
      </Card>
      <Jobs kind="hosting" />
    </Screen>
  );
}
