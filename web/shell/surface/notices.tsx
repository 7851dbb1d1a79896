/*
 * Draws the app's notices as a stack of bars above the page and wires the events that raise them.
 * `Notices` reads a signal for each bar while it renders, so a change anywhere in the app adds or
 * removes a bar without a call to this module. Most of the signals belong to the offline, session
 * and update code; only the staged desktop update is kept here. Actions that leave or reload the
 * page go through `askAndLeave`.
 */
import { effect, signal } from '@preact/signals';
import { CircleAlert, CloudOff, CloudUpload, LogIn, type LucideIcon, RefreshCw, X } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { showsKeptReplies } from '#core/offline/kept-replies.ts';
import { queueState } from '#core/offline/net-state.ts';
import { dismissRefusals, refusedWrites } from '#core/offline/replay.ts';
import { refusedSaves, signInIsDue } from '#core/session/ended-session.ts';
import { desktopBridge } from '#core/surface/surface.ts';
import { forgetLostScripts } from '#core/web-app/lost-scripts.ts';
import { isReplaced } from '#core/web-app/newer-version.ts';
import { reloadIsDue } from '#core/web-app/page-reload.ts';
import { applyUpdate } from '#core/web-app/worker-registration.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { askAndLeave } from '../links/leaving.ts';
import { tellOfLostCode } from '../lost-code.ts';
import { mountAbove } from './mount-above.ts';
import './notices.css';

/**
 * Kept in `sessionStorage`, so a dismissal lasts across page loads in this tab and ends with its
 * session.
 */
const DISMISSED_VERSION_KEY = 'vexla-ota-dismissed';

const readyVersion = signal('');
/**
 * Stays true once a restart is under way, which keeps the button disabled. A rejected restart sets
 * it back, so the member can try again.
 */
const isRestarting = signal(false);

function Bar({ icon: Icon, isAlert, children }: { icon: LucideIcon; isAlert?: boolean; children: ComponentChildren }) {
  return (
    <div class="app-notice" data-tone={isAlert ? 'danger' : 'accent'} role={isAlert ? 'alert' : 'status'}>
      <Icon size={18} aria-hidden="true" />
      {children}
    </div>
  );
}

function Dismiss(button: { onClick: () => unknown; 'data-ota'?: string }) {
  return <IconButton icon={X} size="small" label={lang('Dismiss', 'Ondoa')} {...button} />;
}

function UpdateReadyBar() {
  async function restart() {
    isRestarting.value = true;
    await desktopBridge()
      .restartToUpdate?.()
      .catch(() => (isRestarting.value = false));
  }

  function dismiss() {
    // Every page would offer it again otherwise. The next start applies it in any case.
    sessionStorage.setItem(DISMISSED_VERSION_KEY, readyVersion.value);
    // Cleared only after the version is stored, because the line above still reads it. Clearing it
    // takes the bar away.
    readyVersion.value = '';
  }

  return (
    <Bar icon={RefreshCw}>
      <p data-ota="msg">{lang('An update is ready.', 'Sasisho liko tayari.')}</p>
      <Button
        data-ota="restart"
        variant="primary"
        size="small"
        disabled={isRestarting.value}
        onClick={() => askAndLeave(restart)}
      >
        {isRestarting.value ? lang('Restarting…', 'Inaanza upya…') : lang('Restart now', 'Anzisha upya')}
      </Button>
      <Dismiss data-ota="dismiss" onClick={dismiss} />
    </Bar>
  );
}

/**
 * Dismissing lowers the flag and nothing more: the next lost script of a replaced version raises
 * the bar again.
 */
function ReloadBar() {
  return (
    <Bar icon={RefreshCw}>
      <p>
        {lang('Finish what you are doing, then load the latest version.', 'Maliza kazi yako, kisha pakia toleo jipya.')}
      </p>
      <Button variant="primary" size="small" onClick={() => askAndLeave(applyUpdate)}>
        {lang('Load it now', 'Pakia sasa')}
      </Button>
      <Dismiss onClick={() => (reloadIsDue.value = false)} />
    </Bar>
  );
}

/**
 * Imports the sign-in code only when it is needed. Both the bar's button and the effect in
 * `showNotices` come through here.
 */
