/*
 * Draws the buttons at the foot of the sidebar: set-up progress, the state of the cloud backup and
 * the SMS balance. Each pill reads shared state while it renders and returns null, or leaves out
 * its value, when there is nothing to show. The backup and SMS pills close the drawer and then
 * open a dialog whose code is imported on the first press. The wizard in `setupWizardSlot` ties
 * two of them together: it supplies the set-up percentage, and disconnecting a drive makes it
 * count again.
 */
import { CloudCheck, CloudUpload, MessageSquareText, Rocket } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { driveStatus } from '#features/cloud-backup/drive-status.ts';
import { smsBalance, smsBalanceText } from '#features/sms-credits/sms-balance.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { closeDrawer } from '../frame/sidebar-state.ts';
import { IconTile } from '../icon-tile.tsx';
import { onDemand } from '../on-demand.ts';
import { setupWizardSlot } from '../slots.ts';
import './sidebar-pills.css';

/**
 * At 60 the percentage turns from the danger tone to the warning tone, so 59 is still danger.
 */
const WELL_ON_THE_WAY_PCT = 60;

export async function openSmsBuyModal(): Promise<void> {
  closeDrawer();
  // The inner await gives the sheet's module. The optional call does nothing when none comes back.
  await (await forDialog(onDemand(import('#features/sms-credits/top-up-sheet.tsx'))))?.openSmsTopUp();
}

async function openBackupModal(): Promise<void> {
  closeDrawer();
  const panel = await forDialog(onDemand(import('#features/cloud-backup/backup-panel.tsx')));
  // The slot is read when the drive is disconnected, not when the panel opens, and it may be empty
  // then.
  await panel?.openBackupPanel({ onDisconnected: () => setupWizardSlot.peek()?.refreshCompletion() });
}

/** Gone once the set-up is complete. */
export function QuickSetupPill({ onOpen }: { onOpen: () => void }) {
  const wizard = setupWizardSlot.value;
  const percent = wizard?.completionPct.value;
  // Compared with undefined because 0 is a real percentage: a set-up not yet begun must still show
  // its pill.
  if (!wizard || percent === undefined || percent >= 100) return null;

  const open = () => {
    onOpen();
    wizard.open();
  };
  return (
    <button type="button" class="nav-item" onClick={open}>
      <IconTile icon={Rocket} />
      <span class="nav-label truncate">{lang('Quick Setup', 'Usanidi wa Haraka')}</span>
      <span class="pill-value" data-tone={percent >= WELL_ON_THE_WAY_PCT ? 'warning' : 'danger'}>
        {percent}%
      </span>
    </button>
  );
}

/**
 * The connection is tested first, so an error left from an earlier drive still reads as off. An
 * unknown connection also gives the off state here, but `BackupPill` draws no text until
 * `connected` is known.
 */
function backupState(connected: boolean | undefined, lastError: string | undefined) {
  if (!connected) return { tone: 'warning', text: lang('Off', 'Imezimwa') };
  return lastError
    ? { tone: 'danger', text: lang('Failed', 'Imeshindwa') }
    : { tone: 'success', text: lang('On', 'Imewashwa') };
}

/** The copy holds all of the company's data, so only an administrator connects a drive or restores from it. */
function BackupPill() {
  if (!isAdministrator(actor.value)) return null;
  const { connected, lastError } = driveStatus.data ?? {};
  const state = backupState(connected, lastError);
  return (
    <button type="button" class="nav-item" onClick={() => void openBackupModal()}>
      <IconTile icon={connected ? CloudCheck : CloudUpload} />
      <span class="nav-label truncate">{lang('Cloud backup', 'Nakala rudufu')}</span>
      {connected !== undefined && (
        <span class="pill-value" data-tone={state.tone}>
          {state.text}
        </span>
      )}
    </button>
  );
}

/** Shown only with a balance in hand: a member without messaging is refused one. */
function SmsCard() {
  const balance = smsBalance.data;
  if (!balance) return null;
  return (
    <button
      type="button"
      class="nav-item"
      title={lang('Buy SMS credits', 'Nunua salio la SMS')}
      onClick={() => void openSmsBuyModal()}
    >
      <IconTile icon={MessageSquareText} />
      <span class="nav-label truncate">{lang('SMS balance', 'Salio la SMS')}</span>
      <span class="pill-value figure" data-tone="neutral" data-sms-balance>
        {smsBalanceText(balance)}
      </span>
    </button>
  );
}

/** Below the scrolling list, so they stay in sight however long it is. */
export function SidebarPills() {
  return (
    <div class="sidebar-pills">
      <QuickSetupPill onOpen={closeDrawer} />
      <BackupPill />
      <SmsCard />
    </div>
  );
}
