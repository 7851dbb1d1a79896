/*
 * Shows a connected drive: its state, the buttons that act on it, the list of backups and the
 * schedule form. Each action goes through `runRequest`, which yields a boolean, and the callback
 * to the panel runs only when that is true. The settings may be missing while the rest is known;
 * then the pause button and the form give way to a warning. Pausing and the schedule are saved
 * through one request but in separate bodies, so neither overwrites the other.
 */
import { CloudUpload, Pause, Play, Unplug } from 'lucide-preact';
import type { BackupSettings, DriveBackup, DriveStats } from '#contract/backup/drive-backup.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import type { Resource } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { dateColumn, numberColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { disconnectDrive, readBackupSettings, saveBackupSettings, startBackup } from './drive-requests.ts';
import { driveStatus } from './drive-status.ts';

interface ConnectedDriveProps {
  stats: DriveStats;
  /** Without them there is nothing to change: what they hold must not be saved over. */
  settings: Partial<BackupSettings> | undefined;
  /**
   * A resource and not plain rows, so the list loads and fails by itself while the rest of the
   * screen stays usable.
   */
  backups: Resource<DriveBackup[]>;
  onChanged: () => unknown;
  onStarted: () => unknown;
  onRestore: (timestamp: string) => unknown;
  onDisconnected: () => unknown;
}

/** The server's reason when it gave one, else these words, a network failure included. */
const reasonOr = (text: string) => ({ fallback: text, unreachable: text });

/**
 * Pausing asks first, because no new recovery point is made in the meantime. Resuming passes no
 * question.
 */
function setPaused(paused: boolean): Promise<boolean> {
  const question = lang(
    'Pause automatic backups?\n\nUntil you resume, no copy of your data will be uploaded to your Google Drive. If your live database is lost during this window, the only available recovery point will be your most recent existing backup.\n\nAre you sure you want to pause?',
    'Sitisha nakala za kiotomatiki?\n\nHadi utakapoendelea, hakuna nakala ya data yako itakayopakiwa kwenye Google Drive yako. Data yako ikipotea katika kipindi hiki, utaweza kurejesha nakala ya mwisho iliyopo tu.\n\nUna uhakika unataka kusitisha?',
  );
  return runRequest({
    confirm: paused ? question : undefined,
    // Sends `paused` alone, which keeps the retention and the cycle out of a change that is not
    // about them.
    request: () => saveBackupSettings({ paused }),
    success: paused
      ? lang('Automatic backups paused.', 'Nakala za kiotomatiki zimesitishwa.')
      : lang('Automatic backups resumed.', 'Nakala za kiotomatiki zimeendelea.'),
    failure: lang('Could not update pause state.', 'Imeshindwa kubadili hali ya kusitisha.'),
  });
}

/**
 * A true result means that the backup has started, not that it is finished; the caller uses it to
 * begin looking for the outcome.
 */
function runBackupNow(): Promise<boolean> {
  return runRequest({
    request: startBackup,
    success: lang(
      'Backup started — this can take 2–5 minutes for large tenants. The status will refresh automatically.',
      'Nakala imeanza — inaweza kuchukua dakika 2–5 kwa kampuni kubwa. Hali itajisasisha yenyewe.',
    ),
    failure: reasonOr(lang('Could not start backup.', 'Imeshindwa kuanza nakala.')),
  });
}

/**
 * `driveStatus` is handed over for reloading because it is shared with code outside this dialog
 * and would otherwise still tell of a connected drive.
 */
function disconnect(): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Disconnect Google Drive? Existing files in your Drive will NOT be deleted.',
      'Tenganisha Google Drive? Mafaili yaliyopo kwenye Drive yako HAYATAFUTWA.',
    ),
    request: disconnectDrive,
    success: lang('Disconnected.', 'Imetenganishwa.'),
    failure: reasonOr(lang('Could not disconnect', 'Imeshindwa kutenganisha')),
    reload: driveStatus,
  });
}

/**
 * Picks the two schedule fields and drops the others: `{ paused: true, retentionCount: 14 }`
 * becomes `{ retentionCount: 14, cycleDays: 0 }`. The 0 for a missing value lies below the minimum
 * of 1 that both form fields set.
 */
const scheduleOf = ({ retentionCount = 0, cycleDays = 0 }: Partial<BackupSettings>) => ({ retentionCount, cycleDays });

/** The pause state is never sent with these, so that saving them cannot pause the backups. */
function Preferences({ settings, onSaved }: { settings: Partial<BackupSettings>; onSaved: () => unknown }) {
  // `scheduleOf` shapes the initial values and is also given to `editedSettings`, so the form and
  // the record it is held against speak of the same two fields. A field added to the form has to
  // be added there as well.
  const form = useForm({
    initial: scheduleOf(settings),
    record: editedSettings(readBackupSettings, settings, scheduleOf),
    submit: (schedule) => saveBackupSettings(schedule),
    failure: lang('Could not save preferences.', 'Imeshindwa kuhifadhi mapendeleo.'),
    onSaved() {
      toast(lang('Backup preferences saved.', 'Mapendeleo ya nakala yamehifadhiwa.'));
      // This is the prop, not the method around it: a method in shorthand form does not bind its
      // own name, so there is no recursion. It lets the panel reload the overview, from which the
      // new settings come back down.
      onSaved();
    },
  });
  return (
    <Card title={lang('Schedule', 'Ratiba')}>
      <Form form={form} submitLabel={lang('Save preferences', 'Hifadhi mapendeleo')} busyLabel={WORDS.saving()}>
        <NumberField
          id="bkRetention"
          field={form.fields.retentionCount}
          label={lang('Backups to keep', 'Nakala za kutunza')}
          whole
          min={1}
          max={90}
        />
        <NumberField
          id="bkCycle"
          field={form.fields.cycleDays}
          label={lang('Days between backups', 'Siku kati ya nakala')}
          whole
          min={1}
          max={30}
        />
      </Form>
    </Card>
  );
}