async function signInAgain(): Promise<void> {
  await (await import('#features/sign-in/sign-in-again.tsx')).signInAgain();
}

/**
 * Has no dismiss button: the bar stays for as long as `signInIsDue` holds.
 */
function SignInBar() {
  return (
    <Bar icon={LogIn} isAlert>
      <p>
        {lang(
          'Your session has ended. Sign in again to go on. What you typed stays here.',
          'Muda wako umeisha. Ingia tena ili uendelee. Ulichoandika kinabaki hapa.',
        )}
      </p>
      <Button variant="primary" size="small" onClick={signInAgain}>
        {lang('Sign in', 'Ingia')}
      </Button>
    </Bar>
  );
}

/**
 * Dismissing hides the warning but refreshes nothing, so the page goes on showing what it had.
 */
function KeptRepliesBar() {
  return (
    <Bar icon={CloudOff}>
      <p>
        {lang(
          'The server could not be reached. What you see may be out of date.',
          'Seva haikupatikana. Unachokiona huenda kimepitwa na wakati.',
        )}
      </p>
      <Button size="small" onClick={() => askAndLeave(() => location.reload())}>
        {lang('Load again', 'Pakia tena')}
      </Button>
      <Dismiss onClick={() => (showsKeptReplies.value = false)} />
    </Bar>
  );
}

/**
 * Information only, with nothing to press: it goes when the queue's count reaches 0.
 */
function WaitingWritesBar({ count }: { count: number }) {
  return (
    <Bar icon={CloudUpload}>
      <p>{lang(`Changes waiting to be sent: ${count}`, `Mabadiliko yanayosubiri kutumwa: ${count}`)}</p>
    </Bar>
  );
}

/**
 * The heading counts every refused change, while equal reasons are printed once. Three refusals,
 * two of them for the same reason, give the number 3 and two paragraphs.
 */
function RefusedWritesBar() {
  const refused = refusedWrites.value;
  return (
    <Bar icon={CircleAlert} isAlert>
      <div>
        <strong>
          {lang(
            `Changes made offline that were not saved: ${refused.length}`,
            `Mabadiliko ya bila mtandao ambayo hayakuhifadhiwa: ${refused.length}`,
          )}
        </strong>
        {[...new Set(refused.map(({ reason }) => reason))].map((reason) => (
          <p>{reason}</p>
        ))}
      </div>
      <Dismiss onClick={dismissRefusals} />
    </Bar>
  );
}

function Notices() {
  // The counts below are compared with 0 instead of being used as conditions themselves, because
  // Preact would print a bare 0 into the page.
  const { queued } = queueState.value;
  return (
    <div class="app-notices">
      {refusedWrites.value.length > 0 && <RefusedWritesBar />}
      {signInIsDue.value && <SignInBar />}
      {showsKeptReplies.value && <KeptRepliesBar />}
      {queued > 0 && <WaitingWritesBar count={queued} />}
      {reloadIsDue.value && <ReloadBar />}
      {readyVersion.value && <UpdateReadyBar />}
    </div>
  );
}

/** The bars about the app itself: a staged update, a newer site, and writes made offline. */
export function showNotices(): void {
  // Meant for one call per page: a second would mount another stack and add another set of
  // listeners, and nothing here removes them.
  mountAbove(<Notices />);
  // A refused save offers the sign-in by itself.
  effect(() => void (refusedSaves.value > 0 && signInAgain()));
  // Only the version dismissed last is held back. After 1.4 is dismissed, another report of 1.4
  // shows nothing, but 1.5 brings the bar back.
  desktopBridge().onWebOtaReady?.(({ version }) => {
    if (version && version !== sessionStorage.getItem(DISMISSED_VERSION_KEY)) readyVersion.value = version;
  });
  tellOfLostCode();
  // Vite sends this event when a dynamically imported chunk or its styles fail to load, with the
  // error as `payload`. The default is not prevented, so the import still fails for its caller.
  addEventListener('vite:preloadError', async ({ payload }) => {
    void forgetLostScripts();
    // A failed load alone does not raise the bar, as a dropped connection can cause one too. It
    // takes a yes from `isReplaced`.
    if (await isReplaced(payload)) reloadIsDue.value = true;
  });
}
