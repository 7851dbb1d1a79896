/*
 * Lets a company connect its own Google Drive, send a backup there, see the copies and disconnect
 * again. DriveCard reads the connection status and the schedule settings, turns the schedule into
 * sentences with rhythm, and shows either the connect button or the details of the connection. The
 * status, settings and file list are module-level resources, so actions refresh them by reloading
 * or invalidating the resource and the card keeps no copy.
 */
import { CloudUpload } from 'lucide-preact';
import type { BackupSettings, DriveFile, DriveStatus } from '#contract/backup/drive-backup.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { serverData } from '#core/requests/server-data.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { openBackupPanel } from '#features/cloud-backup/backup-panel.tsx';
import { connectDrive, disconnectDrive, startBackup } from '#features/cloud-backup/drive-requests.ts';
import { driveStatus } from '#features/cloud-backup/drive-status.ts';
import { ConnectionCard } from '#features/connection-card.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Keyed by plain string, so a status outside this list can still be looked up without a type
 * error.
 */
const driveStates = vocabulary<string>({
  sandbox: ['Sandbox', 'Majaribio'],
  active: ['Active', 'Hai'],
  connected: ['Connected', 'Imeunganishwa'],
  error: ['Failed', 'Imeshindwa'],
});

const backupSettings = serverData.resource('GET /backup/drive/settings');

/** When backups are made, and when the first one comes. What is not known promises nothing. */
function rhythm({ paused, cycleDays }: Partial<BackupSettings> = {}): { description: string; coming: string } {
  // Paused is looked at first and outranks the cycle: with cycleDays at 3 and paused set, no
  // interval is mentioned.
  if (paused)
    return {
      description: lang(
        'Automatic backups are paused: no copy goes to your own Drive.',
        'Nakala za kiotomatiki zimesitishwa: hakuna nakala inayokwenda kwenye Drive yako.',
      ),
      coming: lang('Automatic backups are paused.', 'Nakala za kiotomatiki zimesitishwa.'),
    };
  // A cycle of 3 reads "every 3 days" and a cycle of 1 "every night". An absent cycle also lands
  // on "every night" here, but the next step drops it.
  const often =
    cycleDays && cycleDays > 1
      ? lang(`every ${cycleDays} days`, `kila baada ya siku ${cycleDays}`)
      : lang('every night', 'kila usiku');
  // The space belongs to the phrase, so that leaving it out leaves no gap: "every 3 days at 02:00
  // EAT" or simply "at 02:00 EAT".
  const known = cycleDays ? `${often} ` : '';
  return {
    description: lang(
      `A full copy goes to your own Drive ${known}at 02:00 EAT.`,
      `Nakala kamili huenda kwenye Drive yako ${known}saa 02:00 EAT.`,
    ),
    coming: lang(`One is made ${known}at 02:00 EAT.`, `Hutengenezwa ${known}saa 02:00 EAT.`),
  };
}

/**
 * How long after a successful start the status and the file list are fetched a second time.
 */
const RECHECK_AFTER_MS = 30_000;

const driveFiles = serverData.list('GET /backup/drive/list', 'files?', { query: { scope: 'tenant' } });

async function backupSyncNow(): Promise<void> {
  const failed = lang('Could not start backup', 'Imeshindwa kuanza nakala');
  // Both go stale with a new backup: the status carries the time of the last one, the list carries
  // the file.
  const outdated = [driveStatus, driveFiles];
  const started = await runRequest({
    request: startBackup,
    success: lang(
      'Backup started — refresh in a minute to see it.',
      'Nakala imeanza — onyesha upya baada ya dakika moja kuiona.',
    ),
    failure: { fallback: failed, unreachable: failed },
    reload: outdated,
  });
  // The request only starts the backup, so the reload made along with it may come before the file
  // exists; this later one gives the copy time to arrive. The timer keeps running after the page
  // is left, which works because it touches module-level resources and no component.
  if (started) setTimeout(() => outdated.forEach((resource) => resource.invalidate()), RECHECK_AFTER_MS);
}

/**
 * Asks for confirmation within runRequest. Only the status is reloaded, since the file list
 * disappears from the card once the status says the Drive is not connected.
 */