/**
 * The settings serve only to word the empty list. When they are missing, `paused` is undefined and
 * the text about waiting for the next cycle is used.
 */
function BackupList({ settings, backups, onRestore }: Pick<ConnectedDriveProps, 'settings' | 'backups' | 'onRestore'>) {
  // `timestamp` identifies the backup for the restore screen, while the table shows `createdAt` as
  // its date.
  const restoreButton = ({ timestamp }: DriveBackup) => (
    <Button size="small" onClick={() => void onRestore(timestamp)}>
      {lang('Restore from this…', 'Rejesha kutoka nakala hii…')}
    </Button>
  );
  // A backup without a file count or size shows as 0 in those columns instead of leaving a gap.
  return (
    <Card id="bkBackupList" title={lang('Backups', 'Nakala')} flush>
      <Loaded resource={backups} failed={lang('Could not list the backups.', 'Imeshindwa kuorodhesha nakala.')}>
        {(rows) => (
          <Table<DriveBackup>
            cards
            rows={rows}
            columns={[
              dateColumn(lang('When', 'Lini'), (backup) => backup.createdAt, { withTime: true }),
              numberColumn(lang('Files', 'Faili'), (backup) => backup.fileCount ?? 0),
              numberColumn(lang('Size', 'Ukubwa'), (backup) => backup.bytes ?? 0, { format: formatFileSize }),
              { header: '', align: 'end', cell: restoreButton },
            ]}
            empty={
              settings?.paused
                ? lang(
                    'No backups yet. Click "Run backup now" or resume the backups.',
                    'Bado hakuna nakala. Bofya "Hifadhi nakala sasa" au endeleza nakala.',
                  )
                : lang(
                    'No backups yet. Click "Run backup now" or wait for the next 02:00 EAT cycle.',
                    'Bado hakuna nakala. Bofya "Hifadhi nakala sasa" au subiri zamu ijayo ya saa 02:00 EAT.',
                  )
            }
          />
        )}
      </Loaded>
    </Card>
  );
}

/**
 * `list` gathers the props not named here, `backups` and `onRestore`, and is spread into
 * `BackupList`. A new prop that is not picked out by name would travel there too.
 */
export function ConnectedDrive({
  stats,
  settings,
  onChanged,
  onStarted,
  onDisconnected,
  ...list
}: ConnectedDriveProps) {
  // Undefined when the settings are missing. The next backup is then shown by its date, as for
  // backups that are not paused.
  const paused = settings?.paused;
  // In the handlers `&&` ties each callback to success: a started backup begins the rechecks, a
  // changed pause state reloads the overview, and a disconnection closes the dialog. A result of
  // false leaves the screen as it is. The space used is tested against undefined and not for
  // truth, so that a drive with 0 bytes still shows a size.
  return (
    <Stack>
      {stats.status === 'sandbox' && (
        <Notice>
          {lang(
            'This is the sandbox drive: backups stay on this server.',
            'Hii ni hifadhi ya majaribio: nakala zinabaki kwenye seva hii.',
          )}
        </Notice>
      )}
      {stats.lastError && <Notice tone="danger">{stats.lastError}</Notice>}
      <Facts
        facts={[
          { label: WORDS.account(), value: stats.googleEmail },
          { label: lang('Last backup', 'Nakala ya mwisho'), value: formatDateTime(stats.lastBackupAt) },
          {
            label: lang('Next backup', 'Nakala ijayo'),
            value: paused ? lang('Paused', 'Imesitishwa') : formatDateTime(stats.nextBackupAt),
            tone: paused ? 'warning' : undefined,
          },
          {
            label: lang('Space used', 'Nafasi iliyotumika'),
            value: stats.totalBytes === undefined ? undefined : formatFileSize(stats.totalBytes),
          },
        ]}
      />
      <Row>
        <Button
          icon={CloudUpload}
          busyLabel={lang('Starting…', 'Inaanza…')}
          onClick={async () => (await runBackupNow()) && onStarted()}
        >
          {lang('Run backup now', 'Hifadhi nakala sasa')}
        </Button>
        {settings && (
          <Button icon={paused ? Play : Pause} onClick={async () => (await setPaused(!paused)) && onChanged()}>
            {paused ? lang('Resume backups', 'Endeleza nakala') : lang('Pause backups', 'Sitisha nakala')}
          </Button>
        )}
        <Button variant="ghost" icon={Unplug} onClick={async () => (await disconnect()) && onDisconnected()}>
          {lang('Disconnect', 'Tenganisha')}
        </Button>
      </Row>
      <BackupList settings={settings} {...list} />
      {settings ? (
        <Preferences settings={settings} onSaved={onChanged} />
      ) : (
        <Notice tone="warning">
          {lang('Could not load the backup schedule.', 'Imeshindwa kupakia ratiba ya nakala.')}
        </Notice>
      )}
    </Stack>
  );
}
