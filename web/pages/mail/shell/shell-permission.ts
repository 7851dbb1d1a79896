/*
 * Finds out, and asks, whether mail alerts may be shown, with one answer type for phone, browser
 * and desktop shell. permissionState reads the present state through whichever of the three is
 * running, while requestPermission may put a prompt before the person. On the phone the request
 * goes to the mail plugin first and to the LocalNotifications plugin after it, and a grant is
 * followed by creating the alert channel.
 */
import { phonePlugins } from '#core/surface/surface.ts';
import { askShell, desktopShell, detectRuntime, mailPlugin } from './mail-shell.ts';

export type Permission = NotificationPermission | 'unsupported';

export const PHONE_CHANNEL = { channelId: 'vexla-mail-alerts', sound: 'mail_incoming.wav' };

const isDecided = (answer: unknown) => answer === 'granted' || answer === 'denied';

export const webPermission = (): Permission => globalThis.Notification?.permission ?? 'unsupported';

async function requestWebPermission(): Promise<Permission> {
  // The prompt's own reply is dropped and the state read back, so the result is what the browser
  // holds afterwards.
  await askShell(() => Notification.requestPermission());
  return webPermission();
}

export async function ensureAndroidChannel(): Promise<void> {
  const channel = {
    id: PHONE_CHANNEL.channelId,
    name: 'Vexla Mail',
    description: 'New email alerts',
    importance: 5,
    sound: PHONE_CHANNEL.sound,
    visibility: 1,
    vibration: true,
    lights: true,
  };
  await askShell(() => phonePlugins().LocalNotifications?.createChannel?.(channel));
}

async function phonePermission(method: 'checkPermissions' | 'requestPermissions'): Promise<Permission | undefined> {
  const plugin = phonePlugins().LocalNotifications;
  if (!plugin) return 'unsupported';
  // Undefined means that the plugin lacks this method, which differs from 'unsupported': each
  // caller puts its own fallback in its place.
  if (!plugin[method]) return undefined;
  const answer = await askShell(() => plugin[method]?.());
  if (!answer) return 'unsupported';
  return isDecided(answer.display) ? answer.display : 'default';
}

async function requestPhonePermission(): Promise<Permission> {
  const state = (await askShell(() => mailPlugin().requestNotifications?.()))?.state;
  if (isDecided(state)) return state;
  // An undecided or missing answer from the mail plugin leads here. Only 'default' or 'denied'
  // goes on to the second prompt.
  const current = await permissionState();
  if (current === 'granted' || current === 'unsupported') return current;
  return (await phonePermission('requestPermissions')) ?? current;
}

/** What the surface allows, without asking the person. */
export async function permissionState(): Promise<Permission> {
  if (detectRuntime() === 'phone') return (await phonePermission('checkPermissions')) ?? 'default';
  if (detectRuntime() === 'web') return webPermission();
  const answer = await askShell(() => desktopShell().getNotifyPermission?.() ?? webPermission());
  return isDecided(answer) ? answer : 'default';
}

export async function requestPermission(): Promise<Permission> {
  if (detectRuntime() === 'phone') {
    const answer = await requestPhonePermission();
    if (answer === 'granted') await ensureAndroidChannel();
    return answer;
  }
  if (!desktopShell().requestNotifyPermission) return requestWebPermission();
  const answer = await askShell(() => desktopShell().requestNotifyPermission?.());
  // No usable answer to a request counts as 'unsupported', while permissionState turns the same
  // gap into 'default'.
  return isDecided(answer) || answer === 'default' ? answer : 'unsupported';
}