function disconnectBackupDrive() {
  const failed = lang('Could not disconnect', 'Imeshindwa kutenganisha');
  return runRequest({
    confirm: lang(
      'Disconnect Google Drive? Existing files in your Drive are not deleted.',
      'Tenganisha Google Drive? Mafaili yaliyopo kwenye Drive yako hayatafutwa.',
    ),
    request: disconnectDrive,
    success: lang('Disconnected.', 'Imetenganishwa.'),
    failure: { fallback: failed, unreachable: failed },
    reload: driveStatus,
  });
}

/**
 * Rendered only while the Drive is connected. The coming sentence is handed in from DriveCard, so
 * the empty list and the card's description tell of the same schedule.
 */
function ConnectedDriveFacts({
  googleEmail,
  lastBackupAt,
  status,
  lastError,
  coming,
}: DriveStatus & { coming: string }) {
  // The panel can alter what is in the Drive, so the file list is invalidated when its promise
  // resolves. In the list, a file without a size counts as 0, and Number converts a size that
  // arrives as text.
  return (
    <>
      {lastError && <Notice tone="danger">{lang('Last error: ', 'Hitilafu ya mwisho: ') + lastError}</Notice>}
      <Facts
        facts={[
          { label: WORDS.account(), value: googleEmail },
          { label: lang('Last backup', 'Nakala ya mwisho'), value: formatDateTime(lastBackupAt) },
          { label: WORDS.status(), value: driveStates.label(status ?? '') },
        ]}
      />
      <Row>
        <Button icon={CloudUpload} busyLabel={lang('Starting…', 'Inaanza…')} onClick={backupSyncNow}>
          {lang('Backup now', 'Hifadhi nakala sasa')}
        </Button>
        <Button onClick={() => void openBackupPanel().then(() => driveFiles.invalidate())}>
          {lang('Schedule and restore', 'Ratiba na urejeshaji')}
        </Button>
        <Button variant="ghost" onClick={disconnectBackupDrive}>
          {lang('Disconnect', 'Tenganisha')}
        </Button>
      </Row>
      <RecordList<DriveFile>
        source={driveFiles}
        rowKey={(file) => file.name}
        search={false}
        failed={lang('Could not list Drive files.', 'Imeshindwa kuorodhesha mafaili ya Drive.')}
        empty={lang(
          `No backups in Drive yet. ${coming} Click "Backup now" for one at once.`,
          `Bado hakuna nakala kwenye Drive. ${coming} Bofya "Hifadhi nakala sasa" kupata moja sasa hivi.`,
        )}
        columns={[
          textColumn(lang('File', 'Faili'), (file) => file.name),
          dateColumn(lang('Created', 'Iliundwa'), (file) => file.createdTime, { withTime: true }),
          numberColumn(lang('Size', 'Ukubwa'), (file) => Number(file.size ?? 0), { format: formatFileSize }),
        ]}
      />
    </>
  );
}

export function DriveCard() {
  // Both are requested here and not in ConnectedDriveFacts, because the description states the
  // schedule even when no Drive is connected.
  useFresh(driveStatus);
  useFresh(backupSettings);
  // As long as there are no settings, rhythm falls back to its empty default and names the hour
  // but no interval.
  const { description, coming } = rhythm(dataOf(backupSettings));
  // The path given to connectDrive is that of this very section of the settings.
  const connect = (
    <Row>
      <Button
        variant="primary"
        busyLabel={lang('Opening Google…', 'Inafungua Google…')}
        onClick={() => connectDrive('/settings/?section=backups')}
      >
        {lang('Connect Google Drive', 'Unganisha Google Drive')}
      </Button>
    </Row>
  );
  return (
    <ConnectionCard
      icon={CloudUpload}
      title="Google Drive"
      description={description}
      resource={driveStatus}
      status={({ connected }) =>
        connected
          ? { label: lang('connected', 'imeunganishwa'), tone: 'success' }
          : { label: lang('not connected', 'haijaunganishwa') }
      }
    >
      {(status) => (status.connected ? <ConnectedDriveFacts {...status} coming={coming} /> : connect)}
    </ConnectionCard>
  );
}
