/*
 * Passes the phone shell's events on to the page. Each attach function does nothing where its
 * plugin is missing, and a failed attachment is recorded and logged instead of thrown, so startup
 * can go on without it.
 */
import { drainQueue } from '#core/offline/replay.ts';
import { diagnosticError } from './diagnostic-value.ts';
import { recordDiagnostic, scheduleDiagnosticsUpload } from './diagnostics.ts';
import { phonePlugins } from './surface.ts';

const FOREGROUND_UPLOAD_MS = 200;

/** Turns the phone's connectivity into the window's ordinary events, so that no page needs to know the shell. */
export async function attachNetworkListener(): Promise<void> {
  try {
    await phonePlugins().Network?.addListener?.('networkStatusChange', ({ connected, connectionType }) => {
      recordDiagnostic('network.status', { connected, connectionType });
      dispatchEvent(new Event(connected ? 'online' : 'offline'));
    });
  } catch (error) {
    recordDiagnostic('network.listener_failed', diagnosticError(error));
    console.warn('[vexla-capacitor] Network listener attach failed', error);
  }
}

export async function attachAppListener(onForeground: () => void): Promise<void> {
  try {
    await phonePlugins().App?.addListener?.('appStateChange', ({ isActive }) => {
      // The event also fires when the app leaves the foreground, and then there is nothing to do.
      if (!isActive) return;
      // Not awaited, so the upload and the callback don't wait for the queue.
      void drainQueue();
      scheduleDiagnosticsUpload(FOREGROUND_UPLOAD_MS);
      onForeground();
    });
  } catch (error) {
    recordDiagnostic('app.listener_failed', diagnosticError(error));
    console.warn('[vexla-capacitor] App listener attach failed', error);
  }
}
