import { signal } from '@preact/signals';
import { WifiOff } from 'lucide-preact';
import { checkConnectivity, probe, worksOffline } from '#core/surface/connectivity.ts';
import { hasWorkInProgress } from '#core/web-app/page-reload.ts';
import { Button } from '#ui/actions/button.tsx';
import { mountAbove } from './mount-above.ts';
import './app-cover.css';

const RECOVERY_PROBE_MS = 4000;
const NOTE_SHOWN_MS = 2500;

const isShown = signal(false);
const retryFailed = signal(false);
let host: HTMLElement | undefined;
let recoveryTimer: ReturnType<typeof setInterval> | undefined;
let noteTimer: ReturnType<typeof setTimeout> | undefined;

function hide(): void {
  clearInterval(recoveryTimer);
  recoveryTimer = undefined;
  isShown.value = false;
}

function show(): void {
  isShown.value = true;
  host ??= mountAbove(<OfflineOverlay />);
  recoveryTimer ??= setInterval(async () => {
    if (await probe()) hide();
  }, RECOVERY_PROBE_MS);
}

async function retry(): Promise<void> {
  if (await checkConnectivity()) {
    hide();
    // What was typed before the connection went is still there.
    if (!hasWorkInProgress()) location.reload();
    return;
  }
  retryFailed.value = true;
  clearTimeout(noteTimer);
  noteTimer = setTimeout(() => (retryFailed.value = false), NOTE_SHOWN_MS);
}

/** In both languages at once: it can appear before the user has had the chance to choose one. */
function OfflineOverlay() {
  return (
    <div id="vexla-offline-overlay" class="app-cover" role="alert" hidden={!isShown.value || worksOffline.value}>
      <WifiOff size={32} aria-hidden="true" />
      <h1>No internet connection</h1>
      <p>Vexla needs an internet connection to sign in and sync your data.</p>
      <p lang="sw">Simu haijaunganishwa na intaneti. Tafadhali angalia mtandao wako kisha ujaribu tena.</p>
      <Button id="vexla-offline-retry" variant="primary" size="large" onClick={retry}>
        Retry · Jaribu tena
      </Button>
      <p id="vexla-offline-retry-note" class="app-cover-note" data-unseen={!retryFailed.value}>
        Still offline… · Bado hakuna mtandao…
      </p>
    </div>
  );
}

/** An installed app has its pages but not its data while offline, and an empty page reads like a crash. */
export function watchConnection(): void {
  addEventListener('offline', show);
  addEventListener('online', async () => {
    // A network that was joined may still have no internet.
    if (await checkConnectivity()) hide();
  });
  void checkConnectivity().then((isOnline) => isOnline || show());
}
