/*
 * Shows the backup dialog, which offers to connect a drive or, once there is one, its settings and
 * backups. `BackupPanel` owns the two resources and hands them down to `ConnectedDrive`, whose
 * callbacks come back here to reload the overview, watch a started backup, open the restore screen
 * or close the dialog. `openBackupPanel` is the way in and tells its caller about a disconnection.
 */
import { useSignal } from '@preact/signals';
import { CloudUpload } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { ConnectedDrive } from './connected-drive.tsx';
import { connectDrive, readBackups, readDriveOverview } from './drive-requests.ts';
import { driveStatus } from './drive-status.ts';
import { RestoreScreen } from './restore-screen.tsx';

/** A small company's backup takes a second, and a large one's minutes, so the panel looks again a few times. */
const RECHECK_AFTER_MS = [0, 2000, 10_000, 60_000, 180_000, 360_000];

function Purpose() {
  return (
    <>
      {lang('Your data is ', 'Data yako ni ')}
      <strong>{lang('yours', 'yako')}</strong>
      {lang(
        ". Connect your own Google Drive so a full daily copy lives in an account you control — restore it from any computer, any time, without depending on us. Don't skip this.",
        '. Unganisha Google Drive yako ili nakala kamili ya kila siku ikae kwenye akaunti unayoimiliki — irejeshe kutoka kompyuta yoyote, wakati wowote, bila kututegemea. Usiruke hatua hii.',
      )}{' '}
      {lang(
        "Only people's accounts and passwords, connections to other services, SMS credits and the team chat are left out.",
        'Nakala haina vitu hivi tu: akaunti na manenosiri ya watu, miunganisho ya huduma nyingine, salio la SMS na gumzo la timu.',
      )}
    </>
  );
}

function NotConnected() {
  // `connectDrive` takes a return address as its first argument, so it is wrapped here to keep
  // whatever the button passes to its handler out of that place.
  const connect = (
    <Button variant="primary" busyLabel={lang('Opening Google…', 'Inafungua Google…')} onClick={() => connectDrive()}>
      {lang('Connect Google Drive', 'Unganisha Google Drive')}
    </Button>
  );
  return (
    <EmptyState
      icon={CloudUpload}
      tone="accent"
      title={lang('No drive is connected', 'Hakuna hifadhi iliyounganishwa')}
      action={connect}
    >
      {lang('Backups run every night at 02:00 EAT.', 'Nakala huhifadhiwa kila usiku saa 02:00 EAT.')}
    </EmptyState>
  );
}

function BackupPanel({ onDisconnected }: { onDisconnected: () => void }) {
  const overview = useResource(readDriveOverview);
  const backups = useResource(readBackups);
  const restoring = useSignal<string>();
  // A count and not a flag, so that a second start changes the effect's dependency and begins a
  // new round of rechecks.
  const backupsStarted = useSignal(0);

  useEffect(() => {
    if (backupsStarted.value === 0) return undefined;
    const recheck = () => [overview, backups, driveStatus].forEach((resource) => resource.invalidate());
    // The zero delay looks again at once, and the last look comes six minutes after the start.
    const timers = RECHECK_AFTER_MS.map((delay) => setTimeout(recheck, delay));
    // Closing the panel or starting another backup cancels the looks still to come.
    return () => timers.forEach(clearTimeout);
  }, [backupsStarted.value]);

  // The hooks must all stand above this early return. Since the resources and timers belong to
  // this component, they survive the restore screen, and going back finds them as they were.
  if (restoring.value)
    return <RestoreScreen timestamp={restoring.value} onBack={() => (restoring.value = undefined)} />;

  return (
    <Dialog
      id="vexla-backup-modal"
      size="large"
      title={lang('Backup settings', 'Mipangilio ya nakala rudufu')}
      description={<Purpose />}
    >
      <Loaded
        resource={overview}
        failed={lang(
          'Could not load backup status. Check your connection.',
          'Imeshindwa kupakia hali ya nakala. Angalia mtandao wako.',
        )}
      >
        {({ stats, settings }) =>
          stats.connected ? (
            <ConnectedDrive
              stats={stats}
              settings={settings}
              backups={backups}
              onChanged={overview.reload}
              onStarted={() => (backupsStarted.value += 1)}
              onRestore={(timestamp) => (restoring.value = timestamp)}
              onDisconnected={onDisconnected}
            />
          ) : (
            <NotConnected />
          )
        }
      </Loaded>
    </Dialog>
  );
}

export async function openBackupPanel(options: { onDisconnected?: () => unknown } = {}): Promise<void> {
  // Disconnecting closes the dialog with `true`. The caller's callback runs after that, and is
  // skipped when the dialog ends without such a result.
  const disconnected = await openDialog<boolean>((close) => <BackupPanel onDisconnected={() => close(true)} />);
  if (disconnected) options.onDisconnected?.();
}
