// Has the apps announce letters while the page sleeps: by push where that is set up, else by their own watch.
import { signal } from '@preact/signals';
import type { PushConfig } from '#contract/mail/messenger-requests.ts';
import { addressOf } from '#core/requests/call.ts';
import { phonePlugins } from '#core/surface/surface.ts';
import { askShell, type Delivery, desktopShell, mailPlugin } from './mail-shell.ts';

/** Undefined until the phone has said, and everywhere else. */
export const isAppActive = signal<boolean | undefined>(undefined);

let isRunning = false;
let followedApp: unknown;
let handOvers = 0;

/** The phone posts the notices by itself while the app is in the background. */
export const isPushReady = () => isRunning;

function noteAppState({ isActive }: { isActive?: boolean }): void {
  if (isActive === undefined) return;
  isAppActive.value = isActive;
  void askShell(() => mailPlugin().setInboxWatchActive?.({ active: isActive }));
}

function followAppState(): void {
  const { App: app } = phonePlugins();
  if (!app || app === followedApp) return;
  followedApp = app;
  void askShell(() => app.addListener?.('appStateChange', noteAppState));
  void askShell(() => app.getState?.().then(noteAppState));
}

/** Only when all four are there. They are public, and are asked for without the token. */
async function readPushSettings(): Promise<PushConfig | undefined> {
  const reply = await fetch(addressOf('GET /mail/messenger/push-config', {}), {
    headers: { accept: 'application/json' },
  });
  const { projectId, applicationId, apiKey, gcmSenderId }: PushConfig = reply.ok ? await reply.json() : {};
  const settings = { projectId, applicationId, apiKey, gcmSenderId };
  return Object.values(settings).every(Boolean) ? settings : undefined;
}

export async function startDelivery(delivery: Delivery): Promise<void> {
  const own = ++handOvers;
  // A sign-out on the way must not be undone by the steps that follow it.
  const isLatest = () => own === handOvers;
  const plugin = mailPlugin();
  void askShell(() => desktopShell().watchInbox?.(delivery));
  if (!plugin.configurePush && !plugin.startInboxWatch) return;
  followAppState();

  const settings = plugin.configurePush && (await askShell(readPushSettings));
  const push = settings && isLatest() ? await askShell(() => plugin.configurePush?.({ ...delivery, ...settings })) : {};
  if (!isLatest()) return;
  isRunning = push?.ready === true || push?.running === true;
  if (isRunning) return;

  const watch = await askShell(() => plugin.startInboxWatch?.({ ...delivery, active: isAppActive.peek() !== false }));
  if (isLatest()) isRunning = watch?.running === true;
}

export function stopDelivery(): void {
  handOvers += 1;
  isRunning = false;
  const plugin = mailPlugin();
  const stops = plugin.clearInboxDelivery
    ? (['clearInboxDelivery'] as const)
    : (['clearPush', 'stopInboxWatch'] as const);
  for (const stop of stops) void askShell(() => plugin[stop]?.());
  void askShell(() => desktopShell().watchInbox?.({ origin: location.origin, token: '', mailboxes: [] }));
}
