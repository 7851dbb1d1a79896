/*
 * Posts notices of new letters through the phone or desktop app, plays the cue for a sent letter,
 * sets the unread count on the app's icon and hands on the target of an opened notice. Calls to
 * the apps run inside askShell, so a failure becomes undefined, which showIncoming and playSentCue
 * report as false. Opened notices arrive in several shapes, and extraFromNotification brings them
 * to one target before the listener sees them.
 */
import { fieldsOf } from '#contract/fields.ts';
import { type AlertTarget, normalizeAlertOpen } from '#contract/mail/alert-target.ts';
import { phonePlugins } from '#core/surface/surface.ts';
import { type IncomingAlert, incomingNotificationCopy, noticeId, noticeTag } from '../alerts/alert-rules.ts';
import { isAppActive, isPushReady } from './background-delivery.ts';
import { askShell, desktopShell, detectRuntime, mailPlugin, pluginAppears } from './mail-shell.ts';
import { ensureAndroidChannel, PHONE_CHANNEL, webPermission } from './shell-permission.ts';

const SENT_VOLUME = 0.85;

async function showPhoneIncoming(alert: IncomingAlert): Promise<boolean> {
  const [target, tag] = [normalizeAlertOpen(alert), noticeTag(alert, 'in')];
  const notice = { id: noticeId(tag), ...incomingNotificationCopy(alert) };
  const [plugin, { LocalNotifications: local }] = [mailPlugin(), phonePlugins()];
  // Mail's own plugin goes first; the general notifications plugin below serves apps that lack
  // this member.
  if (plugin.showIncoming) return plugin.showIncoming({ ...notice, ...target }).then(() => true);
  if (!local) return false;
  // Android drops a notice whose channel does not exist, so this has to finish before the schedule
  // call.
  await ensureAndroidChannel();
  // The target travels in `extra`, where extraFromNotification finds it again when the notice is
  // tapped.
  await local.schedule({ notifications: [{ ...notice, ...PHONE_CHANNEL, extra: { ...target, tag } }] });
  return true;
}

async function showDesktopIncoming(alert: IncomingAlert): Promise<boolean> {
  const [{ title, body }, tag, shell] = [incomingNotificationCopy(alert), noticeTag(alert, 'in'), desktopShell()];
  if (!shell.showNotification) {
    // The constructed object is truthy, so this is true unless the constructor throws, which
    // askShell in showIncoming turns into false.
    return webPermission() === 'granted' && Boolean(new Notification(title, { body, tag, silent: false }));
  }
  const reply = await shell.showNotification({ title, body, tag, silent: false, ...normalizeAlertOpen(alert) });
  // Only an explicit false counts as a failure; an app that answers nothing is taken to have
  // posted.
  return reply?.ok !== false;
}

/** Answers whether a notice was posted. In the background the apps post their own, which this one would double. */
export async function showIncoming(alert: IncomingAlert): Promise<boolean> {
  const runtime = detectRuntime();
  // On the phone an unknown app state counts as background: with delivery running, nothing is
  // posted here until the app has said that it is active. Without delivery running, the page posts
  // in either state.
  if (runtime === 'web' || (runtime === 'desktop' ? document.hidden : isPushReady() && !isAppActive.peek()))
    return false;
  return (await askShell(() => (runtime === 'phone' ? showPhoneIncoming(alert) : showDesktopIncoming(alert)))) ?? false;
}

export async function playSentCue(): Promise<boolean> {
  if ((await askShell(() => desktopShell().playSound?.('sent')))?.ok) return true;
  const sound = Object.assign(new Audio('/mail/sounds/mail-sent.wav'), { volume: SENT_VOLUME });
  // Browsers may refuse to play sound before the person has interacted with the page; `play` then
  // rejects and the answer is false.
  return (await askShell(() => sound.play().then(() => true))) ?? false;
}

export function setLauncherUnread(count: number): void {
  // Where the browser has no badge functions the call throws, and askShell swallows it.
  void askShell(() => (count > 0 ? navigator.setAppBadge(count) : navigator.clearAppBadge()));
  // A phone call returns a promise, so `??` reaches the desktop app just where the plugin lacks
  // the member.
  void askShell(() => mailPlugin().setUnreadCount?.({ count }) ?? desktopShell().setUnreadCount?.(count));
}

function parsed(value: unknown): object {
  try {
    return fieldsOf(typeof value === 'string' ? JSON.parse(value) : value);
  } catch {
    return {};
  }
}

/** A notice carries its target in its own fields, in `extra` or `data`, as JSON text, or wrapped in `value`. */
function extraFromNotification(notice: unknown): AlertTarget {
  const { value, extra, data, ...own }: Record<string, unknown> = fieldsOf(notice);
  // Unwraps only when the outer object holds no target itself: `{ value: { extra: … } }` goes
  // round again, while one with its own `mailbox` is read as it stands.
  if (value && !(extra ?? data ?? own.mailbox ?? own.openMailbox)) return extraFromNotification(value);
  // Fields from `extra` or `data` win over the notice's own of the same name. Text that is not
  // valid JSON adds nothing, so the own fields still count.
  return normalizeAlertOpen({ ...own, ...parsed(extra ?? data) });
}

/** The target of the notice that started the app. The app gives it once. */
export const consumeOpenTarget = async () =>
  extraFromNotification(await askShell(() => mailPlugin().consumeOpenTarget?.()));

export async function listenForOpen(onOpen: (target: AlertTarget) => void, onReady: () => void): Promise<void> {
  const handOn = (notice: unknown) => onOpen(extraFromNotification(notice));
  void askShell(() => desktopShell().onNotificationOpen?.(handOn));
  void askShell(() =>
    phonePlugins().LocalNotifications?.addListener?.('localNotificationActionPerformed', (tap) =>
      handOn(tap.notification ?? tap),
    ),
  );
  // The listeners above are attached without this wait. Where the plugin never appears, onReady is
  // not called.
  if (!(await pluginAppears(() => mailPlugin().consumeOpenTarget))) return;

  onReady();
  void askShell(() => mailPlugin().addListener?.('openMail', handOn));
  void askShell(() =>
    phonePlugins().App?.addListener?.('appStateChange', ({ isActive }) => {
      // Asks again at each return to the foreground, and calls onOpen even if no notice was
      // waiting, so onOpen must cope with a target that names nothing.
      if (isActive) void consumeOpenTarget().then(onOpen);
    }),
  );
}
