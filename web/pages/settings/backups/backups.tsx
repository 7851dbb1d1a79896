/*
 * Offers two separate kinds of backup: copies sent to the company's own Google Drive and copies
 * kept on the server for download. The server card keeps no state of its own. It reads the list
 * and the running flag from module-level values in server-backups.ts, so leaving the page during a
 * run and coming back shows the run still going.
 */
import { DatabaseBackup } from 'lucide-preact';
import type { ServerBackup } from '#contract/backup/server-backup.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, numberColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { DriveCard } from './drive-card.tsx';
import { downloadBackup, isBackupRunning, serverBackups, triggerBackup } from './server-backups.ts';

function ServerBackupsCard() {
  const running = lang('Backup running...', 'Nakala inaendelea...');
  // Busy follows the shared flag and not just this click. triggerBackup keeps that flag up until
  // the new backup is seen, the run reports an error or the wait is given up, which is far longer
  // than the request that starts it.
  const run = (
    <Button id="btn-run-backup" busy={isBackupRunning.value} busyLabel={running} onClick={triggerBackup}>
      {lang('Run backup now', 'Tengeneza nakala sasa')}
    </Button>
  );
  return (
    <Card
      icon={DatabaseBackup}
      title={lang('Server backups', 'Nakala za seva')}
      description={lang(
        'Copies kept on the server, for you to download.',
        'Nakala zinazotunzwa kwenye seva, ili uzipakue.',
      )}
      actions={run}
    >
      {isBackupRunning.value && <Progress label={running} />}
      <RecordList<ServerBackup>
        source={serverBackups}
        rowKey={(backup) => backup.filename}
        search={false}
        failed={lang('Could not list the backups.', 'Imeshindwa kuorodhesha nakala.')}
        empty={lang('No backups yet.', 'Bado hakuna nakala.')}
        columns={[
          dateColumn(lang('Created', 'Iliundwa'), (backup) => backup.createdAt, {
            withTime: true,
            // The file name is also the row's key and what downloadBackup asks the server for, so
            // it has to be present and different for each backup.
            detail: (backup) => backup.filename,
          }),
          numberColumn(lang('Size', 'Ukubwa'), (backup) => backup.size, { format: formatFileSize }),
        ]}
        rowActions={({ filename }) => [{ label: WORDS.download(), run: () => downloadBackup(filename) }]}
      />
    </Card>
  );
}

export function View() {
  return (
    <Screen
      narrow
      title={lang('Backups', 'Nakala Rudufu')}
      description={lang("Copies of all your company's data.", 'Nakala za data zote za kampuni yako.')}
    >
      <DriveCard />
      <ServerBackupsCard />
    </Screen>
  );
}
